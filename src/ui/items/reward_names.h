#pragma once

#include <string>

#include "content/asset_resolution.h"
#include "economy/inventory/item_information.h"
#include "ui/items/item_icon_provider.h"

namespace Velmora::UI {

// What a reward is called, for those who are to know what they will get: "Hammer x1".
class RewardNames {
public:
    explicit RewardNames(const Content::ResolvedAssetProvider& resolvedAssetProvider);

    // Empty when nothing is known of it.
    std::string NameOf(const std::string& id) const;
    // With its number; things for the world have none.
    std::string Describe(const ItemInformation& reward) const;

private:
    std::shared_ptr<const ItemAwardIcons> m_items;
    const Content::ResolvedAssetProvider& m_resolvedAssetProvider;
};

}  // namespace Velmora::UI
