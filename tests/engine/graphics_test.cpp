/*
 * Draws small scenes through one shared window and renderer, reads the pixels back and compares
 * them with colours worked out by hand or with another drawing of the same scene. Most scenes go
 * through Frame, whose units match pixels, and IsColor allows for rounding. The later tests follow
 * textures through release, reading and replacement: Expect asks for a picture, BringMissing takes
 * in what has been read, and drawing shows the result. Window, renderer, picture library and the
 * static switches of Texture outlive a single test, so a test that changes them sets them back.
 */
#include "engine/graphics/renderer.h"

#include <gtest/gtest.h>

#include "engine/app/start_pictures.h"
#include "engine/base/frame_time.h"
#include "engine/base/log.h"
#include "engine/base/worker_pool.h"
#include "engine/graphics/packed_picture.h"
#include "engine/graphics/picture_folders.h"
#include "engine/graphics/picture_library.h"
#include "engine/graphics/text_layout.h"
#include "engine/graphics/texture_pixels.h"
#include "engine/platform/graphics_worker.h"
#include "engine/platform/window.h"
#include "support/keep_drivers_loaded.h"

namespace engine {

// One context serves all tests: opening one takes longer than drawing in it.
class GraphicsTest : public testing::Test {
protected:
    // Several tests write 400 and 300 out in their rectangles, loops and array sizes, so a change
    // here has to be carried over to them.
    static constexpr Vec2 k_size{400, 300};

    static void SetUpTestSuite() {
        s_window = std::make_unique<Window>(WindowOptions{"test", k_size, true});
        s_renderer = std::make_unique<Renderer>();
    }
    static void TearDownTestSuite() {
        // The reverse of the set-up: pictures and renderer go while the window, and the context
        // that came with it, still stands.
        KeepDriversLoaded();
        PictureLibrary::Clear();
        s_renderer.reset();
        s_window.reset();
    }

    // Draws one frame in which a unit is a pixel, over white.
    template <class Draw>
    static Bitmap Frame(Draw draw) {
        // The view begins at the origin, so a position used in drawing can be passed to Bitmap::At
        // as it is, with y growing upwards in both.
        s_renderer->BeginFrame(k_size, Color::k_white);
        s_renderer->BeginView({0, 0, k_size.x, k_size.y});
        draw(*s_renderer);
        s_renderer->EndView();
        return s_renderer->ReadScreen();
    }
    // For people: where pictures of a failed test can be looked at.
    static void Keep(const Bitmap& image, const std::string& name) {
        if (const char* folder = std::getenv("KEEP_PICTURES")) image.SavePng(Path(folder) / (name + ".png"));
    }

    // Static because the suite's set-up fills them once; a test that resizes the window has to
    // restore k_size for those that follow.
    static inline std::unique_ptr<Window> s_window;
    static inline std::unique_ptr<Renderer> s_renderer;
};

namespace {

constexpr Color k_red{1, 0, 0, 1}, k_green{0, 1, 0, 1}, k_blue{0, 0, 1, 1};

// Compares the channel that is furthest off and allows just under 0.02, about 5 steps of 255.
// Opacity isn't looked at, so tests that care about it check the a channel themselves.
testing::AssertionResult IsColor(const Color& found, const Color& expected) {
    const float off =
        std::max({std::abs(found.r - expected.r), std::abs(found.g - expected.g), std::abs(found.b - expected.b)});
    if (off < 0.02f) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "found " << found.ToText() << ", expected " << expected.ToText();
}

// Four pixels: red and green above, blue and a half clear white below.
std::shared_ptr<Texture> FourPixels() {
    // Each call makes a texture of its own, which the test of draw calls relies on to get two
    // different ones.
    return Texture::FromBitmap({2, 2, {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 128}});
}

}  // namespace

TEST_F(GraphicsTest, SpritesStandUprightAtTheirPivotAndTurnCounterClockwise) {
    const SpriteRef sprite = Sprite::FromTexture(FourPixels(), {0, 0, 2, 2}, {0, 0}, 0.05f);  // 40 units wide
    const Bitmap image = Frame([&](Renderer& renderer) {
        renderer.Draw(*sprite, Affine::From({100, 100}, 0, {1, 1}));
        // Turned by 90 degrees and doubled, a point (x, y) of the sprite lands at (300 - 2y, 100 +
        // 2x). The middle of the red quarter, (10, 30), comes to (240, 120), so the sprite covers
        // 220 to 300 across and 100 to 180 upwards.
        renderer.Draw(*sprite, Affine::From({300, 100}, 90, {2, 2}));
    });
    EXPECT_TRUE(IsColor(image.At(105, 135), k_red));
    EXPECT_TRUE(IsColor(image.At(135, 135), k_green));
    EXPECT_TRUE(IsColor(image.At(105, 105), k_blue));
    // The pivot is the lower left corner, so nothing may be drawn 3 pixels to the left of it.
    EXPECT_TRUE(IsColor(image.At(97, 105), Color::k_white));
    // A quarter turn brings its upper left to the lower left.
    EXPECT_TRUE(IsColor(image.At(230, 110), k_red));
    EXPECT_TRUE(IsColor(image.At(230, 170), k_green));
    EXPECT_TRUE(IsColor(image.At(290, 110), k_blue));
}

TEST_F(GraphicsTest, BrushesColorAsTheySay) {
    const auto texture = Texture::FromBitmap({1, 1, {200, 100, 50, 255}});
    const SpriteRef sprite = Sprite::FromTexture(texture, 0.05f);
    const auto drawn = [&](const Brush& brush) {
        return Frame([&](Renderer& renderer) {
                   // The grey ground tells mixing from adding. Red is 200 / 255 = 0.78: at half
                   // opacity it becomes (0.78 + 0.2) / 2 = 0.49, added it becomes 0.98, which
                   // still fits below 1 and so isn't cut off.
                   renderer.DrawRect({0, 0, 400, 300}, {}, {0.2f, 0.2f, 0.2f, 1});
                   renderer.Draw(*sprite, Affine::From({50, 50}, 0, {1, 1}), brush);
               })
            .At(50, 50);
    };
    const float r = 200 / 255.0f, g = 100 / 255.0f, b = 50 / 255.0f;
    EXPECT_TRUE(IsColor(drawn({}), {r, g, b}));
    EXPECT_TRUE(IsColor(drawn(Color{1, 1, 1, 0.5f}), {(r + 0.2f) / 2, (g + 0.2f) / 2, (b + 0.2f) / 2}));
    Brush additive;
    additive.isAdditive = true;
    EXPECT_TRUE(IsColor(drawn(additive), {r + 0.2f, g + 0.2f, b + 0.2f}));
    Brush grey;
    grey.greyscale = 1;
    const Color without = drawn(grey);
    // Just the equality of the channels is checked, so the weights that make up the grey can
    // change without breaking this.
    EXPECT_NEAR(without.r, without.g, 0.01f);
    EXPECT_NEAR(without.r, without.b, 0.01f);
    // Starts from the grey brush, so the tint works on a picture without colours: red has to
    // vanish although the texture is mostly red, and blue has to carry the brightness.
    Brush blue = grey;
    blue.tintPower = 1;
    blue.tint = k_blue;
    const Color tinted = drawn(blue);
    EXPECT_LT(tinted.r, 0.01f);
    EXPECT_GT(tinted.b, 0.3f);
}

TEST_F(GraphicsTest, ClearEdgesLeaveNoDarkFringe) {
    // White beside clear black, as painting programs leave it, drawn large over white: nothing may get darker.
    const SpriteRef sprite = Sprite::FromTexture(Texture::FromBitmap({2, 1, {255, 255, 255, 255, 0, 0, 0, 0}}), 0.01f);
    // Halfway between the two pixels, mixing colour and opacity apart gives a grey of 0.5 at
    // opacity 0.5, which over white is 0.25 + 0.5 = 0.75. Colours multiplied by their opacity
    // before mixing give 0.5 + 0.5 = 1, so white stays white.
    const Bitmap image = Frame([&](Renderer& renderer) {
        renderer.Draw(*sprite, Affine::From({200, 150}, 0, {1, 1}));
    });
    for (int x = 100; x < 300; x += 3) ASSERT_TRUE(IsColor(image.At(x, 150), Color::k_white)) << x;
}

TEST_F(GraphicsTest, LaterThingsCoverEarlierOnesHoweverTheyAreBatched) {
    // Random squares of three textures against the same squares painted by hand.
    const std::shared_ptr<Texture> textures[] = {Texture::FromBitmap({1, 1, {255, 0, 0, 255}}),
                                                 Texture::FromBitmap({1, 1, {0, 255, 0, 255}}),
                                                 Texture::FromBitmap({1, 1, {0, 0, 255, 255}})};
    const Color colors[] = {k_red, k_green, k_blue};
    // The kind of the topmost square for each pixel, row by row from the bottom as At counts them;
    // -1 where no square has been.
    std::vector<int> expected(400 * 300, -1);
    std::uint32_t random = 7;
    // A generator with a fixed start, so a failure comes back with the same squares on every run.
    // The upper 16 bits are taken because the low bits of such a generator repeat after a few
    // steps.
    const auto next = [&random](int below) {
        return static_cast<int>((random = random * 1664525u + 1013904223u) >> 16) % below;
    };
    const Bitmap image = Frame([&](Renderer& renderer) {
        for (int i = 0; i < 400; ++i) {
            // Declarators are evaluated from left to right, which keeps the sequence of numbers
            // the same everywhere. Squares may reach past the edge, up to 379 + 40 = 419 across,
            // hence the limits in the loops below.
            const int kind = next(3), x = next(380), y = next(280), width = 1 + next(40), height = 1 + next(40);
            // The kinds change at random, so grouping by texture has to respect overlaps: a square
            // moved before an earlier one that it covers would show the wrong colour.
            renderer.Draw(*Sprite::FromTexture(textures[kind]), Rect{float(x), float(y), float(width), float(height)},
                          {});
            for (int row = y; row < std::min(y + height, 300); ++row) {
                for (int column = x; column < std::min(x + width, 400); ++column)
                    expected[static_cast<std::size_t>(row * 400 + column)] = kind;
            }
        }
    });
    for (int y = 0; y < 300; ++y) {
        for (int x = 0; x < 400; ++x) {
            const int kind = expected[static_cast<std::size_t>(y * 400 + x)];
            ASSERT_TRUE(IsColor(image.At(x, y), kind < 0 ? Color::k_white : colors[kind])) << x << ", " << y;
        }
    }
}

TEST_F(GraphicsTest, AListOfMixedRowsTakesACallForEachLayer) {
    // Two textures on purpose: if panel and icon shared one, their layers could be drawn together
    // and the count below would mean something else.
    const SpriteRef panel = Sprite::FromTexture(FourPixels()), icon = Sprite::FromTexture(FourPixels());
    TextLayout text;
    text.SetText("Row");
    TextStyle small;
    small.size = 14;
    text.SetStyle(small);
    text.SetBox({-60, -12, 120, 24});
    Frame([&](Renderer& renderer) {
        for (int i = 0; i < 12; ++i) {
            // Rows are 25 units apart, the panels 22 high and the text boxes 24, so no row touches
            // the next. That is what permits drawing the panels of all rows first, then the icons,
            // then the texts.
            const Affine place = Affine::From({200, 12.5f + 25 * static_cast<float>(i)}, 0, {1, 1});
            renderer.Draw(*panel, Rect{-190, -11, 380, 22}, place);
            renderer.Draw(*icon, Rect{-180, -8, 16, 16}, place);
            renderer.DrawText(text, place);
        }
    });
    // The 12 rows hold 36 things, but one call for each of the three layers is enough. A drawing
    // added to the rows or an overlap between them changes this number.
    EXPECT_EQ(s_renderer->Statistics().drawCalls, 3);
}

TEST_F(GraphicsTest, NineSlicesKeepTheirCorners) {
    // Red corners, green sides, a blue middle: 4 pixels each.
    Bitmap image{12, 12, {}};
    for (int i = 0; i < 144; ++i) {
        // Counts in how many directions the pixel lies in the middle third: 0 is a corner, 1 a
        // side, 2 the middle, and the count picks the channel. Pixel 65 is in column 5 and row 5,
        // so both terms are 1 and it becomes blue.
        const int middles = (i % 12 / 4 == 1) + (i / 48 == 1);
        for (int channel = 0; channel < 3; ++channel) image.pixels.push_back(channel == middles ? 255 : 0);
        image.pixels.push_back(255);
    }
    // 4 pixels at 0.5 pixels to the unit are 8 units, so the border of 8 runs exactly along the
    // change of colour.
    const SpriteRef sprite =
        Sprite::FromTexture(Texture::FromBitmap(image), {0, 0, 12, 12}, {0, 0}, 0.5f, {8, 8, 8, 8});
    const Bitmap wide = Frame([&](Renderer& renderer) {
        renderer.DrawSliced(*sprite, {10, 10, 200, 60}, {});
        // Two corners of 8 units would need 16, and there are 8. The picture still has to end at x
        // = 18, which the white pixel at x = 20 checks.
        renderer.DrawSliced(*sprite, {10, 100, 8, 60}, {});  // narrower than its corners
        // The last argument leaves the middle out, so the white ground shows at (300, 40).
        renderer.DrawSliced(*sprite, {250, 10, 100, 60}, {}, {}, false);
    });
    EXPECT_TRUE(IsColor(wide.At(12, 12), k_red));
    EXPECT_TRUE(IsColor(wide.At(207, 67), k_red));
    EXPECT_TRUE(IsColor(wide.At(100, 12), k_green));
    EXPECT_TRUE(IsColor(wide.At(12, 40), k_green));
    EXPECT_TRUE(IsColor(wide.At(100, 40), k_blue));
    EXPECT_TRUE(IsColor(wide.At(11, 158), k_red));
    EXPECT_TRUE(IsColor(wide.At(20, 130), Color::k_white));
    EXPECT_TRUE(IsColor(wide.At(300, 40), Color::k_white));
}

TEST_F(GraphicsTest, FillsAndTilesCoverTheirPart) {
    const SpriteRef red = Sprite::FromTexture(Texture::FromBitmap({1, 1, {255, 0, 0, 255}}));
    const SpriteRef four = Sprite::FromTexture(FourPixels());
    const Bitmap image = Frame([&](Renderer& renderer) {
        // 0.3 of 100 units ends at x = 30, and the pixels at 28 and 32 lie on either side of that
        // edge. With the trailing true the fill comes from the right and begins at 70; the
        // vertical one rises from the bottom to 30.
        renderer.DrawFilled(*red, {0, 0, 100, 20}, FillKind::Horizontal, 0.3f, {});
        renderer.DrawFilled(*red, {0, 30, 100, 20}, FillKind::Horizontal, 0.3f, {}, {}, true);
        renderer.DrawFilled(*red, {120, 0, 20, 100}, FillKind::Vertical, 0.3f, {});
        renderer.DrawFilled(*red, {200, 0, 100, 100}, FillKind::Radial, 0.4f, {});
        // Tiles of 20 units begin at 0, 20 and 40. So x = 42 is 2 units into the third tile and
        // red, while 37 lies in the right, green half of the second.
        renderer.DrawTiled(*four, {0, 200, 50, 20}, {20, 20}, {});
    });
    const auto expectRed = [&image](int x, int y, bool isRed) {
        EXPECT_TRUE(IsColor(image.At(x, y), isRed ? k_red : Color::k_white)) << x << ", " << y;
    };
    expectRed(28, 10, true);
    expectRed(32, 10, false);
    expectRed(68, 40, false);
    expectRed(72, 40, true);
    expectRed(130, 28, true);
    expectRed(130, 32, false);
    // Two fifths clockwise from the top: past the right side, not yet at the bottom.
    expectRed(260, 90, true);
    // Seen from the centre (250, 50), two fifths of a turn are 144 degrees. This pixel lies at
    // about 127 degrees clockwise from the top and is covered; (255, 5) lies at about 174 and
    // isn't.
    expectRed(290, 20, true);
    expectRed(255, 5, false);
    expectRed(240, 90, false);
    // The third tile is cut in half.
    EXPECT_TRUE(IsColor(image.At(2, 218), k_red));
    EXPECT_TRUE(IsColor(image.At(42, 218), k_red));
    EXPECT_TRUE(IsColor(image.At(37, 218), k_green));
    EXPECT_TRUE(IsColor(image.At(51, 218), Color::k_white));
}

TEST_F(GraphicsTest, ClipsNestAndMasksFade) {
    // Both pixels are black, so just their opacity can make the difference. Stretched over 100
    // units, it stays full up to the first pixel's middle at 25 and fades to nothing at 75.
    const SpriteRef mask = Sprite::FromTexture(Texture::FromBitmap({2, 1, {0, 0, 0, 255, 0, 0, 0, 0}}));
    const Bitmap image = Frame([&](Renderer& renderer) {
        renderer.PushClip({10, 10, 100, 100}, {});
        // The two clips have 50 to 110 in common in both directions. The pixel at (115, 60) is
        // inside this clip but outside the first, so it stays white.
        renderer.PushClip({50, 50, 100, 100}, {});
        renderer.DrawRect({0, 0, 400, 300}, {}, k_red);
        renderer.PopClip();
        // After one PopClip the outer clip still holds: of this square only the part from 10 to 20
        // appears.
        renderer.DrawRect({0, 0, 20, 20}, {}, k_blue);
        renderer.PopClip();
        renderer.PushMask(*mask, {200, 0, 100, 100}, {});
        renderer.DrawRect({150, 0, 200, 300}, {}, k_red);
        renderer.PopMask();
        // Turned round by the last argument, the mask hides where it is opaque. Outside its
        // rectangle everything is drawn, as at (180, 200), whereas the plain mask above lets
        // nothing through there.
        renderer.PushMask(*mask, {200, 150, 100, 100}, {}, true);
        renderer.DrawRect({150, 150, 200, 150}, {}, k_green);
        renderer.PopMask();
    });
    EXPECT_TRUE(IsColor(image.At(60, 60), k_red));
    EXPECT_TRUE(IsColor(image.At(40, 60), Color::k_white));
    EXPECT_TRUE(IsColor(image.At(115, 60), Color::k_white));
    EXPECT_TRUE(IsColor(image.At(15, 15), k_blue));
    EXPECT_TRUE(IsColor(image.At(5, 5), Color::k_white));
    EXPECT_TRUE(IsColor(image.At(210, 50), k_red));
    // x = 250 is the middle of the fade: half red over white.
    EXPECT_TRUE(IsColor(image.At(250, 50), {1, 0.5f, 0.5f, 1}));
    EXPECT_TRUE(IsColor(image.At(290, 50), Color::k_white));
    EXPECT_TRUE(IsColor(image.At(180, 50), Color::k_white));
    EXPECT_TRUE(IsColor(image.At(210, 200), Color::k_white));
    EXPECT_TRUE(IsColor(image.At(290, 200), k_green));
    EXPECT_TRUE(IsColor(image.At(180, 200), k_green));
}

TEST_F(GraphicsTest, TargetsShowWhatWasDrawnIntoThem) {
    RenderTarget target(40, 20);
    const Bitmap image = Frame([&](Renderer& renderer) {
        renderer.DrawRect({0, 0, 50, 50}, {}, k_blue);
        // The target's view runs from -1 to 1 in both directions, so the rectangle below fills its
        // upper left quarter: pixels 0 to 20 across and 10 to 20 upwards.
        renderer.BeginView({-1, -1, 2, 2}, &target);  // in the middle of another view
        renderer.DrawRect({-1, 0, 1, 1}, {}, k_red.WithAlpha(0.5f));
        renderer.EndView();
        renderer.Draw(*target.GetSprite(), Affine::From({200, 100}, 0, {1, 1}));
        // Needs the outer view to be in force again after the inner EndView; the blue square drawn
        // before the target has to survive as well.
        renderer.DrawRect({100, 0, 50, 50}, {}, k_blue);
    });
    const Bitmap within = target.Read();
    EXPECT_TRUE(IsColor(within.At(10, 15), k_red));  // its colours are not darkened by their opacity
    EXPECT_NEAR(within.At(10, 15).a, 0.5f, 0.01f);
    EXPECT_EQ(within.At(30, 15).a, 0);
    // The target lies around (200, 100) from 180 to 220 and 90 to 110, so this is its pixel (10,
    // 15), half red over white. Ten pixels below, the target is clear.
    EXPECT_TRUE(IsColor(image.At(190, 105), {1, 0.5f, 0.5f, 1}));
    EXPECT_TRUE(IsColor(image.At(190, 95), Color::k_white));
    EXPECT_TRUE(IsColor(image.At(25, 25), k_blue));
    EXPECT_TRUE(IsColor(image.At(125, 25), k_blue));
}

TEST_F(GraphicsTest, LargePicturesAreBlurredOnceAndLookLikeSmallOnes) {
    // The left half is red, the right half green.
    const auto halves = [](int size) {
        Bitmap image{size, size, std::vector<std::uint8_t>(static_cast<std::size_t>(size * size) * 4, 255)};
        for (std::size_t i = 0; i < image.pixels.size(); i += 4) {
            const bool isLeft = i / 4 % static_cast<std::size_t>(size) < static_cast<std::size_t>(size) / 2;
            // Clears blue everywhere, and green on the left or red on the right, so each half
            // keeps one colour.
            image.pixels[i + (isLeft ? 1 : 0)] = image.pixels[i + 2] = 0;
        }
        return Sprite::FromTexture(Texture::FromBitmap(image));
    };
    const SpriteRef small = halves(256), large = halves(1024);
    // Blur counts in pixels of the picture: 8 on a picture of 1024 drawn 256 wide is 2 on the
    // screen, the same as 2 on the picture of 256.
    const auto draw = [&](const Sprite& sprite, float blur) {
        Brush brush(Color{1, 1, 1, 0.5f});
        brush.blur = blur;
        return Frame([&](Renderer& renderer) { renderer.Draw(sprite, Rect{0, 0, 256, 256}, {}, brush); });
    };
    const Bitmap expected = draw(*small, 2);
    // Drawn several times, so that a blurred copy kept from an earlier frame is compared too and
    // not just the first drawing.
    for (int frame = 0; frame < 3; ++frame) {
        const Bitmap found = draw(*large, 8);
        // The colours meet at 128, where the blur shows most; 20 and 200 lie far away and must
        // keep their plain colour.
        for (const int x : {20, 126, 127, 128, 129, 200}) {
            const Color color = found.At(x, 100), same = expected.At(x, 100);
            EXPECT_NEAR(color.r, same.r, 0.06f) << x;
            EXPECT_NEAR(color.g, same.g, 0.06f) << x;
        }
    }
    // What shares its texture with others gets its copy when it stays for a while, and nothing of its neighbours.
    const SpriteRef left = Sprite::FromTexture(small->texture, Rect{0, 0, 128, 256});
    Bitmap first = draw(*left, 4), later;
    for (int frame = 0; frame < 70; ++frame) later = draw(*left, 4);
    // The rest of this texture, its green half, borders on the right edge. At 253 it would show
    // first if the copy had taken in anything from beyond the sprite's part.
    for (const int x : {2, 128, 253}) {
        EXPECT_NEAR(later.At(x, 100).r, first.At(x, 100).r, 0.02f) << x;
        EXPECT_NEAR(later.At(x, 100).g, first.At(x, 100).g, 0.02f) << x;
    }
    // Another picture in its place isn't taken for it.
    const SpriteRef other =
        Sprite::FromTexture(Texture::FromBitmap({1024, 1024, std::vector<std::uint8_t>(1024 * 1024 * 4, 255)}));
    // The same size and blur as the large picture, whose kept copy would be red at this place.
    EXPECT_TRUE(IsColor(draw(*other, 8).At(20, 100), Color::k_white));
}

TEST_F(GraphicsTest, AFrameIsOnlyLeftOutWhenItIsOnTheScreen) {
    // Paints a whole frame from BeginFrame to EndView, so the same steps can be drawn for real or
    // handed to WouldRepeat for comparison.
    const auto paint = [](const Color& color) {
        s_renderer->BeginFrame(k_size);
        s_renderer->BeginView({0, 0, k_size.x, k_size.y});
        s_renderer->DrawRect({0, 0, 50, 50}, {}, color);
        s_renderer->EndView();
    };
    const auto wouldRepeat = [&](const Color& color) { return s_renderer->WouldRepeat([&] { paint(color); }); };
    EXPECT_FALSE(wouldRepeat(k_red));
    paint(k_red);
    EXPECT_TRUE(wouldRepeat(k_red));
    // Asking must leave the screen as it was: the red frame can still be read after the look.
    EXPECT_TRUE(IsColor(s_renderer->ReadScreen().At(25, 25), k_red));
    EXPECT_FALSE(wouldRepeat(k_blue));
    paint(k_blue);
    // Drawn without a look, as when everything moves: what was compared before is not what is seen.
    paint(k_green);
    // Blue was the last colour asked about, but green was drawn since. Comparing with the last
    // look instead of the last drawn frame would say yes here and leave green on the screen.
    EXPECT_FALSE(wouldRepeat(k_blue));
}

TEST_F(GraphicsTest, PicturesSurviveTheirRelease) {
    const SpriteRef panel = PictureLibrary::Find("ui/panel");
    EXPECT_EQ(panel->border.left, 62);
    const auto draw = [&](Renderer& renderer) { renderer.Draw(*panel, Rect{100, 50, 200, 200}, {}); };
    const Bitmap before = Frame(draw);
    EXPECT_FALSE(IsColor(before.At(200, 150), Color::k_white));
    // Release drops the pixels but the sprite stays valid; the next drawing has to bring them back
    // within the same frame, as the comparison allows no difference.
    panel->texture->Release();
    EXPECT_FALSE(panel->texture->IsLoaded());
    EXPECT_EQ(Frame(draw).pixels, before.pixels);
}

TEST_F(GraphicsTest, PicturesFromFilesLookLikeThoseFromMemory) {
    // The opacities run from 0 and 1 up to 254 and 255, where rounding differs most easily. All
    // ways of loading have to round alike, since the frames are compared byte for byte.
    const Bitmap picture{
        3, 2, {255, 0, 0, 255, 0, 255, 0, 128, 9, 9, 9, 0, 0, 0, 255, 1, 90, 80, 70, 200, 1, 2, 3, 254}};
    const Path file = Path(testing::TempDir()) / "three_by_two.png";
    ASSERT_TRUE(picture.SavePng(file));
    const auto draw = [](const std::shared_ptr<Texture>& texture) {
        return Frame([&](Renderer& renderer) {
            renderer.Draw(*Sprite::FromTexture(texture), Rect{0, 0, 300, 200}, {});
        });
    };
    const auto expected = draw(Texture::FromBitmap(picture)).pixels;
    EXPECT_EQ(draw(Texture::FromFile(file, 3, 2)).pixels, expected);

    const std::string packed = PackedPicture::Pack(3, 2, TexturePixels(picture).Data());
    // Packed data goes into the file still called .png, so the reader has to go by the contents
    // and not by the name.
    ASSERT_TRUE(Files::Write(file, packed));
    EXPECT_EQ(draw(Texture::FromFile(file, 3, 2)).pixels, expected);
    EXPECT_FALSE(TexturePixels::FromBytes(packed.substr(0, packed.size() - 3))) << "a damaged file is none";
}

TEST_F(GraphicsTest, PicturesCanDoWithFewerPixels) {
    const Path folder = Path(testing::TempDir()) / "versions", file = folder / "sea.picture";
    // An earlier run leaves the full picture behind, and the first check needs it to be absent.
    std::filesystem::remove_all(folder);
    const auto write = [](const Path& path, int size, std::uint8_t red) {
        std::vector<std::uint8_t> pixels(static_cast<std::size_t>(size * size * 4), 255);
        for (std::size_t i = 0; i < pixels.size(); i += 4) pixels[i] = red;
        ASSERT_TRUE(Files::Write(path, PackedPicture::Pack(size, size, pixels.data())));
    };
    // Each version has half the size of the one before and a red of its own: 200 for 8 pixels, 100
    // for 4, 50 for 2. The colour on the screen thus tells which one is in use.
    write(folder / "LOD1/sea.picture", 4, 100);
    write(folder / "LOD2/sea.picture", 2, 50);
    const auto texture = Texture::FromFile(file, 8, 8, 2);
    const auto red = [&texture] {
        const Bitmap frame = Frame([&](Renderer& renderer) {
            renderer.Draw(*Sprite::FromTexture(texture), Rect{0, 0, 80, 80}, {});
        });
        return std::lround(frame.At(40, 40).r * 255);
    };
    EXPECT_EQ(red(), 100) << "the best version hasn't come yet";
    // The first drawing makes the texture ask for what it lacks, the loop takes that in once it
    // has been read, and the second drawing shows it.
    const auto redOnceRead = [&] {
        red();
        while (texture->IsBeingRead()) Texture::BringMissing();
        return red();
    };
    write(file, 8, 200);
    // The file was written after the texture had looked for it; adding the folder is what makes it
    // look again.
    PictureFolders::Add(folder);
    EXPECT_EQ(redOnceRead(), 200) << "it takes the place of the other by itself";
    PictureFolders::Remove(folder);
    // 256 bytes: the 64 of the smaller version are no longer counted.
    EXPECT_EQ(texture->Bytes(), 8 * 8 * 4);
    // A change of detail alone reads nothing while a usable version is loaded. The switch begins
    // with Expect below.
    texture->SetDetail(2);
    EXPECT_EQ(red(), 200) << "nobody has asked for the other one";
    texture->Expect();
    while (texture->IsBeingRead()) Texture::BringMissing();
    EXPECT_EQ(red(), 50);
    EXPECT_EQ(texture->Bytes(), 2 * 2 * 4);

    // A cover stays until everything is as it should be, though there is something to see.
    texture->SetDetail(0);
    // With this on, a frame goes on with the small version instead of waiting for the full one,
    // which therefore still counts as missing after the drawing.
    Texture::LetThemComeLater(true);
    red();
    EXPECT_TRUE(Texture::IsAnyMissing());
    while (Texture::IsAnyMissing()) Texture::BringMissing();
    // The switch is static, so left on it would change how the following tests draw.
    Texture::LetThemComeLater(false);
    EXPECT_EQ(red(), 200);

    const LogCapture log;
    ASSERT_TRUE(Files::Write(folder / "LOD2/sea.picture", "broken"));
    texture->SetDetail(2);
    texture->Expect();
    // The full version is still loaded when the small one turns out to be broken, so it stays in
    // use and the log names the file.
    EXPECT_EQ(redOnceRead(), 200) << "better than stripes";
    EXPECT_TRUE(log.Has("LOD2/sea.picture"));
}

TEST_F(GraphicsTest, TheNextStartReadsWhatTheLastOneShowed) {
    const SpriteRef panel = PictureLibrary::Find("ui/panel"), gift = PictureLibrary::Find("gifts/box_gold");
    StartPictures::Expect();
    Frame([&](Renderer& renderer) { renderer.Draw(*panel, Rect{100, 50, 200, 200}, {}); });
    StartPictures::EndSoon();
    // Time has to pass and Update has to run before the noting of shown pictures ends; the gift is
    // drawn after that and must not be among them.
    Time::Advance(60);
    StartPictures::Update();
    Frame([&](Renderer& renderer) { renderer.Draw(*gift, Rect{100, 50, 200, 200}, {}); });
    WorkerPool::WaitUntilIdle();

    // Both were loaded by being drawn. Without the release, IsLoaded would say nothing about what
    // the second start reads.
    panel->texture->Release();
    gift->texture->Release();
    StartPictures::Expect();
    // Reading happens on the pool, and BringMissing then hands the results to the textures, so the
    // wait has to come first.
    WorkerPool::WaitUntilIdle();
    Texture::BringMissing();
    EXPECT_TRUE(panel->texture->IsLoaded());
    EXPECT_FALSE(gift->texture->IsLoaded());
    StartPictures::Forget();
}

TEST_F(GraphicsTest, PicturesThatComeBesideTheFramesLookTheSame) {
    const SpriteRef panel = PictureLibrary::Find("ui/panel");
    const auto draw = [&](Renderer& renderer) { renderer.Draw(*panel, Rect{100, 50, 200, 200}, {}); };
    const Bitmap before = Frame(draw);
    panel->texture->Release();
    GraphicsWorker::Start();
    // Without a thread the pictures would come the usual way and the rest would prove nothing.
    ASSERT_TRUE(GraphicsWorker::HasThread());
    panel->texture->Expect();
    while (panel->texture->IsBeingRead()) Texture::BringMissing();
    // Loaded without having been drawn since its release, so it came through Expect alone.
    EXPECT_TRUE(panel->texture->IsLoaded());
    EXPECT_EQ(Frame(draw).pixels, before.pixels);

    // A frame that can't wait takes what is on its way.
    panel->texture->Release();
    panel->texture->Expect();
    // No waiting loop this time: the drawing itself has to finish the reading that Expect began,
    // rather than show a frame without the picture.
    EXPECT_EQ(Frame(draw).pixels, before.pixels);
    GraphicsWorker::Stop();
}

TEST_F(GraphicsTest, MissingAndBrokenPicturesAreNamedOnceAndSeen) {
    LogCapture log;
    const SpriteRef missing = PictureLibrary::Find("ui/no_such_picture");
    EXPECT_EQ(PictureLibrary::Find("ui/no_such_picture"), missing);
    // Counted before the broken texture is made, as that adds a message of its own. The second
    // Find gave the same sprite and must not have logged again.
    EXPECT_EQ(log.Entries().size(), 1u);
    EXPECT_TRUE(log.Has("ui/no_such_picture"));
    // Bytes have no path, so the name given here is what the log can show.
    const auto broken = Texture::FromBytes("no picture", "avatar");
    EXPECT_TRUE(log.Has("avatar"));
    const Bitmap image = Frame([&](Renderer& renderer) {
        renderer.Draw(*missing, Rect{0, 0, 64, 64}, {});
        renderer.Draw(*Sprite::FromTexture(broken), Rect{100, 0, 64, 64}, {});
    });
    EXPECT_FALSE(IsColor(image.At(30, 30), Color::k_white));
    EXPECT_FALSE(IsColor(image.At(130, 30), Color::k_white));
}

TEST_F(GraphicsTest, ABrokenFileHoldsUpNoFrameWhateverSizeItClaims) {
    using namespace std::string_view_literals;
    // The beginning of a PNG with a million rows of a million pixels.
    constexpr std::string_view k_claim =
        "\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\x0f\x42\x40\0\x0f\x42\x40\x08\x06\0\0\0\x5c\x6d\x38\x7d\0\0\0\1IDAT"sv;
    const Path path = Folders::Cache() / "huge.png";
    // The literal is a string_view because it holds zero bytes; as a plain C string it would end
    // at the first of them.
    ASSERT_TRUE(Files::Write(path, k_claim));
    const SpriteRef sprite = Sprite::FromTexture(Texture::FromFile(path, 64, 64));
    const LogCapture log;
    // Comes after the LogCapture, so a message from the reading is caught whenever it arrives.
    // Believed as it stands, the header would ask for 10^12 pixels of 4 bytes, some 4 terabytes,
    // where 64 by 64 was announced.
    sprite->texture->Expect();
    const Bitmap image = Frame([&](Renderer& renderer) { renderer.Draw(*sprite, Rect{0, 0, 64, 64}, {}); });
    EXPECT_FALSE(IsColor(image.At(30, 30), Color::k_white));
    EXPECT_TRUE(log.Has("huge.png: expected a picture"));
}

TEST_F(GraphicsTest, SavedPicturesReadBack) {
    // The second pixel is half clear, so colours stored multiplied by their opacity would come
    // back changed.
    const Bitmap image{2, 1, {10, 20, 30, 255, 200, 100, 50, 128}};
    const Path path = Folders::Cache() / "saved.png";
    ASSERT_TRUE(image.SavePng(path));
    const auto read = Bitmap::FromBytes(Files::Read(path).value_or(""));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->width, 2);
    EXPECT_EQ(read->pixels, image.pixels);
}

TEST_F(GraphicsTest, WindowsWithoutADisplayChangeTheirSize) {
    s_window->Resize({640, 200});
    EXPECT_EQ(s_window->Size(), (Vec2{640, 200}));
    // No view is opened: the clear colour alone has to fill the frame up to its last corner, (639,
    // 199).
    s_renderer->BeginFrame(s_window->Size(), k_red);
    const Bitmap image = s_renderer->ReadScreen();
    EXPECT_EQ(image.width, 640);
    EXPECT_TRUE(IsColor(image.At(639, 199), k_red));
    // The window is shared, so it gets back the size the other tests count on.
    s_window->Resize(k_size);
}

}  // namespace engine
