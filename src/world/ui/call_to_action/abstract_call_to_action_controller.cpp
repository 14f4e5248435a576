/*
 * Brings a button's shine, badge and arrow in line with what its subclass answers. Events,
 * enabling and the setters all lead to UpdateCallToActionState, which asks anew each time and
 * keeps no result.
 */
#include "world/ui/call_to_action/abstract_call_to_action_controller.h"

namespace Velmora {

namespace {
constexpr const char* k_shineCallToAction = "Shine";
}

void AbstractCallToActionController::OnCreated() {
    if (!m_callToAction) m_callToAction = Get<UI::CallToActionComponent>();
    if (!m_presetArrow) m_presetArrow = Get<Tutorial::PresetArrowComponent>();
}

void AbstractCallToActionController::OnStart() {
    SubscribeToEvents();
    UpdateCallToActionState();
}

void AbstractCallToActionController::SetForceHideCTA(bool isHidden) {
    m_forceHideCTA = isHidden;
    UpdateCallToActionState();
}

// Updates only on a real change. The flag itself has no effect here; subclasses must include it in
// NewIconEnabled.
void AbstractCallToActionController::OverrideNewIconState(bool isEnabled) {
    if (std::exchange(m_newIconOverrideState, isEnabled) != isEnabled) UpdateCallToActionState();
}

// Each cue is switched off as explicitly as on, and one whose component is absent is passed over.
void AbstractCallToActionController::UpdateCallToActionState() {
    const bool isAllowed = !m_forceHideCTA;
    if (m_callToAction) {
        if (isAllowed && ShineEnabled()) m_callToAction->StartCallToAction(k_shineCallToAction);
        else m_callToAction->StopCallToAction(k_shineCallToAction);
    }
    if (m_newTaskIcon) m_newTaskIcon->SetActive(isAllowed && NewIconEnabled());
    if (!m_presetArrow) return;
    if (isAllowed && ArrowEnabled()) m_presetArrow->Show();
    else m_presetArrow->Hide();
}

}  // namespace Velmora
