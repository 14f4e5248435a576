/*
 * Picks the image's sprite by the state of the toggle on the same object.
 */
#include "core/views/swap_sprite_toggle.h"

namespace Velmora {

REGISTER_COMPONENT(SwapSpriteToggle);

void SwapSpriteToggle::OnStart() {
    auto* toggle = Get<engine::Toggle>();
    if (!toggle) return;
    // Sets the right picture before the first change.
    OnValueChanged(toggle->IsOn());
    toggle->ChangeEvent().Add(this, &SwapSpriteToggle::OnValueChanged);
}

void SwapSpriteToggle::OnValueChanged(bool isOn) {
    if (m_image) m_image->SetSprite(isOn ? m_checkedSprite : m_uncheckedSprite);
}

}  // namespace Velmora
