/*
 * Fills one place of an opened gift: the item's kind picks a template, the template is
 * instantiated under the reward root, and the view found in it gets the item and its picture. The
 * view's label is kept for QuantityTransform.
 */
#include "economy/ui/gifts/gift_award_item_controller.h"

#include "core/utils/log_utils.h"
#include "engine/base/resources.h"
#include "ui/items/reward_item_views.h"

namespace Velmora {

REGISTER_COMPONENT(GiftAwardItemController);

std::string GiftAwardItemController::KindOf(const std::string& itemId) const {
    // Tried first, so an id with a bracket is never looked up as an unlockable.
    if (const auto bracket = itemId.find('('); bracket != std::string::npos) return itemId.substr(0, bracket);
    return m_unlockableService->IsValidUnlockable(itemId) ? "UnlockableWorldObj" : itemId;
}

void GiftAwardItemController::SetItem(const ItemInformation& item, bool isLocked) {
    m_lock->SetActive(isLocked);
    const auto templates = engine::Resources::Record<GiftAwardTemplates>(GiftAwardTemplates::k_path);
    const engine::TemplateLink* special = templates->Rewards.Find(KindOf(item.ItemID));
    const engine::Template* look = (special ? *special : templates->GenericReward).Get();
    // By now the lock is already set, but m_quantity keeps whatever it held before.
    if (!look) return LogUtils::ErrorLog("Could not find an ItemView for " + item.ItemID);
    engine::Object& made = look->Instantiate(m_rewardRoot);
    if (auto* view = made.GetInChildren<UI::IRewardItemView>(true)) {
        view->Setup(item, m_rewardIconProvider->GetSprite(item.ItemID));
        m_quantity = view->GetLabelTransform();
    }
    // After Instantiate, so that the lock still comes last should the new reward be among its
    // siblings.
    m_lock->SetAsLastSibling();
}

}  // namespace Velmora
