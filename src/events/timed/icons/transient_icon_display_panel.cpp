/*
 * Fills a column of places with icons and closes the gap when one leaves. An icon's index in the
 * placed list is also its place, so the list is shortened first, the rest glide to their new
 * indices, and then the manager may fill the freed place.
 */
#include "events/timed/icons/transient_icon_display_panel.h"

#include "events/timed/icons/transient_icon_manager.h"

namespace Velmora {

REGISTER_COMPONENT(TransientIconDisplayPanel);

void TransientIconDisplayPanel::OnStart() { m_manager->RegisterDisplayPanel(*this); }
void TransientIconDisplayPanel::OnDestroyed() { m_manager->UnRegisterDisplayPanel(*this); }

void TransientIconDisplayPanel::PlaceIcon(TransientIcon& icon) {
    m_placedIcons.emplace_back(&icon);
    icon.OnDestroyedEvent.Add(this, &TransientIconDisplayPanel::RearrangeElems);
    icon.Hide();
    icon.Present();
}

void TransientIconDisplayPanel::RearrangeElems(TransientIcon& removed) {
    // The leaving icon still exists during this event, so a null check alone would miss it.
    std::erase_if(m_placedIcons, [&](const auto& icon) { return icon.Get() == nullptr || icon.Get() == &removed; });
    for (std::size_t i = 0; i < m_placedIcons.size(); ++i) m_placedIcons[i]->GlideTo(*m_iconPlacements[i]);
    m_manager->PlaceWaitingIcons();
}

}  // namespace Velmora
