/*
 * Covers the way from a localisation key to the letters on screen: lookup and filling, durations,
 * fonts, fields that follow the language, coloured titles, markup removal, typed and shivering
 * letters, and text bent along a curve. Most tests build a small object from JSON, change its
 * text, language or time, and read the label. The animation and curve tests look at the label's
 * layout vertices, since such effects move or hide letters without changing the text.
 */
#include <set>

#include "ui/text/animated_text.h"
#include "ui/text/curved_rich_text.h"
#include "ui/text/formatted_title_controller.h"
#include "ui/text/highlight_colour_text_controller.h"
#include "ui/text/localisation_utils.h"
#include "ui/text/random_text_selector.h"
#include "ui/text/rich_text_animator.h"
#include "ui/text/rich_text_remover.h"
#include "ui/text/string_extensions.h"
#include "ui/text/text_animator_controller.h"
#include "ui/ui_fixture.h"

namespace Velmora::UI {
namespace {

using namespace std::chrono_literals;
using TimeFormat = LocalisationUtils::TimeFormatType;

struct Texts : UIFixture {
    static const std::string& Shown(engine::Object& object) {
        return object.GetInChildren<engine::Label>(true)->Text();
    }
};

TEST_F(Texts, AreLookedUpAndFilled) {
    EXPECT_EQ(LocalisationUtils::GetLocalisedTextFromKey("I[MISSING_COST]", {30}), "30 more needed");
    // Without parameters the placeholder stays as it is.
    EXPECT_EQ(LocalisationUtils::GetLocalisedTextFromKey("I[MISSING_COST]"), "{0} more needed");
    EXPECT_EQ(LocalisationUtils::GetLocalisedTextWithNamedParamsFromKey("T[CHAPTER_NUMBER]", "CHAPTER", "3"),
              "Chapter 3");
    // Values are filled in order over the whole text: "{CHAPTER}" becomes "{B}", and the next pair
    // turns that into "x".
    EXPECT_EQ(LocalisationUtils::GetLocalisedTextWithNamedParamsFromKey("T[CHAPTER_NUMBER]",
                                                                        {{"CHAPTER", "{B}"}, {"B", "x"}}),
              "Chapter x")
        << "one value after the other";
    std::string text;
    EXPECT_TRUE(LocalisationUtils::TryGetLocalisedTextFromKey("B[YES]", text));
    // On failure the output is overwritten with the key, so it does not keep the earlier text.
    EXPECT_FALSE(LocalisationUtils::TryGetLocalisedTextFromKey("B[NOWHERE]", text));
    EXPECT_EQ(text, "B[NOWHERE]");
    EXPECT_EQ(LocalisationUtils::CreateLocalisationKey("i", "missing cost"), "I[MISSING_COST]");
}

TEST_F(Texts, ShortDurationsHaveTwoUnits) {
    // Two neighbouring units are shown and the rest is dropped: 16 days and 5 hours give 2w 2d.
    // Hours, minutes and seconds are padded to two digits in second place, days are not. Exactly
    // seven days already count as a week, and below a minute there is only one unit.
    const std::pair<TimeSpan, const char*> cases[] = {{24h * 16 + 5h, "2w 2d"},
                                                      {24h * 7, "1w 0d"},
                                                      {24h * 3 + 4h, "3d 04h"},
                                                      {2h + 5min, "2h 05m"},
                                                      {1min, "1m 00s"},
                                                      {59s, "59s"},
                                                      {0s, "0s"}};
    for (const auto& [duration, text] : cases)
        EXPECT_EQ(LocalisationUtils::CustomTimeSpanLocalisationDelegate(duration), text);
    EXPECT_EQ(LocalisationUtils::GetLocalisedMonospacedTimeFormat(90s, TimeFormat::CompactMinuteSecond, 0.6f),
              "<mspace=0.6em>" + LocalisationUtils::GetLocalisedTimeFormat(90s, TimeFormat::CompactMinuteSecond) +
                  "</mspace>");
}

TEST_F(Texts, HaveTheFontOfTheirLanguage) {
    // The font group has to be written and its folder added as a root before the object that names
    // it is made.
    engine::Files::Write(
        folder / "Test/Fonts.json",
        R"({"baseFont": "heading", "fontOverrides": [{"LanguageIdentifier": "fr", "Font": "plain"}]})");
    engine::Resources::AddRoot(folder);
    engine::Object& text = Make(R"({"Label": {}, "LocalisedFontManager": {"fontGroup": "Test/Fonts"}})");
    const auto font = [&text] { return text.Get<engine::Label>()->FullStyle().font; };
    EXPECT_EQ(font(), "heading");
    Speak("fr");
    EXPECT_EQ(font(), "plain");
}

TEST_F(Texts, AFieldKeepsWhatItWasGivenWhenTheLanguageChanges) {
    engine::Object& fixed = Make(R"({"Label": {}, "LocalisedText": {"key": "B[YES]"}})");
    engine::Object& ready = Make(R"({"Label": {}, "LocalisedText": {"key": "B[YES]"}})");
    engine::Object& dynamic = Make(R"({"Label": {}, "LocalisedText": {"dynamic": true}})");
    // This is ready text, not a key, so it must outlast the language change. The field given B[NO]
    // is looked up again and becomes "Nein", while the filled "2 of 3" stays.
    ready.Get<LocalisedText>()->SetText("Moss");
    LocalisationUtils::PopulateLocalisedText("B[NO]", *fixed.Get<LocalisedText>());
    LocalisationUtils::PopulateLocalisedText("{0} of {1}", *dynamic.Get<LocalisedText>(), {2, 3});
    EXPECT_EQ(Shown(fixed), "No");
    Speak("de");
    EXPECT_EQ(Shown(fixed), "Nein");
    EXPECT_EQ(Shown(ready), "Moss");
    EXPECT_EQ(Shown(dynamic), "2 of 3");
}

TEST_F(Texts, ANameThatNobodyFillsIsHeardOnce) {
    engine::LogCapture log;
    LocalisedText& field =
        *Make(R"({"name": "Prize", "Label": {}, "LocalisedText": {"dynamic": true}})").Get<LocalisedText>();
    // Empty braces, names with blanks and an unclosed brace do not count as placeholders, so
    // nothing is logged.
    field.SetText("{} {not a name} {3");
    EXPECT_TRUE(log.Entries().empty());
    // Setting the same text three times must log one entry, or a field refreshed often would flood
    // the log.
    for (int i = 0; i < 3; ++i) field.SetText("You have won {WON}");
    ASSERT_EQ(log.Entries().size(), 1u);
    EXPECT_TRUE(log.Has("{WON} in \"You have won {WON}\""));
}

TEST_F(Texts, TitlesAreMadeOfColouredPieces) {
    // Each segment is wrapped in its own colour, and its line break comes after the closing tag.
    // The alpha in #0000FF80 does not reach the tag.
    engine::Object& title = Make(R"({
        "Label": {}, "LocalisedText": {"dynamic": true},
        "FormattedTitleController": {"titleText": ".", "attemptToLocaliseOnAwake": true, "titleSegments": [
            {"key": "B[YES]", "textColor": "#FF0000", "endWithNewLine": true}, {"key": "B[NO]", "textColor": "#0000FF80"}]}})");
    EXPECT_EQ(Shown(title), "<color=#FF0000>Yes</color>\n<color=#0000FF>No</color>");
    // Segment 1 now holds ready text and keeps it in German, while segment 0 is translated from
    // its key again.
    title.Get<FormattedTitleController>()->SetTitleSegmentText("Pepper", 1);
    Speak("de");
    EXPECT_EQ(Shown(title), "<color=#FF0000>Ja</color>\n<color=#0000FF>Pepper</color>");
    const engine::LogCapture log;
    // There are two segments, so index 2 is past the end and is reported in the log.
    title.Get<FormattedTitleController>()->SetTitleSegmentText("too many", 2);
    EXPECT_TRUE(log.Has("hasn't been configured"));
    // An empty title leaves neither tags nor a line break behind.
    title.Get<FormattedTitleController>()->SetTitleAndSubtitleText("", "alone");
    EXPECT_EQ(Shown(title), "<color=#0000FF>alone</color>");
}

TEST_F(Texts, APieceOfASentenceStandsOut) {
    engine::Object& text = Make(R"({
        "Label": {}, "LocalisedText": {"dynamic": true},
        "HighLightColourTextController": {"titleText": ".", "auxillaryFormat": {"bold": true, "size": 120, "textColor": "#FF0000"}}})");
    // Only the filled word is wrapped: size outermost, then colour, then bold, closed in reverse.
    // The setting 120 is written as 120%.
    text.Get<HighLightColourTextController>()->SetHighlightedColorText("To the {PLACE}!", "PLACE", "fair");
    EXPECT_EQ(Shown(text), "To the <size=120%><color=#FF0000><b>fair</b></color></size>!");
}

TEST_F(Texts, TipsComeAllBeforeAnyComesAgain) {
    // The blank entry and the second "a" are dropped, which leaves three tips. Three draws must
    // therefore show them all, in every round.
    RandomTextSelector tips({"a", "", "b", "a", "c"});
    for (int round = 0; round < 3; ++round) {
        std::set<std::string> seen;
        for (int i = 0; i < 3; ++i) seen.insert(tips.GetNextRandomLocalisedText());
        EXPECT_EQ(seen.size(), 3u);
    }
    EXPECT_EQ(RandomTextSelector({}).GetNextRandomLocalisedText(), "");
}

TEST(RichTextRemoval, TakesTheMarkupAndLeavesTheText) {
    // Only complete tags in lower case are removed; a lone "<", an unclosed tag and <B> stay as
    // text. Three blanks shrink to two, not to one.
    const std::pair<const char*, const char*> cases[] = {
        {"<color=#FF0000><b>Hi</b></color> you", "Hi you"},
        {"<#AABBCC>x</#>", "x"},
        {"a < b", "a < b"},
        {"<size=120%", "<size=120%"},
        {"a   b", "a  b"},
        {"<B>x</B>", "<B>x</B>"},
        {"<sprite name=\"coin\">5", "5"},
    };
    for (const auto& [text, plain] : cases) EXPECT_EQ(RichTextRemover::RemoveRichText(text), plain);
    // The limit counts characters, not bytes: "Grü" is three characters but four bytes in UTF-8.
    // The ending is added on top of the limit, and only when something was cut.
    EXPECT_EQ(StringExtensions::Truncate("Grüße", 3, "…"), "Grü…");
    EXPECT_EQ(StringExtensions::Truncate("ab", 3, "…"), "ab");
}

// Sets up one label with its animator and counts how often the completed event comes. Tests step
// single frames with Frame, because typing shows at most one more letter per frame.
struct SpokenText : Texts {
    SpokenText() {
        object = &Make(R"({"size": [900, 200], "Label": {"smallestSize": 0}, "TextAnimatorController": {}})");
        label = object->Get<engine::Label>();
        animator = object->Get<TextAnimatorController>();
        animator->OnAnimationsCompletedEvent.Add(this, [this] { ++completed; });
        Play(0);
    }
    void Say(const std::string& text) {
        label->SetText(text);
        animator->StartAnimating();
    }
    void Frame() { engine::Frame::Step(k_frame, project); }
    int Visible() {
        int count = 0;
        auto& layout = label->GetLayout();
        for (const auto& character : layout.Characters()) {
            // Hidden letters stay in the layout with an alpha of 0, so the first vertex tells
            // whether a letter shows. Blanks are not drawn and never count.
            if (character.IsDrawn() && layout.Vertices()[character.firstVertex].color.a > 0) ++count;
        }
        return count;
    }
    engine::Object* object;
    engine::Label* label;
    TextAnimatorController* animator;
    int completed = 0;
};

TEST_F(SpokenText, IsTypedLetterByLetter) {
    Frame();
    // Events raised while the label was still empty must not count below.
    completed = 0;
    Say("Old <link=\"Teletype\">Tom said</link>");
    // The three letters of "Old" lie outside the link and show from the start. T, o and m bring
    // the count to 4, 5 and 6; the fourth frame goes to the blank and leaves it at 6.
    for (int typed = 1; typed <= 4; ++typed) {
        Frame();
        EXPECT_EQ(Visible(), 3 + std::min(typed, 3)) << "the blank takes its time";
    }
    // A new size calls for a new layout, and letters not yet typed must be hidden in that one too,
    // before any frame runs.
    object->SetSize({400, 200});
    EXPECT_EQ(Visible(), 6) << "a new size shows nothing early";
    Say("<link=\"Teletype\">Another one</link>");
    Frame();
    EXPECT_EQ(Visible(), 1);
    EXPECT_EQ(completed, 0) << "the cut line counts for nothing";
    // Shows all ten letters at once, but the event is counted only after the following frames, and
    // just once over both.
    animator->CompleteAnimations();
    EXPECT_EQ(Visible(), 10);
    Frame();
    Frame();
    EXPECT_EQ(completed, 1);
    Say("<link=\"Teletype\">Another one</link>");
    Frame();
    EXPECT_EQ(Visible(), 1) << "the same text can be typed again";
}

TEST_F(SpokenText, ShiversUntilItIsCompleted) {
    Say("<link=\"Jitter\">brrr</link> <link=\"Teletype\">it</link>");
    // A copy, taken before any frame has moved the letters, so it can serve as the rest position.
    const auto rest = label->GetLayout().Vertices();
    Play(0.3);
    EXPECT_NE(label->GetLayout().Vertices()[0].position, rest[0].position);
    const int before = completed;
    animator->CompleteAnimations();
    Frame();
    EXPECT_EQ(completed, before + 1);
    // Every vertex must be back exactly, so no offset of the shiver may be left over.
    for (std::size_t v = 0; v < rest.size(); ++v)
        EXPECT_EQ(label->GetLayout().Vertices()[v].position, rest[v].position);
}

TEST_F(Texts, ChangeWhenTheAnimationHidesThem) {
    engine::Object& object = Make(R"({"Label": {}, "LocalisedText": {"key": "B[YES]"},
        "Animator": {"controller": "Animations/ChangingText"}, "AnimatedText": {"text": "."}})");
    Play(0.05f);
    // The new text waits until the animation hides the old one: after 0.05 s "Yes" still stands,
    // 0.2 s later it is "No".
    object.Get<AnimatedText>()->SetStringWithAnimation("B[NO]");
    Play(0.05f);
    EXPECT_EQ(Shown(object), "Yes");
    Play(0.2f);
    EXPECT_EQ(Shown(object), "No");
}

TEST_F(Texts, ChangingTextsKeepTheRoomOfTheLongest) {
    engine::Object& text = Make(R"({"size": [10, 50], "Label": {"smallestSize": 0}, "LocalisedText": {"dynamic": true},
        "RichTextAnimator": {"keys": ["I[LOADING_1]", "I[LOADING_2]", "I[LOADING_3]"], "updateRate": 0.1}})");
    // The object is made 10 wide, so a width above 50 shows that it grew to fit its texts. It must
    // then hold while they change.
    const float width = text.Size().x;
    EXPECT_GT(width, 50);
    std::set<std::string> seen{Shown(text)};
    for (int i = 0; i < 30; ++i) {
        Play(k_frame);
        seen.insert(Shown(text));
        EXPECT_EQ(text.Size().x, width);
    }
    // Without this check a text that never changed would pass the width test as well.
    EXPECT_EQ(seen.size(), 3u);
}

struct Curves : Texts {
    BezierCurve& Curve(engine::Vec2 a, engine::Vec2 b, engine::Vec2 c, engine::Vec2 d) {
        auto& curve = engine::Object::Create("Curve", canvas).Add<BezierCurve>();
        curve.PointA = a, curve.PointB = b, curve.PointC = c, curve.PointD = d;
        // Baking comes after all four points are set, since lengths and places are read from the
        // baked points.
        curve.BakeCurvePoints();
        return curve;
    }
};

TEST_F(Curves, AreWalkedInEvenSteps) {
    // The inner points lie on the ends, so the plain curve parameter runs unevenly: at 0.25 it
    // gives x = -68.75. Balanced steps must give -50, a quarter of the 200 units.
    const BezierCurve& line = Curve({-100, 0}, {-100, 0}, {100, 0}, {100, 0});
    EXPECT_NEAR(line.BakedCurveLength(), 200, 0.01);
    // Before the start the line is carried on, so -0.1 gives -100 - 20 = -120. Past the end it
    // stops at 100.
    const std::pair<float, float> places[] = {{-0.1f, -120}, {0, -100}, {0.25f, -50}, {0.5f, 0}, {1, 100}, {1.1f, 100}};
    for (const auto& [part, x] : places)
        EXPECT_NEAR(line.GetBakedBalancedApproximateCoordinates(part).x, x, 0.1) << part;
    const BezierCurve& arch = Curve({-100, 0}, {-100, 90}, {20, 10}, {100, 0});
    // The bound keeps part + 0.05 on the curve, so each step should measure a twentieth of its
    // length.
    for (float part = 0; part < 0.95f; part += 0.05f) {
        const float step = (arch.GetBakedBalancedApproximateCoordinates(part + 0.05f) -
                            arch.GetBakedBalancedApproximateCoordinates(part))
                               .Length();
        EXPECT_NEAR(step, arch.BakedCurveLength() * 0.05f, 0.5) << part;
    }
}

TEST_F(Curves, TextsFollowThemAndNeverDriftAway) {
    engine::Object& object = Make(R"({"size": [400, 80], "Label": {"text": "ab cd"},
        "BezierCurve": {"pointA": [-200, 0], "pointB": [-100, 60], "pointC": [100, 60], "pointD": [200, 0]},
        "CurvedRichText": {"curve": ".", "fitInCurve": true, "alwaysUpdate": true}})");
    auto& vertices = object.Get<engine::Label>()->GetLayout().Vertices();
    // The vertices above are a reference to the live layout; this is a copy of them as first bent.
    const auto bent = vertices;
    // Each letter has four vertices, so index 4 is the first one of the second letter.
    EXPECT_GT(bent[4].position.y, bent[0].position.y) << "the second letter stands higher than the first";
    // The curve is applied again every frame. Were it applied to vertices already bent, the
    // letters would climb further each time.
    Play(0.1);
    for (std::size_t v = 0; v < bent.size(); ++v) EXPECT_NEAR(vertices[v].position.y, bent[v].position.y, 0.01);
}

}  // namespace
}  // namespace Velmora::UI
