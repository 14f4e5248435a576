/*
 * Starts the plugins of one category in the order of the list, and notes on each its state and the
 * time it took. A plugin gets one try: it leaves WaitingForInitialization for good, and a later
 * call only logs a warning for it.
 */
#include "analytics/plugins/plugin_manager.h"

#include <chrono>

#include "core/log/debug_manager.h"
#include "engine/base/json_mapping.h"

namespace Velmora {

std::string PluginDefinition::ToString() const {
    return fmt::format("Plugin {}.{} v.{}", engine::EnumName(Category), Name, Version);
}

void PluginManager::Initialise(PluginCategory category) {
    using Clock = std::chrono::steady_clock;
    static const auto debug = DebugManager::GetDebug<PluginManager>();
    for (const auto& plugin : m_plugins) {
        if (plugin->Category != category) continue;
        if (plugin->Status != PluginStatus::WaitingForInitialization) {
            debug->WarnFormat("[PluginManager] Trying to initialise the plugin '{}' which is already in the state '{}'",
                              plugin->Name, engine::EnumName(plugin->Status));
            continue;
        }
        // Set before the call, so that a nested Initialise doesn't start the same plugin again.
        plugin->Status = PluginStatus::Initializing;
        try {
            const Clock::time_point start = Clock::now();
            plugin->Initialise();
            plugin->InitializationTimeMs =
                std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start).count();
            plugin->Status = PluginStatus::Initialized;
        } catch (const std::exception& error) {
            // A std::exception from one plugin doesn't keep the next ones from starting. The time
            // of the failed one isn't set.
            debug->WarnFormat("[PluginManager] Failed to initialize plugin: {} because of exception '{}'", plugin->Name,
                              error.what());
            plugin->Status = PluginStatus::FailedToInitialize;
        }
    }
}

}  // namespace Velmora
