/*
 * Compares the rectangle that the camera streams for with the stored bounds of the views, puts
 * those outside it to sleep and asks for the pictures of those awake. Add measures a view once,
 * and LateUpdate works from that measure in later frames. Each change of state goes through
 * SetNeedsPictures, which turns it into calls to the streaming. Once everything is settled, a
 * frame ends early until the camera moves or zooms, or something is added.
 */
#include "world/view/world_visibility.h"

#include "engine/base/frame_time.h"
#include "engine/scene/screen.h"
#include "world/view/world_entity_touch_area.h"

namespace Velmora {

REGISTER_COMPONENT(WorldVisibility);

void WorldVisibility::Add(WorldEntityView& view) {
    auto bounds = WorldEntityTouchArea::VisibleBounds(view.GetObject());
    // What has no visible bounds isn't entered here, so it is never put to sleep by this
    // component.
    if (!bounds) return;
    constexpr engine::Rect k_anywhere{-1e6f, -1e6f, 2e6f, 2e6f};
    // The bounds aren't measured again, so a view that roams would walk out of them.
    if (view.Roams()) bounds = k_anywhere;
    // What moves at rest sways a little over its edges.
    constexpr engine::Vec2 k_margin{60, 60};
    bounds = engine::Rect::FromCorners(bounds->Min() - k_margin, bounds->Max() + k_margin);
    m_sleepers.push_back({*bounds, false, &view, SpriteStreamingManager::PicturesOf(view.GetObject())});
    m_isSettled = false;
}

void WorldVisibility::SetNeedsPictures(Sleeper& sleeper, bool isNeeded, bool isPortrayed) {
    if (isNeeded == sleeper.needsPictures && isPortrayed == sleeper.isPortrayed) return;
    const bool wasNeeded = std::exchange(sleeper.needsPictures, isNeeded),
               wasPortrayed = std::exchange(sleeper.isPortrayed, isPortrayed);
    SpriteStreamingManager* streaming = m_streaming.Find();
    if (!streaming) return;
    if (isNeeded && !wasNeeded) streaming->Need(sleeper.pictures);
    // Forcing is changed after Need and before Leave, so it happens while the pictures are still
    // held.
    if (isPortrayed != wasPortrayed) streaming->ForceHighestLOD(sleeper.pictures, isPortrayed);
    if (!isNeeded && wasNeeded) streaming->Leave(sleeper.pictures);
}

bool WorldVisibility::IsFlyingPastThings(const engine::Rect& nowSeen) const {
    constexpr float k_tooFast = 0.03f;  // of what is seen, in a sixtieth of a second
    const float way = (nowSeen.Center() - m_seen.Center()).Length();
    // With 20 units in view and a frame of a sixtieth of a second, more than 0.6 units is too
    // fast.
    return m_seen.width > 0 && nowSeen.Overlaps(m_seen) &&
           way > k_tooFast * nowSeen.width * 60 * engine::Time::UnscaledDelta();
}

void WorldVisibility::LateUpdate() {
    SpriteStreamingManager* streaming = m_streaming.Find();
    if (!m_camera || (streaming && streaming->StreamingKillSwitchOverride)) return;
    const engine::Rect seen = m_camera->RectForStreaming();
    const float pixelsPerUnit = engine::Screen::Size().y / (2 * m_camera->GetCameraOrthographicSize());
    if (m_isSettled && seen == m_seen && pixelsPerUnit == m_pixelsPerUnit) return;
    // Has to be asked before m_seen is overwritten, as it measures the way from there.
    const bool isFlyingPast = IsFlyingPastThings(seen);
    m_seen = seen;
    m_pixelsPerUnit = pixelsPerUnit;
    // A flight leaves it unsettled, so the first frame at rest looks again and tells the streaming
    // that it is over.
    m_isSettled = !isFlyingPast;
    bool hasGone = false;
    for (Sleeper& sleeper : m_sleepers) {
        if (!sleeper.view) {
            SetNeedsPictures(sleeper, false);
            hasGone = true;
            continue;
        }
        const bool isPortrayed = IsPortrayed(sleeper), isToSleep = !sleeper.bounds.Overlaps(m_seen) && !isPortrayed;
        if (isToSleep != sleeper.isAsleep) {
            sleeper.view->SetAsleep(isToSleep);
            // Whoever plays an animation stays awake until it has ended.
            sleeper.isAsleep = sleeper.view->IsAsleep();
            if (sleeper.isAsleep != isToSleep) m_isSettled = false;
        }
        SetNeedsPictures(sleeper, !sleeper.isAsleep, isPortrayed);
    }
    // Erased after the loop, which still gives back their pictures.
    if (hasGone) std::erase_if(m_sleepers, [](const Sleeper& sleeper) { return !sleeper.view; });
    if (streaming) streaming->Update(pixelsPerUnit, isFlyingPast);
}

}  // namespace Velmora
