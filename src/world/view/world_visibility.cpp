#include "world/view/world_visibility.h"

#include "engine/scene/screen.h"
#include "world/view/world_entity_touch_area.h"

namespace Velmora {

REGISTER_COMPONENT(WorldVisibility);

void WorldVisibility::Add(WorldEntityView& view) {
    if (view.Roams()) return;
    auto bounds = WorldEntityTouchArea::VisibleBounds(view.GetObject());
    if (!bounds) return;
    // What moves at rest sways a little over its edges.
    constexpr engine::Vec2 k_margin{60, 60};
    bounds = engine::Rect::FromCorners(bounds->Min() - k_margin, bounds->Max() + k_margin);
    m_sleepers.push_back({*bounds, false, &view, SpriteStreamingManager::PicturesOf(view.GetObject())});
    m_isSettled = false;
}

void WorldVisibility::SetNeedsPictures(Sleeper& sleeper, bool isNeeded) {
    SpriteStreamingManager* streaming = m_streaming.Find();
    if (!streaming || std::exchange(sleeper.needsPictures, isNeeded) == isNeeded) return;
    if (isNeeded) streaming->Need(sleeper.pictures);
    else streaming->Leave(sleeper.pictures);
}

void WorldVisibility::LateUpdate() {
    if (!m_camera || (m_isSettled && m_camera->RectForStreaming() == m_seen)) return;
    m_seen = m_camera->RectForStreaming();
    m_isSettled = true;
    bool hasGone = false;
    for (Sleeper& sleeper : m_sleepers) {
        if (!sleeper.view) {
            SetNeedsPictures(sleeper, false);
            hasGone = true;
            continue;
        }
        const bool isToSleep =
            !sleeper.bounds.Overlaps(m_seen) && !(m_alsoSeen && sleeper.bounds.Overlaps(*m_alsoSeen));
        if (!isToSleep) SetNeedsPictures(sleeper, true);
        if (isToSleep == sleeper.isAsleep) continue;
        sleeper.view->SetAsleep(isToSleep);
        // Whoever plays an animation stays awake until it has ended.
        sleeper.isAsleep = sleeper.view->IsAsleep();
        if (sleeper.isAsleep) SetNeedsPictures(sleeper, false);
        if (sleeper.isAsleep != isToSleep) m_isSettled = false;
    }
    if (hasGone) std::erase_if(m_sleepers, [](const Sleeper& sleeper) { return !sleeper.view; });
    // Pictures that are taken of the world show all there is.
    constexpr float k_allThereIs = 0;
    if (SpriteStreamingManager* streaming = m_streaming.Find())
        streaming->Update(m_alsoSeen ? k_allThereIs
                                     : engine::Screen::Size().y / (2 * m_camera->GetCameraOrthographicSize()));
}

}  // namespace Velmora
