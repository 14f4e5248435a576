/*
 * Shows one item name and exchanges it in two halves. PlaySwapAnimation keeps the next id and
 * starts SwapOut; OnDismissAnimationComplete then writes the new name and starts SwapIn, or hides
 * the frame if the id is empty.
 */
#include "hidden_object/ui/hog_item_ui_view.h"

#include "ui/text/localisation_utils.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(HOGItemUIView);

void HOGItemUIView::Setup(const std::string& itemId, float outOfSightAlpha) {
    m_outOfSightAlpha = outOfSightAlpha;
    SetItemNameFromItemID(itemId);
    SetObjectIdentifierKey(itemId);
    SetToActive();
}

std::string HOGItemUIView::ConstructTextKeyFromItemName(const std::string& itemId) {
    return LocalisationUtils::CreateLocalisationKey("B", itemId);
}

void HOGItemUIView::SetItemNameFromItemID(const std::string& itemId) const {
    if (!m_itemName) return;
    const std::string key = ConstructTextKeyFromItemName(itemId);
    std::string text;
    // The lookup only tests whether a text exists; without one the raw item id is shown.
    if (LocalisationUtils::TryGetLocalisedTextFromKey(key, text)) m_itemName->Populate(key);
    else m_itemName->SetText(itemId);
}

void HOGItemUIView::SetObjectIdentifierKey(const std::string& itemId) const {
    if (m_objectIdentifier) m_objectIdentifier->ChangeKey(GetObjectIdentifierForItemID(itemId));
}

void HOGItemUIView::SetInUse(bool isInUse) {
    if (m_frame) m_frame->SetActive(isInUse);
}

void HOGItemUIView::SetTransparent(bool isTransparent) {
    if (m_canvasGroup) m_canvasGroup->SetAlpha(isTransparent ? m_outOfSightAlpha : 1);
}

void HOGItemUIView::PlaySwapAnimation(const std::string& nextItemId) {
    m_nextItemId = nextItemId;
    // The identifier changes at once, before the visible name does. For the item lamp the key
    // becomes Objectivelamp.
    SetObjectIdentifierKey(nextItemId);
    // With no animator there is no clip to report its end, so the second half runs directly.
    if (m_animator) m_animator->Play("SwapOut");
    else OnDismissAnimationComplete();
}

void HOGItemUIView::OnDismissAnimationComplete() {
    if (m_nextItemId.empty()) return SetToInactive();
    // The old item may have left the label dimmed.
    SetTransparent(false);
    SetItemNameFromItemID(m_nextItemId);
    if (m_animator) m_animator->Play("SwapIn");
}

}  // namespace Velmora::HiddenObject
