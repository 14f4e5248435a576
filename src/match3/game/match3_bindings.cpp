/*
 * Tells the containers how to make the services of match three, in layers. BindMatchThree is for
 * the program's container and comes first; BindUncountedMatch gives a scene its board, hints, hero
 * mode and game; BindMatchGame calls that and adds difficulty, rewards and the listeners that book
 * a win. The order of the lines matters where something is made while binding still goes on, as
 * the board is.
 */
#include "match3/game/match3_bindings.h"

#include "board/play/board_services.h"
#include "core/lifecycle/app_signals.h"
#include "core/persistence/settings/remote_settings_service.h"
#include "core/scenes/tutorial_watch.h"
#include "core/utils/bind_record.h"
#include "core/utils/startup_work.h"
#include "engine/base/resources.h"
#include "engine/base/signal_bus.h"
#include "match3/boosts/pre_game_boosts_manager.h"
#include "match3/boosts/silent_level_complete_reward_controller.h"
#include "match3/game/auto_play_controller.h"
#include "match3/game/match_attempt_recorder.h"
#include "match3/game/star_award.h"
#include "match3/levels/match_level_fails_prerequisite.h"
#include "match3/levels/match_prerequisites.h"
#include "match3/levels/match_three_levels_manager.h"
#include "match3/levels/match_three_progress_listener.h"

namespace Velmora::MatchThree {

namespace {

using engine::Container;
using engine::Resources;

// Does more than register: the Get below makes the board services at once, so whatever their
// factory looks up must be bound before this is called.
void BindBoard(Container& container) {
    container.Single<Grid::BoardServices>([](Container& scene) {
        // Find and not Get, since BindUncountedMatch by itself binds no difficulty breaker.
        return std::make_unique<Grid::BoardServices>([](std::string_view name) { return Resources::Text(name); },
                                                     std::make_shared<RandomNumberProvider>(),
                                                     scene.Find<MatchLevelDifficultyBreakerProvider>());
    });
    // These are parts of it that others ask for by themselves.
    auto& services = container.Get<Grid::BoardServices>();
    container.Instance(services.gridController);
    container.Instance(services.layoutProvider);
}

void BindIdleHints(Container& container) {
    container.Single<Grid::BoardIdleAnimationService>([](Container&) {
        return std::make_unique<Grid::BoardIdleAnimationService>(
            *Resources::Record<Grid::BoardIdleSettings>("Settings/BoardIdle"));
    });
    container.Single<Grid::IdleHintController>([](Container& scene) {
        // The tutorial watch is looked up once, when the controller is made. There may be none,
        // and then no tutorial counts as active.
        return std::make_unique<Grid::IdleHintController>(
            scene.Get<Grid::BoardIdleAnimationService>(),
            [tutorials = scene.Find<ITutorialWatch>()] { return tutorials && tutorials->HasActiveTutorial(); });
    });
}

// Wins that were booked but not told in their own session are told at launch and whenever the
// player's data is set up anew. Telling empties the list, so a second call with nothing new sends
// nothing. The lambda holds the container by reference, so the container must outlive both
// registrations.
void TellOfUntoldWins(Container& container) {
    const auto tell = [&container] {
        UntoldWinsModel::Tell(container.Get<GameDataModelProvider>(), container.Get<engine::SignalBus>());
    };
    container.Get<engine::SignalBus>().Subscribe<Core::Analytics::Signals::AppLaunchedSignal>(
        &container, [tell](const auto&) { tell(); });
    // Another player has taken the place of the last one.
    container.Get<StartupWork>().CallAt("ReInitDataModels", tell);
}

}  // namespace

void BindMatchThree(Container& container) {
    // Declared before TellOfUntoldWins, which hooks up the first code here that can fire it.
    container.Get<engine::SignalBus>().Declare<Match3AccountSignal>();
    TellOfUntoldWins(container);
    container.Get<PrerequisiteProvider>()
        .Add<MatchLevelFailsPrerequisite, MatchLevelReachedPrerequisite,
             TimeSinceCurrentMatchGameLevelFirstPlayedPrerequisite, MatchTokenColoursPrerequisite>();
    container.Single<LevelLibrary>();
    container.Single<LevelConfigurationDataProvider>();
    container.Single<MatchThreeAvailabilityService>();
    container.Single<MatchThreeLevelsManager>().As<ILevelMenu>();
    container.Single<TokenWhitelistSystem>();
    container.Single<BoardLockingSystem>();
    container.Single<MatchGameControllerProvider>();
    container.Single<PreGameBoostStateProvider>();
    container.Single<PreGameBoostsManager>().As<IAdRewardReceiver>();
    container.Single<SilentLevelCompleteRewardData>();
    container.Single<MatchCompleteEventRewardProvider>();
    // Bound with the program, though its user, AutoPlayController, is made for each match and
    // keeps a copy. Left alone, the setting is off.
    BindRecord<AutoPlayController::Settings>(container, "Settings/AutoPlay");
}

void BindUncountedMatch(Container& container) {
    container.Single<SceneRemoteSettingsDataProvider>().As<ISceneRemoteSettingsDataProvider>();
    BindBoard(container);
    BindIdleHints(container);
    container.Single<HeroModeSettings>([](Container&) {
        // The container gets its own copy of the record, which the hero mode code then takes by
        // reference.
        return std::make_unique<HeroModeSettings>(*Resources::Record<HeroModeSettings>("Settings/HeroMode"));
    });
    container.Single<MatchGameController>();
}

// Adds to the uncounted match all that gives a level consequences. LevelWinAccount works out the
// win, and the others book it or tell of it.
void BindMatchGame(Container& container) {
    // Boards ask for it as soon as they are bound.
    container.Single<MatchLevelDifficultyBreakerProvider>();
    BindUncountedMatch(container);
    container.Single<MatchDifficultyProvider>();
    container.Single<RewardsLoader>([](Container&) {
        return std::make_unique<RewardsLoader>(*Resources::Record<RewardsLoader>(RewardsLoader::k_rewardsFilePath));
    });
    container.Single<LevelWinAccount>();
    container.Single<MatchCompleteRewardTracker>();
    // This and the others with AtStart do their work without being asked for. EventRewardsAward,
    // for one, subscribes in its constructor, so it would miss the win if it were made only on
    // demand.
    container.Single<AutoPlayController>().AtStart();
    container.Single<SilentLevelCompleteRewardController>().AtStart();
    // The star is shown before the coins.
    container.Single<StarAward>().AtStart();
    container.Single<MatchResults>().AtStart();
    container.Single<EventRewardsAward>().AtStart();
    // Tells everybody of the win, and what it has brought.
    container.Single<MatchThreeProgressListener>().AtStart();
}

}  // namespace Velmora::MatchThree
