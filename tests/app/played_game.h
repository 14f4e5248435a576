#pragma once

#include <unistd.h>

#include <gmock/gmock.h>

#include "app/installers/project_installer.h"
#include "app/startup/initialisation_controller.h"
#include "engine/app/frame.h"
#include "engine/app/main_loop.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "match3/game/auto_play_controller.h"
#include "match3/game/match_game_controller.h"
#include "support/keep_drivers_loaded.h"

namespace Velmora {

// The whole game from its start, a frame at a time and without a picture.
struct PlayedGame : testing::Test {
    PlayedGame() {
        engine::Scenes::SetProject(&project);
        InstallProject(project);
        project.Start();
    }
    void TearDown() override {
        KeepDriversLoaded();
        project.Dispose();
        engine::Frame::EndAll();
        engine::Scenes::SetProject(nullptr);
        std::filesystem::remove_all(folder);
    }

    void StartWithLevel(int level) {
        project.Get<Core::Initialisation::InitialisationController>().StartWithLevel(level);
        engine::Scenes::Load("Scenes/LauncherScene");
    }
    void Frame() {
        engine::Frame::Step(1.0 / 60, project);
        engine::Input::BeginFrame();
    }
    // False when it never comes to that.
    bool PlayUntil(const std::function<bool()>& isReached, double seconds = 60) {
        for (int i = 0; i < seconds * 60; ++i) {
            if (isReached()) return true;
            Frame();
        }
        return false;
    }
    void PressEscape() {
        engine::Input::FeedKey("Escape", true);
        engine::Input::FeedKey("Escape", false);
    }

    static bool IsIn(std::string_view scene) { return engine::Scenes::Active().Name() == scene; }
    MatchThree::MatchGameController* Game() { return project.Get<MatchThree::MatchGameControllerProvider>().Current(); }

    const engine::Path folder = engine::Path(testing::TempDir()) / ("played_game_" + std::to_string(::getpid()));
    engine::MainLoop loop{{.isOffscreen = true, .data = folder, .seed = 3}, "Test", "test"};
    engine::Container project{"the project"};
};

}  // namespace Velmora
