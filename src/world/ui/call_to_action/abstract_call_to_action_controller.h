#pragma once

#include "story/tutorials/guidance/tutorial_arrow_controller.h"
#include "ui/notifications/call_to_action.h"

namespace Velmora {

// Decides how a button asks for attention: it shines, it wears a badge, an arrow points at it. Each kind answers what
// holds now, and asks for an update when that may have changed.
class AbstractCallToActionController : public engine::Component {
public:
    void UpdateCallToActionState();

    // While something else draws the eye, all three are off.
    bool ForceHideCTA() const { return m_forceHideCTA; }
    void SetForceHideCTA(bool isHidden);
    // What the badge tells of was seen.
    void OverrideNewIconState(bool isEnabled);

protected:
    void OnCreated() override;
    void OnEnabled() override { UpdateCallToActionState(); }
    void OnStart() override;

    virtual bool ArrowEnabled() const { return false; }
    virtual bool NewIconEnabled() const { return false; }
    virtual bool ShineEnabled() const { return false; }
    // Called once; listeners fall silent with the component.
    virtual void SubscribeToEvents() {}

    bool m_newIconOverrideState = true;

private:
    engine::Ref<UI::CallToActionComponent> m_callToAction;      // the one on the same object unless data names another
    engine::Ref<Tutorial::PresetArrowComponent> m_presetArrow;  // the same
    engine::Ref<engine::Object> m_newTaskIcon;
    bool m_forceHideCTA = false;
    DESCRIBE(AbstractCallToActionController, (engine::Component), m_callToAction, m_presetArrow, m_newTaskIcon)
};

}  // namespace Velmora
