/*
 * Checks the visual helpers one by one: effects that outlive their owner, tiling, turning,
 * waiting, sprite lookup and fading. Scene objects come from JSON and get a frame or more to act,
 * while the sprite cache and the texture sizes are plain calls without a scene. Lifetimes are
 * watched through engine::Ref, which turns false once its object is destroyed.
 */
#include "ui/animated/ui_animation_alpha_setter.h"
#include "ui/effects/free_effects.h"
#include "ui/effects/picture_utils.h"
#include "ui/effects/sprite_effects.h"
#include "ui/ui_fixture.h"

namespace Velmora::UI {
namespace {

using Effects = UIFixture;

TEST_F(Effects, OutliveWhatTheyBelongTo) {
    engine::Object& chest = Make(R"({
        "at": [100, 0], "DetachAndPlayVFX": {"vfxDefinitions": [{"key": "burst", "object": "Burst", "liveOnTime": 0.5}]},
        "children": [{"name": "Burst", "at": [5, 0], "active": false},
                     {"name": "Smoke", "DetachAndDestroyAfterTime": {"shouldClone": true, "liveOnTime": 0.5}}]})");
    auto* effects = chest.Get<DetachAndPlayVFX>();
    const float place = chest.FindChild("Burst")->WorldPosition().x;
    // An unknown key is put up with and does nothing; the next call still finds its effect.
    effects->DetachVFX("nothing");
    effects->DetachVFX("burst");
    // Detaching makes the effect a root of the scene, switches it on and keeps its world position,
    // so the end of the chest cannot take it along.
    const engine::Ref<engine::Object> burst = engine::Scenes::Active().FindRoot("Burst");
    ASSERT_TRUE(burst);
    EXPECT_TRUE(burst->IsActive());
    EXPECT_FLOAT_EQ(burst->WorldPosition().x, place);
    const engine::Ref<engine::Object> smoke =
        &chest.FindChild("Smoke")->Get<DetachAndDestroyAfterTime>()->DetachAndLive();
    chest.Destroy();
    // Both live for 0.5 seconds: at 0.4 they are still there, at 0.7 they are gone.
    Play(0.4);
    EXPECT_TRUE(burst && smoke);
    Play(0.3);
    EXPECT_FALSE(burst || smoke);
}

TEST_F(Effects, TileASpriteOverAFixedSize) {
    engine::Object& wall = Make(R"({"SpriteRenderer": {"sprite": "icons/coin"},
        "SpriteRendererTiled": {"scaleInWorldUnits": [200, 100], "xTiles": 3, "yTiles": 2}})");
    Play(k_frame);
    // The second round measures after a forced update. The scale must be worked out afresh there;
    // multiplied onto the old one, the wall would no longer be 200 by 100.
    for (int i = 0; i < 2; ++i) {
        const engine::Vec2 size = wall.Get<engine::SpriteRenderer>()->LocalBounds().Size() * wall.Scale();
        EXPECT_NEAR(size.x, 200, 0.01);
        EXPECT_NEAR(size.y, 100, 0.01);
        wall.Get<SpriteRendererTiled>()->ForceUpdate();
    }
}

TEST_F(Effects, FaceTheWayTheyGo) {
    engine::Object& rocket = Make(R"({"RotateToFaceDirectionOfMovement": {}})");
    Play(k_frame);
    // Down counts as 0 degrees, right as 90 and up as 180. The remainder folds the difference into
    // -180..180, so that 0 and 360 pass as the same direction.
    for (const auto& [step, degrees] : {std::pair{engine::Vec2{10, 0}, 90.0f}, {{0, 10}, 180.0f}, {{0, -10}, 0.0f}}) {
        rocket.SetAnchoredPosition(rocket.AnchoredPosition() + step);
        Play(k_frame);
        EXPECT_NEAR(std::remainder(rocket.WorldRotation() - degrees, 360), 0, 0.01);
    }
}

TEST_F(Effects, WaitNoLongerThanTheyMust) {
    bool holds = false;
    const engine::Wait wait = WaitForSecondsOrCondition(2, [&] { return holds; });
    Play(1.9);
    EXPECT_FALSE(wait.IsOver());
    // The condition is asked at the moment of IsOver, without a frame in between. Once it is false
    // again, the time decides: 1.9 + 0.2 is past the 2 seconds.
    holds = true;
    EXPECT_TRUE(wait.IsOver());
    holds = false;
    Play(0.2);
    EXPECT_TRUE(wait.IsOver());
}

TEST_F(Effects, FindPicturesWithoutTheirFolder) {
    const auto named = [](const char* name) {
        return std::make_shared<const engine::Sprite>(engine::Sprite{.name = name});
    };
    // Pictures are found by the part after the folder, so boats/red and tokens/red collide. The
    // first one keeps the name and the second is logged. One entry in all also shows that the
    // failed search for green logs nothing.
    const std::vector<engine::SpriteRef> sprites{named("boats/red"), named("boats/blue"), named("tokens/red")};
    const engine::LogCapture log;
    const SpriteCache cache(sprites);
    EXPECT_EQ(cache.Find("red"), sprites[0]);
    EXPECT_EQ(cache.Find("blue"), sprites[1]);
    EXPECT_EQ(cache.Find("green"), nullptr);
    EXPECT_EQ(log.Entries().size(), 1u);
    EXPECT_TRUE(log.Has("tokens/red"));
    // 1024 x 1024 pixels at 4 bytes are 4,194,304 bytes; at 2 bits they are 262,144.
    EXPECT_EQ(TextureUtils::GetMemorySize(1024, 1024, TextureFormat::RGBA32), 4'194'304);
    EXPECT_EQ(TextureUtils::GetMemorySize(1024, 1024, TextureFormat::PvrtcRGB2), 262'144);
}

TEST_F(Effects, FadeAnotherObjectInstead) {
    engine::Object &own = Make(R"({"UiAnimationAlphaSetter": {"targetAlpha": 0.5}})"), &other = Make("{}");
    Play(k_frame);
    EXPECT_EQ(own.Get<engine::CanvasGroup>()->Alpha(), 0.5f);
    // The setter moves over to the other object, which gets a CanvasGroup of its own, and takes
    // back the one it had put on its first object.
    own.Get<UiAnimationAlphaSetter>()->CacheRenderersInObject(other);
    own.Get<UiAnimationAlphaSetter>()->SetAlpha(0.2f);
    EXPECT_EQ(other.Get<engine::CanvasGroup>()->Alpha(), 0.2f);
    EXPECT_FALSE(own.Get<engine::CanvasGroup>());
}

}  // namespace
}  // namespace Velmora::UI
