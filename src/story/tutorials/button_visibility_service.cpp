#include "story/tutorials/button_visibility_service.h"

#include "core/finder/object_identifier.h"
#include "core/popups/popup_manager.h"
#include "engine/scene/scene.h"

namespace Velmora::Tutorial {

namespace {

PopupManager* Popups() { return engine::Scenes::Active().GetContainer().Find<PopupManager>(); }

void SetCloseButtonVisible(AbstractPopupController& popup, bool isVisible) {
    if (isVisible) popup.ShowCloseButton();
    else popup.HideCloseButton();
}

}  // namespace

ButtonVisibilityService::ButtonVisibilityService() {
    SetAction(ButtonIdentifier::ClosePopupButton, [](bool isVisible) {
        const PopupManager* popups = Popups();
        if (AbstractPopupController* popup = popups ? popups->CurrentPopup() : nullptr)
            SetCloseButtonVisible(*popup, isVisible);
    });
}

void ButtonVisibilityService::SetButtonVisible(ButtonIdentifier button, bool isVisible) const {
    if (const VisibilityAction* action = m_buttonVisibilityActions.Find(button)) (*action)(isVisible);
}

void ButtonVisibilityService::SetButtonVisible(ButtonIdentifier button, bool isVisible,
                                               const std::string& popupName) const {
    const PopupManager* popups = Popups();
    if (button != ButtonIdentifier::ClosePopupButton || !popups) return;
    for (AbstractPopupController* popup : popups->GetObject().GetAll<AbstractPopupController>()) {
        const auto* identifier = popup->Get<ObjectIdentifier>();
        if (!identifier || identifier->Key() != popupName) continue;
        return SetCloseButtonVisible(*popup, isVisible);
    }
}

}  // namespace Velmora::Tutorial
