/*
 * Fills one row of the mastery popup: title, rewards, progress bar and checkmark, each skipped
 * when it is not linked. ShowRewards is a free function because the reward ceremony uses it too.
 */
#include "hidden_object/ui/mastery_progress_view.h"

#include "ui/items/reward_item_views.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(MasteryProgressView);

void ShowRewards(engine::Object& parent, const engine::TemplateLink& itemTemplate,
                 const std::vector<ItemInformation>& rewards, const UI::RewardIconProvider& icons) {
    // Walks over a copy of the child list, as destroying children may change the original during
    // the loop. Clearing first lets a repeated call replace the old rewards instead of adding to
    // them.
    for (engine::Object* child : std::vector<engine::Object*>(parent.Children())) child->Destroy();
    for (const ItemInformation& reward : rewards) {
        if (auto* view = itemTemplate.Instantiate(&parent).Get<UI::IRewardItemView>())
            view->Setup(reward, icons.GetSprite(reward.ItemID));
    }
}

void MasteryProgressView::Setup(const UI::RewardIconProvider& icons, const std::vector<ItemInformation>& rewardItems,
                                int masteryLevel, float progress, bool isClaimed, bool isFinal) {
    if (m_titleText) {
        // The level number is passed for both titles.
        m_titleText->Populate(isFinal ? "T[MASTERY_LAST]" : "T[MASTERY_LEVEL]",
                              {{{"LEVEL", std::to_string(masteryLevel)}}});
    }
    if (m_rewardsRoot) ShowRewards(*m_rewardsRoot, m_awardItemControllerTemplate, rewardItems, icons);
    if (m_progressMeter) m_progressMeter->SetProgress(progress);
    if (m_checkmark) m_checkmark->SetActive(isClaimed);
}

}  // namespace Velmora::HiddenObject
