/*
 * Moves its object a step along the curve each frame once Initialise has set the flight, then
 * destroys it at the end.
 */
#include "core/views/arcing_self_destructor.h"

namespace Velmora {

REGISTER_COMPONENT(ArcingSelfDestructor);

void ArcingSelfDestructor::Initialise(const Flight& flight, std::function<void()> onDestroyed) {
    m_flight = flight;
    m_elapsed = 0;
    m_isFlying = true;
    if (onDestroyed) OnDestroyedEvent.Add(this, std::move(onDestroyed));
}

void ArcingSelfDestructor::Update() {
    if (!m_isFlying) return;
    m_elapsed += engine::Time::Delta();
    // Stops at 1, so the object is put exactly at the end before it goes. A duration of 0 gives 1
    // at once, without a division.
    const float time = m_elapsed < m_flight.duration ? m_elapsed / m_flight.duration : 1;
    // Scales follow plain time; the easing applies to the position alone.
    if (m_flight.scales) GetObject().SetWorldScale(engine::Lerp(m_flight.scales->first, m_flight.scales->second, time));
    GetObject().SetWorldPosition(engine::EasedCubicBezier(m_flight.startPosition, m_flight.controlPoint1,
                                                          m_flight.controlPoint2, m_flight.endPosition, time,
                                                          m_flight.easing));
    if (time < 1) return;
    m_isFlying = false;
    GetObject().Destroy();
}

}  // namespace Velmora
