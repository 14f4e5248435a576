/*
 * Reports progress as it happens: changes of level, loaded scenes and item counts each lead to a
 * signal. The constructor makes these connections and also teaches the navigation context to name
 * the place within four scenes. Single facts go through Tell as user properties, while the level
 * at hand goes out as a MatchLevelSignal.
 */
#include "analytics/reports/trackers/progression_tracker.h"

#include "analytics/reports/events/event_properties.h"
#include "core/scenes/scene_loading_service.h"

namespace Velmora {

ProgressionTracker::ProgressionTracker(engine::SignalBus& signals, const SceneSettings& scenes, PlayerProvider& player,
                                       MatchThree::LevelConfigurationDataProvider& levels, const ILevelMenu& levelMenu,
                                       const MatchThree::MatchThreeAvailabilityService& availability,
                                       StoryProgressProvider& story, Core::Context::KZRContextListener& context)
    : m_signals(signals), m_scenes(scenes), m_levels(levels), m_levelMenu(levelMenu), m_availability(availability) {
    using Places = std::vector<std::string>;
    // The places are read when the context asks, not now, so they follow the player. The story,
    // the levels and this tracker must therefore live as long as the context may ask.
    context.Describe("WorldBuilderScene", [&story] {
        const StoryProgress& reached = story.GetProgress();
        return Places{reached.EpisodeKey, reached.ChapterKey};
    });
    context.Describe("MatchGameScene", [&levels] { return Places{std::to_string(levels.Request().Number())}; });
    context.Describe("HiddenObjectScene", [this] { return Places{m_picture}; });
    context.Describe("StoreFrontScene", [] { return Places{"full_store"}; });
    // The index that comes along is ignored: number and mode are both taken from the current
    // request, so that they belong together.
    levels.LevelIndexChangedEvent.Add(this, [this](int) {
        const LevelRequest& request = m_levels.Request();
        m_signals.Fire(MatchLevelSignal{request.Number(), request.Mode()});
    });
    SceneLoadingService::OnSceneLoadedComplete().Add(this, &ProgressionTracker::OnSceneLoaded);
    std::vector<std::string> items{ItemBankTypes::k_coin, ItemBankTypes::k_star};
    items.insert(items.end(), ItemBankTypes::k_limitedBoostTypes.begin(), ItemBankTypes::k_limitedBoostTypes.end());
    for (const std::string& item : items) {
        player.Player().Inventory().RegisterInventoryCallback(item, this, [this](const ItemInformation& has) {
            // An ItemID of "Coin" would become the property "current_coin".
            Tell("current_" + InSmallLetters(has.ItemID), has.Quantity);
        });
    }
}

void ProgressionTracker::Tell(const std::string& property, engine::JsonValue value) {
    m_signals.Fire(UserPropertiesSignal{{{property, std::move(value)}}});
}

void ProgressionTracker::OnSceneLoaded(const std::string& scenePath) {
    if (scenePath == m_scenes.worldBuilderScene) return OnHome();
    // A league plays levels that the player has won long ago.
    if (scenePath == m_scenes.matchGameScene && m_levels.Request().kind == LevelKind::Standard)
        Tell("furthest_level", m_levels.LevelIndex());
}

void ProgressionTracker::OnHome() {
    Tell("eoc_reached", m_availability.IsOutOfMatchThreeContent());
    Tell("max_level", m_availability.GetLastLevelAvailable());
    // At home no level is being played, so the request is made from the level menu, with defaults
    // for all but the level.
    const LevelRequest next{.level = m_levelMenu.CurrentLevel()};
    m_signals.Fire(MatchLevelSignal{next.Number(), next.Mode()});
}

}  // namespace Velmora
