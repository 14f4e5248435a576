/*
 * Checks that a device which passes to another account and back shows each player his own
 * progress. Change raises the signals around the switch and swaps the saved record between them,
 * then waits until the game has brought the player home again. The level index serves as the mark
 * by which the two players are told apart.
 */
#include "backend/client/game_manager_service.h"
#include "core/persistence/player_state/player_state_record.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "economy/player/player.h"
#include "engine/base/log.h"
#include "played_game.h"
#include "services/consent/gdpr_service.h"

namespace Velmora {
namespace {

// Somebody at home, whose device then belongs to another account.
struct ChangedPlayer : PlayedGame {
    // Asks for the current player's model at each call, so after a change it reads the new
    // player's level.
    int& Level() {
        return project.Get<GameDataModelProvider>()
            .GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>()
            .CurrentLevelIndex;
    }
    // What the backend's client does, with the save that the other one has; none for somebody new.
    void Change(std::optional<PlayerStateData> save) {
        auto& root = project.Get<GameManagerService>();
        PlayerStateRecord& record = *project.Get<PlayerStateController>().Record();
        root.OnSwitchingPlayer.Raise();
        record.Delete();
        if (save) record.Write(*save, record.NextNumber());
        root.OnSwitchedPlayer.Raise(true);
        // The old world must be left first. Waiting only for the second condition would succeed at
        // once, as the player is still standing there.
        EXPECT_TRUE(PlayUntil([] { return !IsIn("WorldBuilderScene"); }));
        EXPECT_TRUE(PlayUntil([] { return IsIn("WorldBuilderScene"); }));
        Wait(2);
    }
};

TEST_F(ChangedPlayer, ComesHomeToWhatIsHis) {
    const engine::LogCapture log;
    project.Get<GdprService>().SetConsent("terms-of-service", ConsentType::Given);
    project.Get<Core::Initialisation::InitialisationController>().StartWithScene("Scenes/WorldBuilderScene");
    engine::Scenes::Load("Scenes/LauncherScene");
    ASSERT_TRUE(PlayUntil([] { return IsIn("WorldBuilderScene"); }));
    auto& controller = project.Get<PlayerStateController>();
    Level() = 7;
    project.Get<PlayerProvider>().Player().RequestWriteProgressSaveDataToExternal("Test", true, true, false);
    // A copy, since Change deletes the record that it comes from.
    const PlayerStateData first = *controller.Record()->Current().data;

    Change(std::nullopt);
    EXPECT_EQ(Level(), 1) << "the other one begins anew";
    EXPECT_TRUE(controller.CanSave());
    Change(first);
    EXPECT_EQ(Level(), 7);
}

}  // namespace
}  // namespace Velmora
