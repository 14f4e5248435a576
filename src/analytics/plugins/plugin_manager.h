#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Velmora {

enum class PluginCategory { Social, Ads, IAP, Debug, Analytics, Other };
DESCRIBE_ENUM(PluginCategory, Social, Ads, IAP, Debug, Analytics, Other)
enum class PluginStatus { WaitingForInitialization, Initializing, FailedToInitialize, Initialized };
DESCRIBE_ENUM(PluginStatus, WaitingForInitialization, Initializing, FailedToInitialize, Initialized)

// An outside service that the game can work with: what it is, and how it is started.
class PluginDefinition {
public:
    PluginDefinition(std::string name, PluginCategory category, std::string version)
        : Name(std::move(name)), Category(category), Version(std::move(version)) {}
    virtual ~PluginDefinition() = default;

    // May throw.
    virtual void Initialise() = 0;

    const std::string Name;
    const PluginCategory Category;
    const std::string Version;
    PluginStatus Status = PluginStatus::WaitingForInitialization;
    std::int64_t InitializationTimeMs = 0;

    // Where the service's address and keys stand among the resources.
    std::string PluginConfig() const { return "VelmoraPlugins/" + Name + "Config"; }
    std::string ToString() const;
};

// Starts the outside services, each when its kind is needed. Features add theirs where they bind themselves:
//
//     container.Get<PluginManager>().Add(std::make_unique<TidePluginDefinition>());
class PluginManager {
public:
    using BindsItself = void;

    void Add(std::unique_ptr<PluginDefinition> plugin) { m_plugins.push_back(std::move(plugin)); }
    // Each is started once; one that fails doesn't keep the others from their turn.
    void Initialise(PluginCategory category);

private:
    std::vector<std::unique_ptr<PluginDefinition>> m_plugins;
};

}  // namespace Velmora
