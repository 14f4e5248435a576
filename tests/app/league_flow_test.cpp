/*
 * Follows a player at the end of the match-three levels through the league that opens for him: the
 * invitation, a league level, the score, the prize and the pause until the next one. Time is moved
 * by shifting the synced clock to just before or after a league's dates, and the stage that is
 * reached is read from the icon's plate and from the state that the league popup reports to
 * analytics. Since other popups may come first, the helpers press the back key until the wanted
 * one appears.
 */
#include <set>

#include "analytics/navigation_context.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/scenes/transition_service.h"
#include "economy/player/player_models.h"
#include "economy/ui/gifts/gift_award_controller.h"
#include "economy/ui/refills/lives_popup.h"
#include "events/league/leader_board_entry_view.h"
#include "events/league/zeve_popup.h"
#include "events/league/zeve_small_popups.h"
#include "events/season/popups/season_pass_popup.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "match3/flow/level_select_popup.h"
#include "match3/game/match_three_session_model.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/levels/match_three_availability_service.h"
#include "played_game.h"
#include "services/cross_promotion/cross_promo_flow_controller.h"
#include "ui/text/text_input_utils.h"
#include "world/ui/level_popup_launcher.h"
#include "world/ui/world_builder_hud.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;

// A player who has won all levels, while a league is on.
struct LeagueFlow : PlayedGame {
    // Both the last level and the end of the content are recorded before the clock moves to one
    // hour after the next league's start. Coming home then loads the world again under these
    // conditions, and closing everything leaves the tests with a free screen.
    void SetUp() override {
        StartAtHome();
        auto& progress =
            project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
        progress.CurrentLevelIndex = project.Get<MatchThree::MatchThreeAvailabilityService>().GetLastLevelAvailable();
        progress.EndOfContentReached = true;
        GoTo(*Leagues().GetStartDateOfNextEvent() + 1h);
        ComeHome();
        ASSERT_TRUE(CloseEverything());
    }
    EoCLeagueController& Leagues() { return project.Get<EoCLeagueController>(); }
    void GoTo(const DateTime& time) {
        auto& clock = project.Get<ServerSyncedTimeService>();
        // Shifts the offset by what is missing. With an offset of one hour, a clock at 10:00 and a
        // goal of 12:00, the offset becomes three hours.
        clock.SetOffset(clock.Offset() + (time - clock.UtcNow()));
    }
    void ComeHome() {
        project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
        // The condition never comes true, so this simply plays for four seconds. Other calls of
        // this kind below do the same.
        PlayUntil([] { return false; }, 4);
    }
    template <class Popup>
    Popup* WaitFor() {
        if (!PlayUntil([] { return FindInScenes<Popup>() != nullptr; }, 20)) return nullptr;
        PlayUntil([] { return false; }, 1);
        // Looked up again after the extra second, so a popup that has closed meanwhile gives null
        // and no dangling pointer.
        return FindInScenes<Popup>();
    }
    // Somebody who has seen it all before.
    bool HurryUntil(const std::function<bool()>& isReached) {
        int frame = 0;
        return PlayUntil([&] {
            // Asked before the key is pressed, so the popup that is waited for isn't sent away by
            // the same call. Pressing only at each twentieth frame leaves the popups in between
            // some time to open and close.
            if (isReached()) return true;
            if (++frame % 20 == 0) PressEscape();
            return false;
        });
    }
    static const TransientIcon* Icon() {
        return engine::Scenes::Active().GetContainer().Get<TransientIconManager>().FindIcon("LeagueOfMastery");
    }
    static std::string Plate() {
        const TransientIcon* icon = Icon();
        return icon ? icon->GetObject().FindChild("Plate/Text")->Get<engine::Label>()->Text() : "no icon";
    }
    // Other events may have something to say first.
    std::string State() {
        // The result isn't needed here: if the popup never came, WaitFor finds none either and the
        // answer is "no popup".
        HurryUntil([] { return FindInScenes<ZeVEPopup>() != nullptr; });
        const auto* popup = WaitFor<ZeVEPopup>();
        return popup ? *popup->GetAnalyticsProperties().Find("state") : "no popup";
    }
};

TEST_F(LeagueFlow, LeadsFromTheLastLevelToThePrize) {
    EXPECT_EQ(Plate(), "Join in");
    engine::Scenes::Active().GetContainer().Get<LevelPopupLauncher>().LaunchComingSoonPopup();
    auto* news = WaitFor<ZeVEEndOfMatchContentPopup>();
    ASSERT_TRUE(news);
    news->OnGoToZeVEEventButtonPressed();
    ASSERT_EQ(State(), "ActiveLeague");
    FindInScenes<ZeVEPopup>()->OnPlayZeVELevelPressed();
    auto* level = WaitFor<MatchThree::LevelSelectPopup>();
    ASSERT_TRUE(level);
    level->PlayButtonPressed();
    // Besides the scene there must be a game that takes input, since the lines below read its
    // state.
    ASSERT_TRUE(PlayUntil([this] { return IsIn("MatchGameScene") && Game() && Game()->InputEnabled; }));
    const LevelRequest& played = project.Get<MatchThree::LevelConfigurationDataProvider>().Request();
    EXPECT_EQ(Game()->StateModel()->MovesRemaining(), played.moves);
    EXPECT_EQ(project.Get<Core::Context::KZRContextListener>().GetCurrentSnapshot(), "match_game/1");
    std::vector<MatchThree::MatchThreeSessionModel> told;
    project.Get<engine::SignalBus>().Subscribe<MatchThree::Match3AccountSignal>(
        this, [&told](const auto& signal) { told.push_back(signal.Session); });
    Game()->ForceLevelWin();
    ASSERT_TRUE(HurryUntil([] { return IsIn("WorldBuilderScene"); }));
    // The handler writes into the local vector, so it is taken off before that vector goes.
    project.Get<engine::SignalBus>().Unsubscribe<MatchThree::Match3AccountSignal>(this);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].LevelId, 1) << "it is the Cup's first, wherever it stands in the story";
    EXPECT_EQ(told[0].Mode, "eoc_league");
    // The win also moves the season on, and its popup comes up at home instead of the league's. It
    // is closed, and the league is opened through its icon.
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<SeasonPassPopup>() != nullptr; }, 10));
    ASSERT_TRUE(CloseEverything());
    Tap(*Icon()->GetObject().FindChild("Button"));
    EXPECT_EQ(State(), "ActiveLeague") << "a new tier of the season has taken its place until now";
    EXPECT_EQ(Leagues().GetCurrentLeague()->Leaderboard().PlayerScore(), 1);
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(Plate(), "1");

    // It ends while he looks at it, and again while he is away.
    GoTo(Leagues().GetCurrentLeague()->Leaderboard().EndDate() - 5s);
    Tap(*Icon()->GetObject().FindChild("Button"));
    EXPECT_EQ(State(), "ActiveLeague");
    // Eight seconds from five before the end lead three seconds past it, with the popup open all
    // the while. It has to change its state by itself.
    PlayUntil([] { return false; }, 8);
    EXPECT_EQ(State(), "ClaimReward");
    // The prize isn't lost by leaving without it: the popup offers it again at the next visit.
    ComeHome();
    ASSERT_EQ(State(), "ClaimReward");
    const int coins =
        project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity(ItemBankTypes::k_coin).value();
    FindInScenes<ZeVEPopup>()->OnBackButtonPressed();
    // The back button claims the prize too, and the coins are in the inventory at once, before the
    // gift is shown.
    EXPECT_GT(project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity(ItemBankTypes::k_coin), coins);
    ASSERT_TRUE(WaitFor<GiftAwardController>());
    ASSERT_TRUE(HurryUntil([] { return FindInScenes<ZeVEPopup>() != nullptr; }));
    EXPECT_EQ(State(), "ComingSoon");
    // The same crossing in the other direction: three seconds after the start the open popup has
    // to show the new league.
    GoTo(*Leagues().GetStartDateOfNextEvent() - 5s);
    PlayUntil([] { return false; }, 8);
    EXPECT_EQ(State(), "ActiveLeague");
    ASSERT_TRUE(CloseEverything());
    ComeHome();
    // The player hasn't joined this league, and its popup doesn't open by itself.
    EXPECT_FALSE(FindInScenes<ZeVEPopup>());
}

// Who takes part is one touch from his next level, with all his boosts; nobody is invited to what he is in.
TEST_F(LeagueFlow, LeadsOnFromTheBigButton) {
    const auto press = [this] {
        Press(engine::Scenes::Active()
                  .GetContainer()
                  .Get<WorldBuilderUIController>()
                  .Hud()
                  ->NextLevelButton()
                  ->GetObject());
    };
    // The first press finds a player who hasn't joined, so it brings the invitation. The
    // invitation alone must not enter him into the league.
    press();
    ASSERT_TRUE(WaitFor<ZeVEEndOfMatchContentPopup>());
    EXPECT_FALSE(Leagues().GetCurrentLeague()->IsPlayerPresent()) << "he has only been asked";
    EXPECT_TRUE(engine::Scenes::Active().GetContainer().Get<CrossPromoFlowController>().CanPlayM3());
    ASSERT_TRUE(CloseEverything());
    // Joins without the popup, so that the same button now has to lead straight to the choice of
    // boosts.
    ASSERT_TRUE(project.Get<ZeVEEventController>().IsJoinedOrTryJoinCurrentLeague());
    press();
    auto* level = WaitFor<MatchThree::LevelSelectPopup>();
    ASSERT_TRUE(level);
    level->PlayButtonPressed();
    ASSERT_TRUE(PlayUntil([this] { return IsIn("MatchGameScene") && Game() && Game()->InputEnabled; }));
    // The scene alone wouldn't tell which sort of level was asked for, so the request is compared.
    EXPECT_EQ(project.Get<MatchThree::LevelConfigurationDataProvider>().Request().kind,
              LevelKind::ZuvodoReZozovuRazevirure);
}

TEST_F(LeagueFlow, InvitesNobodyWhileItIsClosed) {
    // A minute after the end falls into the pause between two leagues, where the launcher must
    // show what is coming and not invite.
    GoTo(Leagues().GetCurrentLeague()->Leaderboard().EndDate() + 1min);
    engine::Scenes::Active().GetContainer().Get<LevelPopupLauncher>().LaunchComingSoonPopup();
    EXPECT_EQ(State(), "ComingSoon");
}

TEST_F(LeagueFlow, IconSeesTheEndOfACupThatThePlayerLeftOut) {
    EXPECT_EQ(Plate(), "Join in");
    // One second before the end and three seconds of play put the clock two seconds into the
    // pause. An hour's pause then has 59 minutes and 58 seconds left.
    GoTo(Leagues().GetCurrentLeague()->Leaderboard().EndDate() - 1s);
    Wait(3);
    EXPECT_THAT(Plate(), testing::StartsWith("59m")) << "until the next one";
}

// What testers switch on; there is no backend here that could be out of reach.
TEST_F(LeagueFlow, ShowsThePlayerAloneWithoutAConnection) {
    auto& profile = project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<PlayerProfileDataModel>();
    profile.PlayerName = UI::TextInputUtils::WrapInNoRichText("Vadi");
    for (const bool isOffline : {false, true}) {
        ZeVEPopup::DebugNoInternet = isOffline;
        Tap(*Icon()->GetObject().FindChild("Button"));
        auto* board = WaitFor<ZeVEPopup>();
        // Switched off before the ASSERT, which may leave the test. The flag is static and would
        // otherwise stay on for the tests that follow.
        ZeVEPopup::DebugNoInternet = false;
        ASSERT_TRUE(board);
        const engine::Object& news = *board->GetObject().FindNearest("NoInternet");
        EXPECT_EQ(news.IsActive(), isOffline);
        std::set<std::string> names;
        for (const auto* row : board->GetObject().GetAll<LeaderBoardEntryView>(false))
            names.insert(row->GetObject().FindChild("Name")->Get<engine::Label>()->Text());
        EXPECT_TRUE(names.contains("You")) << "he has only confirmed the name that the story gave him";
        // Equal names fall together in the set, so a size of 1 means that no row but the player's
        // own is there. That must hold offline and must not hold online.
        EXPECT_EQ(names.size() == 1, isOffline);
        ASSERT_TRUE(CloseEverything());
    }
}

TEST_F(LeagueFlow, TakesBackWhoHasNoHearts) {
    PlayerInventory& inventory = project.Get<PlayerProvider>().Player().Inventory();
    ASSERT_TRUE(
        inventory.TryExchange({{ItemBankTypes::k_lives, *inventory.TryGetItemQuantity(ItemBankTypes::k_lives)}}, {}));
    Tap(*Icon()->GetObject().FindChild("Button"));
    auto* board = WaitFor<ZeVEPopup>();
    ASSERT_TRUE(board);
    board->OnPlayZeVELevelPressed();
    auto* hearts = WaitFor<LivesPopup>();
    ASSERT_TRUE(hearts);
    // The league makes room for the hearts, and closing them has to bring it back without another
    // tap on the icon.
    EXPECT_FALSE(FindInScenes<ZeVEPopup>());
    hearts->OnCloseButtonPressed();
    EXPECT_TRUE(WaitFor<ZeVEPopup>());
}

}  // namespace
}  // namespace Velmora
