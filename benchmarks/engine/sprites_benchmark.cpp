// 10,000 moving sprites from one texture: our renderer against SDL's own, drawing the same picture.

#include <cmath>

#include <SDL.h>
#include <benchmark/benchmark.h>

#include "engine/graphics/packed_picture.h"
#include "engine/graphics/picture_library.h"
#include "engine/graphics/renderer.h"
#include "engine/platform/window.h"

namespace engine {

namespace {

// PlaceOf lays these out as 125 columns and 80 rows, so another number changes how far down the
// picture reaches.
constexpr int k_sprites = 10000;
constexpr Vec2 k_screen{1920, 1080};
constexpr float k_size = 40;

// Every sprite circles around a place of its own.
Vec2 PlaceOf(int sprite, int frame) {
    // The angle is in radians: at 0.05 a frame a circle takes about 126 frames. The sprite's
    // number shifts the start, so neighbours don't move in step.
    const float angle = static_cast<float>(frame) * 0.05f + static_cast<float>(sprite);
    // The last column is centred on 124 * 15 + 40 = 1900 and the last row on 79 * 13 + 30 = 1057.
    // With the radius of 20 the centres stay within 1920 by 1080.
    return {static_cast<float>(sprite % 125) * 15 + 40 + std::sin(angle) * 20,
            static_cast<float>(sprite / 125) * 13 + 30 + std::cos(angle) * 20};
}

// Finds the data beside the program, whatever folder it is started from. The link under /proc is
// there on Linux only; elsewhere read_symlink throws.
void UseDataFolder() {
    const Path program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    Folders::Set(program / "data", program, program);
}

std::vector<SpriteRef> Tokens() {
    std::vector<SpriteRef> tokens;
    for (const char* color : {"red", "yellow", "green", "blue", "purple"})
        tokens.push_back(PictureLibrary::Find(fmt::format("board/token_{}", color)));
    return tokens;
}

// The same file for both, as SDL wants it: the top row first.
SDL_Texture* LoadThroughSdl(SDL_Renderer* renderer, const std::string& name) {
    // A file that can't be read goes on as empty bytes. A refusal by FromBytes or Unpack ends in
    // null, which the caller has to check.
    const std::string content = Files::Read(Folders::Content() / "pictures" / (name + ".picture")).value_or("");
    const auto packed = PackedPicture::FromBytes(content);
    if (!packed) return nullptr;
    const int width = packed->Width(), height = packed->Height(), row = width * 4;
    std::vector<std::uint8_t> pixels(static_cast<std::size_t>(row) * static_cast<std::size_t>(height));
    if (!packed->Unpack(pixels.data())) return nullptr;
    SDL_Texture* texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height);
    for (int y = 0; y < height; ++y) {
        const SDL_Rect line{0, height - 1 - y, width, 1};
        SDL_UpdateTexture(texture, &line, pixels.data() + static_cast<std::ptrdiff_t>(y) * row, row);
    }
    // The source colour is added as it is, not multiplied by its alpha, which suits pixels whose
    // colours already contain their alpha. SDL's ordinary blending would multiply them once more
    // and darken soft edges.
    SDL_SetTextureBlendMode(
        texture,
        SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                   SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD));
    return texture;
}

}  // namespace

static void MovingSprites(benchmark::State& state) {
    UseDataFolder();
    const Window window({"sprites", k_screen, true});
    Renderer renderer;
    // Locals die in reverse order: these references go before the renderer, and the renderer
    // before the window.
    const auto tokens = Tokens();
    int frame = 0;
    for (auto _ : state) {
        renderer.BeginFrame(k_screen);
        renderer.BeginView({0, 0, k_screen.x, k_screen.y});
        for (int i = 0; i < k_sprites; ++i) {
            // The rectangle is centred on the origin, so the transform puts the sprite's middle on
            // its place. The remainder changes the token from one sprite to the next.
            renderer.Draw(*tokens[static_cast<std::size_t>(i) % tokens.size()],
                          Rect{-k_size / 2, -k_size / 2, k_size, k_size}, Affine::From(PlaceOf(i, frame), 0, {1, 1}));
        }
        renderer.EndView();
        benchmark::DoNotOptimize(renderer.ReadScreen({0, 0, 1, 1}));  // waits until the frame is drawn
        ++frame;
    }
    state.counters["drawCalls"] = renderer.Statistics().drawCalls;
    // The rate is taken over wall time, because the registration below asks for UseRealTime.
    state.counters["frames/s"] = benchmark::Counter(frame, benchmark::Counter::kIsRate);
    PictureLibrary::Clear();
}
// Process CPU time includes threads other than this one, such as those a graphics driver may
// start. Both benchmarks are registered alike, so their figures can be compared.
BENCHMARK(MovingSprites)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime()->MinTime(3);

static void MovingSpritesThroughSdl(benchmark::State& state) {
    UseDataFolder();
    // SDL reads the driver hint when video starts and the scale quality when a texture is created,
    // so both are set before either happens.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_Window* window = SDL_CreateWindow("sprites", 0, 0, static_cast<int>(k_screen.x), static_cast<int>(k_screen.y),
                                          SDL_WINDOW_OPENGL);
    SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, 0);
    const auto tokens = Tokens();
    // The first token's texture serves for all five: every rectangle below is cut from it, which
    // holds only while the tokens share one picture.
    SDL_Texture* texture = LoadThroughSdl(renderer, tokens.front()->texture->Name());
    if (!texture) return state.SkipWithError("The tokens' picture can't be read");
    std::vector<SDL_Rect> places;
    for (const SpriteRef& token : tokens) {
        const Vec2 whole = token->texture->Size();
        const Vec2 at = token->uv.Min() * whole, size = token->uv.Size() * whole;
        // SDL counts from the top, the uv from the bottom. In a picture 256 high, a token 40 high
        // that starts at 10 has its top at 256 - 10 - 40 = 206. Rounding keeps a product such as
        // 39.9999 from losing a pixel.
        places.push_back({static_cast<int>(std::lround(at.x)), static_cast<int>(std::lround(whole.y - at.y - size.y)),
                          static_cast<int>(std::lround(size.x)), static_cast<int>(std::lround(size.y))});
    }
    int frame = 0;
    for (auto _ : state) {
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
        for (int i = 0; i < k_sprites; ++i) {
            const Vec2 place = PlaceOf(i, frame);
            // Turns the place upside down as well, so that both pictures match: a centre at y = 30
            // gives a top edge of 1080 - 30 - 20 = 1030.
            const SDL_FRect to{place.x - k_size / 2, k_screen.y - place.y - k_size / 2, k_size, k_size};
            SDL_RenderCopyF(renderer, texture, &places[static_cast<std::size_t>(i) % places.size()], &to);
        }
        std::uint32_t pixel = 0;
        const SDL_Rect corner{0, 0, 1, 1};
        // Reading a pixel back makes SDL send its queued commands and wait for them; otherwise the
        // loop might time little more than the queueing.
        SDL_RenderReadPixels(renderer, &corner, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
        ++frame;
    }
    SDL_RendererInfo info;
    SDL_GetRendererInfo(renderer, &info);
    // SDL chose the driver itself (index -1), so the label tells which one was measured.
    state.SetLabel(info.name);
    state.counters["frames/s"] = benchmark::Counter(frame, benchmark::Counter::kIsRate);
    PictureLibrary::Clear();
    // What was made last goes first: the texture belongs to the renderer, and the renderer to the
    // window.
    SDL_DestroyTexture(texture);
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}
BENCHMARK(MovingSpritesThroughSdl)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime()->MinTime(3);

}  // namespace engine
