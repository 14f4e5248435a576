/*
 * Turns a boost's state into the parts that are shown; parts that aren't set are skipped.
 * SetAmount must come before SetVisualState, which alone applies the unlimited flag.
 */
#include "match3/view/boost_display.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(BoostDisplay);

void BoostDisplay::SetAmount(int amount, bool isUnlimited) {
    m_isUnlimited = isUnlimited;
    if (m_countLabel) m_countLabel->SetText(std::to_string(amount));
}

void BoostDisplay::SetVisualState(VisualState state) {
    using enum VisualState;
    const auto show = [](const engine::Ref<engine::Object>& part, bool isShown) {
        if (part) part->SetActive(isShown);
    };
    const bool hasSome = state == Available || state == Active;
    show(m_lockedObject, state == Locked);
    show(m_icon, state != Locked);
    show(m_purchaseObject, state == Purchase);
    // Count and infinity sign exclude each other, and neither shows when locked or for purchase.
    show(m_countObject, hasSome && !m_isUnlimited);
    show(m_infiniteObject, hasSome && m_isUnlimited);
    show(m_selectedImage, state == Active);
}

}  // namespace Velmora::MatchThree
