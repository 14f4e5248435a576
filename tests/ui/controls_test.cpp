/*
 * Builds controls from templates or from JSON, feeds them touches, clicks or values, lets time
 * pass with Play and checks the state, geometry or events that come out. Several reactions take
 * time, so the place of a Play matters: a check before it sees the immediate answer, one after it
 * the settled one. Listeners count their calls or append words to a string, which shows how often
 * and in what order events came, not just the last state.
 */
#include "ui/controls/delayed_activation_button.h"
#include "ui/controls/loadable_image.h"
#include "ui/controls/panels.h"
#include "ui/controls/slider_controller.h"
#include "ui/controls/switch.h"
#include "ui/popups/cross_feature_panel.h"
#include "ui/ui_fixture.h"

namespace Velmora::UI {
namespace {

using Controls = UIFixture;

TEST_F(Controls, DelayedButtonsActOnceWhenTheirPressWasSeen) {
    // The click is held back until the delay has passed. Two quick taps within it therefore end as
    // one click, and clicks goes from 0 to 1 only after Play(1).
    auto* delayed = engine::Instantiate<DelayedActivationButton>("Controls/DelayedButton", canvas);
    auto* button = delayed->Get<engine::Button>();
    int clicks = 0;
    delayed->OnClickEvent.Add(delayed, [&] { ++clicks; });
    const auto press = [&] { button->OnTouchDown({}); };
    // A whole tap needs both calls, since the touches are handed to the button directly: first the
    // release, then the click that follows from it.
    const auto lift = [&] {
        button->OnTouchUp({});
        button->OnClick({});
    };
    press();
    lift();
    EXPECT_EQ(clicks, 0);
    press();
    lift();
    Play(1);
    EXPECT_EQ(clicks, 1);

    press();
    Play(1);
    EXPECT_EQ(clicks, 1);
    lift();
    EXPECT_EQ(clicks, 2) << "the press was over before the finger was lifted";

    // Hiding the object interrupts the waiting tap. That tap and the one after it add one click
    // together, from 2 to 3, so no waiting state may survive the switch-off and block the later
    // tap.
    press();
    lift();
    delayed->GetObject().SetActive(false);
    delayed->GetObject().SetActive(true);
    press();
    lift();
    Play(1);
    EXPECT_EQ(clicks, 3) << "a button that was hidden in its press must work again";
}

TEST_F(Controls, SwitchesAndAccordionsTellTheirNewState) {
    auto* shown = engine::Instantiate<Switch>("Controls/Switch", canvas);
    auto* accordion = engine::Instantiate<AccordionController>("Controls/Accordion", canvas);
    std::string notes;
    accordion->onAccordionToggled.Add(accordion, [&](bool isOpen) { notes += isOpen ? "open " : "shut "; });
    const engine::Object* knob = shown->GetObject().FindChild("Knob");
    // Lets the knob come to rest, so that off is its resting place and not a point on the way.
    Play(0.3);
    const float off = knob->AnchoredPosition().x;
    shown->OnClick({});
    EXPECT_TRUE(shown->State());
    Play(0.3);
    EXPECT_GT(knob->AnchoredPosition().x, off);

    accordion->Toggle();
    Play(0.5);
    EXPECT_GT(accordion->GetObject().FindChild("Body")->Size().y, 100);
    // From open, the two toggles note shut and open. Close then shuts the accordion without
    // raising the event, which is why the notes end with open although IsOpen is false.
    accordion->Toggle();
    accordion->Toggle();
    accordion->Close();
    EXPECT_FALSE(accordion->IsOpen());
    EXPECT_EQ(notes, "open shut open ");
}

TEST_F(Controls, TabsKeepOneObjectInSight) {
    // The argument of each toggle is an index into tabbedObjects: 0 shows A and 1 shows B. The
    // default toggle is the second one, so B is in sight after the first frame.
    engine::Object& book = Make(R"({
        "UITabsController": {"tabbedObjects": ["A", "B"], "tabs": ["TabA", "TabB"], "defaultToggle": "TabB"},
        "children": [
            {"name": "A"}, {"name": "B"},
            {"extends": "Controls/Tab", "name": "TabA", "Toggle": {"onChange": {"call": "UITabsController.Select", "argument": 0}}},
            {"extends": "Controls/Tab", "name": "TabB", "Toggle": {"onChange": {"call": "UITabsController.Select", "argument": 1}}}
        ]})");
    Play(k_frame);
    const auto shown = [&] {
        return fmt::format("{}{}", book.FindChild("A")->IsActive() ? "A" : "",
                           book.FindChild("B")->IsActive() ? "B" : "");
    };
    EXPECT_EQ(shown(), "B");
    auto* first = book.FindChild("TabA")->Get<engine::Toggle>();
    // The second round clicks a tab that is on already. It has to stay on, or no object would be
    // left in sight.
    for (int i = 0; i < 2; ++i) {
        first->OnClick({});
        EXPECT_EQ(shown(), "A");
        EXPECT_TRUE(first->IsOn());
        EXPECT_FALSE(book.FindChild("TabB")->Get<engine::Toggle>()->IsOn());
    }
    // An index past the two objects matches neither of them, so both are hidden.
    book.Get<UITabsController>()->Select(7);
    EXPECT_EQ(shown(), "");
}

TEST_F(Controls, SlidingBarsMoveTheirFill) {
    auto* bar = engine::Instantiate<SliderController>("Controls/SlidingBar", canvas);
    const engine::Object* fill = bar->GetObject().FindChild("Room/Fill");
    // Values are clamped to 0..1: -1 gives an empty bar and 3 a full one. The right edge of the
    // fill is then the left edge of the room plus that share of its width.
    for (const auto& [value, shown] : {std::pair{0.25f, 0.25f}, {-1.0f, 0.0f}, {3.0f, 1.0f}}) {
        bar->SetValue(value);
        EXPECT_FLOAT_EQ(bar->CurrentCompletionRatio(), shown);
        const engine::Rect room = fill->Parent()->WorldBounds();
        EXPECT_NEAR(fill->WorldBounds().Max().x, room.x + room.width * shown, 0.01);
    }
    engine::Object& mark = Make("{}");
    bar->AttachObject(0.75f, mark, 12);
    EXPECT_NEAR(mark.WorldPosition().x, bar->GetIconWorldPosition(0.75f).x, 0.01);
}

TEST_F(Controls, LoadedImagesFadeInOnlyAfterAWait) {
    engine::Object& object = Make(R"({"LoadableImage": {"secondsAnimationThreshold": 0.5, "animator": "."},
        "Animator": {"controller": {"states": {"Rest": {}, "Show": {}, "Present": {}}}}})");
    auto* image = object.Get<LoadableImage>();
    const auto* animator = object.Get<engine::Animator>();
    // Both loadings begin before either ends. After one second the slow one is still open and the
    // threshold of 0.5 has passed, so the animator is in Show; committing the slow one leads to
    // Present within a frame.
    const LoadableImageWaiter quick = image->StartLoading(), slow = image->StartLoading();
    quick.Commit(nullptr);
    Play(1);
    EXPECT_EQ(animator->CurrentState(), "Show");
    slow.Commit(nullptr);
    Play(k_frame);
    EXPECT_EQ(animator->CurrentState(), "Present");
    object.Destroy();
    Play(k_frame);
    slow.Commit(nullptr);  // too late for anybody
}

TEST_F(Controls, CrossFeaturePanelsLeadAwayOnce) {
    auto* panel = engine::Instantiate<CrossFeaturePanel>(CrossFeaturePanel::k_templatePath, canvas);
    // Finds no picture for anything, so the panel has to manage with a null sprite.
    const auto nothingFound = [](const std::string&, std::shared_ptr<Content::CASK>&) { return engine::SpriteRef(); };
    panel->Setup({"T[CROSS_FEATURE]", "L[HARBOUR_MARKET]", "I[CROSS_FEATURE]", "", nothingFound});
    int pressed = 0;
    panel->OnActionButtonPressedEvent.Add(panel, [&] { ++pressed; });
    panel->Present();
    Play(1);
    EXPECT_NE(panel->GetObject().FindChild("Instruction")->Get<engine::Label>()->Text().find("harbour market"),
              std::string::npos);
    auto* button = panel->GetObject().FindChild("Go")->Get<engine::Button>();
    // The event comes some time after the click. The second click falls into that wait and must
    // not raise it again.
    button->Click();
    EXPECT_EQ(pressed, 0);
    button->Click();
    Play(1);
    EXPECT_EQ(pressed, 1);
}

}  // namespace
}  // namespace Velmora::UI
