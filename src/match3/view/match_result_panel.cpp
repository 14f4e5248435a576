/*
 * Switches the end-of-level panel to one face and fills its list of rewards. The two are separate
 * calls: Show does not touch the rewards, and ShowRewards does not make the panel visible.
 */
#include "match3/view/match_result_panel.h"

#include "ui/items/item_information_view.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(MatchResultPanel);

void MatchResultPanel::Show(Face face) {
    if (m_won) m_won->SetActive(face == Face::Won);
    if (m_lost) m_lost->SetActive(face == Face::Lost);
    if (m_leave) m_leave->SetActive(face == Face::Leave);
    if (m_noHearts) m_noHearts->SetActive(face == Face::NoHearts);
    // Comes last, so that the panel appears with its face already chosen.
    GetObject().SetActive(true);
}

void MatchResultPanel::ShowRewards(const MatchCompleteRewardTracker& rewards) {
    if (!m_rewards) return;
    using UI::ItemInformationView;
    for (const auto& [itemID, quantity] : rewards.GetPendingRewards()) {
        if (auto* view = ItemInformationView::Create(ItemInformationView::ViewType::Compact, m_rewards.Get())) {
            view->Setup(quantity, itemID);
        }
    }
}

}  // namespace Velmora::MatchThree
