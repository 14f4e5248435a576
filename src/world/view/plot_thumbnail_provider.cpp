#include "world/view/plot_thumbnail_provider.h"

#include "engine/graphics/render_target.h"
#include "engine/scene/camera.h"
#include "world/choices/world_builder_controller.h"
#include "world/view/world_view.h"

namespace Velmora {

void PlotThumbnailProvider::CaptureSnap(const std::string& plotID, engine::Vec2 pixels,
                                        std::function<void(engine::SpriteRef)> onTaken) {
    const PlotDefinition* plot = m_controller.SceneWorldView().ResolvePlotID(plotID);
    if (!plot) return onTaken(nullptr);
    engine::RoutineRunner::Start(Capture(plot->ResolvedPosition, plot->PreviewZoom, pixels, std::move(onTaken)), this);
}

engine::Routine PlotThumbnailProvider::Capture(engine::Vec2 position, float halfHeight, engine::Vec2 pixels,
                                               std::function<void(engine::SpriteRef)> onTaken) {
    const engine::Vec2 half{halfHeight * pixels.x / pixels.y, halfHeight};
    m_controller.SceneWorldView().AlsoShow(engine::Rect::FromCorners(position - half, position + half));

    const auto target = std::make_shared<engine::RenderTarget>(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
    const engine::Ref<engine::Object> photographer = &engine::Object::Create("PlotThumbnail");
    photographer->SetWorldPosition(engine::Vec3(position));
    auto& camera = photographer->Add<engine::Camera>();
    camera.SetHalfHeight(halfHeight);
    camera.SetShownLayers({"Default", "Background", "World", "Night"});
    camera.SetTarget(target);
    // What slept wakes at the end of this frame, and can be seen in the next.
    co_await engine::NextFrame();
    co_await engine::EndOfFrame();
    if (photographer) photographer->Destroy();
    m_controller.SceneWorldView().AlsoShow(std::nullopt);
    onTaken(target->GetSprite());
}

}  // namespace Velmora
