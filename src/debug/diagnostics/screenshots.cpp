/*
 * Takes pictures of the game in two ways. TakeNow paints within the call, either a single camera
 * into a target of the screen's size or the whole screen without the tools. TakeSuperScreenshot
 * starts a routine that lends the main camera a larger target, waits for the main loop to fill it
 * and saves it as a PNG. Hiding the interface is separate from both and works through the layers
 * that the main camera shows.
 */
#include "debug/diagnostics/screenshots.h"

#include <algorithm>

#include "core/utils/date_time.h"
#include "core/utils/log_utils.h"
#include "debug/diagnostics/tool_canvas.h"
#include "engine/app/main_loop.h"
#include "engine/base/files.h"
#include "engine/base/wait.h"
#include "engine/graphics/render_target.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/camera.h"
#include "engine/scene/drawable.h"
#include "engine/scene/painter.h"
#include "engine/scene/screen.h"

namespace Velmora {

namespace {

std::vector<std::string> LayersWithout(const std::vector<std::string>& hidden) {
    std::vector<std::string> layers = engine::SortingLayers::Names();
    // The camera is told what to show and not what to hide, so the hidden layers are taken out of
    // the full list.
    std::erase_if(layers, [&](const std::string& layer) { return std::ranges::find(hidden, layer) != hidden.end(); });
    return layers;
}

engine::Bitmap PictureOf(engine::Camera& camera) {
    const engine::Vec2 size = engine::Screen::Size();
    const auto picture = std::make_shared<engine::RenderTarget>(static_cast<int>(size.x), static_cast<int>(size.y));
    // Remembered so that the camera afterwards draws to where it did before.
    const std::shared_ptr<engine::RenderTarget> usual = camera.Target();
    camera.SetTarget(picture);
    engine::Painter::PaintCamera(engine::MainLoop::GetRenderer(), camera);
    camera.SetTarget(usual);
    return picture->Read();
}

engine::Bitmap PictureOfScreen() {
    engine::Renderer& renderer = engine::MainLoop::GetRenderer();
    renderer.BeginFrame(engine::Screen::Size());
    engine::Painter::Paint(renderer);
    return renderer.ReadScreen();
}

}  // namespace

engine::Bitmap Screenshots::TakeNow(engine::Camera* only) {
    if (only) return PictureOf(*only);
    // The tools' camera has to be off before the screen is painted anew, or the tools would be in
    // the picture.
    ToolCanvas::SetAllShown(false);
    engine::Bitmap picture = PictureOfScreen();
    ToolCanvas::SetAllShown(true);
    return picture;
}

bool Screenshots::IsInterfaceShown() {
    const engine::Camera* camera = engine::Camera::Main();
    // An empty list means that the camera is not restricted to certain layers. Without a main
    // camera the interface counts as shown.
    return !camera || camera->ShownLayers().empty();
}

void Screenshots::SetInterfaceShown(bool isShown) {
    if (engine::Camera* camera = engine::Camera::Main())
        camera->SetShownLayers(isShown ? std::vector<std::string>() : LayersWithout({"UI", "Popups", "Overlay"}));
}

void Screenshots::TakeSuperScreenshot(int scale) { engine::RoutineRunner::Start(Take(scale), nullptr); }

engine::Routine Screenshots::Take(int scale) {
    co_await engine::RealSeconds(1);
    // Looked up after the wait, in case the scene has changed meanwhile. The reference is tested
    // again below, since the camera can also go while the frame is awaited.
    const engine::Ref<engine::Camera> camera = engine::Camera::Main();
    if (!camera) co_return;
    // At scale 2 a screen of 1920 by 1080 gives 3840 by 2160, four times the pixels and the
    // memory.
    const engine::Vec2 size = engine::Screen::Size() * static_cast<float>(scale);
    const auto picture = std::make_shared<engine::RenderTarget>(static_cast<int>(size.x), static_cast<int>(size.y));
    // The frame that is drawn next goes there instead of the screen.
    camera->SetTarget(picture);
    // Read once the target is set, so the first frame counted after it is one that was drawn into
    // the picture.
    const long drawn = engine::MainLoop::FramesDrawn();
    co_await engine::Until([drawn] { return engine::MainLoop::FramesDrawn() > drawn; });
    if (camera) camera->SetTarget(nullptr);
    // The time in the name keeps a later picture from replacing an earlier one.
    const engine::Path file =
        engine::Folders::Persistent() / fmt::format("Screenshot_{}.png", DateTime::UtcNow().Ticks());
    if (picture->Read().SavePng(file)) LogUtils::DebugLog(fmt::format("Saved {}X screen to {}", scale, file.string()));
}

}  // namespace Velmora
