/*
 * Looks up a plot in the scene's world view and asks the snap service for a picture of its
 * position at its preview zoom.
 */
#include "world/view/plot_thumbnail_provider.h"

#include "world/choices/world_builder_controller.h"
#include "world/view/world_builder_snap_service.h"
#include "world/view/world_view.h"

namespace Velmora {

void PlotThumbnailProvider::CaptureSnap(const std::string& plotID, engine::Vec2 pixels,
                                        std::function<void(engine::SpriteRef)> onTaken) {
    const PlotDefinition* plot = m_controller.SceneWorldView().ResolvePlotID(plotID);
    // An unknown plot is answered at once, within this call.
    if (!plot) return onTaken(nullptr);
    m_snaps.CaptureSnap(plot->ResolvedPosition, pixels, plot->PreviewZoom, std::move(onTaken));
}

}  // namespace Velmora
