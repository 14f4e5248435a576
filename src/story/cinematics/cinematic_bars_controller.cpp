/*
 * Puts bars above and below a clip whose aspect is wider than that of the player's camera. Each
 * started clip may resize them, and OnBarsChanged then passes on the new height, by which the
 * dialogs controller places its text.
 */
#include "story/cinematics/cinematic_bars_controller.h"

#include "core/utils/log_utils.h"
#include "engine/scene/drawable.h"
#include "story/cinematics/cinematic_clip_data.h"

namespace Velmora::CinematicEngine {

REGISTER_COMPONENT(CinematicBarsController);

void CinematicBarsController::OnCreated() {
    m_player = GetObject().GetInParents<CinematicPlayer>();
    if (!m_player) return LogUtils::WarningLog("Cant find CinematicPlayer");
    m_player->OnClipStarted.Add(this, &CinematicBarsController::ClipStarted);
    auto* canvas = barCanvas ? barCanvas->Get<engine::Canvas>() : nullptr;
    if (canvas) canvas->SetCamera(m_player->GetCamera());
}

void CinematicBarsController::ClipStarted(const CinematicClipEventData& data) {
    const float aspect = data.ClipData ? data.ClipData->GetCameraData().Aspect : 0;
    if (!barCanvas || !TopBar || !BottomBar || aspect == m_lastBarsAspect) return;
    const bool hasBars = aspect > m_player->CachedCameraData().Aspect;
    const engine::Vec2 canvas = barCanvas->Size();
    // The picture fills the width, and the bars share the height left over: on a canvas of 1600 by
    // 900, an aspect of 2 gives a picture 800 high and two bars of 50.
    m_lastBarsHeight = hasBars ? (canvas.y - canvas.x / aspect) * 0.5f : 0;
    for (engine::Object* bar : {TopBar.Get(), BottomBar.Get()}) {
        bar->SetActive(hasBars);
        if (hasBars) bar->SetSize({bar->Size().x, m_lastBarsHeight});
    }
    m_lastBarsAspect = aspect;
    OnBarsChanged.Raise(m_lastBarsHeight);
}

}  // namespace Velmora::CinematicEngine
