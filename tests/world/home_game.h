/*
 * Runs the home scene's world in a test, without pictures, sound or a real interface. HomeTest
 * prepares folders and two small templates on disk, and HomeGame then registers the world's
 * services over a story game and maps the resources of the library to those templates.
 * PlainInterface and PlainHome answer the world's requests at once and record what was asked. A
 * test acts through Press, Touch or Try, lets frames pass with Play, and reads the outcome with
 * Shows or from the recorded fields.
 */
#pragma once

#include "content/content_abstraction_system.h"
#include "content/view/engine_assets.h"
#include "core/input/gesture_service.h"
#include "core/scenes/world_builder_ambience_controller.h"
#include "core/scenes/world_builder_session_state.h"
#include "economy/unlockables/unlockable_service.h"
#include "engine/app/frame.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "story_game.h"
#include "ui/ui_fixture.h"
#include "world/camera/world_camera_input_controller.h"
#include "world/choices/choice_picker.h"
#include "world/choices/choice_set_ui_data.h"
#include "world/choices/choice_signals.h"
#include "world/choices/edit_mode.h"
#include "world/choices/preview_and_apply_world_builder_choices_from_store_controller.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_builder_pending_choices_provider.h"
#include "world/choices/world_changes.h"
#include "world/model/world_builder_data_override_controller.h"
#include "world/model/world_builder_library_provider.h"
#include "world/model/world_builder_progression_data_store.h"
#include "world/model/world_model_loader.h"
#include "world/scene/world_builder_settings.h"
#include "world/view/world_entity_view.h"
#include "world/view/world_pigeon_manager.h"
#include "world/view/world_stage.h"
#include "world/view/world_view.h"

namespace Velmora {

// The interface over the world without its pictures: it shows and hides everything at once.
struct PlainInterface : IWorldBuilderUI, engine::Tracked {
    // Runs parallel to the tickets: the same index is the same request, so both must grow and
    // shrink together.
    std::vector<WorldBuilderUIMode> modes;
    std::vector<Ticket> tickets;  // one for each of them
    std::vector<ChoiceSetUIData> strip;
    std::string selectedChoice;
    ChoiceSelected select;
    int dismissals = 0;
    Ticket lastTicket = 0;

    WorldBuilderUIMode CurrentUIMode() const override {
        // The mode pushed last and not yet given back wins, and Default applies when none is left.
        return modes.empty() ? WorldBuilderUIMode::Default : modes.back();
    }
    bool UIIsUpdating() const override { return false; }
    // Everything happens inside the call. The mode is already current when the callbacks run,
    // first the one for dismissed views and then the one for completion, and both run before the
    // caller has its ticket. Tickets count up from 1, so 0 is not handed out.
    Ticket PushUIMode(WorldBuilderUIMode mode, bool, bool, Callback onComplete, Callback onViewsDismissed) override {
        const Ticket ticket = ++lastTicket;
        modes.push_back(mode);
        tickets.push_back(ticket);
        if (onViewsDismissed) onViewsDismissed();
        if (onComplete) onComplete();
        return ticket;
    }
    // Modes may be given back in any order: with tickets 1, 2 and 3 out, returning 2 leaves the
    // third mode current. A ticket that is unknown or already returned changes nothing.
    void GiveBackUIMode(Ticket ticket) override {
        const auto found = std::ranges::find(tickets, ticket);
        if (found == tickets.end()) return;
        // The position is worked out from the iterator into the tickets, so the modes go first,
        // while that iterator is still valid.
        modes.erase(modes.begin() + (found - tickets.begin()));
        tickets.erase(found);
    }
    void AllowToEnterEditMode(bool) override {}
    void AllowToEnterHOGBrowser(bool) override {}
    void SetChoiceUIList(const std::vector<ChoiceSetUIData>& choices, const std::string& selectedChoiceID,
                         ChoiceSelected onChoiceSelected, ProgressionRequested, bool) override {
        strip = choices;
        selectedChoice = selectedChoiceID;
        select = std::move(onChoiceSelected);
    }
    // Empties the strip and counts the call, but leaves the last selection and its callback as
    // they were.
    void DismissChoiceList(Callback onDismissed) override {
        ++dismissals;
        strip.clear();
        if (onDismissed) onDismissed();
    }
    bool IsDialogActive() const override { return false; }
    void PresentDialogue(const DialogueSystem::DialogueSceneInfo&, bool, Callback) override {}

    // What the player does with the strip.
    void Try(const std::string& choiceID) {
        // Walks over a copy, because choosing can lead back to SetChoiceUIList or
        // DismissChoiceList, which change the strip during the loop.
        for (const ChoiceSetUIData& choice : std::vector(strip)) {
            if (choice.Choice.ChoiceID == choiceID) return select(choice);
        }
        // Reached when nothing on the strip has this id, so a missing choice fails the test
        // instead of passing unnoticed.
        ADD_FAILURE() << choiceID << " is not offered";
    }
};

// A home that nobody leaves, with a store that opens and closes as the test says.
struct PlainHome : IWorldBuilderScene {
    int shopVisits = 0;
    engine::Event<> shopClosed;

    bool GoToHiddenObjectLevel(const std::string&, std::shared_ptr<GenericSceneParameters>) override { return false; }
    // Ends without waiting for a frame, as the cinematic below does, so whoever waits for it can
    // go on.
    engine::Routine ShowThenHideAnimatedTransition() override { co_return; }
    engine::Routine PlayCinematic(std::string) override { co_return; }
    // Opening is counted and announced, and the store then counts as open until the test calls
    // CloseShop.
    void ActivateShop(bool) override {
        ++shopVisits;
        ShopOpeningEvent();
    }
    // The closing event goes out before the callbacks that were subscribed through
    // SubscribeActionToShopClose.
    void CloseShop() {
        ShopClosingEvent();
        shopClosed();
    }
    void SubscribeActionToShopClose(const void* owner, Callback callback) override {
        shopClosed.Add(owner, std::move(callback));
    }
    // Removes all callbacks that were added under this owner.
    void UnSubscribeActionToShopClose(const void* owner) override { shopClosed.RemoveAll(owner); }
    // Refuses without calling the callback, so callers have to act on the returned false.
    bool PresentSpecialOffer(const std::string&, const std::string&, std::function<void(bool)>) override {
        return false;
    }
    bool PresentTokenAndShopEvent(const std::string&, const std::string&) override { return false; }
    bool PresentSeasonPassEvent(const std::string&, int) override { return false; }
};

// The story's world as the home scene builds it. Every look is a clear box of 100 x 100
// units that comes and goes as the real ones do.
struct HomeGame : StoryGame {
    explicit HomeGame(StoryFiles& files) : StoryGame(files) {
        engine::Scenes::SetProject(&container);
        container.Single<QuietAudio>().As<IAudioService>();
        container.Single<AudioDispatcher>();
        updates = &UpdateController::Create();
        container.Instance(*updates);
        container.Single<InputService>();
        container.Single<GestureService>();
        container.Single<WorldBuilderSessionState>();
        container.Single<WorldBuilderLaunchParametersProvider>();
        // The settings, the interface and the scene are members of this struct, and the container
        // is given the objects themselves. The destructor has to take that into account.
        container.Instance(settings);
        container.Instance(ui).As<IWorldBuilderUI>();
        container.Instance(scene).As<IWorldBuilderScene>();
        Content::RegisterEngineAssets(container.Get<Content::AssetLoaders>());
        Content::VirtualFolderInfo looks;
        auto& plots = looks.AddSubFolder("WORLD").AddSubFolder("ASSETS").AddSubFolder("PLOTS");
        // Registers a look for each resource in the library, under the resource's id with .prefab
        // added. The default resource gets the plain World/Location template, and the others get
        // the Box that HomeTest writes.
        for (const auto& resource : container.Get<WorldBuilderLibraryProvider>().ResourceDataLibrary.resourceData) {
            const bool isEmpty = resource.dataID == WorldModel::k_defaultResourceID;
            Content::VirtualResourceInfo look;
            look.Name = resource.resourceID + ".prefab";
            look.FileSystemPath = isEmpty ? "World/Location" : "Box";
            look.Type = Content::VirtualResourceType::Resources;
            plots.AddResource(std::move(look));
        }
        auto& core = plots.AddSubFolder("Core").AddSubFolder("Prefabs");
        for (const char* name : {"WorldContainer.prefab", "PrefabTerrainTile.prefab"}) {
            Content::VirtualResourceInfo ground;
            ground.Name = name;
            ground.FileSystemPath = "World/Location";
            ground.Type = Content::VirtualResourceType::Resources;
            core.AddResource(std::move(ground));
        }
        // The folder tree is handed over once it is complete, with the looks and the ground in
        // place.
        container.Get<Content::ContentAbstractionSystem>().AddToVirtualMap(looks);
        settings.choiceIcons["Default"] = "Icon";

        auto& camera = engine::Object::Create("Camera");
        camera.Add<engine::Camera>();
        camera.Add<CameraController>();
        auto& signals = container.Get<engine::SignalBus>();
        // The signals are declared before the services that follow are registered.
        signals.Declare<ElementSelectSignal>();
        signals.Declare<ChoiceSelectedSignal>();
        container.Single<WorldStage>();
        container.Single<WorldCameraInputController>();
        container.Single<WorldBuilderController>();
        container.Single<WorldChanges>();
        container.Single<ChoicePicker>();
        container.Single<EditMode>();
    }
    ~HomeGame() override {
        // The members below are destroyed before the base class and its container, so the
        // container is disposed of here, while the settings, interface and scene still exist. The
        // project pointer is cleared last, before the container itself goes.
        container.Dispose();
        engine::Frame::EndAll();
        engine::Scenes::SetProject(nullptr);
    }
    WorldBuilderController& controller() { return container.Get<WorldBuilderController>(); }
    WorldChanges& changes() { return container.Get<WorldChanges>(); }
    EditMode& editMode() { return container.Get<EditMode>(); }
    // What can be seen there.
    std::string Shows(const std::string& place) {
        // A place without a view gives the word nothing, so a test can compare both cases as plain
        // text.
        const WorldEntityView* view = controller().SceneWorldView().GetEntityView(place);
        return view ? view->ResourceID : "nothing";
    }
    // A finger touches a place and is lifted.
    void Press(const std::string& place) {
        // Raises the world's long tap events directly, without going through the input service,
        // and then gives the reaction three seconds to finish.
        WorldView& world = controller().SceneWorldView();
        world.OnLongTapStartedEvent(place, {});
        world.OnLongTapCompletedEvent({});
        Play(3);
    }
    // A finger goes down on a place, moves so many pixels to the right, and is lifted.
    void Touch(const std::string& place, float way) {
        // The place is converted from world units to screen pixels with the present camera, so the
        // touch lands on it wherever the camera has moved.
        const engine::Vec2 at = controller().CameraController().Get<engine::Camera>()->WorldToScreen(
            controller().SceneWorldView().GetNodeTransformFromID(place)->WorldPosition().XY());
        auto& input = container.Get<InputService>();
        input.OnTouchBeganEvent(0, DateTime::UtcNow(), at);
        // The way is covered in five frames: for 100 pixels the finger is at 20, 40, 60, 80 and
        // 100. For 0 no move is sent, and the finger rests for the same five frames.
        for (int i = 1; i <= 5; ++i) {
            if (way != 0) input.OnTouchMovedEvent(0, DateTime::UtcNow(), at + engine::Vec2{way * i / 5, 0});
            Play(1.0 / 60);
        }
        input.OnTouchEndedEvent(0, DateTime::UtcNow(), at + engine::Vec2{way, 0});
        Play(3);
    }
    void Play(double seconds) {
        // Time advances in whole frames, so the last one may go past the end: 0.04 seconds take
        // three frames, and 0 takes none.
        for (double time = 0; time < seconds; time += 1.0 / 60) engine::Frame::Step(1.0 / 60, container);
    }

    WorldBuilderSettings settings;
    PlainInterface ui;
    PlainHome scene;
    engine::Ref<UpdateController> updates;
};

struct HomeTest : StoryTest {
    void SetUp() override {
        StoryTest::SetUp();
        // The data folder lies beside the test program. The link under /proc gives the program's
        // path on Linux, whatever folder the test is started from.
        const engine::Path data = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data";
        engine::Folders::Set(data, m_root / "persistent", m_root / "cache");
        engine::Look::Load();
        // HomeGame refers to this template and the next one by the names Icon and Box, so both
        // must be written before a game is built.
        EXPECT_TRUE(engine::Files::Write(m_root / "own/Icon.template.json", R"({"RedeploySelectionIcon": {}})"));
        // The area starts at -50, -50 and is 100 wide and high, which centres the box on its
        // place.
        EXPECT_TRUE(engine::Files::Write(m_root / "own/Box.template.json", R"({"extends": "World/Look",
            "WorldEntityTouchArea": {"area": [-50, -50, 100, 100]}})"));
        engine::Resources::AddRoot(m_root / "own");
        engine::Time::Reset();
    }
};

}  // namespace Velmora
