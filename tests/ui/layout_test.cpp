/*
 * Builds small trees from JSON, lets the layout components run for a frame or calls them directly,
 * and compares the resulting anchors, positions and sizes with numbers worked out by hand. Some
 * layouts write anchors, which are shares of the parent, others write positions in units, and the
 * checks read whichever is meant. The later tests cover the safe area, canvas layers, tutorial
 * widgets and the helpers that search, copy and scale trees.
 */
#include "engine/scene/screen.h"
#include "ui/layout/canvas_layers.h"
#include "ui/layout/placing_layouts.h"
#include "ui/layout/screen_anchors.h"
#include "ui/layout/tutorial_widgets.h"
#include "ui/layout/ui_alignment_controller.h"
#include "ui/layout/ui_utils.h"
#include "ui/ui_fixture.h"

namespace Velmora::UI {
namespace {

using Layouts = UIFixture;

TEST_F(Layouts, FillCellsOfTheirParent) {
    // A switched-off child still counts for the cell size but takes no place: aBcd keeps cells of
    // 0.25, set at 0, 0.25 and 0.50. A stepMultiplier of 1.3 stretches the whole row to 1.3 of the
    // parent, from -0.15 to 0.90 + 0.25 = 1.15, so the step is (1.3 - 0.25) / 3 = 0.35. A single
    // child has no step at all and stays at 0.
    const struct {
        const char* layout;
        const char* children;  // one letter each; capitals are switched off
        const char* cells;     // left,bottom of each child's cell, and the size of the first
    } cases[] = {
        {R"("HorizontalAnchoredLayoutMono": {})", "abcd", "0.00,0.00 0.25,0.00 0.50,0.00 0.75,0.00 (0.25x1.00)"},
        {R"("HorizontalAnchoredLayoutMono": {})", "aBcd", "0.00,0.00 0.25,0.00 0.50,0.00 (0.25x1.00)"},
        {R"("HorizontalAnchoredLayoutMono": {"stepMultiplier": 1.3, "centerAlign": true})", "abcd",
         "-0.15,0.00 0.20,0.00 0.55,0.00 0.90,0.00 (0.25x1.00)"},
        {R"("HorizontalAnchoredLayoutMono": {"stepMultiplier": 2})", "a", "0.00,0.00 (1.00x1.00)"},
        {R"("VerticalAnchoredLayoutMono": {"alignment": "TOP"})", "ab", "0.00,0.50 0.00,0.00 (1.00x0.50)"},
        {R"("VerticalAnchoredLayoutMono": {"alignment": "BOTTOM"})", "ab", "0.00,0.00 0.00,0.50 (1.00x0.50)"},
        {R"("GridAnchoredLayoutMono": {"alignment": "CENTER", "numberOfCellsHoriz": 3, "numberOfCellsVert": 2})",
         "abcd", "0.00,0.50 0.33,0.50 0.67,0.50 0.00,0.00 (0.33x0.50)"},
        {R"("GridAnchoredLayoutMono": {"numberOfCellsVert": 2, "yStepMultiplier": 1.5})", "ab",
         "0.00,0.50 0.00,-0.50 (1.00x0.50)"},
        {R"("GridAnchoredLayoutMono": {"numberOfCellsHoriz": 2, "xStepMultiplier": 2, "alignment": "BOTTOM"})", "ab",
         "0.00,0.00 0.75,0.00 (0.25x1.00)"},
        {R"("GridAnchoredLayoutMono": {})", "", ""},
    };
    // The two grid multipliers differ. With yStepMultiplier 1.5 the rows keep their height of 0.5
    // and move apart by 1.0, out of the parent. With xStepMultiplier 2 the cells shrink from 0.5
    // to 0.25 and the last one ends at the right edge, 0.75 + 0.25 = 1.
    for (const auto& [layout, children, cells] : cases) {
        std::string parts;
        // Small letters come after capitals in the character set, so the comparison with 'a' gives
        // true for a child that is on.
        for (const char* letter = children; *letter; ++letter) {
            parts +=
                fmt::format(R"({}{{"anchor": "stretch", "active": {}}})", parts.empty() ? "" : ", ", *letter >= 'a');
        }
        engine::Object& parent = Make(fmt::format(R"({{"size": [200, 100], {}, "children": [{}]}})", layout, parts));
        Play(k_frame);
        std::string found, size;
        for (const engine::Object* child : parent.Children()) {
            if (!child->IsActive()) continue;
            // The cell is read from the anchors, as shares of the parent. That is why the 200 by
            // 100 of the parent doesn't appear in the expected text.
            const engine::Placement& place = child->Place();
            const engine::Vec2 extent = place.anchorMax - place.anchorMin;
            // Without the minus of a rounding error.
            found += fmt::format("{:.2f},{:.2f} ", place.anchorMin.x + 1e-4f, place.anchorMin.y + 1e-4f);
            if (size.empty()) size = fmt::format("({:.2f}x{:.2f})", extent.x, extent.y);
        }
        EXPECT_EQ(found + size, cells) << layout << children;
    }
}

TEST_F(Layouts, PlaceChildrenAtEvenSteps) {
    // The step is the size of the parent divided by its three children: 300 / 3 = 100 upright and
    // 600 / 3 = 200 across, halved by a stepMultiplier of 0.5. Top starts at the upper edge, 150,
    // and runs down; Center and BottomLeft run up. TopRight starts at the right edge, 300, and
    // runs on outwards. The 7 on the other axis must stay untouched.
    const struct {
        const char* layout;
        std::vector<engine::Vec2> places;
    } cases[] = {
        {R"("VerticalPositionLayoutMono": {"alignment": "Top"})", {{7, 150}, {7, 50}, {7, -50}}},
        {R"("VerticalPositionLayoutMono": {"alignment": "Center"})", {{7, -100}, {7, 0}, {7, 100}}},
        {R"("VerticalPositionLayoutMono": {"alignment": "BottomLeft"})", {{7, -150}, {7, -50}, {7, 50}}},
        {R"("HorizontalPositionLayoutMono": {"alignment": "TopRight"})", {{300, 7}, {500, 7}, {700, 7}}},
        {R"("HorizontalPositionLayoutMono": {"alignment": "Bottom", "stepMultiplier": 0.5})",
         {{-100, 7}, {0, 7}, {100, 7}}},
    };
    for (const auto& [layout, places] : cases) {
        const engine::Object& parent = Make(fmt::format(
            R"({{"size": [600, 300], {}, "children": [{{"at": [7, 7]}}, {{"at": [7, 7]}}, {{"at": [7, 7]}}]}})",
            layout));
        Play(k_frame);
        for (std::size_t i = 0; i < places.size(); ++i) {
            EXPECT_NEAR(parent.Children()[i]->AnchoredPosition().x, places[i].x, 0.01) << layout;
            EXPECT_NEAR(parent.Children()[i]->AnchoredPosition().y, places[i].y, 0.01) << layout;
        }
    }
}

TEST_F(Layouts, TakeTheSizesOfOthers) {
    engine::Object& plate = Make(R"({
        "size": [10, 10], "ScaleWithFriend": {"friendTransform": "Box", "padding": [20, 30]},
        "children": [{
            "name": "Box", "size": [10, 10], "ScaleWithChildren": {"scaleHorizontal": true, "minimum": [50, 0], "padding": [8, 0]},
            "children": [{"name": "Text", "Label": {"text": "Ahoy", "wraps": false}, "ScaleWithTextMono": {"scaleHorizontal": true, "scaleVertical": true}},
                         {"size": [40, 0]}]
        }]})");
    // One frame has to carry the size through the whole chain: the text measures itself, the box
    // adds up its children and its padding, and the plate follows the box with a padding of its
    // own.
    Play(k_frame);
    const engine::Object& box = *plate.FindChild("Box");
    const engine::Vec2 text = box.FindChild("Text")->Size();
    EXPECT_GT(text.x, 20);
    // The box scales its width alone, so its height stays 10.
    EXPECT_EQ(box.Size(), (engine::Vec2{text.x + 40 + 8, 10}));
    EXPECT_EQ(plate.Size(), (box.Size() + engine::Vec2{20, 30}));
    // Goes through a copy of the list, since destroying children may change the list of the box.
    for (engine::Object* child : std::vector(box.Children())) child->Destroy();
    Play(2 * k_frame);
    // Without children the width would be the padding of 8, which the minimum raises to 50. The
    // padding is not added to the minimum.
    EXPECT_EQ(box.Size(), (engine::Vec2{50, 10}));
}

TEST_F(Layouts, KeepGroupsInTheMiddle) {
    engine::Object& popup = Make(R"({
        "at": [30, 40], "size": [100, 100], "UIAlignmentController": {"alignmentType": "XY"},
        "children": [
            {"name": "Panel", "at": [100, 0], "size": [200, 100], "UIAlignmentController": {"alignmentType": "XY"},
             "children": [{"name": "Inner", "at": [60, 0], "size": [20, 20], "UIAlignmentController": {}}]},
            {"name": "Side", "at": [300, 0], "size": [100, 100], "UIAlignmentController": {}}
        ]})");
    auto* group = popup.Get<UIAlignmentController>();
    // Panel covers 0 to 200 and Side 250 to 350. The middle of both is 175, which is taken from
    // their places: 100 - 175 = -75 and 300 - 175 = 125. Panel is a group too, so the same call
    // centres Inner within it.
    group->AlignAllActiveChildUIComponents();
    const engine::Object *panel = popup.FindChild("Panel"), *side = popup.FindChild("Side");
    EXPECT_EQ(panel->AnchoredPosition(), (engine::Vec2{-75, 0}));
    EXPECT_EQ(side->AnchoredPosition(), (engine::Vec2{125, 0}));
    EXPECT_EQ(panel->FindChild("Inner")->AnchoredPosition(), (engine::Vec2{0, 0}));
    // Hidden parts don't count. Panel is alone now and goes to the middle itself.
    popup.FindChild("Side")->SetActive(false);
    group->AlignAllActiveChildUIComponents();
    EXPECT_EQ(panel->AnchoredPosition(), (engine::Vec2{0, 0}));
}

TEST_F(Layouts, FollowTheScreen) {
    using Handler = ScreenSafeAreaHandler;
    // Leaves 90 free at the bottom and 90 at the top of a screen 2340 high. HorizontalOnly ignores
    // these and gives the full height; VerticalOnly keeps them.
    const engine::Rect notch{0, 90, 1080, 2160};
    const engine::Vec2 screen{1080, 2340};
    EXPECT_EQ(Handler::AreaFor(Handler::SafeAreaType::HorizontalOnly, notch, screen), (engine::Rect{0, 0, 1080, 2340}));
    EXPECT_EQ(Handler::AreaFor(Handler::SafeAreaType::VerticalOnly, notch, screen), notch);

    // The part hangs in a small holder away from the edge, yet a screenPivot of 1, 0 means the
    // lower right corner of the canvas, not of its parent.
    const engine::Object& holder = Make(R"({"at": [100, 50], "size": [10, 10], "children": [
        {"name": "Part", "CanvasAnchorMono": {"screenPivot": [1, 0]}}]})");
    Play(k_frame);
    const engine::Vec2 corner = holder.FindChild("Part")->WorldPosition().XY();
    EXPECT_NEAR(corner.x, canvas->WorldBounds().Max().x, 0.01);
    EXPECT_NEAR(corner.y, canvas->WorldBounds().y, 0.01);

    // The order given by the layer replaces the 99 set on the canvas.
    const engine::Object& arrow =
        Make(R"({"Canvas": {"order": 99}, "CanvasLayerApplicator": {"layer": "TutorialArrow"}})");
    EXPECT_EQ(arrow.Get<engine::Canvas>()->Order(), 6);
}

TEST_F(Layouts, TutorialsSlideTheirWidgetIn) {
    engine::Object& tutorial = Make(R"({
        "anchor": "stretch", "TutorialWidgetPositionData": {"widgetPositions": {"TopRight": "Place"}},
        "children": [{"name": "Place", "anchor": "top right", "at": [-300, -200], "size": [400, 100]}]})");
    UIWidgetController widgets(tutorial);
    // There is no widget yet, and dismissing must put up with that.
    widgets.DismissWidget(false);
    engine::Object& words = Make(R"({"ContainableUIComponent": {}})");
    widgets.CreateWidget(words.Get<ContainableUIComponent>(), WidgetPosition::TopRight, SlideInDirection::Right);
    // CreateWidget has wrapped the words in a box, now their parent. It waits switched off with
    // its left edge at the right end of the screen, ready to slide in from there.
    const engine::Object& box = *words.Parent();
    const float screenEnd = canvas->WorldBounds().Max().x;
    EXPECT_FALSE(box.IsActive());
    EXPECT_NEAR(box.WorldBounds().x, screenEnd, 0.1);

    int shown = 0;
    // Showing a widget that is already on its way doesn't start anew, and of the two callbacks one
    // runs.
    for (int i = 0; i < 2; ++i) widgets.ShowWidget(false, [&] { ++shown; });
    Play(1);
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(box.AnchoredPosition(), (engine::Vec2{-300, -200}));
    widgets.DismissWidget(false);
    Play(0.1);
    widgets.ShowWidget(false);
    // Switching the tutorial off cuts the slide short. The box must then stand at its goal at
    // once, as no frame is played before the check.
    tutorial.SetActive(false);
    tutorial.SetActive(true);
    EXPECT_EQ(box.AnchoredPosition(), (engine::Vec2{-300, -200})) << "stuck on its way";
    // With true the box is gone at once; with false it needs time to slide out.
    widgets.DismissWidget(true);
    EXPECT_FALSE(box.IsActive());

    using Data = TutorialWidgetPositionData;
    // Capitals don't matter, and an unknown name falls back to TopLeft.
    EXPECT_EQ(Data::ParseWidgetPosition("bottomright"), WidgetPosition::BottomRight);
    EXPECT_EQ(Data::ParseWidgetPosition("somewhere"), WidgetPosition::TopLeft);
    const engine::LogCapture log;
    EXPECT_FALSE(tutorial.Get<Data>()->GetWidgetRectTransform(WidgetPosition::MiddleLeft));
    EXPECT_TRUE(log.Has("There is no position definition for MiddleLeft"));
}

TEST_F(Layouts, FindAndCopyPartsOfTrees) {
    const char* tree = R"({"name": "Root", "size": [200, 100], "children": [
        {"name": "A", "children": [{"name": "Target", "at": [1, 2], "scale": 3}]}, {"name": "Target"}, {"name": "C", "active": false}]})";
    engine::Object &root = Make(tree), &copy = Make(tree);
    // Goes down into A before it looks at the next sibling, so the deeper Target wins over the one
    // directly below Root.
    engine::Object* target = TransformExtension::FindChildRecursive(root, "Target");
    EXPECT_EQ(TransformExtension::GetPath(*target, &root), "Root/A/Target");
    EXPECT_EQ(TransformExtension::GetPath(*target, target), "Target");
    EXPECT_EQ(TransformExtension::ChildCountActiveSelves(root), 2);
    target->SetAnchoredPosition({8, 9});
    // Leaves one child without a partner of the same name, which the copying has to survive.
    // Settings go from the second argument to the first.
    copy.FindChild("C")->SetName("Other");
    TransformExtension::CopyHierarchyTransformSettings(copy, root);
    EXPECT_EQ(copy.FindChild("A/Target")->AnchoredPosition(), (engine::Vec2{8, 9}));

    // 960 by 540 is half of 1920 by 1080, so 200 by 100 becomes 100 by 50. Matching the copy,
    // still 200 by 100, is then done by a scale of 2 and not by the size.
    UIUtils::ScaleUIObjectToResolution(root, {960, 540});
    EXPECT_EQ(root.Size(), (engine::Vec2{100, 50}));
    UIUtils::ScaleUIObjectToMatchAnother(root, copy);
    EXPECT_EQ(root.Scale(), (engine::Vec2{2, 2}));
    EXPECT_THROW(UIUtils::ScaleUIObjectToMatchAnother(root, *target), std::invalid_argument);
    // The failed call must not have touched the scale.
    EXPECT_EQ(root.Scale(), (engine::Vec2{2, 2}));
}

}  // namespace
}  // namespace Velmora::UI
