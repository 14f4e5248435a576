/*
 * Draws a progress as a filled amount, and for the radial meter also picks between two sets of
 * pictures.
 */
#include "ui/meters/radial_progress_meter.h"

namespace Velmora::UI {

REGISTER_COMPONENT(RotaryProgressMeter);
REGISTER_COMPONENT(RadialProgressMeter);

namespace {

void ShowSprite(const engine::Ref<engine::Image>& image, const engine::SpriteRef& sprite) {
    // A picture that was not set leaves the image as it is.
    if (image && sprite) image->SetSprite(sprite);
}

}  // namespace

void RotaryProgressMeter::SetProgress(float progress) {
    m_progress = engine::Clamp01(progress);
    if (m_fillImage) m_fillImage->SetAmount(m_progress);
}

void RadialProgressMeter::SetProgress(float progress) {
    // Comes first, because the test below reads the clamped m_progress.
    RotaryProgressMeter::SetProgress(progress);
    // Leaves room for rounding: 0.9999995 already counts as complete.
    constexpr float k_complete = 1 - 1e-6f;
    const bool isComplete = m_progress >= k_complete;
    ShowSprite(m_backgroundImage, isComplete ? m_completeBackground : m_commonBackground);
    ShowSprite(m_iconImage, isComplete ? m_completeIcon : m_commonIcon);
    ShowSprite(m_fillImage, isComplete ? m_completeFill : m_commonFill);
}

}  // namespace Velmora::UI
