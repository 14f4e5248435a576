/*
 * Measures the real time between two updates and writes its smoothed value and the frame rate to a
 * label.
 */
#include "debug/diagnostics/fps_counter.h"

#include "engine/base/frame_time.h"

namespace Velmora {

REGISTER_COMPONENT(FPSCounter);

void FPSCounter::Update() {
    const double now = engine::Time::RealNow();
    const auto frame = static_cast<float>(now - std::exchange(m_lastFrame, now));
    if (frame == static_cast<float>(now)) return;  // the first one has no length yet
    // Moves a tenth of the way to the new value: after a steady 16 ms, one frame of 36 ms shows as
    // 18 ms.
    m_deltaTime += (frame - m_deltaTime) * k_smoothingFactor;
    const float fps = 1 / std::max(m_deltaTime, 0.0001f);
    m_text->SetText(fmt::format("{:.1f} ms ({:.0f} fps)", m_deltaTime * 1000, fps));
    m_text->SetColor(engine::Color::FromText(GetColourForFPS(fps)).value_or(engine::Color()));
}

}  // namespace Velmora
