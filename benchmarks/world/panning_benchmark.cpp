#include <benchmark/benchmark.h>

#include "engine/app/frame.h"
#include "engine/base/files.h"
#include "engine/base/resources.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/ui/sprite_renderer.h"
#include "world/view/world_visibility.h"

namespace Velmora {
namespace {

// A world full of things with animators, touch areas and glows, over which the camera glides: what the main thread does
// for a frame before it draws. A quarter of a frame at 60 Hz is 4.2 ms.
void BM_PanningOverWorld(benchmark::State& state) {
    engine::Folders::Set("assets", "/tmp", "/tmp");
    engine::Resources::AddRoot("assets/resources");
    engine::Container project("the project");
    engine::Scenes::SetProject(&project);
    auto& eye = engine::Object::Create("Camera");
    eye.Add<engine::Camera>();
    auto& camera = eye.Add<CameraController>();
    const engine::Rect world{-2400, -880, 4800, 1760};
    camera.SetMovementBounds(world, world);
    auto& visibility = engine::Object::Create("World").Add<WorldVisibility>();
    visibility.SetCamera(camera);
    const auto picture = engine::Sprite::FromTexture(
        engine::Texture::FromBitmap({64, 64, std::vector<std::uint8_t>(64 * 64 * 4, 255)}, "box"));
    for (int i = 0; i < state.range(0); ++i) {
        engine::Object& thing = engine::Template::Load("World/Look")->Instantiate(&visibility.GetObject());
        thing.SetAnchoredPosition(
            {world.x + static_cast<float>(i * 977 % 4800), world.y + static_cast<float>(i * 331 % 1760)});
        thing.Add<engine::SpriteRenderer>().SetSprite(picture);
        visibility.Add(*thing.Get<WorldEntityView>());
    }
    float step = 40;  // a quick flick
    for (auto _ : state) {
        const float before = camera.Position().x;
        camera.Translate({step, 0, 0});
        if (camera.Position().x == before) step = -step;
        engine::Frame::BeforeDrawing(1.0 / 60, project);
        engine::Frame::AfterDrawing();
    }
    engine::Frame::EndAll();
    engine::Scenes::SetProject(nullptr);
}
BENCHMARK(BM_PanningOverWorld)->Arg(50)->Arg(5000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Velmora
