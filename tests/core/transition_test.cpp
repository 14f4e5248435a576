/*
 * Drives scene transitions from request to completion and compares the events they raise, in
 * order, with an expected story. The fixture writes two empty scenes to disk, sets up the services
 * a transition uses and turns each event into a line of text. A test starts a transition, plays
 * frames until the service is idle again and then takes the lines heard so far. The covers, the
 * gate that may refuse a scene, the popup that asks the player and failing listeners are each
 * tried on this one path.
 */
#include "core/game_fixture.h"

#include "core/audio/audio_dispatcher.h"
#include "core/audio/middleware_audio_service.h"
#include "core/scenes/transition_service.h"
#include "engine/base/files.h"
#include "engine/base/log.h"

namespace Velmora {
namespace {

using Names = std::vector<std::string>;

// Two empty scenes, and the service as the game has it.
struct Transitions : GameFixture {
    Transitions() {
        for (const char* name : {"Harbour", "Board"}) {
            engine::Files::Write(folder / "Test" / (std::string(name) + ".scene.json"), "{\"objects\": []}");
        }
        // The scene files are written before their folder becomes a resource root, and the loading
        // service is registered before the transition service is created.
        engine::Resources::AddRoot(folder);
        project.Single<EventNotifier>();
        project.Single<MiddlewareAudioService>().As<IAudioService>();
        project.Single<AudioDispatcher>();
        loading = &SceneLoadingService::Create();
        project.Instance(*loading);
        service = &TransitionService::Create();
        project.Get<EventNotifier>().AddListener(this, [this](const EventNotifierArgs& args) {
            if (args.EventID != "OnSceneChanged") return;
            // On the first change there is no old scene name, so the line begins with " -> ".
            heard.push_back(std::any_cast<std::string>(*args.Parameters.Find("OldScene")) + " -> " +
                            std::any_cast<std::string>(*args.Parameters.Find("NewScene")));
        });
        service->FadeInCompleteEvent.Add(this,
                                         [this](const std::string& scene) { heard.push_back("covered for " + scene); });
        service->TransitionRevealBeginning.Add(
            this, [this](const std::string& scene) { heard.push_back("revealing " + scene); });
        service->TransitionCompleteEvent.Add(
            this, [this](const std::string& scene) { heard.push_back("complete " + scene); });
        Play(0.1);
    }
    // Loads read their files on another thread.
    void PlayUntilIdle() {
        // Each pass plays one frame and then lets the workers finish, so the outcome does not hang
        // on how fast files are read. The limit of 2000 frames turns a transition that is stuck
        // into a failed expectation instead of an endless loop.
        for (int i = 0; i < 2000 && !service->IsAvailableToStartTransition(); ++i) {
            Play(k_frame);
            engine::WorkerPool::WaitUntilIdle();
        }
        EXPECT_TRUE(service->IsAvailableToStartTransition());
    }
    // Taking the lines also empties the list, so each expectation covers what happened since the
    // previous call.
    Names Heard() { return std::exchange(heard, {}); }

    engine::Ref<SceneLoadingService> loading;
    engine::Ref<TransitionService> service;
    Names heard;
};

TEST_F(Transitions, EveryCoverTellsTheSameStory) {
    std::string from;
    for (const TransitionType type : {TransitionType::Static, TransitionType::Black, TransitionType::Animated}) {
        // The targets alternate: from nothing to Harbour, then to Board, then back to Harbour. A
        // transition to the scene already shown would not prove that the scene changed.
        const std::string to = from == "Harbour" ? "Board" : "Harbour";
        service->StartTransition(
            {.targetScene = "Test/" + to, .duration = type == TransitionType::Static ? 0 : 0.2f, .type = type});
        EXPECT_FALSE(service->IsAvailableToStartTransition());
        PlayUntilIdle();
        // The covering event carries the path that was asked for, "Test/Harbour", while the later
        // ones carry the plain scene name, "Harbour".
        EXPECT_EQ(Heard(), (Names{"covered for Test/" + to, from + " -> " + to, "revealing " + to, "complete " + to}));
        EXPECT_EQ(engine::Scenes::Active().Name(), to);
        from = to;
    }
}

TEST_F(Transitions, TheFadingSheetStaysClosedWhileTheSceneLoads) {
    service->StartTransition({.targetScene = "Test/Harbour", .duration = 0.1f});
    auto* sheet = service->GetObject().GetInChildren<TransitionCanvas>(true);
    // The expectations inside the handler count only if it runs, so the flag is checked at the
    // end.
    bool isChecked = false;
    SceneLoadingService::OnSceneLoadedComplete().Add(this, [&](const std::string&) {
        isChecked = true;
        EXPECT_TRUE(sheet->GetObject().IsActive());
        EXPECT_EQ(sheet->Get<engine::CanvasGroup>()->Alpha(), 1);
    });
    PlayUntilIdle();
    // The event is reached through a static call and the handler refers to locals of this test, so
    // it must be removed here.
    SceneLoadingService::OnSceneLoadedComplete().RemoveAll(this);
    EXPECT_TRUE(isChecked);
    EXPECT_FALSE(sheet->GetObject().IsActive());
}

TEST_F(Transitions, OnesAskedForTooEarlyFollow) {
    service->TransitionCompleteEvent.Add(&heard, [this](const std::string& scene) {
        // The request comes from inside the completion of the first transition. Without the test
        // for Harbour, the arrival at Board would ask for Board again, and the service would never
        // become idle.
        if (scene == "Harbour") service->StartTransition({.targetScene = "Test/Board", .duration = 0});
    });
    service->StartTransition({.targetScene = "Test/Harbour", .duration = 0});
    PlayUntilIdle();
    EXPECT_EQ(service->CurrentSceneName(), "Board");
    EXPECT_EQ(engine::Scenes::Active().Name(), "Board");
}

TEST_F(Transitions, AMissingSceneLeavesTheOldOne) {
    service->StartTransition({.targetScene = "Test/Harbour", .duration = 0});
    PlayUntilIdle();
    engine::LogCapture log;
    service->StartTransition({.targetScene = "Test/Nowhere", .duration = 0});
    PlayUntilIdle();
    // The failed load still ends the transition: the service becomes idle, keeps the old scene
    // name and logs the path it could not load.
    EXPECT_EQ(service->CurrentSceneName(), "Harbour");
    EXPECT_TRUE(log.Has("Test/Nowhere"));
}

TEST_F(Transitions, AListenerThatFailsHoldsNobodyUp) {
    const auto fail = [](const std::string&) { throw std::runtime_error("a listener's fault"); };
    service->FadeInCompleteEvent.Add(&heard, fail);
    service->TransitionRevealBeginning.Add(&heard, fail);
    service->TransitionCompleteEvent.Add(&heard, fail);
    engine::LogCapture log;
    // The second round matters most, since it starts only if the exceptions of the first left the
    // service ready for work.
    for (const char* scene : {"Harbour", "Board"}) {
        service->StartTransition({.targetScene = std::string("Test/") + scene, .duration = 0});
        PlayUntilIdle();
        EXPECT_EQ(service->CurrentSceneName(), scene);
    }
    EXPECT_TRUE(log.Has("a listener's fault"));
}

TEST_F(Transitions, ParametersReachTheNextScene) {
    const auto parameters = std::make_shared<GenericSceneParameters>();
    parameters->SetParameterOfType<std::string>("fromScene", "M3");
    service->StartTransition({.targetScene = "Test/Harbour", .duration = 0, .parameters = parameters});
    PlayUntilIdle();
    EXPECT_EQ(service->SceneParameters->GetParameterOfType<std::string>("fromScene"), "M3");
    service->StartTransition({.targetScene = "Test/Board", .duration = 0});
    // Starting a transition without parameters drops the old ones at once, before a frame has been
    // played.
    EXPECT_EQ(service->SceneParameters, nullptr);
    PlayUntilIdle();
}

// Opens when it is told to.
struct SlowGate : ISceneGate {
    std::optional<bool> answer;
    engine::Task<bool> Pass(std::string, std::shared_ptr<GenericSceneParameters>, bool) override {
        const auto isAnswered = engine::Until([this] { return answer.has_value(); });
        co_await isAnswered;
        // Taking the answer empties it again, so one answer lets one transition through and the
        // next has to wait for its own.
        co_return *std::exchange(answer, std::nullopt);
    }
};

TEST_F(Transitions, WaitAtTheGateInFullViewOfTheOldScene) {
    SlowGate gate;
    project.Instance<ISceneGate>(gate);
    int staysAtHome = 0;
    // The gate turns this request down, which calls onStayed once and raises none of the recorded
    // events. The request for Board is already queued behind it and then meets the same gate.
    service->StartTransition({.targetScene = "Test/Harbour", .duration = 0, .onStayed = [&] { ++staysAtHome; }});
    service->StartTransition({.targetScene = "Test/Board", .duration = 0});
    Play(1);
    EXPECT_EQ(Heard(), Names{});
    EXPECT_FALSE(service->IsAvailableToStartTransition());
    gate.answer = false;
    Play(1);
    EXPECT_EQ(staysAtHome, 1);
    EXPECT_EQ(Heard(), Names{}) << "the next one waits there, too";
    gate.answer = true;
    PlayUntilIdle();
    // Harbour was never entered, so Board has no old scene to name.
    EXPECT_EQ(Heard(), (Names{"covered for Test/Board", " -> Board", "revealing Board", "complete Board"}));
    EXPECT_EQ(staysAtHome, 1);
}

struct AgreementPopup : AbstractPopupController {
    DESCRIBE(AgreementPopup, (AbstractPopupController))
};

TEST_F(Transitions, TheCurtainsWaitForThePlayersAnswer) {
    TransitionService::Callback accept, cancel;
    const auto ask = [&](TransitionService::Callback accepted,
                         TransitionService::Callback cancelled) -> AbstractPopupController* {
        // The callbacks are kept for the test to call by hand, which lets it decide when and how
        // the player answers.
        accept = std::move(accepted), cancel = std::move(cancelled);
        return &engine::Template::Load("Prefabs/UI/Popups/Popup")->Instantiate().Add<AgreementPopup>();
    };
    service->StartTransition({.targetScene = "Test/Harbour", .type = TransitionType::Popup, .popupFactory = ask});
    Play(2);
    EXPECT_EQ(Heard(), Names{"covered for Test/Harbour"});
    // The first answer counts. The accept that follows the cancel is ignored, so no scene is
    // loaded, and the completion event carries an empty name because there is still no current
    // scene.
    cancel();
    accept();
    PlayUntilIdle();
    EXPECT_EQ(Heard(), Names{"complete "});
    EXPECT_FALSE(service->IsBehindCurtains());

    service->StartTransition({.targetScene = "Test/Harbour", .type = TransitionType::Popup, .popupFactory = ask});
    Play(2);
    accept();
    PlayUntilIdle();
    EXPECT_EQ(Heard(), (Names{"covered for Test/Harbour", " -> Harbour", "revealing Harbour", "complete Harbour"}));
}

TEST_F(Transitions, NothingIsCoveredByCurtainsThatAreClosed) {
    service->SetIsScreenEmpty(true);
    // On an empty screen the curtains are closed within two frames. The first transition fills the
    // screen, so the second finds something to cover and its curtains are still closing after the
    // same two frames.
    for (const bool isClosedAtOnce : {true, false}) {
        service->StartTransition({.targetScene = "Test/Harbour", .type = TransitionType::Animated});
        Play(2 * k_frame);
        EXPECT_EQ(service->IsBehindCurtains(), isClosedAtOnce);
        PlayUntilIdle();
    }
    // A fade brings something to close them over, too.
    service->SetIsScreenEmpty(true);
    // The flag is set again, yet the black fade uses it up, so the animated transition after it
    // has to close its curtains visibly.
    service->StartTransition({.targetScene = "Test/Harbour", .type = TransitionType::Black});
    PlayUntilIdle();
    service->StartTransition({.targetScene = "Test/Harbour", .type = TransitionType::Animated});
    Play(2 * k_frame);
    EXPECT_FALSE(service->IsBehindCurtains());
    PlayUntilIdle();
}

TEST_F(Transitions, CurtainsCloseAndOpenWithinAScene) {
    service->StartRoutine(service->ShowThenHideSubSceneAnimatedTransition());
    // The curtains are closed 0.45 seconds in and open again by 1.45. No scene changes, so none of
    // the recorded events is raised.
    Play(0.45);
    EXPECT_TRUE(service->IsBehindCurtains());
    Play(1);
    EXPECT_FALSE(service->IsBehindCurtains());
    EXPECT_EQ(Heard(), Names{});
}

}  // namespace
}  // namespace Velmora
