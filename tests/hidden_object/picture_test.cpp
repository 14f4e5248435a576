/*
 * Checks the picture of a hidden object level: which thing a touch hits, how a found thing flies
 * off, and how shapes are outlined and measured. The Picture fixture builds a small scene from
 * JSON, and Hit asks it about points in the scene's own units. The last two tests need no such
 * scene, as they use a bitmap made by hand and a single touch shape.
 */
#include <gmock/gmock.h>

#include "core/game_fixture.h"
#include "hidden_object/view/hog_object_position_provider.h"
#include "hidden_object/view/picture_outlines.h"
#include "hidden_object/view/scene_items_container.h"

namespace Velmora::HiddenObject {
namespace {

using engine::Vec2;

// Two barrels that overlap, with a wall before the second one.
struct Picture : GameFixture {
    Picture() {
        engine::Object::Create("Camera").Add<engine::Camera>();
        place = &engine::Object::Create("Place");
        place->SetSize({2400, 1440});
        items = Make(R"({
            "extends": "HiddenObject/Picture",
            "SceneItemsContainer": {
                "folder": "objectives", "picture": "barrel",
                "things": [
                    {"id": "barrel", "at": [0, 0], "shape": "Box"},
                    {"id": "second", "picture": "barrel", "at": [40, 0], "shape": "Box"},
                    {"id": "crate", "at": [500, 0], "decor": true}
                ],
                "changes": [{"id": "second", "at": [60, 0]}]
            }
        })");
        // The width of the barrel's picture, from which a test works out a point just outside its
        // edge.
        size = engine::PictureLibrary::Find("objectives/barrel")->size.x;
    }
    SceneItemsContainer* Make(const char* json) {
        return engine::Template::FromJson(engine::ParseJson(json, "test"), "Picture")
            ->Instantiate(place)
            .Get<SceneItemsContainer>();
    }
    std::string Hit(Vec2 point, std::vector<std::string> wanted, float tolerance = 0) {
        // The container is given scaled points, so the test's point is multiplied by its world
        // scale. No hit comes back as an empty id.
        const float scale = items->GetObject().WorldScale().x;
        const auto* view = items->TestTouchAtPoint(point * scale, wanted, tolerance);
        return view ? view->ItemID() : "";
    }

    engine::Object* place;
    SceneItemsContainer* items;
    float size;
};

TEST_F(Picture, AnswersWithTheTopmostThingThatIsAskedFor) {
    EXPECT_EQ(Hit({20, 0}, {"barrel", "second"}), "second");
    EXPECT_EQ(Hit({20, 0}, {"barrel"}), "barrel");
    EXPECT_EQ(Hit({20, 0}, {"crate"}), "");
    // Beside both, the nearer one is not passed over.
    EXPECT_EQ(Hit({-size / 2 - 5, 0}, {"barrel", "second"}, 1), "");
    // This reach covers both barrels, and the upper one is the answer, just as for a touch inside
    // them.
    EXPECT_EQ(Hit({-size / 2 - 5, 0}, {"barrel", "second"}, 400), "second");
    items->SetActiveItemViews({"barrel"});
    EXPECT_EQ(Hit({20, 0}, {"barrel", "second"}), "barrel") << "the other one isn't there";
}

TEST_F(Picture, LetsAFoundThingFlyToItsName) {
    engine::Object& name = engine::Object::Create("Name");
    name.SetWorldPosition({300, -200, 0});
    bool hasLanded = false;
    HiddenObjectItemView* view = items->Find("barrel");
    view->ShowItemFound(false, {&name, {}}, [&hasLanded] { hasLanded = true; });
    EXPECT_EQ(Hit({0, 0}, {"barrel"}), "") << "it can't be found twice";
    // The list moves with the camera.
    Play(0.5);
    // The target moves from x = 300 to -300 half a second into the flight. Landing at -300 shows
    // that the thing follows it and doesn't keep to the position it had at the start.
    name.SetWorldPosition({-300, -200, 0});
    Play(1.5);
    EXPECT_TRUE(hasLanded);
    EXPECT_NEAR(view->GetObject().WorldPosition().x, -300, 1);
}

TEST_F(Picture, CanBePointedAt) {
    const auto provider = ObjectPositionProviderFactory::CreateObjectPositionProviderForSceneObject(*place);
    ASSERT_TRUE(dynamic_cast<HOGObjectPositionProvider*>(provider.get()));
    // The ids are parted by colons. "nothing" isn't in the picture and adds no rectangle, which
    // leaves two.
    provider->ParseQuery("Objects=barrel:second:nothing");
    EXPECT_EQ(provider->GetViewportRects(*engine::Camera::Main()).size(), 2u);
}

TEST(Outlines, LieAroundWhatIsSeen) {
    engine::Bitmap bitmap{40, 40, std::vector<std::uint8_t>(40 * 40 * 4)};
    // A small square in the lower left, counted from the top.
    for (int y = 26; y < 36; ++y) {
        // Four bytes make a pixel, and the fourth is its alpha. Rows 26 to 35 from the top are
        // rows 4 to 13 from the bottom, so the outline is expected near y = 4.
        for (int x = 4; x < 14; ++x) bitmap.pixels[static_cast<std::size_t>((y * 40 + x) * 4 + 3)] = 255;
    }
    // Begins as a point inside the square; beginning at 0, 0 would stretch the union to the corner
    // of the bitmap.
    engine::Rect seen{8, 8, 0, 0};
    for (const Vec2 point : PictureOutlines::Around(bitmap, {0, 0, 40, 40}))
        seen = seen.United({point.x, point.y, 0, 0});
    EXPECT_NEAR(seen.x, 4, 2);
    EXPECT_NEAR(seen.y, 4, 2);
    EXPECT_NEAR(seen.width, 9, 2);
    EXPECT_NEAR(seen.height, 9, 2);
    EXPECT_TRUE(PictureOutlines::Around(bitmap, {20, 20, 10, 10}).empty());
}

TEST(TouchShapes, KnowHowFarAwayAFingerIs) {
    TouchCollider& shape = engine::Object::Create("Shape").Add<TouchCollider>();
    shape.SetPoints(TouchCollider::Box({-10, -10, 20, 20}));
    for (const float mirrored : {1.0f, -1.0f}) {
        // A scale of -1 reverses the direction in which the corners run, and the distances must
        // stay the same.
        shape.GetObject().SetScale(Vec2{mirrored, 1});
        EXPECT_EQ(shape.SquaredDistanceTo({3, -9}), 0);
        EXPECT_NEAR(shape.SquaredDistanceTo({15, 0}), 25, 0.01f);
        // This point is 3 past the right edge and 4 past the top: 9 + 16 = 25.
        EXPECT_NEAR(shape.SquaredDistanceTo({13, 14}), 25, 0.01f);
    }
    engine::Frame::EndAll();
}

}  // namespace
}  // namespace Velmora::HiddenObject
