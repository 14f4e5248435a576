/*
 * Plays popups, their dark overlay and the invisible cover that catches taps, mostly with
 * interruptions at awkward moments. PopupManager shows one popup at a time: pushed ones lie on a
 * stack, and enqueued ones wait until that stack is empty. Opening and closing take time, so the
 * tests play about half a second to let them finish, or 0.05 seconds to step in halfway. The
 * Popups fixture notes opened and closed popups in one list; the ScreenCovering tests use the
 * covering service on its own.
 */
#include "core/game_fixture.h"

#include "core/finder/object_finder_system.h"
#include "core/finder/object_identifier.h"
#include "core/popups/base_herald_controller.h"
#include "core/popups/held_overlay.h"
#include "core/popups/popup_factory.h"
#include "core/popups/popup_manager.h"
#include "core/popups/screen_covering_service.h"
#include "engine/base/log.h"
#include "engine/input/input.h"

namespace Velmora {

// Made from the template that all popups begin with.
class TestPopup : public AbstractPopupController {
    DESCRIBE(TestPopup, (AbstractPopupController))
};
// Lets the template in Make create the class by its name.
REGISTER_COMPONENT(TestPopup);

namespace {

using Names = std::vector<std::string>;

struct Popups : GameFixture {
    // The services are put into the project before the popup layer is made from its template.
    Popups() {
        project.Instance(controller);
        project.Single<EventNotifier>();
        project.Single<InputService>();
        project.Single<ObjectFinderSystem>();
        manager = engine::Instantiate<PopupManager>("Prefabs/UI/PopupLayer");
        Play(0.1);
        manager->OnAllPopupsClosedEvent.Add(this, [this] { heard.push_back("all closed"); });
    }

    // The popup is made but not yet shown; that is up to the manager. Its listeners are added
    // first, because an enqueued popup may open within the call.
    AbstractPopupController& Make(const std::string& name) {
        static const auto popup = engine::Template::FromJson(
            {{"extends", "Prefabs/UI/Popups/Popup"}, {"TestPopup", engine::JsonValue::object()}}, "Test");
        auto* made = popup->Instantiate().Get<TestPopup>();
        made->GetObject().SetName(name);
        made->OnPopupOpened.Add(this, [this, name] { heard.push_back(name + " opened"); });
        made->OnPopupClosed.Add(this, [this, name] { heard.push_back(name + " closed"); });
        return *made;
    }
    std::string Shown() const { return manager->CurrentPopup() ? manager->CurrentPopup()->GetObject().Name() : ""; }
    // True only once the popup has faded in completely, so one that is halfway counts as hidden.
    bool IsVisible(AbstractPopupController& popup) { return popup.Get<engine::CanvasGroup>()->Alpha() > 0.99f; }
    void PressBack() {
        engine::Input::FeedKey("Escape", true);
        engine::Input::FeedKey("Escape", false);
        // Shorter than a frame, so exactly one frame is played. BeginFrame then ends the press,
        // and the next call is a new one.
        Play(0.01);
        engine::Input::BeginFrame();
    }
    Names Heard() { return std::exchange(heard, {}); }

    UpdateController& controller = UpdateController::Create();
    engine::Ref<PopupManager> manager;
    Names heard;
};

TEST_F(Popups, QueuedOnesFollowEachOtherUnderOneOverlay) {
    manager->EnqueuePopup(Make("A"));
    manager->EnqueuePopup(Make("B"));
    // Goes before B but not before A, which is already open: the order becomes A, C, B.
    manager->PlacePopupInFrontOfQueue(Make("C"));
    EXPECT_EQ(Heard(), Names{"A opened"});
    Play(0.5);
    manager->DismissCurrentPopup();
    Play(0.5);
    EXPECT_EQ(Heard(), (Names{"A closed", "C opened"}));
    EXPECT_TRUE(manager->OverlayShown());
    manager->DismissCurrentPopup();
    Play(0.5);
    manager->DismissCurrentPopup();
    EXPECT_FALSE(manager->OverlayShown()) << "it leaves together with the last popup";
    Play(0.5);
    EXPECT_EQ(Heard(), (Names{"C closed", "B opened", "B closed", "all closed"}));
}

TEST_F(Popups, ReturnAfterABannerThatBeginsOverThem) {
    AbstractPopupController& notice = Make("notice");
    manager->EnqueuePopup(notice);
    Play(0.5);
    const auto look = engine::Template::FromJson({{"BaseHeraldController", engine::JsonValue::object()},
                                                  {"CanvasGroup", engine::JsonValue::object()},
                                                  {"AnimatedGameComponent", engine::JsonValue::object()},
                                                  {"Animator", {{"controller", "Animations/Herald"}}}},
                                                 "Banner");
    auto* banner = look->Instantiate().Get<BaseHeraldController>();
    banner->Init();
    // The banner only puts the popup out of sight. It is not closed, so it can come back once the
    // banner has gone.
    banner->StartRoutine(banner->ShowHerald());
    Play(0.5);
    EXPECT_FALSE(IsVisible(notice)) << "the banner would lie over its text";
    banner->StartRoutine(banner->HideHerald());
    Play(0.6);
    EXPECT_TRUE(IsVisible(notice));
    EXPECT_TRUE(manager->OverlayShown());
}

TEST_F(Popups, PushedOnesHideThoseBelow) {
    AbstractPopupController& below = Make("A");
    manager->EnqueuePopup(below);
    manager->EnqueuePopup(Make("queued"));
    Play(0.5);
    manager->PushPopup(Make("B"));
    Play(0.5);
    EXPECT_EQ(Shown(), "B");
    EXPECT_FALSE(IsVisible(below));
    // Both A and the queued popup could follow now.
    manager->DismissCurrentPopup();
    Play(0.6);
    EXPECT_EQ(Shown(), "A") << "the stack comes before the queue";
    EXPECT_TRUE(IsVisible(below));

    // Until the old popup is out of sight it remains the current one; the callback has run by the
    // time the new one is in place.
    bool isDone = false;
    manager->PushPopup(Make("C"), [&isDone] { isDone = true; });
    EXPECT_EQ(Shown(), "A") << "with a callback the old one goes out of sight first";
    Play(0.5);
    EXPECT_EQ(Shown(), "C");
    EXPECT_TRUE(isDone);
}

TEST_F(Popups, SwappingKeepsTheOverlay) {
    // There is nothing to swap while no popup is open.
    EXPECT_THROW(manager->SwapCurrentPopup(Make("nobody")), std::invalid_argument);
    manager->EnqueuePopup(Make("A"));
    Play(0.5);
    Heard();
    manager->SwapCurrentPopup(Make("B"));
    Play(0.1);
    EXPECT_TRUE(manager->OverlayShown());
    Play(0.5);
    // "all closed" is sent even though B follows at once, so whoever listens to it can't take it
    // as proof that no popup is coming.
    EXPECT_EQ(Heard(), (Names{"A closed", "all closed", "B opened"}));
    EXPECT_EQ(Shown(), "B");
    EXPECT_TRUE(manager->OverlayShown());
}

// Whatever closes, and in whatever order: nobody is left in a dark scene that takes no touches.
TEST_F(Popups, ItIsDarkOnlyWhileSomebodyIsThere) {
    AbstractPopupController& shop = Make("shop");
    manager->EnqueuePopup(shop);
    manager->PushPopup(Make("not bought"));
    Play(0.5);
    // The lower popup closes while another lies over it, and the overlay belongs to the one on
    // top.
    shop.Dismiss();
    EXPECT_TRUE(manager->OverlayShown());
    Play(0.05);
    // Now both are on their way out. The overlay goes at once and must not return when the exits
    // end.
    manager->DismissCurrentPopup();
    EXPECT_FALSE(manager->OverlayShown());
    Play(0.5);
    EXPECT_FALSE(manager->OverlayShown());
    EXPECT_TRUE(manager->HasNoActivePopup());

    manager->EnqueuePopup(Make("offer"));
    Play(0.5);
    manager->DismissCurrentPopup();
    manager->PushPopup(Make("what was bought lands in the world"));
    // An optional, so that the test can let go of the light overlay before its end. While it is
    // held, the popup on top has no dark behind it.
    std::optional<HeldOverlay> light(std::in_place, *manager, OverlayLook::Light);
    Play(0.5);
    EXPECT_FALSE(manager->OverlayShown());
    // A popup that comes later is dark as usual, and once it is dismissed the light look holds
    // again.
    manager->PushPopup(Make("notice over it"));
    EXPECT_TRUE(manager->OverlayShown());
    manager->DismissCurrentPopup();
    EXPECT_FALSE(manager->OverlayShown());
    Play(0.5);
    manager->CurrentPopup()->Dismiss(true);
    // Letting go with no popup left must not bring the dark back.
    light.reset();
    EXPECT_FALSE(manager->OverlayShown());

    const HeldOverlay dark(*manager, OverlayLook::Dark);
    EXPECT_TRUE(manager->OverlayShown()) << "for a banner";
}

TEST_F(Popups, WhatWasPutAwayComesBackOnlyIfItIsStillOpen) {
    AbstractPopupController& tasks = Make("tasks");
    manager->EnqueuePopup(tasks);
    Play(0.5);
    manager->Hide();
    Play(0.5);
    EXPECT_FALSE(manager->OverlayShown());
    EXPECT_FALSE(IsVisible(tasks));
    manager->Show();
    Play(0.5);
    EXPECT_TRUE(manager->OverlayShown());
    EXPECT_TRUE(IsVisible(tasks));

    manager->Hide();
    // Dismissed while it is hidden, and Show comes before the exit is over. Neither the popup nor
    // the overlay may return.
    tasks.Dismiss();
    Play(0.05);
    manager->Show();
    Play(0.5);
    EXPECT_TRUE(manager->HasNoActivePopup());
    EXPECT_FALSE(manager->OverlayShown());
}

TEST_F(Popups, OneThatWasCoveredOnItsWayInIsReadyWhenItComesBack) {
    AbstractPopupController& about = Make("about");
    int ready = 0;
    about.OnIntroFinished.Add(this, [&ready] { ++ready; });
    manager->EnqueuePopup(about);
    // Too short for the intro to end, so the other popup covers this one halfway in.
    Play(0.05);
    manager->PushPopup(Make("privacy"));
    Play(0.5);
    EXPECT_EQ(ready, 0);
    manager->DismissCurrentPopup();
    Play(1);
    // The event comes late, but exactly once. Anyone who waits for it would otherwise be stuck
    // after a cover.
    EXPECT_EQ(ready, 1);
}

TEST_F(Popups, OneOpenedWhileTheLastGoesIsShown) {
    manager->EnqueuePopup(Make("A"));
    Play(0.5);
    manager->DismissCurrentPopup();
    Play(0.05);
    // A is still on its way out, and the end of its exit must not take B or the overlay along.
    manager->PushPopup(Make("B"));
    Play(1);
    EXPECT_EQ(Shown(), "B");
    EXPECT_EQ(manager->GetNumPopupsStacked(), 1);
    EXPECT_TRUE(manager->OverlayShown());

    manager->OnPopupClosedEvent.Add(&heard, [this] {
        // Removes itself first, or closing C would push yet another popup.
        manager->OnPopupClosedEvent.RemoveAll(&heard);
        // Pushed from within the close event and with a callback: it waits for an old popup to go
        // out of sight, while that one has just closed.
        manager->PushPopup(Make("C"), [] {});
    });
    manager->DismissCurrentPopup();
    Play(1);
    EXPECT_EQ(Shown(), "C");
}

TEST_F(Popups, BackClosesTheTopOneOnlyOnceAndOnlyWhenItMay) {
    manager->EnqueuePopup(Make("A"));
    manager->PushPopup(Make("B"));
    Play(0.5);
    // Without a close button the back key does nothing either.
    manager->CurrentPopup()->HideCloseButton();
    PressBack();
    Play(0.5);
    EXPECT_EQ(Shown(), "B");
    manager->CurrentPopup()->ShowCloseButton();
    // Three presses in three frames. The first closes B, and the others fall into its exit, where
    // they must not reach A below.
    PressBack();
    PressBack();
    PressBack();
    Play(0.5);
    EXPECT_EQ(Shown(), "A");
}

TEST_F(Popups, DestroyedOnesDoNotHoldUpTheOthers) {
    manager->EnqueuePopup(Make("A"));
    AbstractPopupController& dying = Make("B");
    manager->EnqueuePopup(dying);
    manager->EnqueuePopup(Make("C"));
    // Destroyed while it waits in the queue. The log is captured only afterwards, so the message
    // comes when the queue reaches the gap.
    dying.GetObject().Destroy();
    Play(0.5);
    engine::LogCapture log;
    // The current popup goes without being dismissed, and the queue has to move on all the same.
    manager->CurrentPopup()->GetObject().Destroy();
    Play(0.5);
    EXPECT_EQ(Shown(), "C");
    EXPECT_TRUE(log.Has("An enqueued Popup was destroyed"));
}

TEST_F(Popups, TheEndOfTheSceneLaunchesNothing) {
    manager->EnqueuePopup(Make("A"));
    manager->PushPopup(Make("B"));
    manager->EnqueuePopup(Make("C"));
    Play(0.5);
    Heard();
    // Both a stacked and a queued popup are left, and neither may open now. Closing events are
    // allowed, so only "opened" is looked for.
    manager->GetObject().Destroy();
    Play(0.1);
    for (const std::string& event : Heard()) EXPECT_EQ(event.find("opened"), std::string::npos) << event;
}

// Whoever waits for the end of a popup would otherwise wait for ever.
TEST_F(Popups, CloseAlsoWhenTheyAreDestroyedOnTheirWayOut) {
    // Stays false: the popup counts as closed when it is destroyed halfway out, and the next one
    // opens, but what was to happen after a proper exit does not.
    bool hasGoneOn = false;
    manager->EnqueuePopup(Make("A"));
    manager->EnqueuePopup(Make("B"));
    Play(0.5);
    Heard();
    AbstractPopupController& leaving = *manager->CurrentPopup();
    leaving.DismissAndThen([&hasGoneOn] { hasGoneOn = true; });
    Play(0.05);
    leaving.GetObject().Destroy();
    Play(0.5);
    EXPECT_EQ(Heard(), (Names{"A closed", "B opened"}));
    EXPECT_FALSE(hasGoneOn);

    manager->DismissCurrentPopup();
    Play(0.05);
    manager->GetObject().Destroy();
    Play(0.1);
    // B is reported as closed, but "all closed" does not follow when the manager itself goes.
    EXPECT_EQ(Heard(), Names{"B closed"}) << "the scene ends";
}

TEST_F(Popups, ButtonsAreFoundBetweenIntroAndExit) {
    AbstractPopupController& popup = Make("A");
    auto& identifier = popup.GetObject().FindChild("Panel/CloseButton")->Add<ObjectIdentifier>();
    identifier.ChangeKey("Close");
    identifier.SetEnabled(false);
    manager->EnqueuePopup(popup);
    // The template's own identifiers are known from the start; this one came later.
    popup.OnIntroFinished.Add(this, [&identifier] { identifier.SetEnabled(true); });
    ObjectRequest request("Close");
    // Added once, before the button can be found. The request is answered by itself when the intro
    // ends and the identifier is switched on.
    project.Get<ObjectFinderSystem>().AddRequest(request);
    EXPECT_FALSE(request.Available());
    Play(0.5);
    EXPECT_TRUE(request.Available());
}

TEST_F(Popups, TheFactoryLocksAPopupWhileItCloses) {
    ExtendedPopupFactory<TestPopup> factory(project, "Prefabs/UI/Popups/Popup");
    {
        engine::LogCapture log;
        // A template without the wanted controller gives null and a message in the log instead of
        // an exception.
        EXPECT_EQ(factory.Create(), nullptr) << "the bare template has no controller";
        EXPECT_FALSE(log.Entries().empty());
    }
    AbstractPopupController& popup = Make("A");
    // Called directly on a popup from Make, since the factory above can't create one. Even without
    // special actions it adds one extension, which takes the popup's input away the moment it is
    // dismissed.
    SharedExtendedPopupFactory::PostProcess(SharedExtendedPopupFactory::PostProcessActions(), popup);
    EXPECT_EQ(popup.Extensions.size(), 1u);
    manager->EnqueuePopup(popup);
    Play(0.5);
    EXPECT_TRUE(popup.IsInteractive());
    popup.Dismiss();
    EXPECT_FALSE(popup.IsInteractive());
}

// Somebody waits for a tap anywhere, and the popup below is not to be closed under his words.
TEST_F(Popups, TheBackKeyAnswersWhoeverWaitsForATapFirst) {
    project.Single<ScreenCoveringService>();
    manager->EnqueuePopup(Make("Case"));
    Play(1);
    bool wasAnswered = false;
    // Registered for one answer only, so the first press is used up here and the second one
    // reaches the popup.
    project.Get<ScreenCoveringService>().RegisterCallbackOnce([&wasAnswered] { wasAnswered = true; });
    Play(0.1);
    PressBack();
    Play(1);
    EXPECT_TRUE(wasAnswered);
    EXPECT_EQ(Shown(), "Case");
    PressBack();
    Play(1);
    EXPECT_EQ(Shown(), "");
}

struct ScreenCovering : GameFixture {
    ScreenCoveringService service;
    int taps = 0;

    // The cover exists only while it is needed, so it is looked for anew each time, and null means
    // that there is none.
    ScreenCoveringController* Cover() {
        for (const engine::Object* root : engine::Scenes::Active().Roots()) {
            if (auto* cover = root->Get<ScreenCoveringController>()) return cover;
        }
        return nullptr;
    }
    void Tap() {
        // Asks first whether the cover catches input, as this calls the button directly and no
        // real touch decides it.
        if (Cover() && Cover()->ShouldCatchInput()) Cover()->OnInvisibleButtonClick();
        Play(0.5);
    }
};

TEST_F(ScreenCovering, StaysAsLongAsSomethingNeedsIt) {
    service.RegisterCallbackOnce([this] { ++taps; });
    service.RegisterCallbackOnce([this] { ++taps; });
    service.DimScreen(0.5f);
    Play(0.5);
    EXPECT_FLOAT_EQ(Cover()->Alpha(), 0.5f);
    Tap();
    // One tap answers everybody who was waiting.
    EXPECT_EQ(taps, 2);
    // The dimming alone keeps the cover alive now that no callback is left.
    ASSERT_TRUE(Cover());
    EXPECT_FALSE(Cover()->ShouldCatchInput()) << "a dark screen lets taps through";

    service.StartBlockingInput();
    service.RegisterCallbackOnce([this] { ++taps; });
    service.UnDimScreen();
    Play(0.5);
    Tap();
    // The blocked tap does not use up the callback; it still waits and gets the tap after the
    // block has ended.
    EXPECT_EQ(taps, 2) << "blocked taps reach nobody";
    ASSERT_TRUE(Cover()) << "light again, but still blocking";
    service.StopBlockingInput();
    Tap();
    EXPECT_EQ(taps, 3);
    // Not dim, not blocking and nobody waiting: the cover is gone.
    EXPECT_EQ(Cover(), nullptr);
}

TEST_F(ScreenCovering, WhatASceneWantedOfItEndsWithTheScene) {
    service.StartBlockingInput();
    service.RegisterCallbackOnce([this] { taps += 100; });
    // The cover goes with its scene, and the block and the callback have to go with it.
    Cover()->GetObject().Destroy();
    Play(0.1);
    service.RegisterCallbackOnce([this] { ++taps; });
    Tap();
    // A block left over would give 0, and the old callback would add 100.
    EXPECT_EQ(taps, 1);
}

}  // namespace
}  // namespace Velmora
