/*
 * Runs the interface as a player would use it: controls are built from JSON under a canvas,
 * touched or typed at through the input system, and judged by what they call, where they lie or
 * what is painted. A Notebook on the canvas writes down the calls it gets, and reading its notes
 * empties them, so each check sees what happened since the one before. Input is fed first and then
 * a frame is stepped, which delivers it. Further fixtures add the game's own look, a real renderer
 * and a scroll view.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/app/frame.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/graphics/renderer.h"
#include "engine/input/input.h"
#include "engine/input/touch_router.h"
#include "engine/platform/window.h"
#include "engine/scene/camera.h"
#include "engine/scene/layout.h"
#include "engine/scene/painter.h"
#include "engine/scene/scene.h"
#include "engine/scene/screen.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/look.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/sprite_renderer.h"
#include "engine/ui/text_input.h"
#include "engine/ui/toggle.h"

namespace engine {

// Notes what the controls around it call.
class Notebook : public Component {
public:
    std::string m_notes;
    void OnQuit() { m_notes += "quit "; }
    void OnTab(int tab) { m_notes += fmt::format("tab{} ", tab); }
    void OnSwitch(bool isOn) { m_notes += isOn ? "on " : "off "; }
    // fmt writes a whole float without a fraction, so 7 becomes "volume7".
    void OnVolume(float volume) { m_notes += fmt::format("volume{} ", volume); }
    void OnName(const std::string& name) { m_notes += "name:" + name + " "; }
    // Destroys the object the Notebook is on, with the calling control if that lies below it.
    void OnVanish() { GetObject().Destroy(); }
    std::string Take() { return std::exchange(m_notes, {}); }
    // A method has to be listed here to be named in the data of a control, as in "onClick":
    // "OnQuit".
    DESCRIBE(Notebook, (Component), OnQuit, OnTab, OnSwitch, OnVolume, OnName, OnVanish)
};
REGISTER_COMPONENT(Notebook);

namespace {

constexpr float k_step = 1.0f / 60;

// A canvas on a full screen, and a finger to touch it with. Points are canvas units from the middle of the screen.
class UiTest : public testing::Test {
protected:
    void SetUp() override {
        Time::Reset();
        Screen::Set({1920, 1080}, 0);
        Scenes::SetProject(&m_project);
        Object::Create("Camera").Add<Camera>();
        m_canvas = &Object::Create("Canvas");
        m_canvas->Add<Canvas>();
        m_notebook = &m_canvas->Add<Notebook>();
    }
    void TearDown() override {
        // The frame code lets go of what it holds before the project goes and the objects are
        // counted.
        Frame::EndAll();
        Scenes::SetProject(nullptr);
        EXPECT_EQ(World::CountObjects(), 0);
    }

    Object& Make(const char* json) {
        // "Part" becomes the name of the new object if the JSON gives none, which is why a log
        // message below speaks of Canvas/Part.
        return Template::FromJson(ParseJson(json, "test"), "Part")->Instantiate(m_canvas);
    }

    void Frames(float seconds = k_step) {
        // Half a step is taken off because the sum of many 1/60 isn't exact; without it a rounding
        // error could add a frame. Half a second gives 30 steps.
        for (float passed = 0; passed < seconds - k_step / 2; passed += k_step) {
            Frame::Step(k_step, m_project);
            // Comes after the step, since tests feed their input before it. The other way round it
            // would stand between the input and the frame meant to see it.
            Input::BeginFrame();
        }
    }
    // On a screen of 1920 by 1080 a canvas unit is a pixel, so moving the origin to the corner is
    // enough. This doesn't hold for the small screen of PaintedTest.
    static Vec2 Pixels(Vec2 point) { return point + Vec2{960, 540}; }
    void Touch(TouchPhase phase, Vec2 point) {
        Input::FeedTouch(0, phase, Pixels(point));
        // Each phase gets a frame of its own, so controls see a touch begin before it moves or
        // ends.
        Frames();
    }
    void Tap(Vec2 point) {
        Touch(TouchPhase::Began, point);
        Touch(TouchPhase::Ended, point);
    }
    void Drag(Vec2 from, Vec2 to, int steps) {
        // The finger stays down at the end, so that a test can look at the drag before it lifts
        // it. steps must be at least 1.
        Touch(TouchPhase::Began, from);
        const Vec2 step = (to - from) / static_cast<float>(steps);
        for (int i = 1; i <= steps; ++i) Touch(TouchPhase::Moved, from + step * static_cast<float>(i));
    }
    std::string Notes() { return m_notebook->Take(); }

    Container m_project{"the project"};
    Object* m_canvas = nullptr;
    Notebook* m_notebook = nullptr;
};

std::vector<Rect> ChildRects(const Object& parent) {
    std::vector<Rect> rects;
    for (const Object* child : parent.Children()) {
        const Rect rect = child->LocalRect();
        // A child's position is that of its pivot, and its rectangle is measured from there;
        // together they give its lower left corner, here counted from that of the parent. Scale
        // and rotation are left out.
        const Vec2 low = child->LocalPosition().XY() + rect.Min() - parent.LocalRect().Min();
        rects.push_back({low.x, low.y, rect.width, rect.height});
    }
    return rects;
}

TEST_F(UiTest, LayoutsArrangeWithinTheCall) {
    struct Case {
        const char* what;
        const char* json;
        std::vector<Rect> expected;
    };
    // In the row, 50 + 5 + 100 are used of the 380 between the paddings; half of the remaining 225
    // and the padding put the first child at 122.5. In the column, 40 + 10 + 100 leave 250 over,
    // which go to the one flexible child and make it 350 high. In the narrow row, 100 remain above
    // the minimums where 200 are wanted, so each child gets half of its wish: 100 + 50 and 0 + 50.
    const Case cases[] = {
        {"a row keeps sizes, and passes by what is inactive or stays out",
         R"({"size": [400, 100], "RowLayout": {"padding": [10, 0], "spacing": 5, "alignment": "Center"}, "children": [
             {"size": [50, 20]}, {"size": [70, 70], "active": false}, {"size": [100, 60], "pivot": [0, 1]}]})",
         {{122.5f, 40, 50, 20}, {165, 15, 70, 70}, {177.5f, 20, 100, 60}}},
        {"a column shares out the room that is left over by what the children ask for",
         R"({"size": [100, 400], "ColumnLayout": {"spacing": 10, "controlsWidth": true, "controlsHeight": true,
             "expandsWidth": true}, "children": [
             {"LayoutElement": {"preferredHeight": 40}}, {"LayoutElement": {"preferredHeight": 100,
             "flexibleHeight": 1}}]})",
         {{0, 360, 100, 40}, {0, 0, 100, 350}}},
        {"short of room, children shrink towards their minimum",
         R"({"size": [200, 50], "RowLayout": {"controlsWidth": true}, "children": [
             {"size": [0, 50], "LayoutElement": {"minWidth": 100, "preferredWidth": 200}},
             {"size": [0, 50], "LayoutElement": {"minWidth": 0, "preferredWidth": 100}}]})",
         {{0, 0, 150, 50}, {150, 0, 50, 50}}},
        {"a grid fills its columns row by row from the top",
         R"({"size": [230, 300], "GridLayout": {"cellSize": [70, 40], "spacing": [10, 20], "columns": 2,
             "alignment": "Top"}, "children": [{}, {}, {}]})",
         {{40, 260, 70, 40}, {120, 260, 70, 40}, {40, 200, 70, 40}}},
    };
    for (const Case& one : cases) {
        // The grid is 150 wide, 70 + 10 + 70, so 40 are left on each side of 230. Its first row
        // lies at 300 - 40 = 260 and the next one 40 + 20 below. A last row that isn't full still
        // begins at the first column.
        Object& top = Make(one.json);
        Layouts::ArrangeNow(top);
        const std::vector<Rect> rects = ChildRects(top);
        ASSERT_EQ(rects.size(), one.expected.size());
        for (std::size_t i = 0; i < rects.size(); ++i) {
            // Inactive children keep their place in the list, so that the numbers match, but where
            // they lie is not checked.
            if (!top.Children()[i]->IsActive()) continue;
            EXPECT_EQ(ToJson(rects[i]), ToJson(one.expected[i])) << one.what << ", child " << i;
        }
    }
}

TEST_F(UiTest, NestedFittersSettleInOnePass) {
    Object& panel = Make(R"({"ColumnLayout": {"padding": 10}, "SizeFitter": {"fitsWidth": true,
        "fitsHeight": true}, "children": [
        {"name": "Row", "SizeFitter": {"fitsWidth": true, "fitsHeight": true}, "RowLayout": {"spacing": 4},
        "children": [
            {"size": [30, 50]}, {"name": "Last", "size": [40, 20]}]},
        {"name": "Square", "size": [60, 0], "AspectFitter": {"aspect": 2}}]})");
    Layouts::ArrangeNow(panel);
    // The row is 30 + 4 + 40 = 74 wide and 50 high, and the square is 60 wide and, with an aspect
    // of 2, 30 high. With 10 of padding on each side that makes 74 + 20 by 50 + 30 + 20. The row
    // must know its size before the panel can.
    EXPECT_EQ(panel.Size(), (Vec2{94, 100}));
    // What leaves takes its room along at once, though it is destroyed only when the frame ends.
    panel.FindChild("Row/Last")->Destroy();
    Layouts::ArrangeNow(panel);
    // The row is now only 30 wide, so the square with its 60 decides the width: 60 + 20.
    EXPECT_EQ(panel.Size(), (Vec2{80, 100}));
}

TEST_F(UiTest, ButtonsCallWhatIsNamedInData) {
    LogCapture log;
    Make(R"({"at": [0, 0], "size": [100, 100], "Image": {}, "Button": {"onClick": [
        "Notebook.OnQuit", "OnQuit", {"call": "Notebook.OnTab", "argument": 2}, {"call": "OnTab", "argument": 3,
        "on": "Canvas"}, "Tabs.Select"]}})");
    Tap({0, 0});
    // The Notebook is on the canvas and not on the button, so a call finds its way up to it, with
    // or without the name of the component. The calls come in the order of the list, and the last
    // one, which nobody answers, is logged without harm to the others.
    EXPECT_EQ(Notes(), "quit quit tab2 tab3 ");
    EXPECT_TRUE(log.Has("Canvas/Part: nobody is there to answer to \"Tabs.Select\""));
}

TEST_F(UiTest, ButtonsAreClickedOnlyWhereAndWhenTheyAnswer) {
    Object& object = Make(R"({"size": [100, 100], "Image": {}, "Button": {"onClick": "OnQuit",
        "onHold": {"call": "OnTab", "argument": 1}}})");
    Button& button = *object.Get<Button>();
    Touch(TouchPhase::Began, {0, 0});
    EXPECT_LT(object.Scale().x, 1) << "gives way in the very frame of the touch";
    Touch(TouchPhase::Moved, {300, 0});
    Touch(TouchPhase::Ended, {300, 0});
    EXPECT_EQ(Notes(), "") << "lifted elsewhere";
    // Time for the button to swing back to its full size.
    Frames(0.5f);
    EXPECT_EQ(object.Scale(), (Vec2{1, 1}));

    Touch(TouchPhase::Began, {0, 0});
    // Long enough for a hold, which is told once, however long it lasts. Lifting the finger
    // afterwards is then no click.
    Frames(0.6f);
    Touch(TouchPhase::Ended, {0, 0});
    EXPECT_EQ(Notes(), "tab1 ") << "held, so not clicked";

    button.SetInteractable(false);
    Tap({0, 0});
    // Click obeys the same rules as a finger: it does nothing while the button or a group around
    // it doesn't answer.
    button.Click();
    EXPECT_EQ(Notes(), "");
    button.SetInteractable(true);
    m_canvas->Add<CanvasGroup>().SetInteractable(false);
    Tap({0, 0});
    EXPECT_EQ(Notes(), "") << "the group around it doesn't answer";
    m_canvas->Get<CanvasGroup>()->SetInteractable(true);
    button.Click();
    EXPECT_EQ(Notes(), "quit ");
}

TEST_F(UiTest, ACallMayDestroyTheControl) {
    // The nearest Notebook is the one on the panel, so OnVanish destroys the panel with the button
    // in it, while the button still has a second call on its list.
    Object& panel = Make(R"({"Notebook": {}, "children": [
        {"size": [100, 100], "Image": {}, "Button": {"onClick": ["OnVanish", "OnQuit"]}}]})");
    const Ref<Object> watched = &panel;
    Tap({0, 0});
    EXPECT_FALSE(watched);
}

TEST_F(UiTest, ControlsTellEachChangeOnceAndSilentOnesNever) {
    Object& toggle = Make(R"({"at": [-500, 0], "size": [100, 50], "Image": {}, "Toggle": {"onChange": "OnSwitch",
        "knob": "Knob", "onPart": "On"},
        "children": [{"name": "Knob", "at": [25, 0]}, {"name": "On"}]})");
    // In the data the knob stands where it belongs when the toggle is on. Off, as at the start, it
    // goes to the mirrored place, from 25 to -25.
    EXPECT_EQ(toggle.FindChild("Knob")->AnchoredPosition().x, -25);
    Tap({-500, 0});
    // It is on already since the tap, so this adds no second note.
    toggle.Get<Toggle>()->SetOn(true);
    EXPECT_EQ(Notes(), "on ");
    toggle.Get<Toggle>()->SetOnSilently(false);
    EXPECT_EQ(Notes(), "");
    // A silent change calls nobody but still updates the parts.
    EXPECT_FALSE(toggle.FindChild("On")->IsActive());

    Object& object = Make(R"({"at": [500, 0], "size": [200, 50], "Image": {}, "Slider": {"wholeNumbers": true,
        "onChange": "OnVolume"}})");
    Slider& slider = *object.Get<Slider>();
    // The slider has its first range here, which ends at 1. It remembers the 7 it was asked for
    // and takes it as soon as SetRange allows, and that change is told.
    slider.SetValueSilently(7);
    slider.SetRange(0, 10);
    EXPECT_EQ(slider.Value(), 7) << "the value came before its range";
    EXPECT_EQ(Notes(), "volume7 ") << "it was 1 until the range allowed for more";
    // The slider reaches from x = 400 to 600, so 20 units are one step of the value. The touch at
    // 500 gives 5, and the moves to about 520, 541 and 561 give 6, 7 and 8. Lifting the finger
    // adds no note.
    Drag({500, 0}, {561, 0}, 3);
    Touch(TouchPhase::Ended, {561, 0});
    EXPECT_EQ(slider.Value(), 8);
    EXPECT_EQ(Notes(), "volume5 volume6 volume7 volume8 ");
}

TEST_F(UiTest, DropDownsOfferTheirOptions) {
    Object& object = Make(R"({"size": [200, 50], "Image": {}, "DropDown": {"options": ["Red", "Green"],
        "onChange": "OnTab", "list": "List", "row": "Row"},
        "children": [{"name": "List", "ColumnLayout": {}, "at": [0, -200], "size": [200, 200], "children": [
            {"name": "Row", "size": [200, 50], "Image": {}, "Button": {}}]}]})");
    DropDown& menu = *object.Get<DropDown>();
    menu.AddOption("Blue");
    Tap({0, 0});
    ASSERT_TRUE(menu.IsOpen());
    // The list reaches from y = -100 down to -300 and its rows are 50 high, so the third, Blue,
    // lies between -200 and -250. Its index is 2, as they count from 0.
    Tap({0, -225});  // the third row
    EXPECT_EQ(Notes(), "tab2 ");
    EXPECT_FALSE(menu.IsOpen());
    menu.SelectSilently(1);
    EXPECT_EQ(Notes(), "");
    EXPECT_EQ(menu.Selected(), 1);
}

TEST_F(UiTest, TextInputTakesOnlyWhatItAllows) {
    Object& object = Make(R"({"size": [200, 50], "Image": {}, "TextInput": {"text": "é", "characters": "éabc",
        "longest": 4, "onChange": "OnName"}})");
    TextInput& input = *object.Get<TextInput>();
    Input::FeedText("a");
    Frames();
    EXPECT_EQ(input.Text(), "é") << "nobody listens yet";
    input.Focus();
    input.SetCharacterCheck([](char32_t character) { return character != U'b'; });
    Input::FeedText("xbacc\nca");
    Frames();
    // x is not among the allowed characters and b is refused by the check; a, c and c fill the
    // four places, so the rest is dropped. The length counts characters, as é takes two bytes in
    // UTF-8.
    EXPECT_EQ(input.Text(), "éacc");
    // One frame brings one call with the final text, not one for each letter.
    EXPECT_EQ(Notes(), "name:éacc ");
    Input::FeedKey("Home", true);
    Input::FeedKey("Right", true);
    Input::FeedText("\b\bc");
    Frames();
    // Home and Right put the caret behind the é. The first \b deletes it, the second finds nothing
    // before the caret, and c goes in at the start.
    EXPECT_EQ(input.Text(), "cacc") << "deletes and inserts at the caret";
    Input::FeedKey("Return", true);
    Frames();
    EXPECT_FALSE(input.IsFocused());
}

// With the game's own fonts, styles and templates.
class LookTest : public UiTest {
protected:
    static void SetUpTestSuite() {
        // Runs once before the first of these tests. The root comes before Look::Load, which would
        // otherwise have none of the game's resources to read.
        Resources::AddRoot(Folders::Content() / "resources");
        Look::Load();
    }
};

TEST_F(LookTest, TooltipsGrowWithTheirTextAndThenDownwards) {
    Object& tooltip = Template::Load("Controls/Tooltip")->Instantiate(m_canvas);
    Label& label = *tooltip.FindChild("Label")->Get<Label>();
    const auto sizeWith = [&](const char* text) {
        label.SetText(text);
        // The frame lets the layouts take up the new text; without it the old size would be
        // returned.
        Frames();
        return tooltip.Size();
    };
    const Vec2 one = sizeWith("Tea"), two = sizeWith("Tea for two");
    const Vec2 three = sizeWith("Tea for two, and a biscuit for Biscuit, who waits below the table");
    EXPECT_LT(one.x, two.x);
    EXPECT_EQ(one.y, two.y);
    EXPECT_EQ(label.GetLayout().Lines().size(), 3u);
    // The tooltip has reached its full width, so from here on a longer text adds lines.
    EXPECT_EQ(three.x, 620);
    // A tooltip of one line is 52 higher than that line, so one.y - 52 is the height of a line,
    // and three lines need two more of those.
    EXPECT_NEAR(three.y - one.y, 2 * (one.y - 52), 2) << "two more lines of the same height";
}

// The stage of a dialogue lies far away in the world, before a camera of its own.
TEST_F(LookTest, TouchesMeanWhatTheirOwnCameraShows) {
    Object& stage = Object::Create("Stage");
    stage.SetWorldPosition({5000, 0, 0});
    Object& canvas = Object::Create("Stage");
    // The canvas follows the stage's camera, 5000 units away from the one that UiTest sets up. The
    // same tap read through that other camera would miss the field.
    canvas.Add<Canvas>().SetCamera(&stage.Add<Camera>());
    Object& field = Template::Load("Controls/TextField")->Instantiate(&canvas);
    TextInput& input = *field.Get<TextInput>();
    input.SetText("Pepper");
    Frames();
    // A tap beyond the last letter puts the caret at the end, so the s is added there.
    Tap({200, 0});  // behind the name
    Input::FeedText("s");
    Frames();
    EXPECT_EQ(input.Text(), "Peppers");
}

TEST_F(LookTest, TextInputsMayHaveSeveralLines) {
    Object& field = Make(R"({"extends": "Controls/TextField", "size": [300, 200],
        "parts": {"View/Text": {"Label": {"wraps": true, "alignment": "TopLeft"}}}})");
    TextInput& input = *field.Get<TextInput>();
    input.SetText("The gull took my hat");
    Frames();
    TextLayout& text = field.FindChild("View/Text")->Get<Label>()->GetLayout();
    ASSERT_GE(text.Lines().size(), 2u);
    const TextLine second = text.Lines()[1];
    const TextCharacter& first = text.Characters()[static_cast<std::size_t>(second.firstCharacter)];
    // The point is 8 units left of the middle of the letter, so the caret goes before that letter
    // and not behind it. It also lies on the second line, which a field that looked only at x
    // would mistake for the first.
    Tap(field.FindChild("View/Text")->LocalToWorld((first.bottomLeft + first.topRight) / 2) + Vec2{-8, 0});
    Input::FeedText("|");
    Frames();
    // The text is plain ASCII, so the byte that find returns is also the number of the character.
    EXPECT_EQ(input.Text().find('|'), static_cast<std::size_t>(second.firstCharacter)) << input.Text();
}

TEST_F(LookTest, LabelsFollowTheirStyleUntilTheySayOtherwise) {
    Label& label = *Make(R"({"size": [300, 60], "Label": {"text": "Harbour", "style": "title", "color": "coral",
        "alignment": "TopRight"}})")
                        .Get<Label>();
    // The style "title" supplies the font. The colour and the alignment are set on the label
    // itself, and "TopRight" is taken apart into one value for each direction.
    const TextStyle style = label.FullStyle();
    EXPECT_EQ(style.font, "heading");
    EXPECT_EQ(style.color.ToText(), "#F0645A");
    EXPECT_EQ(style.horizontal, HorizontalAlign::Right);
    EXPECT_EQ(style.vertical, VerticalAlign::Top);

    std::vector<std::string> regenerated;
    // The event is shared by all labels and the callback holds a reference to a local list, so it
    // has to be removed before the test ends.
    Label::RegeneratedEvent().Add(this, [&](Label& which) { regenerated.push_back(which.Text()); });
    label.SetText("Inn");
    EXPECT_EQ(label.GetLayout().Characters().size(), 3u);
    // Nothing changed since the last question, so this must not report the label a second time.
    label.GetLayout().Characters();
    Label::RegeneratedEvent().RemoveAll(this);
    EXPECT_EQ(regenerated, std::vector<std::string>{"Inn"});
}

// Draws the small scene with a real renderer.
class PaintedTest : public UiTest {
protected:
    static constexpr Vec2 k_size{192, 108};

    void SetUp() override {
        UiTest::SetUp();
        // Replaces the full screen that UiTest::SetUp has set. A tenth of its size is quick to
        // read back, and the canvas keeps its 1920 by 1080 units.
        Screen::Set(k_size, 0);
    }
    Bitmap Paint() {
        // A frame goes first, so that new objects have been laid out before they are painted.
        Frames();
        m_renderer.BeginFrame(k_size);
        Painter::Paint(m_renderer);
        return m_renderer.ReadScreen();
    }
    // At a point in canvas units from the middle of the screen.
    static std::string At(const Bitmap& picture, Vec2 point) {
        // Ten units are one pixel, and rows count from the bottom as y does on the canvas. The
        // point (100, 0) is read at pixel (106, 54).
        const Vec2 pixel = (point + Vec2{960, 540}) / 10;
        return picture.At(static_cast<int>(pixel.x), static_cast<int>(pixel.y)).ToText();
    }

    // Declared before the renderer, so it is built first and destroyed last.
    Window m_window{{"test", k_size, true}};
    Renderer m_renderer;
};

TEST_F(PaintedTest, OneOrderHoldsForTheWorldAndTheInterface) {
    const auto texture = Texture::FromBitmap({1, 1, {0, 0, 255, 255}});
    Object& ball = Object::Create("Ball");
    // One pixel at 0.002 pixels per unit is 1 / 0.002 = 500 units wide, so the ball reaches from
    // -250 to 250 and shows on both sides of the red square.
    ball.Add<SpriteRenderer>().SetSprite(Sprite::FromTexture(texture, 0.002f));  // 500 units
    Make(R"({"size": [200, 200], "Image": {"color": "#FF0000"}, "children": [
        {"size": [100, 100], "Image": {"color": "#00FF00", "order": -1}}, {"at": [80, 0], "size": [100, 100],
        "Image": {"color": "#FFFF00"}}]})");
    Bitmap picture = Paint();
    EXPECT_EQ(At(picture, {0, 0}), "#FF0000") << "its child is sent behind it";
    // The yellow child reaches from 30 to 130 and lies over its parent, as it comes later and has
    // the same order.
    EXPECT_EQ(At(picture, {100, 0}), "#FFFF00");
    EXPECT_EQ(At(picture, {-200, 0}), "#0000FF");
    // In the world's layer the ball lay behind the interface. In the interface's own layer its
    // order counts against the images there, and 1 is above them.
    ball.Get<SpriteRenderer>()->SetLayer("UI");
    ball.Get<SpriteRenderer>()->SetOrder(1);
    EXPECT_EQ(At(Paint(), {0, 0}), "#0000FF");
}

TEST_F(PaintedTest, MasksLieInsideMasksAndEndWithTheirObject) {
    Make(R"({"size": [400, 400], "RectMask": {}, "children": [
        {"name": "Hole", "at": [200, 0], "size": [400, 400], "SoftMask": {"sprite": "ui/dim_white"}, "children": [
        {"size": [2000, 2000], "Image": {"color": "#FF0000"}}]},
        {"at": [-100, 0], "size": [2000, 50], "Image": {"color": "#00FF00"}}]})");
    Make(R"({"at": [0, 400], "size": [2000, 50], "Image": {"color": "#0000FF"}})");
    // The outer mask covers -200 to 200 and the inner one 0 to 400 across, so red is left from 0
    // to 200. The green bar comes after the inner mask and must be cut by the outer one alone; the
    // blue bar comes after both and must not be cut.
    const Bitmap picture = Paint();
    EXPECT_EQ(At(picture, {100, 100}), "#FF0000");
    EXPECT_EQ(At(picture, {-100, 100}), "#000000") << "outside the inner mask";
    EXPECT_EQ(At(picture, {300, 100}), "#000000") << "outside the outer mask";
    EXPECT_EQ(At(picture, {-100, 0}), "#00FF00") << "behind the inner mask, within the outer one";
    EXPECT_EQ(At(picture, {300, 0}), "#000000");
    EXPECT_EQ(At(picture, {800, 400}), "#0000FF");
}

class ScrollTest : public UiTest {
protected:
    void Open(const char* movement) {
        // The view is 200 high and its content 1000, so it can scroll by 800. Content hangs from
        // the top edge: Top is 0 at the start and grows as the list moves up. The first button
        // then lies around y = 100 - 150 = -50, the second around -300, below the view.
        Object& object = Make(R"({"size": [200, 200], "Image": {}, "RectMask": {},
            "ScrollView": {"content": "Content", "bar": "Bar"}, "children": [
            {"name": "Content", "anchor": "top", "pivot": [0.5, 1], "size": [200, 1000], "children": [
                {"name": "Row", "anchor": "top", "at": [0, -150], "size": [200, 80], "Image": {},
                "Button": {"onClick": "OnQuit"}},
                {"name": "Below", "anchor": "top", "at": [0, -400], "size": [200, 80], "Image": {},
                "Button": {"onClick": "OnQuit"}}]},
            {"name": "Bar", "anchor": "right stretch y"}]})");
        view = object.Get<ScrollView>();
        // The name has to be one of the enum's, as the result is used without a check.
        view->SetMovement(*EnumFromName<ScrollView::Movement>(movement));
        Frames();
    }
    float Top() const { return view->Content()->AnchoredPosition().y; }
    ScrollView* view = nullptr;
};

TEST_F(ScrollTest, DraggingAListLetsGoOfItsButtonsAndSwingsOn) {
    Open("Bounce");
    EXPECT_EQ(view->NormalizedPosition().y, 1);
    // Ten units in each frame are 600 in a second, the speed at which the finger leaves the list.
    // The drag begins on the first button.
    Drag({0, -50}, {0, 50}, 10);
    EXPECT_NEAR(Top(), 100, 0.1f);
    Touch(TouchPhase::Ended, {0, 50});
    // The finger is lifted, but the list has taken over the touch, so the button isn't clicked.
    EXPECT_EQ(Notes(), "");
    Frames(0.3f);
    // The list runs on after the finger is gone, past the 100 it was dragged to, and slows down
    // meanwhile.
    EXPECT_GT(Top(), 150);
    EXPECT_LT(view->Velocity().y, 600);
    view->StopMovement();
    const float stopped = Top();
    Frames(0.1f);
    EXPECT_EQ(Top(), stopped);
    view->SetNormalizedPosition({0, 0});
    // A normalized position counts from the bottom, 1 being the top, so 0 means the whole way of
    // 1000 - 200.
    EXPECT_EQ(Top(), 800);
    Object& bar = *view->GetObject().FindChild("Bar");
    Frames();
    // The bar shows how much of the content is in view, 200 / 1000, and at the bottom it reaches
    // from 0 to 0.2.
    EXPECT_NEAR(bar.Place().anchorMax.y, 0.2f, 1e-4f);
}

TEST_F(ScrollTest, BeyondTheEndItGivesWayAndComesBack) {
    Open("Bounce");
    Drag({0, 90}, {0, -90}, 10);
    // The finger goes 180 down from the top, where the list has nowhere to go. It follows by only
    // a part of that.
    EXPECT_LT(Top(), -20);
    EXPECT_GT(Top(), -80) << "harder and harder";
    Touch(TouchPhase::Ended, {0, -90});
    Frames(1);
    EXPECT_NEAR(Top(), 0, 1e-3f);
    view->SetMovement(ScrollView::Movement::Stop);
    Drag({0, 90}, {0, -90}, 10);
    // With Stop the same drag doesn't move the list past its end at all.
    EXPECT_NEAR(Top(), 0, 1e-3f);
    Touch(TouchPhase::Ended, {0, -90});
    view->SetScrollable(false);
    // Upwards there would be room to scroll, so it is SetScrollable alone that holds the list.
    Drag({0, -90}, {0, 90}, 10);
    EXPECT_NEAR(Top(), 0, 1e-3f);
}

TEST_F(ScrollTest, MasksLimitTouches) {
    Open("Bounce");
    Tap({0, -50});
    EXPECT_EQ(Notes(), "quit ");
    // The button is there and would answer, but the mask of the view hides it from touches as well
    // as from sight.
    Tap({0, -300});  // where the second button lies, outside the view
    EXPECT_EQ(Notes(), "");
}

}  // namespace
}  // namespace engine
