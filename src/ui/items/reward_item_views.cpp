/*
 * Turns an item's id and quantity into the caption and picture of a reward view. Each Setup builds
 * its own kind of text and goes through SetCaption and SetImage, which pass over parts the
 * template does without. Captions that show counts or times need the localisation manager; when
 * there is none, the old text stays.
 */
#include "ui/items/reward_item_views.h"

#include "core/utils/log_utils.h"
#include "economy/inventory/item_information_utils.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(RegularRewardItemView);
REGISTER_COMPONENT(UnlimitedRewardItemView);
REGISTER_COMPONENT(WorldObjectRewardItemView);
REGISTER_COMPONENT(GenericRewardItemView);
REGISTER_COMPONENT(HideAmountRewardComponent);

void RewardItemView::SetCaption(const std::string& text) const {
    if (Caption) Caption->SetText(text);
}

void RewardItemView::SetImage(const engine::SpriteRef& sprite) const {
    if (m_image && sprite) m_image->SetSprite(sprite);
}

void RegularRewardItemView::Setup(const ItemInformation& item, const engine::SpriteRef& customSprite) {
    if (const auto* localisation = LocalisationUtils::LocalisationManager()) {
        // With 1800 seconds to a period, a quantity of 4 becomes 7200 seconds and is written as a
        // time.
        const bool isPeriod = m_lives && item.ItemID == ItemBankTypes::k_infiniteLives;
        SetCaption(isPeriod ? ItemInformationUtils::ConvertItemQuantityToLocalisedTime(
                                  item.Quantity * m_lives->SecondsOfAnUnlimitedPeriod(), *localisation)
                            : ItemInformationUtils::GetLocalisedItemQuantity(item, *localisation));
    }
    SetImage(customSprite);
}

void UnlimitedRewardItemView::Setup(const ItemInformation& item, const engine::SpriteRef&) {
    // The quantity goes in as seconds already, so nothing multiplies it. The sprite is ignored.
    if (const auto* localisation = LocalisationUtils::LocalisationManager())
        SetCaption(ItemInformationUtils::ConvertItemQuantityToLocalisedTime(item.Quantity, *localisation));
}

void WorldObjectRewardItemView::Setup(const ItemInformation& item, const engine::SpriteRef& customSprite) {
    SetLabel(item);
    SetImage(customSprite);
}

void WorldObjectRewardItemView::SetLabel(const ItemInformation& item) const {
    SetCaption(m_names->NameOf(item.ItemID));
}

void GenericRewardItemView::Setup(const ItemInformation& item, const engine::SpriteRef& customSprite) {
    // The base gets no sprite, so m_image keeps its picture and the custom one goes to
    // RewardPicture alone. A missing sprite is logged, yet caption and name are still set.
    RegularRewardItemView::Setup(item, nullptr);
    if (!customSprite) LogUtils::ErrorLog(fmt::format("Could not find reward sprite '{}'", item.ItemID));
    else if (RewardPicture) RewardPicture->SetSprite(customSprite);
    if (m_nameText) m_nameText->SetText(m_names->NameOf(item.ItemID));
}

}  // namespace Velmora::UI
