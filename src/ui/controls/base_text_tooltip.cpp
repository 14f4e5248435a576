/*
 * Sets the text of a hint and starts its animation; both work without effect if the text or
 * animator isn't wired.
 */
#include "ui/controls/base_text_tooltip.h"

namespace Velmora::UI {

REGISTER_COMPONENT(BaseTextTooltip);

void BaseTextTooltip::OnStart() {
    // A key given before the start wins over the default, and an empty default leaves the text as
    // it is.
    if (!m_hasText && !DefaultKey().empty()) SetLocalistionKey(DefaultKey());
}

void BaseTextTooltip::SetLocalistionKey(const std::string& key) {
    m_hasText = true;
    if (m_tooltipText) m_tooltipText->SetKey(key);
}

void BaseTextTooltip::ShowTooltip() {
    if (m_tooltipAnimator) m_tooltipAnimator->SetTrigger("Show");
}

void BaseTextTooltip::ShowTooltip(const std::string& key) {
    SetLocalistionKey(key);
    ShowTooltip();
}

}  // namespace Velmora::UI
