/*
 * Plays the linking of a player to a social account from the title and from home, through the real
 * popups, against a backend that lives in memory. FakeNet answers the requests and can be down,
 * refuse chosen requests or lose their answers; Accounts starts the game on top of it and offers
 * the steps a player takes. Most tests set up Anna, who is known elsewhere, sign in as her and
 * then compare the game's player, level and coins with the backend's records. Popups need frames
 * to come and go, so each step waits for the next one.
 */
#include "../backend/fake_players.h"
#include "app/scenes/social_login_scene_controller.h"
#include "backend/client/game_manager_service.h"
#include "backend/transport/connectivity_service.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "economy/player/player.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "economy/ui/gifts/gift_award_controller.h"
#include "engine/base/log.h"
#include "engine/ui/text_input.h"
#include "played_game.h"
#include "services/accounts/linking/account_button.h"
#include "services/accounts/linking/confirm_disconnect_popup.h"
#include "services/accounts/linking/linked_account_conflict_resolution_popup.h"
#include "services/accounts/linking/overwrite_local_data_popup.h"
#include "services/accounts/linking/sign_in_news_popup.h"
#include "services/accounts/reward/social_log_in_reward_controller.h"
#include "services/accounts/sign_in/practice_sign_in.h"
#include "ui/popups/no_internet_connection_popup.h"
#include "world/tutorials/ftue_utils.h"

namespace Velmora {
namespace {

// Players who are known elsewhere, before the game starts.
struct FakeNet {
    // The settings file, the environment and the request provider belong to the whole process, so
    // they are in place before the game is built and are put back by the destructor.
    FakeNet() {
        engine::Files::Write(settings, R"({"domain": "example.test"})");
        setenv("GAME_BACKEND", settings.c_str(), 1);
        Routes::SetBaseEnvironment("example.test");
        HttpRequestService::SetProvider(backend);
        backend->answer = [this](const HttpRequestTemplate& request) {
            // A status of 0 stands for no answer at all, unlike the 503 below, which is an answer
            // that refuses.
            if (isDown) return FakeBackend::Reply{.status = 0};
            // Method and path together, such as "DELETE /players/anna", which is what the
            // beginning in failing is compared with. An empty one would match everything and is
            // therefore ruled out first.
            const std::string asked = request.Method + " " + engine::Uri::Parse(request.Url).path;
            const bool fails = !failing.empty() && asked.starts_with(failing);
            if (fails && !losesAnswers) return FakeBackend::Reply{.status = 503};
            // The request is carried out before its answer is thrown away, so with losesAnswers
            // the records have changed although the game hears nothing.
            const FakeBackend::Reply reply = Ask(players, request);
            return fails ? FakeBackend::Reply{.status = 0} : reply;
        };
    }
    ~FakeNet() {
        HttpRequestService::SetProvider(nullptr);
        Routes::SetBaseEnvironment("");
        unsetenv("GAME_BACKEND");
        std::filesystem::remove(settings);
    }

    // The process ID keeps test processes that run side by side from sharing one file.
    const engine::Path settings =
        engine::Path(testing::TempDir()) / ("accounts_" + std::to_string(::getpid()) + ".json");
    const std::shared_ptr<FakeBackend> backend = std::make_shared<FakeBackend>();
    // Members are built before the constructor's body runs, so the environment is set right here,
    // before the domain is read from it.
    StubPlayers players{(Routes::SetBaseEnvironment("example.test"), Routes::HttpDomain())};
    bool isDown = false;
    std::string failing;        // requests that begin like this are answered 503
    bool losesAnswers = false;  // they are carried out, but nobody hears of it
};

// Somebody on the title, with a backend behind him.
struct Accounts : FakeNet, PlayedGame {
    // FakeNet is the first base, so the backend answers before PlayedGame builds the game, and
    // goes away only after the game has.
    Accounts() {
        engine::Log::SetPrintedLevel(engine::LogLevel::Error);
        // Connection, consent and title are settled before the launcher scene is loaded, so that
        // the start leads to the title without a question.
        project.Get<ConnectivityService>().ConnectivityOverrideState = ConnectivityOverrideStates::OverrideToConnected;
        project.Get<GdprService>().SetConsent("terms-of-service", ConsentType::Given);
        project.Get<Core::Initialisation::InitialisationController>().SetHasTitle(true);
        engine::Scenes::Load("Scenes/LauncherScene");
        EXPECT_TRUE(PlayUntil([] { return IsIn("SocialLoginScene"); }));
        EXPECT_TRUE(PlayUntil([this] { return Social().IsSocialLinkAvailable(SocialNetwork::Facebook); }));
        // Read only once linking is available. The tests look up this device's player in the
        // backend's records by it.
        me = project.Get<GameManagerService>().Id();
    }

    GMSocialService& Social() { return *project.Get<GameManagerService>().SocialService; }
    // Asks for the current player's model each time, so after a change of player it gives the
    // level of the new one.
    int Level() {
        return project.Get<GameDataModelProvider>()
            .GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>()
            .CurrentLevelIndex;
    }
    int Coins() { return project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity("Coin").value_or(0); }
    // Only for the title scene, as the button is looked up there.
    AccountButton& SignInButton() { return *Title().GetObject().FindChild("Menu/SignIn")->Get<AccountButton>(); }
    SocialLoginSceneController& Title() { return *FindInScenes<SocialLoginSceneController>(); }

    // Anna has come to level 9 on another device.
    void LetAnnaPlayElsewhere() {
        // The account name matches what signing in as "anna" leads to. Her 77 coins and level 9
        // differ from what this device has, so a test can tell whose progress is in use.
        players.players["anna"] = {
            {"id", "anna"},
            {"device-id", "tablet"},
            {"device-secret", "secret"},
            {"inventory", {{"version", 3}, {"items", {{{"item-id", "Coin"}, {"quantity", 77}}}}}},
            {"social", {{"facebook", "practice anna"}}},
            {"consents", engine::JsonValue::object()},
            {"etag", "annas"},
            {"last_modified", "2026-01-01T00:00:00Z"}};
        PlayerDataObj save;
        // Written with the game's own serializer and the current save version, so the game can
        // read it like any save from another device.
        save.m_deviceID = "tablet";
        save.m_version = PlayerStateSaveVersionUtils::k_currentSaveVersion;
        save.m_typesDictionary["Velmora.MatchThreeLevelsProgressModel"] = {{"CurrentLevelIndex", 9}};
        players.players["anna"]["state"] = engine::ParseJson(Json::Serialize(save), "anna's save");
    }

    // He has won some levels on this device, too.
    void PlayHere() {
        // Level 3 and a requested save make this a progress that could be lost. Without it nobody
        // is asked which one to keep.
        auto& models = project.Get<GameDataModelProvider>();
        models.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>().CurrentLevelIndex = 3;
        models.RequestWriteProgressSaveDataToExternal("test", true);
    }

    // None when it never comes.
    template <class Popup>
    Popup* Await() {
        // Looked up anew in each frame, and taken only when it is active, takes input and isn't
        // closing. Otherwise a press could reach a popup that is still coming or already going.
        Popup* popup = nullptr;
        PlayUntil([&] {
            popup = FindInScenes<Popup>();
            return popup && popup->GetObject().IsActive() && popup->IsInteractive() && !popup->IsDismissing();
        });
        // The condition never holds, so this simply plays another half second.
        PlayUntil([] { return false; }, 0.5);
        return popup;
    }
    void Type(AbstractPopupController& popup, const std::string& text) {
        popup.GetObject().GetInChildren<engine::TextInput>()->SetText(text);
    }
    void SignInAs(const std::string& name) {
        // Returns as soon as the name is sent. The linking goes on in the frames after that, so
        // the caller has to wait for the popup it expects.
        SignInButton().OnPressed();
        auto* popup = Await<PracticeSignInPopup>();
        ASSERT_TRUE(popup);
        Type(*popup, name);
        popup->OnSignInPressed();
    }
    void Choose(RelinkingResult choice, bool isSure = true) {
        // Either choice loses one progress, so both lead to a second popup that wants a word typed
        // in. Without isSure that one is cancelled, and the first question comes back.
        auto* question = Await<LinkedAccountConflictResolutionPopup>();
        ASSERT_TRUE(question);
        if (choice == RelinkingResult::RemoteStateChosen) question->PrimaryButtonCallback();
        else question->SecondaryButtonCallback();
        auto* check = Await<OverwriteLocalDataPopup>();
        ASSERT_TRUE(check);
        if (!isSure) return check->CancelButtonCallback();
        Type(*check, "GoodBye");
        check->ConfirmButtonCallback();
    }
    // Somebody who has a home already.
    void PassOpening() {
        // Marks the opening tutorials as done and sets level 5, so that the game doesn't begin
        // with them.
        auto& tutorials = project.Get<TutorialProgressDataStore>();
        for (const char* id :
             {FTUEUtils::k_introTutorial, FTUEUtils::k_firstDialogueTutorial, FTUEUtils::k_homeTutorial})
            tutorials.GetTutorialProgressModel().MarkTutorialComplete(id);
        tutorials.Save();
        project.Get<GameDataModelProvider>()
            .GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>()
            .CurrentLevelIndex = 5;
    }
    // What the last popup says, which is closed then.
    std::string News() {
        auto* popup = Await<SignInNewsPopup>();
        if (!popup) return "nothing";
        const std::string title = popup->GetObject().FindChild("Panel/Ribbon/Title")->Get<engine::Label>()->Text();
        popup->PrimaryButtonCallback();
        // Waits until the popup is gone, so that a later call can't read the same one again. When
        // none comes the result is "nothing", which fails a comparison with a readable message.
        PlayUntil([] { return FindInScenes<SignInNewsPopup>() == nullptr; });
        return title;
    }
    void PressPlay() {
        Title().Launch();
        // A new player may be sent to a level and an older one to his home, so both scenes count.
        ASSERT_TRUE(PlayUntil([] { return IsIn("WorldBuilderScene") || IsIn("MatchGameScene"); }));
    }

    const engine::LogCapture log;
    std::string me;
};

TEST_F(Accounts, AFreeAccountIsLinkedAndRemembered) {
    SignInAs("bert");
    EXPECT_EQ(News(), "Done!");
    EXPECT_EQ(players.players[me]["social"]["facebook"], "practice bert");
    // The button is hidden while an account is linked.
    EXPECT_FALSE(Title().GetObject().FindChild("Menu/SignIn")->IsActive());
    PressPlay();
    EXPECT_TRUE(project.Get<PlayerStateController>().Cloud().CanStartSocialLinking()) << "progress is sent again";
}

TEST_F(Accounts, APlayerWhoDisconnectsCanConnectAgain) {
    SignInAs("bert");
    EXPECT_EQ(News(), "Done!");
    std::vector<std::string> ends;
    // Each way out writes its own word into the list, so the list shows both that every attempt
    // ended and in which order.
    const auto disconnect = [&](bool isSure) {
        const auto end = [&ends](const char* how) { return [&ends, how] { ends.emplace_back(how); }; };
        project.Get<SocialLinkingFlow>().UnlinkFromFacebook({end("complete"), end("failed"), end("cancelled")});
        auto* question = Await<ConfirmDisconnectPopup>();
        ASSERT_TRUE(question);
        if (isSure) question->PrimaryButtonCallback();
        else question->OnCloseButtonPressed();
    };
    disconnect(false);
    // The player confirms, but the backend is out of reach, so the link has to stay on his record
    // until the third attempt.
    isDown = true;
    disconnect(true);
    EXPECT_EQ(News(), "That didn’t work");
    EXPECT_EQ(players.players[me]["social"]["facebook"], "practice bert");
    isDown = false;
    disconnect(true);
    EXPECT_TRUE(PlayUntil([&] { return ends.size() == 3; }));
    EXPECT_EQ(ends, (std::vector<std::string>{"cancelled", "failed", "complete"}));
    EXPECT_TRUE(players.players[me]["social"].empty());

    auto& state = project.Get<ConnectivityService>().ConnectivityOverrideState;
    // Without a connection the button leads to a message instead of the sign-in, and works again
    // once the connection is back.
    state = ConnectivityOverrideStates::OverrideToUnconnected;
    SignInButton().OnPressed();
    auto* news = Await<NoInternetConnectionPopup>();
    ASSERT_TRUE(news);
    news->PrimaryButtonCallback();
    state = ConnectivityOverrideStates::OverrideToConnected;
    SignInAs("bert");
    EXPECT_EQ(News(), "Done!");
}

// He has done nothing here that he could miss, so nobody asks him to say goodbye to it.
TEST_F(Accounts, ANewDeviceGoesOnWithTheProgressOfTheAccount) {
    LetAnnaPlayElsewhere();
    // An entry of 0 hearts differs from having no entry: the lives have to come over as empty, and
    // one has to grow back in the 1900 seconds below.
    players.players["anna"]["inventory"]["items"].push_back({{"item-id", "Heart"}, {"quantity", 0}});
    SignInAs("anna");
    EXPECT_EQ(News(), "Done!");
    EXPECT_EQ(project.Get<GameManagerService>().Id(), "anna");
    EXPECT_EQ(Level(), 9);
    auto& hearts = project.Get<PlayerLivesController>();
    EXPECT_EQ(hearts.GetResourcesState(), PlayerLivesController::ResourceMode::Empty);
    hearts.RestartWaiting();
    engine::Time::Advance(1900);
    Wait(0.1);
    EXPECT_EQ(hearts.TryGetItemQuantityForResource(), 1);
}

// Two devices sign in before anything was played: the second joins the first, and doesn't take the account from it.
TEST_F(Accounts, ANewDeviceJoinsAPlayerWhoHasDoneNothingEither) {
    LetAnnaPlayElsewhere();
    // Leaves a player that exists and owns the account but has never saved anything.
    for (const char* what : {"state", "etag", "last_modified"}) players.players["anna"].erase(what);
    players.players["anna"]["inventory"] = {{"version", 0}, {"items", engine::JsonValue::array()}};
    const int coins = Coins();
    SignInAs("anna");
    EXPECT_EQ(News(), "Done!");
    EXPECT_EQ(project.Get<GameManagerService>().Id(), "anna");
    EXPECT_EQ(players.players["anna"]["social"]["facebook"], "practice anna");
    // The joined player has no inventory, so the coins this device began with stay.
    EXPECT_EQ(Coins(), coins);
    PressPlay();
    PlayHere();
    // Progress made after joining has to reach Anna's record, which shows that saving goes to the
    // new player.
    EXPECT_TRUE(PlayUntil([this] { return players.players["anna"].contains("state"); }));
}

TEST_F(Accounts, AnEmptyProgressOfTheAccountIsNotOffered) {
    LetAnnaPlayElsewhere();
    // Here the save exists but has nothing in it. As this device has progress, the account moves
    // to its player without a question.
    players.players["anna"]["state"] = engine::JsonValue::object();
    PlayHere();
    SignInAs("anna");
    EXPECT_EQ(News(), "Done!");
    EXPECT_EQ(project.Get<GameManagerService>().Id(), me);
    EXPECT_EQ(players.players[me]["social"]["facebook"], "practice anna");
    EXPECT_EQ(Level(), 3);
}

TEST_F(Accounts, ThePlayerGoesOnWithTheProgressOfHisAccount) {
    LetAnnaPlayElsewhere();
    PlayHere();
    SignInAs("anna");
    // Cancelling the second popup brings the first question back, so the next line can answer it
    // again.
    Choose(RelinkingResult::RemoteStateChosen, false);
    Choose(RelinkingResult::RemoteStateChosen);
    EXPECT_EQ(News(), "Done!");
    EXPECT_TRUE(IsIn("SocialLoginScene"));
    EXPECT_EQ(project.Get<GameManagerService>().Id(), "anna");
    EXPECT_EQ(Level(), 9);
    EXPECT_EQ(Coins(), 77);
    // Entering the game must not bring the old progress back.
    PressPlay();
    EXPECT_EQ(Level(), 9);
}

TEST_F(Accounts, ThePlayerKeepsThisDevicesProgressForHisAccount) {
    LetAnnaPlayElsewhere();
    PlayHere();
    const int coins = Coins();
    SignInAs("anna");
    Choose(RelinkingResult::LocalStateChosen);
    EXPECT_EQ(News(), "Done!");
    EXPECT_EQ(project.Get<GameManagerService>().Id(), me);
    EXPECT_EQ(players.players[me]["social"]["facebook"], "practice anna");
    // An account belongs to one player at a time, so linking it here takes it from Anna.
    EXPECT_TRUE(players.players["anna"]["social"].empty());
    EXPECT_EQ(Level(), 3);
    EXPECT_EQ(Coins(), coins);
}

TEST_F(Accounts, APlayerIsRewardedOnceForHisAccountHoweverFarHeHasCome) {
    PassOpening();
    // Level 2 after the opening, so the reward can't depend on how far he has come.
    project.Get<GameDataModelProvider>().GetForCurrentPlayer<MatchThreeLevelsProgressModel>()->CurrentLevelIndex = 2;
    SignInAs("bert");
    EXPECT_EQ(News(), "Done!");
    PressPlay();
    int frame = 0, coins = 0;
    ASSERT_TRUE(PlayUntil([&] {
        // Other gifts come before it.
        if (++frame % 60 == 0) PressEscape();
        if (FindInScenes<SignInNewsPopup>()) return true;
        // Noted in each frame until the reward's popup is there, so it holds the coins just before
        // it, with other gifts already counted.
        coins = Coins();
        return false;
    }));
    EXPECT_TRUE(CloseEverything());
    EXPECT_EQ(Coins(), coins + 100);
    // Belongs to the scene, so it can only be fetched after the game has gone home.
    auto& rewards = engine::Scenes::Active().GetContainer().Get<SocialLogInRewardController>();
    EXPECT_FALSE(rewards.ShouldGiveRewards(false));
    EXPECT_FALSE(rewards.ShouldGiveRewards(true));
    EXPECT_EQ(project.Get<SocialLinkingFlow>().CoinReward(), 0) << "nor promised";
}

TEST_F(Accounts, TheGameBeginsAgainWhenItsPlayerChangesAtHome) {
    LetAnnaPlayElsewhere();
    PassOpening();
    PressPlay();
    ASSERT_TRUE(CloseEverything());
    auto& flow = project.Get<SocialLinkingFlow>();
    flow.Setup(engine::Scenes::Active().GetContainer().Get<PopupManager>(), true).Forget();
    // The scene that waits for this is gone when the game begins again, so the call must not come.
    flow.LinkToFacebook({.onComplete = [] { ADD_FAILURE() << "nobody is there to hear it"; }});
    auto* question = Await<PracticeSignInPopup>();
    ASSERT_TRUE(question);
    Type(*question, "anna");
    question->OnSignInPressed();
    Choose(RelinkingResult::RemoteStateChosen);
    // Waits for the scene to go first, as the next condition would otherwise be met by the one
    // that is still open.
    ASSERT_TRUE(PlayUntil([] { return !IsIn("WorldBuilderScene"); }));
    ASSERT_TRUE(PlayUntil([] { return IsIn("WorldBuilderScene"); })) << "without the title";
    EXPECT_EQ(Level(), 9);
    EXPECT_EQ(Coins(), 77);
    EXPECT_TRUE(project.Get<PlayerStateController>().Cloud().CanStartSocialLinking());
}

constexpr const char* k_nothingHasChanged = "Nothing has changed";
constexpr const char* k_notYetConnected = "your account isn’t connected yet";
constexpr const char* k_connected = "You are connected";
struct SignInTrouble {
    // What one round needs: the choice, the request that fails, a part of the message that is
    // expected, and whether the request is carried out all the same.
    RelinkingResult choice;
    const char* failing;  // ME stands for the player of this device
    const char* told;
    bool losesAnswers = false;
};
class AccountsInTrouble : public Accounts, public testing::WithParamInterface<SignInTrouble> {};

// Whatever fails on the way, the player goes on with a progress that he chose, and what he is told is true.
TEST_P(AccountsInTrouble, EndsWithTrueWords) {
    const SignInTrouble& trouble = GetParam();
    LetAnnaPlayElsewhere();
    PlayHere();
    failing = trouble.failing;
    // The rounds are listed before any player has an ID, so it is put in here: "PUT /players/ME"
    // ends with the real one.
    if (failing.ends_with("ME")) failing.replace(failing.size() - 2, 2, me);
    losesAnswers = trouble.losesAnswers;
    SignInAs("anna");
    // Some failures come before the question and some after it, so whichever popup is first
    // decides whether there is anything to choose.
    PlayUntil([] { return FindInScenes<LinkedAccountConflictResolutionPopup>() || FindInScenes<SignInNewsPopup>(); });
    if (!FindInScenes<SignInNewsPopup>()) Choose(trouble.choice);
    auto* news = Await<SignInNewsPopup>();
    ASSERT_TRUE(news);
    EXPECT_THAT(news->GetObject().FindChild("Panel/Content/Description")->Get<engine::Label>()->Text(),
                testing::HasSubstr(trouble.told));
    news->PrimaryButtonCallback();
    failing.clear();
    // What he chose is finished meanwhile.
    Wait(70);
    const std::string who = project.Get<GameManagerService>().Id();
    // Compares the pointers and not the texts, which works because the rounds below use these same
    // constants. A text written out in a round would break it.
    const bool hasChanged = trouble.told != k_nothingHasChanged;
    // Anna's progress is in use only if something changed and hers was chosen. In every other case
    // the device's player stays.
    EXPECT_EQ(who, hasChanged && trouble.choice == RelinkingResult::RemoteStateChosen ? "anna" : me);
    EXPECT_EQ(Level(), who == me ? 3 : 9);
    // She loses the account only to this device's player. The next line says the same from his
    // side: he has it only if something changed and he stayed.
    EXPECT_EQ(players.players["anna"]["social"].empty(), hasChanged && who == me);
    EXPECT_EQ(players.players[me]["social"].empty(), !hasChanged || who != me);
    EXPECT_EQ(Title().GetObject().FindChild("Menu/SignIn")->IsActive(), !hasChanged);
}
constexpr auto k_mine = RelinkingResult::LocalStateChosen, k_theirs = RelinkingResult::RemoteStateChosen;
// When his own progress is chosen, a failed login or inventory changes nothing, a failed release
// or link is made up for later, and a failed last look does no harm. For hers, a lost answer to
// the session leaves him where he was, though the backend carried it out.
INSTANTIATE_TEST_SUITE_P(Requests, AccountsInTrouble,
                         testing::Values(SignInTrouble{k_mine, "POST /players/login", k_nothingHasChanged},
                                         SignInTrouble{k_mine, "GET /inventory/anna", k_nothingHasChanged},
                                         SignInTrouble{k_mine, "DELETE /players/anna", k_notYetConnected},
                                         SignInTrouble{k_mine, "PUT /players/ME", k_notYetConnected},
                                         SignInTrouble{k_mine, "PUT /players/ME", k_notYetConnected, true},
                                         SignInTrouble{k_mine, "GET /players/ME", k_connected},
                                         SignInTrouble{k_theirs, "PUT /session/anna", k_nothingHasChanged, true},
                                         SignInTrouble{k_theirs, "GET /players/anna/social", k_connected}));

// His first choice can't be carried out yet, and he signs in again. Nothing may happen to either progress while he
// thinks; then his last word counts.
struct AccountsAfterAFailure : Accounts {
    // Ends with the second sign-in under way and the first choice still open. The release of
    // Anna's account keeps failing until the test clears it.
    void SignInAgainAfterAChoiceThatFailed() {
        LetAnnaPlayElsewhere();
        PlayHere();
        failing = "DELETE /players/anna";
        SignInAs("anna");
        Choose(RelinkingResult::LocalStateChosen);
        EXPECT_EQ(News(), "That didn’t work");
        SignInAs("anna");
    }
};

TEST_F(AccountsAfterAFailure, WhoSignsInAgainMayChooseOtherwise) {
    SignInAgainAfterAChoiceThatFailed();
    EXPECT_TRUE(Await<LinkedAccountConflictResolutionPopup>());
    failing.clear();
    // The requests work again, and 70 seconds are enough for an open choice to be finished. It
    // must rest all the same while the question is on the screen.
    Wait(70);
    Choose(RelinkingResult::RemoteStateChosen);
    EXPECT_EQ(News(), "Done!");
    // Gives the first choice time to come back, which would take the account from Anna again.
    Wait(70);
    EXPECT_EQ(project.Get<GameManagerService>().Id(), "anna");
    EXPECT_EQ(Level(), 9);
    EXPECT_EQ(players.players["anna"]["social"]["facebook"], "practice anna");
}

TEST_F(AccountsAfterAFailure, WhoSignsInAgainAndChoosesNothingKeepsToHisFirstChoice) {
    SignInAgainAfterAChoiceThatFailed();
    auto* question = Await<LinkedAccountConflictResolutionPopup>();
    ASSERT_TRUE(question);
    failing.clear();
    Wait(70);
    EXPECT_FALSE(players.players["anna"]["social"].empty()) << "he is still thinking";
    // Closing the question takes back the second sign-in only. The first choice then goes on, and
    // is done after another 70 seconds.
    question->OnCloseButtonPressed();
    EXPECT_EQ(News(), "Cancelled");
    Wait(70);
    EXPECT_EQ(project.Get<GameManagerService>().Id(), me);
    EXPECT_TRUE(players.players["anna"]["social"].empty());
    EXPECT_EQ(players.players[me]["social"]["facebook"], "practice anna");
}

// Each refusal and each change of mind leaves the player where he was, and free to play.
TEST_F(Accounts, WhateverBreaksOffChangesNothing) {
    LetAnnaPlayElsewhere();
    PlayHere();
    auto& practice = project.Get<PracticeSignIn>();
    // A copy of all records, as the backend changes its own while the test runs.
    const engine::JsonValue before = players.players;
    const auto expectNothingChanged = [&](const char* what) {
        SCOPED_TRACE(what);
        EXPECT_EQ(project.Get<GameManagerService>().Id(), me);
        EXPECT_EQ(Level(), 3);
        EXPECT_EQ(players.players["anna"]["social"], before["anna"]["social"]);
        EXPECT_TRUE(players.players[me]["social"].empty());
        EXPECT_TRUE(project.Get<PlayerStateController>().Cloud().CanStartSocialLinking());
        EXPECT_TRUE(Title().GetObject().FindChild("Menu/SignIn")->IsActive());
        // The sign-in has to be undone as well, so the next attempt starts from the beginning.
        EXPECT_FALSE(practice.IsLoggedIn());
    };
    SignInButton().OnPressed();
    Await<PracticeSignInPopup>()->OnCloseButtonPressed();
    EXPECT_EQ(News(), "Cancelled");
    expectNothingChanged("no name");

    SignInAs("anna");
    Await<LinkedAccountConflictResolutionPopup>()->OnCloseButtonPressed();
    EXPECT_EQ(News(), "Cancelled");
    expectNothingChanged("no choice");

    using Answer = PracticeSignInSettings::Answer;
    // A refusal and an answer without a token have to end alike for the player.
    for (const Answer answer : {Answer::Refused, Answer::WithoutToken}) {
        practice.settings.answer = answer;
        SignInAs("anna");
        EXPECT_EQ(News(), "That didn’t work");
        expectNothingChanged("refused by the network");
    }

    practice.settings.answer = Answer::Never;
    SignInButton().OnPressed();
    // The game loses the focus, as it does when a player signs in somewhere else. For ten seconds
    // nothing may be given up; only coming back without an answer counts as cancelled.
    engine::Input::FeedFocus(false);
    EXPECT_FALSE(PlayUntil([] { return FindInScenes<SignInNewsPopup>() != nullptr; }, 10)) << "he is signing in";
    engine::Input::FeedFocus(true);
    EXPECT_EQ(News(), "Cancelled");
    expectNothingChanged("came back without an answer");

    practice.settings.answer = Answer::Usual;
    isDown = true;
    SignInAs("anna");
    EXPECT_EQ(News(), "That didn’t work");
    expectNothingChanged("no backend");
    // After all that went wrong, the game can still be started.
    PressPlay();
}

// The game ends while he thinks, and nothing of it may be left for a scene that is no more.
TEST_F(Accounts, ThePlayerLeavesInTheMiddleOfHisChoice) {
    LetAnnaPlayElsewhere();
    PlayHere();
    SignInAs("anna");
    EXPECT_TRUE(Await<LinkedAccountConflictResolutionPopup>());
    // Raised by hand with the question still open, so the sign-in has to be undone at once,
    // without waiting for an answer or another frame.
    engine::MainLoop::QuittingEvent().Raise();
    EXPECT_FALSE(project.Get<PracticeSignIn>().IsLoggedIn());
}

}  // namespace
}  // namespace Velmora
