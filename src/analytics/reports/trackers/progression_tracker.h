/*
 * Takes in progress from two directions: the constructor subscribes to levels, scenes and
 * inventory, while the public handlers wait for signals that their owner has to route to them.
 * Episode and chapter go straight out as user properties. The services are held by reference and
 * must outlive the tracker.
 */
#pragma once

#include "analytics/navigation_context.h"
#include "analytics/signals/play_signals.h"
#include "core/scenes/scene_settings.h"
#include "core/services/user_properties_signal.h"
#include "economy/player/player.h"
#include "engine/base/signal_bus.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/levels/level_menu.h"
#include "match3/levels/match_three_availability_service.h"
#include "world/story/story_progress_provider.h"
#include "world/story/story_signals.h"

namespace Velmora {

// Keeps analytics up to date on what the player has and how far he has come.
class ProgressionTracker : public engine::Tracked {
public:
    ProgressionTracker(engine::SignalBus& signals, const SceneSettings& scenes, PlayerProvider& player,
                       MatchThree::LevelConfigurationDataProvider& levels, const ILevelMenu& levelMenu,
                       const MatchThree::MatchThreeAvailabilityService& availability, StoryProgressProvider& story,
                       Core::Context::KZRContextListener& context);

    // Fires nothing: the id is read later, when the navigation context asks for the place within
    // the hidden object scene.
    void OnPictureEntered(const HogLevelSignal& signal) { m_picture = signal.LevelId; }
    void OnCurrentEpisodeChanged(const CurrentEpisodeSignal& signal) { Tell("episode_id", signal.EpisodeId); }
    void OnCurrentChapterChanged(const CurrentChapterSignal& signal) { Tell("chapter_id", signal.ChapterId); }

private:
    void Tell(const std::string& property, engine::JsonValue value);
    void OnSceneLoaded(const std::string& scenePath);
    void OnHome();

    engine::SignalBus& m_signals;
    const SceneSettings& m_scenes;
    MatchThree::LevelConfigurationDataProvider& m_levels;
    const ILevelMenu& m_levelMenu;
    const MatchThree::MatchThreeAvailabilityService& m_availability;
    // Empty until the first picture is entered, then it keeps the last one, also while the player
    // is elsewhere.
    std::string m_picture;
};

}  // namespace Velmora
