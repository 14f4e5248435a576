/*
 * Holds back the button that gives up until the warning has played its entrance. The state moves
 * once from Inactive through Activating to Active and never returns, so the reward row is filled a
 * single time.
 */
#include "match3/flow/are_you_sure_panel.h"

#include "ui/items/item_information_view.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(AreYouSurePanel);

bool AreYouSurePanel::HoldsBack() {
    const EventRewardsAward* rewards = m_eventRewards.Find();
    if (m_currentState == States::Active || !rewards || !rewards->IsLosingWorthAWarning()) return false;
    if (m_currentState == States::Inactive) {
        // Set before the animation starts, so that its callback has the last word.
        m_currentState = States::Activating;
        UpdateUI();
        TriggerAnimation("Enter", [this] { m_currentState = States::Active; });
    }
    return true;
}

void AreYouSurePanel::UpdateUI() const {
    for (const auto& promise : m_eventRewards->Promises()) {
        for (const ItemInformation& reward : promise.rewards) {
            auto* counter = UI::ItemInformationView::Create(UI::ItemInformationView::ViewType::OnCream, m_rewardRow);
            if (counter) counter->Setup(reward);
        }
    }
}

}  // namespace Velmora::MatchThree
