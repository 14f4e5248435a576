/*
 * Takes a scene loader through a refused load, an allowed one and the unloading of its scene, with
 * a loader whose check answers whatever the test has set.
 */
#include "core/scenes/scene_loader.h"

#include <gtest/gtest.h>

#include "engine/app/frame.h"
#include "engine/base/resources.h"

namespace Velmora {
namespace {

struct StoreLoader : SceneLoader {
    using SceneLoader::SceneLoader;
    bool isAllowed = false;
    // Answers at once, so a refused Load is already back at NOT_LOADED when it returns.
    void OnEnterCheckCanLoadState() override { OnCanLoadCheckFinished(isAllowed); }
    const std::string& GetSceneReference(const SceneSettings& settings) const override {
        return settings.storeFrontScene;
    }
};

TEST(SceneLoader, OpensASceneOverTheCurrentOneOnceTheCheckAllowsIt) {
    engine::Container project("the project");
    engine::Scenes::SetProject(&project);
    engine::Resources::AddRoot("assets/resources");
    {
        SceneSettings settings{.storeFrontScene = "Scenes/GdprScene"};
        // The block ends the loader's life before the frames are ended and the project is taken
        // away below.
        StoreLoader loader(settings);
        loader.Load();
        EXPECT_TRUE(loader.IsInState(SceneLoader::SceneLoadState::NOT_LOADED))
            << "refused, and ready to be asked again";
        loader.isAllowed = true;
        // Changed after the loader was built; the next Load has to use the new scene.
        settings.storeFrontScene = "Scenes/EmptyTestScene";
        engine::Path folder = testing::TempDir() + "scene_loader";
        engine::Files::Write(folder / "Scenes/EmptyTestScene.scene.json", R"({"objects": []})");
        engine::Resources::AddRoot(folder);
        loader.Load();
        for (int i = 0; i < 10 && !loader.IsInState(SceneLoader::SceneLoadState::LOADED); ++i) {
            // Lets the workers finish first, so that the frame can take up what they have loaded.
            engine::WorkerPool::WaitUntilIdle();
            engine::Frame::Step(1.0 / 60, project);
        }
        ASSERT_TRUE(loader.IsInState(SceneLoader::SceneLoadState::LOADED));
        EXPECT_EQ(engine::Scenes::Find("EmptyTestScene")->GetContainer().Get<std::string>("SourceScene"), "Kept");
        // Unloaded past the loader, which must notice it all the same.
        engine::Scenes::Unload("EmptyTestScene");
        EXPECT_TRUE(loader.IsInState(SceneLoader::SceneLoadState::NOT_LOADED));
    }
    engine::Frame::EndAll();
    engine::Scenes::SetProject(nullptr);
}

}  // namespace
}  // namespace Velmora
