/*
 * Finds the picture for an item id by asking several sources in a fixed order, and translates
 * reward ids before they take the same way. FindSprite does the search in silence and GetSprite
 * adds a warning. Sprites registered at run time are asked last, so they can't replace a picture
 * that another source has.
 */
#include "ui/items/item_icon_provider.h"

#include "economy/unlockables/world_builder_unlockable_utils.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"

namespace Velmora::UI {

// The asset provider and the content system are kept as references and must outlive this object.
ItemIconProvider::ItemIconProvider(const Content::ResolvedAssetProvider& resolvedAssetProvider,
                                   Content::ContentAbstractionSystem& cas)
    : m_icons(engine::Resources::Record<ItemAwardIcons>(ItemAwardIcons::k_path)),
      m_resolvedAssetProvider(resolvedAssetProvider),
      m_CAS(cas) {}

engine::SpriteRef ItemIconProvider::GetSprite(const std::string& id) const {
    engine::SpriteRef sprite = FindSprite(id);
    if (!sprite) engine::Log::Warning("Couldn't find sprite for - {}", id);
    return sprite;
}

engine::SpriteRef ItemIconProvider::FindSprite(const std::string& id) const {
    // An id in this table is settled here: if its picture can't be found the result is null, and
    // the later sources are not asked.
    if (const std::string* icon = m_icons->Icons.Find(id)) return engine::PictureLibrary::Find(*icon);
    if (engine::SpriteRef image = FindChoiceImage(id)) return image;
    if (const auto thumbnail = m_resolvedAssetProvider.TryGetResolvedAsset<engine::SpriteRef>(id, "thumbnail"))
        return *thumbnail;
    const auto registered = m_runtimeSpriteRegistry.find(id);
    return registered == m_runtimeSpriteRegistry.end() ? nullptr : registered->second;
}

engine::SpriteRef ItemIconProvider::FindChoiceImage(const std::string& id) const {
    const std::string path = "WORLD/ASSETS/IMAGES/" + id + ".png";
    // Looks for the file first, as most ids belong to no picture of the world. The id "sofa" would
    // mean "WORLD/ASSETS/IMAGES/sofa.png".
    return m_CAS.GetVirtualResourceInfo(path) ? m_CAS.LoadAsset<const engine::Sprite>(path) : nullptr;
}

void ItemIconProvider::RegisterSprite(const std::string& key, engine::SpriteRef sprite) {
    // To give a key another picture, unregister it first; emplace doesn't replace what is there.
    if (!m_runtimeSpriteRegistry.emplace(key, std::move(sprite)).second) {
        engine::Log::Error("[ItemIconProvider] RegisterSprite: {} is already registered!", key);
    }
}

void ItemIconProvider::UnRegisterSprite(const std::string& key) {
    if (m_runtimeSpriteRegistry.erase(key) == 0) {
        engine::Log::Error("[ItemIconProvider] UnRegisterSprite: {} is not registered!", key);
    }
}

engine::SpriteRef RewardIconProvider::GetSprite(const std::string& id) const {
    const auto look = WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(id);
    // Only an id that both parses and is a valid unlockable is shortened to its choice; others go
    // on whole. A warning then names the choice, not the full id.
    return m_itemIconProvider.GetSprite(look && m_unlockableService.IsValidUnlockable(id) ? look->choice : id);
}

engine::SpriteRef RewardIconProvider::GetRewardSprite(const ItemIconProvider& itemIconProvider,
                                                      const std::string& rewardId) {
    static const std::map<std::string, std::string> otherIcons{
        {"Energy", "energyTopMenu"}, {"Heart", "InfiniteLives"}, {"Trophy", "trophy"}};
    // "Heart" is looked up as "InfiniteLives", while an id without an entry is looked up
    // unchanged.
    const auto other = otherIcons.find(rewardId);
    return itemIconProvider.GetSprite(other == otherIcons.end() ? rewardId : other->second);
}

}  // namespace Velmora::UI
