/*
 * Checks how the screen is darkened around lit windows, from the plain geometry up to the finished
 * layers. The subdivider cuts the unit square into dark and lit pieces, the mask turns such
 * windows into images, and the darkening layer fades a whole sheet while holding back touches. The
 * geometry is compared as text, the mask by its covered area and the fading by its events.
 */
#include "ui/masks/darkening_input_blocker_controller.h"
#include "ui/masks/ui_screen_mask.h"
#include "ui/ui_fixture.h"

namespace Velmora::UI {
namespace {

std::string Describe(const std::vector<engine::Rect>& cutOuts) {
    RectangleSubdivider subdivider;
    // The whole screen goes in first as dark; the cut-outs are laid over it as lit.
    subdivider.AddRectangle({{0, 0, 1, 1}, true});
    for (const engine::Rect& cutOut : cutOuts) subdivider.AddRectangle({cutOut, false});
    std::vector<LinkedRect> pieces;
    subdivider.PopulateRectList(pieces);
    std::string text;
    for (const LinkedRect& piece : pieces) {
        text += fmt::format("{}{:.1f},{:.1f}-{:.1f},{:.1f}{}{}{}{} ", piece.Mask ? "dark " : "lit ", piece.Rect.x,
                            piece.Rect.y, piece.Rect.Max().x, piece.Rect.Max().y, piece.ShowNWCorner ? " NW" : "",
                            piece.ShowNECorner ? " NE" : "", piece.ShowSWCorner ? " SW" : "",
                            piece.ShowSECorner ? " SE" : "");
    }
    return text;
}

TEST(RectangleSubdividerTest, CutsTheScreenIntoPieces) {
    // Pieces come in columns from left to right, each from the bottom up. A window from 0.4 to 0.6
    // gives a dark column on either side and splits the middle one into dark, lit and dark. A
    // window that reaches below the screen is cut at 0, one above it runs on to 1.5, and both lose
    // the round corners on that side.
    const struct {
        std::vector<engine::Rect> cutOuts;
        const char* pieces;
    } cases[] = {
        {{}, "dark 0.0,0.0-1.0,1.0 "},
        {{{0.4f, 0.4f, 0.2f, 0.2f}},
         "dark 0.0,0.0-0.4,1.0 dark 0.4,0.0-0.6,0.4 lit 0.4,0.4-0.6,0.6 NW NE SW SE dark 0.4,0.6-0.6,1.0 "
         "dark 0.6,0.0-1.0,1.0 "},
        // Two that touch are one, also across a rounding error; nothing is left of one without width.
        {{{0.2f, 0.2f, 0.2f, 0.3f}, {0.2f, 0.50000003f, 0.2f, 0.2f}, {0.7f, 0.2f, 0, 0.3f}},
         "dark 0.0,0.0-0.2,1.0 dark 0.2,0.0-0.4,0.2 lit 0.2,0.2-0.4,0.7 NW NE SW SE dark 0.2,0.7-0.4,1.0 "
         "dark 0.4,0.0-1.0,1.0 "},
        // Side by side, and level but for a rounding error: no corner where they meet.
        {{{0.2f, 0.2f, 0.2f, 0.4f}, {0.4f, 0.2f, 0.2f, 0.4000001f}},
         "dark 0.0,0.0-0.2,1.0 dark 0.2,0.0-0.4,0.2 lit 0.2,0.2-0.4,0.6 NW SW dark 0.2,0.6-0.4,1.0 "
         "dark 0.4,0.0-0.6,0.2 lit 0.4,0.2-0.6,0.6 NE SE dark 0.4,0.6-0.6,1.0 dark 0.6,0.0-1.0,1.0 "},
        // Beyond the edges of the screen.
        {{{0.4f, -0.5f, 0.2f, 0.7f}},
         "dark 0.0,0.0-0.4,1.0 lit 0.4,0.0-0.6,0.2 NW NE dark 0.4,0.2-0.6,1.0 dark 0.6,0.0-1.0,1.0 "},
        {{{0.4f, 0.8f, 0.2f, 0.7f}},
         "dark 0.0,0.0-0.4,1.0 dark 0.4,0.0-0.6,0.8 lit 0.4,0.8-0.6,1.5 SW SE dark 0.6,0.0-1.0,1.0 "},
        // A dark corner between two windows is round, too.
        {{{0, 0.5f, 1, 0.5f}, {0.5f, 0, 0.5f, 1}}, "dark 0.0,0.0-0.5,0.5 NE lit 0.0,0.5-0.5,1.0 lit 0.5,0.0-1.0,1.0 "},
    };
    for (const auto& [cutOuts, pieces] : cases) EXPECT_EQ(Describe(cutOuts), pieces);
}

using Masks = UIFixture;

TEST_F(Masks, CoverAllButTheCutOuts) {
    auto* mask = engine::Instantiate<UIScreenMask>("Prefabs/UI/ScreenMask/ScreenMask");
    mask->SetActive(true);
    const auto covered = [&] {
        Play(k_frame);
        float area = 0;
        // Adds up the bounds of the images, so a round corner counts with its full square.
        for (const auto* image : mask->GetObject().GetAll<engine::Image>(false)) {
            const engine::Rect bounds = image->GetObject().WorldBounds();
            area += bounds.width * bounds.height;
        }
        return area / (1920 * 1080);
    };
    mask->Rebuild({{{0.25f, 0.25f, 0.5f, 0.5f}}});
    // Each corner is a square with a side of 0.02 of the screen height, 21.6 by 21.6. Four of them
    // cover 0.0009 of the screen, more than the tolerance of 0.0001, so a missing corner would be
    // noticed.
    const float corners = 4 * 0.02f * 0.02f * 1080 / 1920;
    EXPECT_NEAR(covered(), 0.75f + corners, 0.0001);
    // Without a window the pieces of the last mask must be gone, or the area would exceed 1.
    mask->Rebuild({});
    EXPECT_NEAR(covered(), 1, 0.0001);
}

TEST_F(Masks, DarkeningTellsWhenItIsDone) {
    auto* layer = engine::Instantiate<DarkeningInputBlockerController>("Controls/DarkeningLayer", canvas);
    // Lets the layer settle before anybody listens, so the notes hold just what the calls below
    // cause.
    Play(1);
    std::string notes;
    layer->ShowDarkeningCompleteEvent.Add(layer, [&] { notes += "dark "; });
    layer->HideDarkeningCompleteEvent.Add(layer, [&] { notes += "light "; });
    const auto* group = layer->Get<engine::CanvasGroup>();
    layer->SetDarkening(true);
    // Touches are held back early in the fade, not first when the layer is fully dark.
    Play(0.1);
    EXPECT_TRUE(group->BlocksTouches());
    Play(0.4);
    EXPECT_EQ(group->Alpha(), 1);
    // Turns round twice in mid-fade. A fade that is broken off raises no event, so the notes gain
    // a single light, from the last one.
    layer->SetDarkening(false);
    Play(0.1);
    layer->SetDarkening(true);
    Play(0.1);
    layer->SetDarkening(false);
    Play(0.5);
    EXPECT_EQ(group->Alpha(), 0);
    EXPECT_FALSE(group->BlocksTouches());
    EXPECT_EQ(notes, "dark light ");
}

}  // namespace
}  // namespace Velmora::UI
