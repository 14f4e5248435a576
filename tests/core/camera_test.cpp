/*
 * Moves and zooms a CameraController and compares where the camera ends up. Most expected places
 * follow from one sum: the border of the world minus half the view, whose half height is the
 * orthographic size. The soft border, the glide and the flights need time, so those tests play
 * frames between the calls.
 */
#include "core/camera/camera_controller.h"

#include "engine/scene/screen.h"
#include "game_fixture.h"

namespace Velmora {
namespace {

using engine::Vec2;

// Sees 1920x1080 of a world that is twice as large.
struct CameraMoves : GameFixture {
    CameraMoves() {
        engine::Object& object = engine::Object::Create("Camera");
        object.Add<engine::Camera>();
        camera = &object.Add<CameraController>();
        const engine::Rect world{-1920, -1080, 3840, 2160};
        // Both borders are the same here, so nothing draws the camera back from the edge.
        camera->SetMovementBounds(world, world);
        camera->SetZoomBounds({200, 540}, {200, 540});
    }
    Vec2 Place() const { return camera->Position().XY(); }
    CameraController* camera;
};

TEST_F(CameraMoves, KeepsTheViewInsideItsBorders) {
    camera->Translate({5000, -200});
    // The border at 1920 minus half the view, 960, leaves 960; y stays, being within its limit of
    // 540.
    EXPECT_EQ(Place(), (Vec2{960, -200}));
    // Zoomed in there is more room, and zooming out gives it back.
    camera->ZoomTowardsPoint(270, {960, 540});
    camera->Translate({5000, 0});
    // Half the size means half the view: 1920 - 480 = 1440.
    EXPECT_NEAR(Place().x, 1440, 1);
    // 600 is beyond the zoom bounds, so the size stops at 540 and the limit is 960 again.
    camera->ZoomTowardsPoint(600, {960, 540});
    EXPECT_NEAR(Place().x, 960, 1);
    EXPECT_EQ(camera->GetCameraOrthographicSize(), 540);
}

TEST_F(CameraMoves, KeepsItsBordersWhenTheWindowGetsWider) {
    const Vec2 before = engine::Screen::Size();
    camera->Translate({5000, 0});
    engine::Screen::Set({2560, 1080}, 0);
    // The view is now 2560 wide, and 1920 - 1280 = 640.
    EXPECT_NEAR(Place().x, 640, 1);
    EXPECT_NEAR(camera->RectForStreaming().width, 1.5f * 2560, 1);
    engine::Screen::Set(before, 0);
}

TEST_F(CameraMoves, IsDrawnBackToItsSoftBorderAndNoFurther) {
    camera->SetMovementBounds({-1860, -1020, 3720, 2040}, {-1920, -1080, 3840, 2160});
    camera->Translate({5000, 5000});
    Play(1.5);
    // The soft border gives 1860 - 960 = 900 and 1020 - 540 = 480; the hard one would allow 960
    // and 540.
    EXPECT_NEAR(Place().x, 900, 5);
    EXPECT_NEAR(Place().y, 480, 5);
}

TEST_F(CameraMoves, ZoomsWhereTheFingersAre) {
    const Vec2 fingers{1500, 800};
    const Vec2 before = engine::Camera::Main()->ScreenToWorld(fingers);
    camera->ZoomTowardsPoint(300, fingers);
    const Vec2 after = engine::Camera::Main()->ScreenToWorld(fingers);
    EXPECT_NEAR(before.x, after.x, 0.1f);
    EXPECT_NEAR(before.y, after.y, 0.1f);
}

TEST_F(CameraMoves, GlidesOnAfterAFlick) {
    Play(k_frame);
    camera->ApplyVelocity = false;
    for (int i = 0; i < 5; ++i) {
        // Each step gets its own frame, so the finger moves at 20 pixels per 1/60 s, or 1200 a
        // second.
        camera->TranslateFromScreenDisplacement({20, 0});
        Play(k_frame);
    }
    const float released = Place().x;
    camera->ApplyVelocity = true;
    Play(1.5);
    EXPECT_GT(Place().x, released + 100);
    const float rested = Place().x;
    Play(0.5);
    EXPECT_NEAR(Place().x, rested, 1);
}

TEST_F(CameraMoves, FliesAndGivesTheCameraBack) {
    int arrivals = 0;
    camera->AnimateToPosition({300, 0}, 400, 0, [&] { ++arrivals; });
    EXPECT_EQ(arrivals, 1) << "without time it is there at once";
    EXPECT_EQ(Place(), (Vec2{300, 0}));

    camera->AnimateToPosition({0, 0}, 540, 1, [&] { arrivals += 100; });
    Play(0.5);
    camera->Translate({500, 0});
    EXPECT_LT(Place().x, 300) << "nobody else moves it";
    // This replaces the flight under way; had the first callback run too, arrivals would be above
    // 100.
    camera->AnimateToPosition({-300, 0}, 400, 0.5, [&] { ++arrivals; });
    Play(1.5);
    EXPECT_EQ(arrivals, 2) << "only the second flight arrives";
    EXPECT_EQ(Place(), (Vec2{-300, 0}));
    EXPECT_FALSE(camera->LockCamera);
}

}  // namespace
}  // namespace Velmora
