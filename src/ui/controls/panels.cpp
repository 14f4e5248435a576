/*
 * Switches panels open and shut and picks one of several tabbed objects. The accordion keeps no
 * state of its own but reads it from the animator's flag, so without an animator it counts as
 * closed and Toggle raises no event.
 */
#include "ui/controls/panels.h"

namespace Velmora::UI {

REGISTER_COMPONENT(AccordionController);
REGISTER_COMPONENT(UITabsController);

void AccordionController::OnCreated() {
    if (!m_animator) m_animator = Get<engine::Animator>();
}

bool AccordionController::IsOpen() const { return m_animator && m_animator->GetBool(k_open); }

void AccordionController::Toggle() {
    if (!m_animator) return;
    const bool opens = !IsOpen();
    m_animator->SetBool(k_open, opens);
    onAccordionToggled.Raise(opens);
}

void AccordionController::Close() {
    if (m_animator) m_animator->SetBool(k_open, false);
}

void UITabsController::OnStart() {
    if (defaultToggle) defaultToggle->SetOn(true);
}

void UITabsController::Select(int index) {
    for (std::size_t i = 0; i < tabbedObjects.size(); ++i) {
        // An index that matches no entry, such as -1 or 3 with three objects, switches them all
        // off.
        if (tabbedObjects[i]) tabbedObjects[i]->SetActive(static_cast<int>(i) == index);
    }
    // Also keeps the chosen tab on when it is touched again.
    for (std::size_t i = 0; i < m_tabs.size(); ++i) {
        // Set silently so that changing the toggles from here doesn't set off another Select.
        if (m_tabs[i]) m_tabs[i]->SetOnSilently(static_cast<int>(i) == index);
    }
}

}  // namespace Velmora::UI
