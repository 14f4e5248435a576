/*
 * Passes a wish to show or hide a button to the action registered for it or, when a popup is
 * named, straight to that popup's close button. The actions lie in one map for the whole program,
 * and the one for the close button of the popup on top is registered here during static
 * initialisation. Popups are looked up anew at each call, so without a popup manager these wishes
 * have no effect.
 */
#include "story/tutorials/button_visibility_service.h"

#include <map>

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

// Static inside the function, so that the map exists at its first use, whichever file's static
// initialiser calls SetAction first.
std::map<ButtonIdentifier, ButtonVisibilityService::VisibilityAction>& Actions() {
    static std::map<ButtonIdentifier, ButtonVisibilityService::VisibilityAction> actions;
    return actions;
}

[[maybe_unused]] const bool k_closeButton =
    ButtonVisibilityService::SetAction(ButtonIdentifier::ClosePopupButton, [](bool isVisible) {
        const PopupManager* popups = Popups();
        if (AbstractPopupController* popup = popups ? popups->CurrentPopup() : nullptr)
            SetCloseButtonVisible(*popup, isVisible);
    });

}  // namespace

// True for a button's first action; a later one replaces it and gives false.
bool ButtonVisibilityService::SetAction(ButtonIdentifier button, VisibilityAction action) {
    return Actions().insert_or_assign(button, std::move(action)).second;
}

void ButtonVisibilityService::SetButtonVisible(ButtonIdentifier button, bool isVisible) const {
    const auto found = Actions().find(button);
    if (found != Actions().end()) found->second(isVisible);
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
