#include "analytics/reports/trackers/progression_tracker.h"

#include "analytics/reports/events/event_properties.h"
#include "analytics/signals/play_signals.h"
#include "core/scenes/scene_loading_service.h"

namespace Velmora {

ProgressionTracker::ProgressionTracker(engine::SignalBus& signals, const SceneSettings& scenes, PlayerProvider& player,
                                       MatchThree::LevelConfigurationDataProvider& levels,
                                       const MatchThree::MatchThreeAvailabilityService& availability)
    : m_signals(signals), m_scenes(scenes), m_levels(levels), m_availability(availability) {
    levels.LevelIndexChangedEvent.Add(this, [this](int level) { m_signals.Fire(MatchLevelSignal{level}); });
    SceneLoadingService::OnSceneLoadedComplete().Add(this, &ProgressionTracker::OnSceneLoaded);
    std::vector<std::string> items{ItemBankTypes::k_coin, ItemBankTypes::k_star};
    items.insert(items.end(), ItemBankTypes::k_limitedBoostTypes.begin(), ItemBankTypes::k_limitedBoostTypes.end());
    for (const std::string& item : items) {
        player.Player().Inventory().RegisterInventoryCallback(item, this, [this](const ItemInformation& has) {
            Tell("current_" + InSmallLetters(has.ItemID), has.Quantity);
        });
    }
}

void ProgressionTracker::Tell(const std::string& property, engine::JsonValue value) {
    m_signals.Fire(UserPropertiesSignal{{{property, std::move(value)}}});
}

void ProgressionTracker::OnSceneLoaded(const std::string& scenePath) {
    if (scenePath == m_scenes.worldBuilderScene) {
        Tell("eoc_reached", m_availability.IsOutOfMatchThreeContent());
        Tell("max_level", m_availability.GetLastLevelAvailable());
    } else if (scenePath == m_scenes.matchGameScene) {
        Tell("furthest_level", m_levels.LevelIndex());
    }
}

}  // namespace Velmora
