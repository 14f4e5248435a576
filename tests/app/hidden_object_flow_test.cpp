/*
 * Plays hidden object levels by touch, from the launcher or from the list of replays at home, and
 * follows the player back into the world. The fixture listens to the game's events to learn when a
 * level has started and how many things were found, and it finds its targets by asking the level
 * for its open objectives. Around the level itself the tests watch what must survive a change of
 * scene: the task that led there, the energy that was paid, and the score.
 */
#include "analytics/navigation_context.h"
#include "core/popups/popup_manager.h"
#include "core/scenes/task_steps_model.h"
#include "economy/ui/gifts/gift_award_placeholder_popup.h"
#include "economy/ui/refills/energy_popup.h"
#include "hidden_object/game/hidden_object_game_controller.h"
#include "hidden_object/ui/hidden_object_game_intro_popup.h"
#include "hidden_object/ui/hidden_object_game_outro_popup.h"
#include "played_game.h"
#include "services/consent/gdpr_service.h"
#include "ui/popups/generic_popup.h"
#include "world/ui/hub/world_builder_hub_popup.h"
#include "world/ui/replays/hog_hub_popup.h"
#include "world/ui/replays/hog_list_view_entry.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora::HiddenObject {
namespace {

struct HiddenObjectFlow : PlayedGame {
    HiddenObjectGameController& Level() {
        return engine::Scenes::Active().GetContainer().Get<HiddenObjectGameController>();
    }
    // Until the player may tap.
    void Begin() {
        // The listener is added before the launcher loads, so the start event can't come too early
        // to be heard.
        project.Get<EventNotifier>().AddListener(this, &HiddenObjectFlow::OnEvent);
        project.Get<Core::Initialisation::InitialisationController>().StartWithScene("Scenes/HiddenObjectScene");
        engine::Scenes::Load("Scenes/LauncherScene");
        ASSERT_TRUE(PlayUntil([this] { return hasStarted; }));
        Wait(1);
    }
    void OnEvent(const EventNotifierArgs& args) {
        if (args.EventID == "OnHiddenObjectStart") hasStarted = true;
        if (args.EventID == "OnHiddenObjectItemFound") ++finds;
    }
    // A finger that comes down somewhere in the world, and is lifted somewhere else.
    void Touch(engine::Vec2 from, engine::Vec2 way = {}) {
        // The start is a point in the world and is converted once, while the way is measured on
        // the screen. With {300, 0} the finger moves to 75, 150, 225 and 300 to the right, with a
        // frame after each step so that the game sees them one by one.
        const engine::Vec2 screen = engine::Camera::Main()->WorldToScreen(from);
        engine::Input::FeedTouch(1, engine::TouchPhase::Began, screen);
        Frame();
        // Without a way there is no Moved phase at all, which makes it a plain tap.
        if (way.Length() > 0) {
            for (int i = 1; i <= 4; ++i) {
                engine::Input::FeedTouch(1, engine::TouchPhase::Moved, screen + way * (static_cast<float>(i) / 4));
                Frame();
            }
        }
        engine::Input::FeedTouch(1, engine::TouchPhase::Ended, screen + way);
        Frame();
        Frame();
    }
    // A place in a thing where nothing else that is asked for lies over it.
    engine::Vec2 PlaceOf(const std::string& id) { return Level().Items().Find(id)->TouchBounds().Center(); }

    template <class Popup>
    Popup* Shown() {
        auto* popups = engine::Scenes::Active().GetContainer().Find<PopupManager>();
        // Only the popup in front counts. The result is null when another kind is shown, when none
        // is, and when the scene has no popup manager.
        return popups ? dynamic_cast<Popup*>(popups->CurrentPopup()) : nullptr;
    }
    bool PlayUntilWon() {
        // The condition does the playing: each time it is asked, it taps the intro away or touches
        // one open objective. Touch runs frames of its own, so the game also moves on in here.
        return PlayUntil([this] {
            if (auto* intro = Shown<HiddenObjectGameIntroPopup>()) intro->OnTapped();
            // Must come before Level(), which needs the controller that belongs to the hidden
            // object scene.
            if (!IsIn("HiddenObjectScene") || !hasStarted) return false;
            if (!Level().ActiveObjectives().empty()) Touch(PlaceOf(Level().ActiveObjectives().front()));
            return Level().Account().m_won;
        });
    }

    // At home, with one scene that was found.
    void OpenReplays() {
        project.Get<EventNotifier>().AddListener(this, &HiddenObjectFlow::OnEvent);
        StartAtHome();
        project.Get<HOGManager>().UnlockHogReplay("ATTIC");
        Wait(6);  // the camera shows him the inn first
        engine::Scenes::Active().GetContainer().Get<WorldBuilderUIController>().PresentHOGList();
        // Gifts may be shown on top of the list and are sent away with the back key. The list
        // counts as ready only when it may be closed, which the tests with its buttons rely on.
        ASSERT_TRUE(PlayUntil([this] {
            if (Shown<GiftAwardPlaceholderPopup>()) PressEscape();
            auto* list = Shown<HOGHubPopup>();
            return list && list->IsPossibleToClosePopup();
        })) << "when everything new was shown";
    }

    // OnEvent only sets this. A test that plays a second level has to clear it in between.
    bool hasStarted = false;
    int finds = 0;
};

TEST_F(HiddenObjectFlow, LeadsFromTheFirstTapThroughTheClueHome) {
    Begin();
    auto& transitions = project.Get<TransitionService>();
    const TaskContext task{.Step = 3, .Key = "T[A_TASK]"};
    // Put in place while the level is already running. It has to show up twice later: in the saved
    // steps as soon as the level is won, and in the scene parameters at home.
    transitions.SceneParameters->SetParameterOfType<TaskContext>(TaskContext::k_sceneParameter, task);
    HiddenObjectGameController& level = Level();
    const std::string id = level.Level().description.id;
    const int wanted = level.Account().m_numObjects;
    ASSERT_GT(wanted, 5);
    EXPECT_EQ(project.Get<Core::Context::KZRContextListener>().GetCurrentSnapshot(),
              "hog/" + level.Account().m_sceneId);

    // Moving the picture is no try, even when the finger comes down on something.
    const std::string first = level.ActiveObjectives().front();
    Touch(PlaceOf(first), {300, 0});
    // The finger came down within the item's bounds, so only the movement can have kept it from
    // being found.
    EXPECT_TRUE(level.Items().Find(first)->IsHidden());

    ASSERT_TRUE(PlayUntil([&] {
        if (!level.ActiveObjectives().empty()) Touch(PlaceOf(level.ActiveObjectives().front()));
        return level.Account().m_won;
    }));
    // One event for each object. It also shows that the drag above wasn't counted as a find.
    EXPECT_EQ(finds, wanted);
    EXPECT_TRUE(level.Account().m_clueFound);
    const auto& steps = project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<TaskStepsModel>();
    // Read before the outro is tapped, since the progress has to be saved at the win and not on
    // the way home.
    EXPECT_EQ(steps.NextStepOf(task), 3) << "who closes the game now has won";

    ASSERT_TRUE(PlayUntil([&] {
        if (auto* outro = Shown<HiddenObjectGameOutroPopup>()) outro->OnTap();
        return IsIn("WorldBuilderScene");
    }));
    EXPECT_EQ(transitions.SceneParameters->TryGetParameterOfType<TaskContext>(TaskContext::k_sceneParameter), task);
    EXPECT_EQ(project.Get<HOGManager>().GetHogReplayState(id), ReplayState::Unlocked);
}

// As testers do who want to get on.
TEST_F(HiddenObjectFlow, AsksOnlyForWhatWasSetLast) {
    Begin();
    const std::vector<std::string> last = Level().ActiveObjectives();
    // Fewer objectives are open than the level has objects. Otherwise a win after claiming just
    // these wouldn't show that SetObjectives had narrowed the search.
    ASSERT_LT(last.size(), static_cast<std::size_t>(Level().Account().m_numObjects));
    Level().SetObjectives(last);
    for (const std::string& item : last) Level().ClaimItemByName(item);
    EXPECT_TRUE(PlayUntil([this] { return Level().Account().m_won; }, 10));
}

TEST_F(HiddenObjectFlow, SaysWhyABrokenLevelLeadsHomeAndGivesTheEnergyBack) {
    const engine::LogCapture log;
    project.Get<GdprService>().SetConsent("terms-of-service", ConsentType::Given);
    project.Get<Core::Initialisation::InitialisationController>().StartWithScene("Scenes/WorldBuilderScene");
    engine::Scenes::Load("Scenes/LauncherScene");
    auto& transitions = project.Get<TransitionService>();
    // Launching a replay starts a transition, so the one that led home has to be over first.
    ASSERT_TRUE(PlayUntil([&] { return IsIn("WorldBuilderScene") && transitions.IsAvailableToStartTransition(); }));

    const auto energy = [this] {
        return project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity("Energy");
    };
    auto& replays = project.Get<HOGManager>();
    // The test answers the replay request itself by running its continuation at once, and takes
    // its listener off again right after the launch.
    replays.OnReplay.Add(this, [](const ReplayEventArgs& args) { args.Continuation(); });
    const auto before = energy();
    replays.LaunchHogReplay("ATTIC");
    replays.OnReplay.RemoveAll(this);
    EXPECT_LT(energy(), before);
    // No frame is run between the launch and this line, so the scene's name is replaced before the
    // level loads.
    transitions.SceneParameters->SetParameterOfType<std::string>(HiddenObjectGameplayDataLoader::k_sceneID, "NOWHERE");
    ASSERT_TRUE(PlayUntil([this] { return Shown<GenericPopup>() != nullptr; }));
    // The energy has to be back by the time the player reads the message, not only when he closes
    // it.
    EXPECT_EQ(energy(), before);
    Wait(1);
    Shown<GenericPopup>()->OnCloseButtonPressed();
    EXPECT_TRUE(PlayUntil([] { return IsIn("WorldBuilderScene"); }));
    EXPECT_TRUE(log.Has("NOWHERE"));
}

TEST_F(HiddenObjectFlow, SearchesAgainForEnergyAndComesBackToTheList) {
    OpenReplays();
    auto& replays = project.Get<HOGManager>();
    PlayerInventory& inventory = project.Get<PlayerProvider>().Player().Inventory();
    const int energy = inventory.TryGetItemQuantity("Energy").value_or(0);
    Shown<HOGHubPopup>()->GetObject().GetAll<HOGListViewEntry>().front()->TriggerLaunch();
    EXPECT_LT(inventory.TryGetItemQuantity("Energy"), energy);
    ASSERT_TRUE(PlayUntilWon());
    const auto energyLeft = inventory.TryGetItemQuantity("Energy");
    // By the win the payment must be settled, so a refund of everything still open gives nothing
    // back.
    project.Get<AdvancePayments>().RefundAll();
    EXPECT_EQ(inventory.TryGetItemQuantity("Energy"), energyLeft) << "the player has had what he paid for";
    const int score = replays.GetHogReplayScore("ATTIC");

    // Again, from the score. While he pays, the back key doesn't lead home any more.
    ASSERT_TRUE(PlayUntil([&] {
        if (auto* outro = Shown<HiddenObjectGameOutroPopup>()) {
            outro->OnTap();
            outro->TriggerReplay();
            // Energy below what was left after the first game means that the second one has been
            // paid for. Only from then on is the back key pressed, as before that it could rightly
            // lead home.
            if (inventory.TryGetItemQuantity("Energy") < energyLeft) PressEscape();
        }
        // The scene has the same name before and after the replay. That the level isn't won yet is
        // what tells the new one from the old.
        return IsIn("HiddenObjectScene") && !Level().Account().m_won;
    }));
    // Still true from the first game. Cleared, it makes PlayUntilWon wait for the second start
    // before it touches anything.
    hasStarted = false;
    ASSERT_TRUE(PlayUntilWon());
    ASSERT_TRUE(PlayUntil([&] {
        if (auto* outro = Shown<HiddenObjectGameOutroPopup>()) outro->TriggerExit();
        // Being home isn't enough: the list from which the replay was launched has to be open
        // again.
        return IsIn("WorldBuilderScene") && Shown<HOGHubPopup>();
    }));
    EXPECT_GT(replays.GetHogReplayScore("ATTIC"), score);
}

TEST_F(HiddenObjectFlow, LeavesHomeItsButtonsWhenTheListIsClosedWithASecondFinger) {
    OpenReplays();
    PlayerInventory& inventory = project.Get<PlayerProvider>().Player().Inventory();
    // All energy is taken away, so the tap on Play comes from a player who can't pay for a level.
    inventory.SubtractItemFromInventory("Energy", inventory.TryGetItemQuantity("Energy").value_or(0), true);
    for (const char* other : {"Info", "Mastery", "Play"}) {
        ASSERT_TRUE(PlayUntil([this] {
            // Each round ends with everything closed, so the list is opened anew when it is gone.
            if (!Shown<HOGHubPopup>())
                engine::Scenes::Active().GetContainer().Get<WorldBuilderUIController>().PresentHOGList();
            return Shown<HOGHubPopup>() && Shown<HOGHubPopup>()->IsPossibleToClosePopup();
        }));
        const engine::Object& list = Shown<HOGHubPopup>()->GetObject();
        const auto* card = list.GetInChildren<HOGListViewEntry>();
        const engine::Object* part = list.FindChild(other);
        // Some buttons belong to the list itself. What isn't found there is taken from the face of
        // the first card.
        Tap(part ? *part : *card->GetObject().FindChild(std::string("Face/") + other));
        // Comes right after the first tap, with no wait between them, so closing the list meets
        // whatever that button has just begun.
        Tap(*list.FindChild("Panel/CloseButton"), 1);
        Wait(1);
        EXPECT_TRUE(CloseEverything()) << "with " << other;
    }
}

TEST_F(HiddenObjectFlow, LeadsThePlayerWithoutEnergyOnWithTheStory) {
    OpenReplays();
    PlayerInventory& inventory = project.Get<PlayerProvider>().Player().Inventory();
    inventory.SubtractItemFromInventory("Energy", inventory.TryGetItemQuantity("Energy").value_or(0), true);
    Shown<HOGHubPopup>()->GetObject().GetAll<HOGListViewEntry>().front()->TriggerLaunch();
    ASSERT_TRUE(PlayUntil([this] { return Shown<EnergyPopup>() != nullptr; }));
    Wait(1);
    auto* panel = Shown<EnergyPopup>()->GetObject().GetInChildren<UI::CrossFeaturePanel>();
    ASSERT_TRUE(panel) << "there are hearts, and tasks to do";
    // The panel offers another way to go on than paying: it has to lead to the hub with the
    // story's tasks.
    panel->OnButtonPressed();
    EXPECT_TRUE(PlayUntil([this] { return Shown<WorldBuilderHubPopup>() != nullptr; }));
}

}  // namespace
}  // namespace Velmora::HiddenObject
