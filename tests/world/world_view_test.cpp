/*
 * Tests how things in the world sleep, wake and give up picture memory, how night ends behind a
 * hidden world, and when a group reports that its animation is over. The fixture builds a camera,
 * boxes and a picture with cheaper versions on disk, and each test combines what it needs. Time
 * advances through Play, so checks after it see what the frames have done, while checks without it
 * see what a call does at once. The streaming tests open a window first, because they ask textures
 * for their handles.
 */
#include <gtest/gtest.h>

#include "core/game_fixture.h"
#include "engine/graphics/packed_picture.h"
#include "engine/platform/window.h"
#include "engine/ui/sprite_renderer.h"
#include "support/keep_drivers_loaded.h"
#include "world/view/world_entity_nested_animation_component.h"
#include "world/view/world_night.h"
#include "world/view/world_visibility.h"

namespace Velmora {
namespace {

struct WorldEntities : GameFixture {
    CameraController& MakeCamera() {
        auto& camera = engine::Object::Create("Camera");
        camera.Add<engine::Camera>();
        auto& controller = camera.Add<CameraController>();
        // Both rectangles reach from -5000 to 5000 across, so a test can send the camera to x =
        // 4000 without being held back at an edge.
        controller.SetMovementBounds({-5000, -540, 10000, 1080}, {-5000, -540, 10000, 1080});
        return controller;
    }
    WorldEntityView& MakeBox(const std::string& name, float x) {
        engine::Object& object = engine::Template::Load("World/Look")->Instantiate();
        object.SetName(name);
        object.SetAnchoredPosition({x, 0});
        // 8 x 8 pixels of four bytes make the 256 bytes given here. The memory limit in the
        // streaming test counts on that size.
        object.Add<engine::SpriteRenderer>().SetSprite(engine::Sprite::FromTexture(
            engine::Texture::FromBitmap({8, 8, std::vector<std::uint8_t>(256, 255)}, "box")));
        return *object.Get<WorldEntityView>();
    }
    // A picture of 16 x 16 with two cheaper versions.
    std::shared_ptr<engine::Texture> MakeSign() {
        const std::vector<std::uint8_t> pixels(16 * 16 * 4, 255);
        // The empty name puts the full picture in the folder itself and the versions of 8 and 4
        // pixels in folders beside it. The last argument of FromFile below, 2, matches the number
        // of these cheaper versions.
        for (const auto& [place, size] : {std::pair("", 16), std::pair("LOD1", 8), std::pair("LOD2", 4)}) {
            engine::Files::Write(folder / place / "sign.picture",
                                 engine::PackedPicture::Pack(size, size, pixels.data()));
        }
        return engine::Texture::FromFile(folder / "sign.picture", 16, 16, 2);
    }
};

TEST_F(WorldEntities, SleepOutOfViewAndWakeToPlay) {
    CameraController& camera = MakeCamera();
    auto& visibility = engine::Object::Create("World").Add<WorldVisibility>();
    visibility.SetCamera(camera);
    WorldEntityView &near = MakeBox("Near", 0), &far = MakeBox("Far", 4000), &hidden = MakeBox("Hidden", 4100);
    // Hidden before it is added, and close to Far, so that the camera's later visit to x = 4000
    // would show if visibility switched on things that others had switched off.
    hidden.GetObject().SetActive(false);
    for (auto* view : {&near, &far, &hidden}) visibility.Add(*view);
    Play(0.1);
    EXPECT_FALSE(near.IsAsleep());
    EXPECT_TRUE(far.IsAsleep());

    bool hasEnded = false;
    // Starting an animation has to wake the thing at once, before another frame runs. It must then
    // stay awake out of view until the callback comes, or the end would not be reported.
    far.PlaySwapInAnimation([&] { hasEnded = true; });
    EXPECT_FALSE(far.IsAsleep());
    Play(0.2);
    EXPECT_FALSE(far.IsAsleep());
    Play(2);
    EXPECT_TRUE(hasEnded);
    // Near is now 4000 units away and Far in the middle, so the two change places once frames have
    // run.
    camera.SetRawPosition({4000, 0, 0}, 540);
    Play(0.1);
    EXPECT_TRUE(near.IsAsleep());
    EXPECT_TRUE(far.GetObject().IsActiveInTree());
    EXPECT_FALSE(hidden.GetObject().IsActive()) << "somebody else has hidden it";
}

TEST_F(WorldEntities, SeeTheNewDayWhenTheyComeBackFromBehindAFilm) {
    engine::Object& world = engine::Object::Create("World");
    auto& night = engine::Object::Create("Night", &world).Add<WorldNight>();
    night.SkipDusk();
    night.Leave();
    // The night is a child of the world, so it goes inactive too and the frame time that follows
    // passes without it.
    world.SetActive(false);
    Play(0.1);
    world.SetActive(true);
    // No Play comes between waking the world and this check: the darkness has to be gone as soon
    // as the night is active again, not after a fade.
    EXPECT_EQ(WorldNight::Darkness(), 0);
}

TEST_F(WorldEntities, GiveTheirPicturesBackWhenTheyTakeTooMuch) {
    const engine::Window window({"test", {64, 64}, true});
    struct Operators : IRemoteSettingsSource {
        std::optional<std::vector<RemoteSettingsBlock>> UpdateAndGetBlocks() override {
            // Two pictures of 8 x 8 find room.
            return {{{WorldStreamingSettingsModel::k_typeAndVersion,
                      engine::ParseJson(R"({"Priority": 1, "maximumMemory": 512})", "test")}}};
        }
    } operators;
    // The service keeps a pointer to the source, so the source is declared first and outlives it.
    // The refresh comes before the manager is made, so that the limit is there when the manager
    // looks for it.
    RemoteSettingsService service(&operators);
    service.RefreshSettingsFromContentEngine();
    SpriteStreamingManager streaming{GlobalRemoteSettingsProvider(&service)};
    std::vector<SpriteStreamingManager::Pictures> things;
    for (int i = 0; i < 4; ++i) {
        things.push_back(SpriteStreamingManager::PicturesOf(MakeBox("Thing", 0).GetObject()));
        ASSERT_EQ(things.back().size(), 1u);
        // Asking for the handle loads the texture. Without it nothing would take up memory and
        // there would be nothing to give back.
        things.back().front().texture->Handle();  // as when it is drawn
        streaming.Need(things.back());
    }
    streaming.Need(things[1]);  // two places show the same
    // Four pictures take 1024 bytes and 512 are allowed. The second was needed twice and is left
    // once, so it stays in use. Of the others, the first and third were left earliest and have to
    // go, which brings the total to 512, and the fourth can stay.
    for (const auto& thing : things) streaming.Leave(thing);
    std::vector<bool> areLoaded;
    for (const auto& thing : things) areLoaded.push_back(thing.front().texture->IsLoaded());
    EXPECT_EQ(areLoaded, (std::vector{false, true, false, true})) << "the camera left them in this order";
    // The boxes still hold their textures when the test body ends and the window is gone, so the
    // textures are released while it exists.
    for (const auto& thing : things) thing.front().texture->Release();
    KeepDriversLoaded();
}

TEST_F(WorldEntities, ShowNoMoreDetailThanCanBeSeen) {
    const engine::Window window({"test", {64, 64}, true});
    RemoteSettingsService service(nullptr);
    SpriteStreamingManager streaming{GlobalRemoteSettingsProvider(&service)};
    const auto sign = MakeSign();
    const SpriteStreamingManager::Pictures pictures{{sign, 1.25f}};
    streaming.Need(pictures);
    // Gives the number of pixels loaded at a zoom. Update may ask for another version, the loop
    // waits until it has been read, and Handle brings it into use, so Bytes must come last. Four
    // bytes make a pixel.
    const auto pixelsFrom = [&](float pixelsPerUnit) {
        streaming.Update(pixelsPerUnit);
        while (streaming.HasActiveRequests()) engine::Texture::BringMissing();
        sign->Handle();
        return sign->Bytes() / 4;
    };
    // Measured against the 1.25 given with the sign, 1.2 is 0.96 and needs the full picture, while
    // 0.6 is 0.48, just under half, so that the version of half the size will do.
    EXPECT_EQ(pixelsFrom(1.2f), 16 * 16);
    EXPECT_EQ(pixelsFrom(0.6f), 8 * 8) << "from afar";
    EXPECT_EQ(pixelsFrom(0.01f), 4 * 4);
    EXPECT_EQ(pixelsFrom(3), 16 * 16) << "there is no more";
    streaming.ForceHighestLOD(pictures, true);
    EXPECT_EQ(pixelsFrom(0.01f), 16 * 16) << "somebody takes a picture of it";
    // Forcing has to end as well: the same distant zoom must fall back to the smallest version.
    streaming.ForceHighestLOD(pictures, false);
    EXPECT_EQ(pixelsFrom(0.01f), 4 * 4);
    sign->Release();
    KeepDriversLoaded();
}

TEST_F(WorldEntities, GetTheirDetailOnceTheCameraHasFlownPast) {
    const engine::Window window({"test", {64, 64}, true});
    const auto sign = MakeSign();
    RemoteSettingsService service(nullptr);
    GlobalRemoteSettingsProvider settings(&service);
    // The test hands the manager to nobody; it is reached through the project's container, so it
    // is registered before the visibility component is made.
    project.Single<SpriteStreamingManager>(
        [&](engine::Container&) { return std::make_unique<SpriteStreamingManager>(settings); });

    CameraController& camera = MakeCamera();
    auto& visibility = engine::Object::Create("World").Add<WorldVisibility>();
    visibility.SetCamera(camera);
    WorldEntityView& far = MakeBox("Far", 2400);
    far.Get<engine::SpriteRenderer>()->SetSprite(engine::Sprite::FromTexture(sign));
    visibility.Add(far);
    // Lets the box fall asleep first, as the loop below flies only while it sleeps.
    Play(0.1);
    // Moves the camera and plays a single frame, so a way of 0 is a frame in which the camera
    // rests.
    const auto fly = [&](float way) {
        camera.SetRawPosition({camera.Position().x + way, 0, 0}, 540);
        Play(k_frame);
    };
    const auto detail = [&] {
        while (sign->IsBeingRead()) engine::Texture::BringMissing();
        sign->Handle();  // as when it is drawn
        return sign->ShownDetail();
    };
    while (far.IsAsleep() && camera.Position().x < 2400) fly(200);
    // Detail 2 is the 4 x 4 version and 0 the full one. While the camera moves 200 units a frame,
    // the box makes do with the smallest, even after it has come into view.
    EXPECT_EQ(detail(), 2);
    fly(200);
    EXPECT_EQ(detail(), 2);
    fly(0);
    EXPECT_EQ(detail(), 0) << "the camera rests";
    sign->Release();
    KeepDriversLoaded();
}

TEST_F(WorldEntities, GroupReportsOnceWhenItsLastThingHasLanded) {
    engine::Object& group = engine::Template::FromJson(engine::ParseJson(R"({"extends": "World/Group",
        "WorldEntityNestedAnimationComponent": {"nestedWorldViews": [
            {"NestedViewController": "Table", "DelayTime": 0.5}, {"NestedViewController": "Lights"}]},
        "children": [{"extends": "World/Look", "name": "Table"}, {"extends": "World/Look", "name": "Lights"}]})",
                                                                         "test"),
                                                       "Terrace")
                                ->Instantiate();
    auto& view = *group.Get<WorldEntityView>();
    // Measured from the clip, so that the times below still fit when its length changes.
    const float one =
        group.FindChild("Table")->Get<WorldEntityView>()->GetAnimationDuration(WorldEntityView::k_swapIn.clip);
    ASSERT_GT(one, 0);
    int reports = 0;
    view.PlaySwapInAnimation([&] { ++reports; });
    Play(0.1);
    EXPECT_FALSE(group.FindChild("Table")->IsActive());
    EXPECT_TRUE(group.FindChild("Lights")->IsActive());
    // Now one + 0.4 seconds have passed. Lights is done after one, but Table started 0.5 late and
    // ends at one + 0.5, so a report here would have come from the wrong child. The next step
    // reaches one + 0.7.
    Play(one + 0.3);
    EXPECT_EQ(reports, 0);
    Play(0.3);
    EXPECT_EQ(reports, 1);
}

}  // namespace
}  // namespace Velmora
