/*
 * Keeps a tab's id, under which the button is found and which a press reports, and passes picture
 * and active flag to the parts that are there.
 */
#include "world/ui/hub/tab_switch_view.h"

namespace Velmora {

REGISTER_COMPONENT(TabSwitchView);

void TabSwitchView::Initialise(const std::string& tabID, const engine::SpriteRef& picture) {
    m_id = tabID;
    if (m_identifier) m_identifier->ChangeKey(tabID);
    if (m_image && picture) m_image->SetSprite(picture);
}

void TabSwitchView::SetActive(bool isActive) {
    m_isActive = isActive;
    if (m_animator) m_animator->SetBool("Active", isActive);
}

}  // namespace Velmora
