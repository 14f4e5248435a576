/*
 * Puts a caption on a canvas made on demand and takes both away again. ShowText makes whichever of
 * the two is missing, so a failed load is tried again at the next call. HideText lets go of both
 * at once and leaves destroying them to the end of the animation.
 */
#include "story/tutorials/guidance/tutorial_screen_text.h"

#include "engine/scene/template.h"

namespace Velmora {

REGISTER_COMPONENT(TutorialScreenText);

void TutorialScreenText::Present() {
    if (std::exchange(m_isShowing, true)) return;
    // Clears a Dismiss that is still pending, which could otherwise undo this Present.
    ResetTrigger("Dismiss");
    TriggerAnimation("Present");
}

void TutorialScreenText::Dismiss(AnimationCallback onComplete) {
    if (!std::exchange(m_isShowing, false)) return;
    ResetTrigger("Present");
    TriggerAnimation("Dismiss", std::move(onComplete));
}

void TutorialScreenTextService::ShowText(const std::string& key, UI::WidgetPosition position) {
    if (!m_canvas) {
        auto* places = engine::Instantiate<UI::TutorialWidgetPositionData>("Tutorial/Prefabs/TutorialScreenTextCanvas");
        if (!places) return;
        m_canvas = &places->GetObject();
    }
    if (!m_text) m_text = engine::Instantiate<TutorialScreenText>("Tutorial/Prefabs/TutorialScreenText", m_canvas);
    if (!m_text) return;
    m_text->SetKey(key);
    const auto* place = m_canvas->Get<UI::TutorialWidgetPositionData>()->GetWidgetRectTransform(position);
    if (place) m_text->GetObject().SetPlace(place->Place());
    m_text->Present();
}

void TutorialScreenTextService::HideText() {
    if (!m_canvas) return;
    // Let go before the animation, so that a ShowText in the meantime makes a new pair.
    const engine::Ref<engine::Object> canvas = std::exchange(m_canvas, nullptr);
    const engine::Ref<TutorialScreenText> text = std::exchange(m_text, nullptr);
    // A caption that isn't showing would never call back.
    if (!text || !text->IsShowing()) return canvas->Destroy();
    // The next caption has a canvas of its own, so this one may take its time.
    text->Dismiss([canvas] {
        if (canvas) canvas->Destroy();
    });
}

}  // namespace Velmora
