#pragma once

#include <map>
#include <string>

#include "content/asset_resolution.h"
#include "content/content_abstraction_system.h"
#include "economy/unlockables/unlockable_service.h"
#include "engine/base/ordered_map.h"
#include "engine/graphics/picture_library.h"

namespace Velmora::UI {

// The icons of everything that is counted or won, by item id, and the keys of its names.
struct ItemAwardIcons {
    static constexpr const char* k_path = "Settings/ItemAwardIcons";

    // Names of pictures: who holds a picture all the time keeps the memory of its whole sheet.
    engine::OrderedMap<std::string, std::string> Icons;
    engine::OrderedMap<std::string, std::string> Names;
    DESCRIBE(ItemAwardIcons, (), Icons, Names)
};

// The one place that knows what an item looks like: the game's own icons first, then the pictures of things for the
// world, then what was registered while the game runs.
class ItemIconProvider {
public:
    ItemIconProvider(const Content::ResolvedAssetProvider& resolvedAssetProvider,
                     Content::ContentAbstractionSystem& cas);

    // None, with a warning, when nothing is known of the item.
    engine::SpriteRef GetSprite(const std::string& id) const;
    // The same for callers that have something else to show.
    engine::SpriteRef FindSprite(const std::string& id) const;
    bool HasSprite(const std::string& id) const { return FindSprite(id) != nullptr; }

    // For things whose pictures come with an event. The first one of a name stays.
    void RegisterSprite(const std::string& key, engine::SpriteRef sprite);
    void UnRegisterSprite(const std::string& key);

private:
    engine::SpriteRef FindChoiceImage(const std::string& id) const;

    std::shared_ptr<const ItemAwardIcons> m_icons;
    const Content::ResolvedAssetProvider& m_resolvedAssetProvider;
    Content::ContentAbstractionSystem& m_CAS;
    std::map<std::string, engine::SpriteRef> m_runtimeSpriteRegistry;
};

// What a reward looks like. Some look different from the same item elsewhere, and furniture for the world is shown by
// its last name.
class RewardIconProvider {
public:
    RewardIconProvider(const ItemIconProvider& itemIconProvider, const UnlockableService& unlockableService)
        : m_itemIconProvider(itemIconProvider), m_unlockableService(unlockableService) {}

    // None, with a warning, for unknown rewards.
    engine::SpriteRef GetSprite(const std::string& id) const;
    // Without looking at what can be unlocked.
    static engine::SpriteRef GetRewardSprite(const ItemIconProvider& itemIconProvider, const std::string& rewardId);

private:
    const ItemIconProvider& m_itemIconProvider;
    const UnlockableService& m_unlockableService;
};

}  // namespace Velmora::UI
