#include "core/popups/popup_factory.h"
#include "engine/input/input.h"
#include "ui/text/text_input_popup.h"
#include "ui/text/text_input_utils.h"
#include "ui/ui_fixture.h"

namespace Velmora::UI {
namespace {

TEST(CharacterClasses, AreWrittenLikeThoseOfRegularExpressions) {
    // Each case holds the inside of a bracket expression, the input and what is kept. A hyphen at
    // either end stands for itself, a backslash escapes, and ranges work beyond ASCII: А-я keeps Ж
    // and д but drops the Latin y.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"a-z", "ab1Cd", "abd"},  {"\\S\\s", "a 1é\n", "a 1é\n"}, {"\\d.-", "1.5-x", "1.5-"},
        {"\\w", "né_2!", "né_2"}, {"\\]\\\\a", "a]\\b", "a]\\"},  {"А-я", "Ждy", "Жд"},
        {"-a", "b-a", "-a"},
    };
    for (const auto& [body, text, filtered] : cases) EXPECT_EQ(CharacterClass(body).Filter(text), filtered) << body;
}

TEST(StoredNames, NeverCarryMarkupOut) {
    for (const char* name : {"Tom", "", "<b>Tom</b>"}) {
        EXPECT_EQ(TextInputUtils::UnWrapNoRichText(TextInputUtils::WrapInNoRichText(name)), name);
    }
    // Taking out the inner closing tag joins the pieces around it into a new one, so a single pass
    // would not do. The size tag may stay, because inside noparse it is plain text.
    EXPECT_EQ(TextInputUtils::WrapInNoRichText("a</nop</noparse>arse><size=900%>b"),
              "<noparse>a<size=900%>b</noparse>");
    EXPECT_EQ(TextInputUtils::UnWrapNoRichText("no tags"), "no tags");
}

struct Filter : TextFilterService {
    std::string FilterText(const std::string& text) const override { return text == "bilge" ? "fudge" : text; }
};

struct NameInput : UIFixture {
    NameInput() { project.Instance<TextFilterService>(filter); }
    TextInputPopup& Ask(NameProperty name) {
        const ExtendedPopupFactory<TextInputPopup, NameProperty, const std::string&> factory(project,
                                                                                             TextInputPopup::PopupPath);
        TextInputPopup* popup = factory.Create(name, "A-Za-z ");
        popup->GetObject().SetParent(canvas);
        Play(0.6);
        return *popup;
    }
    static engine::Button& Confirm(TextInputPopup& popup) {
        return *popup.GetObject().FindNearest("Confirm")->Get<engine::Button>();
    }
    // Feeds the text, plays the frame in which the popup can read it, then begins a new input
    // frame so it is not read twice. An empty text just passes a frame.
    void Type(const std::string& text) {
        engine::Input::FeedText(text);
        Play(k_frame);
        engine::Input::BeginFrame();
    }
    Filter filter;
};

TEST_F(NameInput, IsConfirmedOnlyAtTheRightLength) {
    TextInputPopup& popup = Ask(NameProperty::Cat);
    EXPECT_EQ(popup.GetObject().FindNearest("Title")->Get<engine::Label>()->Text(), "What is the cat called?");
    EXPECT_FALSE(Confirm(popup).IsInteractable());
    Type("1M");
    EXPECT_EQ(popup.Text(), "M") << "figures are not allowed here";
    EXPECT_FALSE(Confirm(popup).IsInteractable());
    Type("oss");
    EXPECT_TRUE(Confirm(popup).IsInteractable());
    // Length is judged after trimming: four characters shrink to one, which is too short, so the
    // popup stays open.
    popup.SetText("M   ");
    popup.OnConfirm();
    EXPECT_EQ(popup.Text(), "M");
    EXPECT_FALSE(popup.IsDismissing());
    EXPECT_FALSE(Confirm(popup).IsInteractable());
    popup.SetText("  Old   Moss ");
    popup.OnConfirm();
    EXPECT_EQ(popup.Text(), "Old Moss");
    EXPECT_TRUE(popup.IsDismissing());
}

TEST_F(NameInput, IsMendedWithTheKeysOfAKeyboard) {
    TextInputPopup& popup = Ask(NameProperty::Cat);
    Type("Moss");
    // Home puts the caret before the M and Delete removes it, leaving "oss", so the B typed next
    // lands in front.
    for (const char* key : {"Home", "Delete"}) {
        engine::Input::FeedKey(key, true);
        engine::Input::FeedKey(key, false);
        Type("");
    }
    Type("B");
    EXPECT_EQ(popup.Text(), "Boss");
}

TEST_F(NameInput, ShowsWhatItHasMaskedBeforeItTakesIt) {
    TextInputPopup& popup = Ask(NameProperty::Player);
    popup.SetText("bilge");
    popup.OnConfirm();
    EXPECT_EQ(popup.Text(), "fudge");
    // The first confirm only swaps in the masked name. The second finds nothing more to mask and
    // closes the popup.
    EXPECT_FALSE(popup.IsDismissing());
    popup.OnConfirm();
    EXPECT_TRUE(popup.IsDismissing());
}

}  // namespace
}  // namespace Velmora::UI
