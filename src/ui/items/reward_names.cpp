/*
 * Finds the localised name of a reward in two steps: first by the key listed for its id in the
 * item record, then by the label of its resolved asset. Describe builds on that name and adds the
 * quantity.
 */
#include "ui/items/reward_names.h"

#include "economy/inventory/item_information_utils.h"
#include "economy/unlockables/world_builder_unlockable_utils.h"
#include "engine/base/resources.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

// The provider is kept by reference and has to outlive this object.
RewardNames::RewardNames(const Content::ResolvedAssetProvider& resolvedAssetProvider)
    : m_items(engine::Resources::Record<ItemAwardIcons>(ItemAwardIcons::k_path)),
      m_resolvedAssetProvider(resolvedAssetProvider) {}

std::string RewardNames::NameOf(const std::string& id) const {
    if (const std::string* key = m_items->Names.Find(id)) return LocalisationUtils::GetLocalisedTextFromKey(*key);
    // An id that parses as a world collection is looked up by its choice, otherwise the whole id
    // is used.
    const auto look = WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(id);
    const auto key = m_resolvedAssetProvider.TryGetResolvedAsset<std::string>(look ? look->choice : id, "label");
    return key ? LocalisationUtils::GetLocalisedTextFromKey(*key) : std::string();
}

std::string RewardNames::Describe(const ItemInformation& reward) const {
    const std::string name = NameOf(reward.ItemID);
    const auto* localisation = LocalisationUtils::LocalisationManager();
    if (!localisation || WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(reward.ItemID)) return name;
    const std::string quantity = ItemInformationUtils::GetLocalisedItemQuantity(reward, *localisation);
    // Without a name the quantity stands alone, with no space before it.
    return name.empty() ? quantity : name + " " + quantity;
}

}  // namespace Velmora::UI
