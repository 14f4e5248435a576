#pragma once

#include "core/popups/abstract_popup_controller.h"

namespace Velmora {

// Keeps the player from using a popup while it closes.
class AbstractPopupInputLocker : public BasePopupExtension {
public:
    virtual void OnTransitionStart() = 0;
    virtual void OnTransitionEnd() = 0;
};

// Does so for everything under the popup's canvas group.
class CanvasGroupPopupInputLocker : public AbstractPopupInputLocker {
public:
    explicit CanvasGroupPopupInputLocker(const engine::Object& popup)
        : m_canvasGroup(popup.Get<engine::CanvasGroup>()) {}
    void OnTransitionStart() override { SetInteractable(false); }
    void OnTransitionEnd() override { SetInteractable(true); }

private:
    void SetInteractable(bool isInteractable) {
        if (m_canvasGroup) m_canvasGroup->SetInteractable(isInteractable);
    }
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
};

// The same as a component, for popups whose templates name what is to be locked.
class AbstractBehaviourPopupInputLocker : public engine::Component {
public:
    virtual void OnTransitionStart() = 0;
    virtual void OnTransitionEnd() = 0;

protected:
    void OnCreated() override;

private:
    engine::Ref<AbstractPopupController> m_popupController;
    DESCRIBE(AbstractBehaviourPopupInputLocker, (engine::Component), m_popupController)
};

class CanvasGroupBehaviourPopupInputLocker : public AbstractBehaviourPopupInputLocker {
public:
    void OnTransitionStart() override { SetInteractable(false); }
    void OnTransitionEnd() override { SetInteractable(true); }

private:
    void SetInteractable(bool isInteractable) {
        if (m_canvasGroup) m_canvasGroup->SetInteractable(isInteractable);
    }
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    DESCRIBE(CanvasGroupBehaviourPopupInputLocker, (AbstractBehaviourPopupInputLocker), m_canvasGroup)
};

}  // namespace Velmora
