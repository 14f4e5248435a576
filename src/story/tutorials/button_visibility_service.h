#pragma once

#include <functional>
#include <string>

#include "engine/base/json_mapping.h"

namespace Velmora::Tutorial {

// Buttons that tutorials may hide and show without knowing where they are.
enum class ButtonIdentifier {
    ClosePopupButton,       // of the popup on top
    WBChoicesAcceptButton,  // below the looks of a place
    HOGOptionButton,
    WBHubBackButton,
    WBHubTabSwitches,
};
DESCRIBE_ENUM(ButtonIdentifier, ClosePopupButton, WBChoicesAcceptButton, HOGOptionButton, WBHubBackButton,
              WBHubTabSwitches)

// Whoever has such a button says what to do with it, and looks it up in the scene when it is asked. A button that isn't
// there is passed over.
class ButtonVisibilityService {
public:
    using VisibilityAction = std::function<void(bool isVisible)>;

    // For the whole game, before it starts: `const bool k_isKnown = ButtonVisibilityService::SetAction(...);`
    static bool SetAction(ButtonIdentifier button, VisibilityAction action);
    void SetButtonVisible(ButtonIdentifier button, bool isVisible) const;
    // On the popup that has an object identifier of this key, whether it is on top or not.
    // Only the close button can be named in this way.
    void SetButtonVisible(ButtonIdentifier button, bool isVisible, const std::string& popupName) const;
};

}  // namespace Velmora::Tutorial
