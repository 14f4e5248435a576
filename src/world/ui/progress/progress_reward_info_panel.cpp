#include "world/ui/progress/progress_reward_info_panel.h"

#include "economy/inventory/item_information_utils.h"
#include "engine/scene/layout.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(ProgressRewardInfoPanel);

void ProgressRewardInfoPanel::UpdateUI(const std::vector<ItemInformation>& rewards) {
    const auto* localisation = LocalisationUtils::LocalisationManager();
    for (std::size_t i = 0; i < m_amountLabels.size() && i < m_contentImages.size(); ++i) {
        const bool isUsed = i < rewards.size();
        m_amountLabels[i]->GetObject().SetActive(isUsed);
        m_contentImages[i]->GetObject().SetActive(isUsed);
        if (!isUsed) continue;
        if (localisation)
            m_amountLabels[i]->SetText(ItemInformationUtils::GetLocalisedItemQuantity(rewards[i], *localisation));
        if (const engine::SpriteRef icon = m_rewardIconProvider->GetSprite(rewards[i].ItemID))
            m_contentImages[i]->SetSprite(icon);
    }
    engine::Layouts::ArrangeNow(GetObject());
}

void ProgressRewardInfoPanel::Show(engine::Vec2 worldPosition) {
    GetObject().SetWorldPosition(engine::Vec3(worldPosition));
    m_isShown = true;
    ClearCallbacks();
    TriggerAnimation("Show", [this] { m_isShown = false; });
}

void ProgressRewardInfoPanel::Hide() {
    if (!std::exchange(m_isShown, false)) return;
    ClearCallbacks();
    SetAnimationState("Rest");
}

}  // namespace Velmora
