#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/app/frame.h"
#include "engine/base/container.h"
#include "engine/base/files.h"
#include "engine/base/frame_time.h"
#include "engine/base/resources.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/ui/look.h"

namespace Velmora {

// Plays the game's own templates frame by frame, without a window.
struct GameFixture : testing::Test {
    GameFixture() {
        const engine::Path data = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data";
        engine::Folders::Set(data, folder, folder);
        engine::Resources::AddRoot(data / "resources");
        engine::Look::Load();
        engine::Time::Reset();
        engine::Scenes::SetProject(&project);
    }
    // Before the fixtures' members go, which objects may still talk to.
    void TearDown() override {
        engine::Frame::EndAll();
        engine::Resources::Forget();
        engine::Template::Forget();
        std::filesystem::remove_all(folder);
    }

    void Play(double seconds) {
        for (double time = 0; time < seconds; time += k_frame) engine::Frame::Step(k_frame, project);
    }

    static constexpr double k_frame = 1.0 / 60;
    // Removed at the end.
    const engine::Path folder = engine::Path(testing::TempDir()) / ("game_test_" + std::to_string(::getpid()));
    engine::Container project{"the game"};
};

}  // namespace Velmora
