#pragma once

#include <thread>

#include <unistd.h>

#include <gmock/gmock.h>

#include "app/installers/project_installer.h"
#include "app/startup/initialisation_controller.h"
#include "core/popups/popup_manager.h"
#include "engine/app/frame.h"
#include "engine/app/main_loop.h"
#include "engine/base/resources.h"
#include "engine/base/storage/player_files.h"
#include "engine/input/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"
#include "match3/game/auto_play_controller.h"
#include "match3/game/match_game_controller.h"
#include "services/consent/gdpr_service.h"
#include "support/keep_drivers_loaded.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

// The whole game from its start, a frame at a time and without a picture.
struct PlayedGame : testing::Test {
    PlayedGame() : PlayedGame(std::nullopt) {}
    // Another package than the built one.
    explicit PlayedGame(std::optional<engine::Path> package) : content(std::move(package)) {
        engine::Scenes::SetProject(&project);
        InstallProject(project);
        project.Start();
        project.Get<Core::Initialisation::InitialisationController>().SetHasTitle(false);
    }
    void TearDown() override {
        KeepDriversLoaded();
        project.Dispose();
        engine::Frame::EndAll();
        engine::Scenes::SetProject(nullptr);
        engine::PlayerFiles::Close();
        if (!keepsFiles) std::filesystem::remove_all(folder);
        engine::Resources::Forget();  // what a test has added, too
    }

    void StartWithLevel(int level) {
        project.Get<Core::Initialisation::InitialisationController>().StartWithLevel(level);
        engine::Scenes::Load("Scenes/LauncherScene");
    }
    void Frame() {
        engine::Frame::Step(1.0 / 60, project);
        engine::Input::BeginFrame();
    }
    // Somebody who has agreed to the rules, at home; without lessons unless a test switches them on.
    void StartAtHome() {
        project.Get<GdprService>().SetConsent("terms-of-service", ConsentType::Given);
        project.Get<Core::Initialisation::InitialisationController>().StartWithScene("Scenes/WorldBuilderScene");
        engine::Scenes::Load("Scenes/LauncherScene");
        ASSERT_TRUE(PlayUntil([] { return IsIn("WorldBuilderScene"); }));
    }
    // False when it never comes to that.
    bool PlayUntil(const std::function<bool()>& isReached, double seconds = 60) {
        for (int i = 0; i < seconds * 60; ++i) {
            if (isReached()) return true;
            Frame();
        }
        return false;
    }
    // For what workers and the web do: they live in real time.
    bool WaitFor(const std::function<bool()>& isReached) {
        for (int i = 0; i < 4000 && !isReached(); ++i) {
            Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return isReached();
    }
    void Wait(double seconds) {
        PlayUntil([] { return false; }, seconds);
    }
    void PressEscape() {
        engine::Input::FeedKey("Escape", true);
        engine::Input::FeedKey("Escape", false);
    }

    // Where something is seen, in pixels: by the last camera that sees it, as touches are.
    static engine::Vec2 OnScreen(const engine::Object& object) {
        const engine::Vec2 centre = object.WorldBounds().Center();
        engine::Vec2 point;
        for (const engine::Camera* camera : engine::Camera::All()) {
            if (!camera->Target() && camera->WorldView().Contains(centre)) point = camera->WorldToScreen(centre);
        }
        return point;
    }
    // A finger comes down on it and is lifted. Several may do so within a frame.
    static void Tap(const engine::Object& object, int finger = 0) {
        const engine::Vec2 point = OnScreen(object);
        engine::Input::FeedTouch(finger, engine::TouchPhase::Began, point);
        engine::Input::FeedTouch(finger, engine::TouchPhase::Ended, point);
    }
    // As long as a finger usually stays.
    void Press(const engine::Object& object) {
        const engine::Vec2 point = OnScreen(object);
        engine::Input::FeedTouch(0, engine::TouchPhase::Began, point);
        Wait(0.1);
        engine::Input::FeedTouch(0, engine::TouchPhase::Ended, point);
        Wait(2);
    }

    // Home's buttons are there, and nothing lies over them.
    static bool IsHomeFree() {
        if (!IsIn("WorldBuilderScene")) return false;
        engine::Container& home = engine::Scenes::Active().GetContainer();
        const auto& ui = home.Get<WorldBuilderUIController>();
        return ui.CurrentUIModeIsTopLevel() && !ui.UIIsUpdating() && home.Get<PopupManager>().HasNoActivePopup();
    }
    // Closes whatever is open, as somebody does who wants to get on.
    bool CloseEverything() {
        int frame = 0;
        return PlayUntil([&] {
            if (IsHomeFree()) return true;
            if (++frame % 60 == 0) PressEscape();
            return false;
        });
    }

    template <class T>
    static T* FindInScenes() {
        for (const auto& scene : engine::Scenes::Loaded()) {
            for (const engine::Object* root : scene->Roots()) {
                if (T* found = root->GetInChildren<T>()) return found;
            }
        }
        return nullptr;
    }
    static bool IsIn(std::string_view scene) { return engine::Scenes::Active().Name() == scene; }
    MatchThree::MatchGameController* Game() { return project.Get<MatchThree::MatchGameControllerProvider>().Current(); }

    const engine::Path folder = engine::Path(testing::TempDir()) / ("played_game_" + std::to_string(::getpid()));
    bool keepsFiles = false;  // for another start on the same device
    const std::optional<engine::Path> content;
    engine::MainLoop loop{{.isOffscreen = true, .data = folder, .content = content, .seed = 3}, "Test", "test"};
    engine::Container project{"the project"};
};

}  // namespace Velmora
