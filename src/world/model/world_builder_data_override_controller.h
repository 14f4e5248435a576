#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "world/model/world_progress_models.h"

namespace Velmora {

class IWorldContent;
class WorldBuilderChoiceDataProvider;

struct WorldBuilderDataOverrideSettingsModel : SettingsModel<WorldBuilderDataOverrideSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.world-builder-data-override-settings-model.v1";

    bool KillSwitchEngaged = true;

    DESCRIBE(WorldBuilderDataOverrideSettingsModel, (GameSettingsDataModel), KillSwitchEngaged)
};

// What a place is to show. Without a resource: the first choice that it offers, and what the player could choose
// there counts as bought.
struct NodeResourceOverride {
    std::string NodeID;
    std::string ResourceID;

    DESCRIBE(NodeResourceOverride, (), NodeID, ResourceID)
};

struct NodeResourceOverrideSetting {
    std::string OverrideID;
    int CompatibleSaveDataVersionNumber = 0;
    std::vector<NodeResourceOverride> NodeResourceOverrides;
    std::vector<std::string> NodeResourceResets;  // places that show again what they do on the first day

    DESCRIBE(NodeResourceOverrideSetting, (), OverrideID, CompatibleSaveDataVersionNumber, NodeResourceOverrides,
             NodeResourceResets)
};

// Sets players' saved worlds right when the world's data changed under them. Each correction is made once for a player,
// to saves of the version that it names, and only after the operators released the switch.
class WorldBuilderDataOverrideController {
public:
    static constexpr const char* k_configVirtualFilename = "WORLD/NodeResourceOverrideSettings.json";

    WorldBuilderDataOverrideController(const GlobalRemoteSettingsProvider& remoteSettings,
                                       const WorldBuilderChoiceDataProvider& choices, IWorldContent& content)
        : m_remoteSettings(remoteSettings), m_choices(choices), m_content(content) {}

    // They go into the player's save with the next change of the world.
    void ApplyOverrideWorldBuilderData(WorldBuilderProgressModel& progress);

private:
    void ApplyOverrideToSave(const NodeResourceOverrideSetting& setting, WorldBuilderProgressModel& progress) const;
    // None when the place offers nothing.
    std::optional<ResourceDeltaEntry> TryPurchaseAllAndApplyFirstChoiceForNode(WorldBuilderProgressModel& progress,
                                                                               const std::string& nodeID) const;

    const GlobalRemoteSettingsProvider& m_remoteSettings;
    const WorldBuilderChoiceDataProvider& m_choices;
    IWorldContent& m_content;
    std::optional<std::vector<NodeResourceOverrideSetting>> m_nodeResourceOverrideSettings;  // once they were read
};

}  // namespace Velmora
