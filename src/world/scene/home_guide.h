#pragma once

#include "core/popups/abstract_popup_controller.h"

namespace Velmora {

// What tutorials ask of the home scene's interface, beyond what the world asks of it. The scene binds it; without it
// those steps do nothing.
class IHomeGuide {
public:
    virtual ~IHomeGuide() = default;
    virtual void SetInterfaceVisible(bool isVisible) = 0;
    virtual bool IsTaskListOpen() const = 0;
    // Nothing opens when it can't be shown now.
    virtual void PresentTaskList() = 0;
    // The mark that says "new" on the button that leads to the tasks.
    virtual void SetNewTaskBadgeAllowed(bool isAllowed) = 0;
    // Whether the device's back key closes the open list.
    virtual void SetBackKeyClosesTaskList(bool closes) = 0;
    // The list of hidden-object scenes; none while it isn't open.
    virtual IClosable* HiddenObjectListPopup() const = 0;
};

}  // namespace Velmora
