/*
 * Fills a fixed set of lines with rewards and shows them at a given place until the animation ends
 * or Hide cuts it short.
 */
#include "world/ui/progress/progress_reward_info_panel.h"

#include "engine/scene/layout.h"

namespace Velmora {

REGISTER_COMPONENT(ProgressRewardInfoPanel);

void ProgressRewardInfoPanel::UpdateUI(const std::vector<ItemInformation>& rewards) {
    for (std::size_t i = 0; i < m_lines.size(); ++i) {
        // With three lines, two rewards hide the third line, and five rewards lose the last two.
        const bool isUsed = i < rewards.size();
        m_lines[i]->SetActive(isUsed);
        if (!isUsed) continue;
        m_amountLabels[i]->SetText(m_names->Describe(rewards[i]));
        if (const engine::SpriteRef icon = m_rewardIconProvider->GetSprite(rewards[i].ItemID))
            m_contentImages[i]->SetSprite(icon);
    }
    engine::Layouts::ArrangeNow(GetObject());
}

void ProgressRewardInfoPanel::Show(engine::Vec2 worldPosition) {
    GetObject().SetWorldPosition(engine::Vec3(worldPosition));
    m_isShown = true;
    // A callback left from an earlier showing could otherwise mark the panel as hidden while it
    // shows again.
    ClearCallbacks();
    TriggerAnimation("Show", [this] { m_isShown = false; });
}

void ProgressRewardInfoPanel::Hide() {
    if (!std::exchange(m_isShown, false)) return;
    ClearCallbacks();
    SetAnimationState("Rest");
}

}  // namespace Velmora
