#include "ui/animated/ui_animation_alpha_setter.h"

namespace Velmora::UI {

REGISTER_COMPONENT(UiAnimationAlphaSetter);

void UiAnimationAlphaSetter::OnStart() {
    if (!m_graphics) CacheRenderersInObject(GetObject());
}

void UiAnimationAlphaSetter::CacheRenderersInObject(engine::Object& root) {
    if (m_graphics) m_graphics->GetObject().Remove(*m_graphics);
    // A group of its own, since others may fade the object for their own reasons.
    m_graphics = &root.Add<engine::CanvasGroup>();
    Apply();
}

void UiAnimationAlphaSetter::SetAlpha(float alpha) {
    TargetAlpha = alpha;
    Apply();
}

void UiAnimationAlphaSetter::Apply() {
    if (m_graphics) m_graphics->SetAlpha(TargetAlpha);
}

}  // namespace Velmora::UI
