/*
 * Fills one entry of the choice strip and passes questions about unlocking on to a callback.
 * Initialise has to come first, since ChoiceID, ShowLocked and UnlockAdvice read the data it
 * stores. Linked parts may be absent; they are tested and passed over.
 */
#include "world/ui/choices/choice_view.h"

#include "ui/items/item_information_view.h"

namespace Velmora {

REGISTER_COMPONENT(ChoiceView);

void ChoiceView::Initialise(const ChoiceSetUIData& data, const Look& look) {
    m_data = data;
    if (m_thumbnailImage) {
        m_thumbnailImage->SetSprite(look.thumbnail);
        m_thumbnailImage->SetAlpha(look.thumbnail ? 1 : 0);
    }
    if (m_lockIcon) m_lockIcon->SetActive(ShowLocked());
    if (m_collectionIcon) {
        m_collectionIcon->GetObject().SetActive(look.collectionBadge != nullptr);
        m_collectionIcon->SetSprite(look.collectionBadge);
    }
    if (m_label) m_label->Populate(look.label);
    // ChoiceID() reads m_data, so the data must be stored by now. A choice "Bench" gets the key
    // "WBChoiceButtonBench".
    if (m_objectIdentifier) m_objectIdentifier->ChangeKey("WBChoiceButton" + ChoiceID());
}

void ChoiceView::AddCostAndCurrency(int cost, const std::string& currencyID) {
    if (!m_itemCostContainer) return;
    auto* view = UI::ItemInformationView::Create(UI::ItemInformationView::ViewType::Compact, m_itemCostContainer);
    if (view) view->Setup(cost, currencyID);
    m_itemCostContainer->SetActive(true);
}

void ChoiceView::SetActiveFlag(bool isActive) {
    if (m_animator) m_animator->SetBool("Active", isActive);
}

bool ChoiceView::TestPrerequisiteActionability() const {
    // The true only asks; InvokePrerequisiteProgression sends the same advice with false to go
    // there. Without a callback the answer is no.
    return OnPrerequisiteProgressionRequested && OnPrerequisiteProgressionRequested(UnlockAdvice(), true);
}

void ChoiceView::InvokePrerequisiteProgression() const {
    if (OnPrerequisiteProgressionRequested) OnPrerequisiteProgressionRequested(UnlockAdvice(), false);
}

}  // namespace Velmora
