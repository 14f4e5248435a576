/*
 * Queues a popup for each unlocked boost and fills it with the boost's name, description, picture
 * and amount.
 */
#include "match3/flow/boost_gift_popup.h"

#include "core/popups/popup_manager.h"
#include "engine/scene/scene.h"
#include "match3/settings/boosts_settings_models.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(BoostGiftPopup);

void BoostGiftPopup::ShowAll(SilentLevelCompleteRewardData& gifts, PopupManager& popups) {
    for (const ItemInformation& gift : gifts.GetRewards()) {
        // The gift is captured by reference, so the setup has to run before the rewards are
        // cleared below.
        popups.Enqueue<BoostGiftPopup>([&gift](BoostGiftPopup& popup) { popup.Setup(gift); });
    }
    gifts.ClearRewards();
}

void BoostGiftPopup::Setup(const ItemInformation& gift) {
    const auto [title, description] = BoostTexts::Find(*m_remoteSettings, gift.ItemID);
    Populate("T[REWARD_BOOSTER]", description, "B[CLAIM_REWARD]");
    // The heading is the same for all gifts; the boost's own title goes here.
    if (m_name) m_name->Populate(title);
    if (m_icon) m_icon->SetSprite(m_itemIconProvider->GetSprite(gift.ItemID));
    if (m_amount) m_amount->SetText(fmt::format("x{}", gift.Quantity));
}

}  // namespace Velmora::MatchThree
