/*
 * Tests how the pictures and characters of an event get into a scene. GMCK finds textures by asset
 * id in a folder, swaps them into existing images and keeps them until the last object it is
 * attached to is destroyed. The skeleton instantiator loads a character by its virtual name
 * through the content system.
 */
#include <gtest/gtest.h>

#include "content/content_bindings.h"
#include "content/view/cas_skeleton_instantiator.h"
#include "content/view/cask_self_destruct.h"
#include "content/view/engine_assets.h"
#include "content/view/gmck.h"
#include "engine/base/frame_time.h"
#include "engine/graphics/bitmap.h"
#include "engine/scene/scene.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "support/game_folders.h"

namespace Velmora::Content {
namespace {

// Sets up a project container and an event folder with a single picture, "lanterns"; any other
// name stands for something the event doesn't have.
class EventSkin : public GameFoldersTest {
protected:
    void SetUp() override {
        GameFoldersTest::SetUp();
        engine::Time::Reset();
        engine::Scenes::SetProject(&m_project);
        std::filesystem::create_directories(m_root);
        // Four by two pixels of four bytes each. The file gets no extension, because the kit looks
        // for the bare asset id in this folder.
        engine::Bitmap{4, 2, std::vector<std::uint8_t>(4 * 2 * 4, 200)}.SavePng(m_root / "lanterns");
    }
    void TearDown() override {
        // Taken back before m_project is destroyed, so the scenes aren't left with a dangling
        // pointer.
        engine::Scenes::SetProject(nullptr);
        GameFoldersTest::TearDown();
    }
    // Makes an image whose texture carries the given name, the only link to the event's files. At
    // 8x8 (256 bytes) it differs from the 4x2 replacement.
    static engine::Image& Show(const char* textureName) {
        auto& image = engine::Object::Create("Picture").Add<engine::Image>();
        image.SetSprite(engine::Sprite::FromTexture(
            engine::Texture::FromBitmap({8, 8, std::vector<std::uint8_t>(256)}, textureName)));
        return image;
    }

    engine::Container m_project{"test"};
    // The path is put together only when a texture is asked for, so the folder may be created
    // later, in SetUp.
    std::shared_ptr<GMCK> m_kit =
        std::make_shared<GMCK>([this](const std::string& assetId) { return m_root / assetId; });
};

TEST_F(EventSkin, ReplacesPicturesThatTheEventHas) {
    auto& replaced = Show("lanterns");
    auto& kept = Show("stones");
    const auto old = kept.GetSprite();
    m_kit->ReskinObject(replaced.GetObject());
    m_kit->ReskinObject(kept.GetObject());
    EXPECT_EQ(replaced.GetSprite()->texture->Width(), 4);
    // The new texture is 4 wide, but the sprite keeps its size of 8, so reskinning doesn't change
    // the layout.
    EXPECT_EQ(replaced.GetSprite()->size.x, 8);
    EXPECT_EQ(kept.GetSprite(), old);
}

// The kit itself lives on in the fixture throughout. What ends with the second object is its store
// of loaded textures, so the same name is then read from disk again.
TEST_F(EventSkin, LastUserTakesTheTexturesAlong) {
    auto& first = engine::Object::Create("First");
    auto& second = engine::Object::Create("Second");
    GMCKSelfDestruct::AttachGMCKAsSelfDestructing(&first, m_kit);
    GMCKSelfDestruct::AttachGMCKAsSelfDestructing(&second, m_kit);
    EXPECT_EQ(GMCKSelfDestruct::AttachGMCKAsSelfDestructing(nullptr, m_kit), nullptr);
    const auto texture = m_kit->LoadTexture("lanterns");
    EXPECT_EQ(m_kit->LoadTexture("lanterns"), texture);
    EXPECT_EQ(m_kit->LoadTexture("none"), nullptr);
    first.Destroy();
    // Destroy only marks the object; without this call the kit would still count it as a user.
    engine::World::CarryOutDestructions();
    EXPECT_EQ(m_kit->LoadTexture("lanterns"), texture);
    second.Destroy();
    engine::World::CarryOutDestructions();
    EXPECT_NE(m_kit->LoadTexture("lanterns"), texture);
}

TEST_F(EventSkin, CharactersComeFromTheContent) {
    BindContent(m_project);
    RegisterEngineAssets(m_project.Get<AssetLoaders>());
    engine::Files::Write(m_root / "own/Tom.template.json",
                         R"({"name": "Tom", "Character": {"skins": {"wet": {}}, "skin": ""}})");
    engine::Resources::AddRoot(m_root / "own");
    VirtualFolderInfo map;
    VirtualResourceInfo resource;
    resource.Name = "Tom";
    // Leads to Tom.template.json below the resource root added above.
    resource.FileSystemPath = "Tom";
    resource.Type = VirtualResourceType::Resources;
    map.AddResource(std::move(resource));
    m_project.Get<ContentAbstractionSystem>().AddToVirtualMap(map);

    const engine::Container::Scope scope(m_project);
    auto& holder = engine::Object::Create("Holder");
    // Inactive while path and skin are set, since activation is what loads the character.
    holder.SetActive(false);
    auto& maker = holder.Add<CASSkeletonInstantiatorMono>();
    maker.SetTemplatePath("Tom");
    maker.SetSkin("wet");
    holder.SetActive(true);
    ASSERT_TRUE(maker.GetCharacter());
    EXPECT_EQ(maker.GetCharacter()->Skin(), "wet");
    maker.LoadCharacter();
    // A second load must not leave two characters under the holder.
    EXPECT_EQ(holder.Children().size(), 1u);

    engine::LogCapture log;
    // Never added to the virtual map, so creation gives null and a log entry instead of a
    // character.
    maker.SetTemplatePath("Jerry");
    EXPECT_EQ(maker.CreateCharacter(), nullptr);
    EXPECT_TRUE(log.Has("Can't load 'Jerry' from CAS"));
}

}  // namespace
}  // namespace Velmora::Content
