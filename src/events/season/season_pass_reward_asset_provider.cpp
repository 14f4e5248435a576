/*
 * Turns tier numbers, level IDs and item IDs into pictures and locale keys. For a season's own
 * pictures, the view configuration gives a name, a sheet turns the name into a picture's path, and
 * the picture library is asked for that path. The sheets are kept in a cache that all these
 * lookups share. Scene titles and things for the world bypass the sheets and come from resolved
 * assets.
 */
#include "events/season/season_pass_reward_asset_provider.h"

#include <algorithm>

#include "economy/unlockables/world_builder_unlockable_utils.h"
#include "events/season/data/season_pass_assets.h"
#include "hidden_object/replay/hog_replayable_reward.h"

namespace Velmora {

namespace {

using HOGIconMapping = SeasonPassPopupViewConfig::HOGIconMapping;

constexpr const char* k_freeSceneIcons = "NarrativeSceneThumbnails_AtlasData.asset";
constexpr const char* k_hogMasteryIcons = "HogMasteryIcons_AtlasData.asset";
constexpr const char* k_hogMasteryRewardIcons = "HogMasteryRewardIcons_AtlasData.asset";
constexpr const char* k_hogMasteryBrowserThumbnails = "HogMasteryBrowserThumbnails_AtlasData.asset";

}  // namespace

engine::SpriteRef SeasonPassRewardAssetProvider::FindInSheet(const SeasonPassEventData& season, const char* sheet,
                                                             const std::string& name) const {
    // The season's own path is the cache key rather than the bare sheet name, which is the same
    // for each season.
    const std::string path = season.ConvertAssetPathToCASPath(sheet);
    // Loaded at the first request and then kept as long as this provider lives, so later lookups
    // don't read the content again.
    if (!m_sheets.contains(path)) m_sheets.emplace(path, LoadSeasonAsset<Sheet>(m_content, path));
    const std::string* picture = m_sheets.Find(path)->Find(name);
    return picture ? engine::PictureLibrary::Find(*picture) : nullptr;
}

engine::SpriteRef SeasonPassRewardAssetProvider::FindNarrativeTaskThumbnail(const SeasonPassEventData& season,
                                                                            int tierIndex) const {
    for (const auto& mapping : season.View.TaskIconMapping) {
        // The first mapping that lists the tier wins. With tiers {2, 5} mapped to "fish_kite",
        // tier 5 looks for "fish_kite" in the sheet, while tier 3 finds no mapping and gets null.
        if (std::ranges::find(mapping.tiers, tierIndex) != mapping.tiers.end())
            return FindInSheet(season, k_freeSceneIcons, mapping.taskIcon);
    }
    return nullptr;
}

// The name is a pointer to a field of the mapping, so that the three lookups below share one
// search and differ just in sheet and field.
template <class Name>
engine::SpriteRef SeasonPassRewardAssetProvider::FindForLevel(const SeasonPassEventData& season, const char* sheet,
                                                              const std::string& levelId, Name name) const {
    for (const HOGIconMapping& mapping : season.View.HOGMasteryIconMapping) {
        // The first mapping with this level decides, even if the sheet lacks its picture; later
        // mappings aren't tried.
        if (std::ranges::find(mapping.HOGMasteryIDs, levelId) != mapping.HOGMasteryIDs.end())
            return FindInSheet(season, sheet, mapping.*name);
    }
    return nullptr;
}

engine::SpriteRef SeasonPassRewardAssetProvider::FindHOGMasteryThumbnail(const SeasonPassEventData& season,
                                                                         const std::string& levelId) const {
    return FindForLevel(season, k_hogMasteryIcons, levelId, &HOGIconMapping::hogIcon);
}
engine::SpriteRef SeasonPassRewardAssetProvider::FindHOGMasteryRewardThumbnail(const SeasonPassEventData& season,
                                                                               const std::string& levelId) const {
    return FindForLevel(season, k_hogMasteryRewardIcons, levelId, &HOGIconMapping::hogRewardIcon);
}
engine::SpriteRef SeasonPassRewardAssetProvider::FindHOGBrowserThumbnail(const SeasonPassEventData& season,
                                                                         const std::string& levelId) const {
    return FindForLevel(season, k_hogMasteryBrowserThumbnails, levelId, &HOGIconMapping::hogMasteryBrowserThumbnail);
}

std::string SeasonPassRewardAssetProvider::FindHOGTitleLocaleKey(const std::string& levelId) const {
    const auto* level = m_levels.GetLevelDescription(levelId);
    // The title is read from the level's first file, so a level without files has none, just like
    // an unknown one.
    if (!level || level->filenames.empty()) return {};
    return m_assets.TryGetResolvedAsset<std::string>(level->filenames.front(), "introTitle").value_or("");
}

SeasonPassRewardAssetProvider::WorldBuilderItem SeasonPassRewardAssetProvider::FindWorldBuilderItem(
    const std::string& unlockableId) const {
    const auto look = WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(unlockableId);
    // An ID that can't be parsed as a look takes both its picture and its label from "Default".
    const std::string owner = look ? look->choice : "Default";
    return {m_icons.FindSprite(owner), m_assets.TryGetResolvedAsset<std::string>(owner, "label").value_or("")};
}

void SeasonPassRewardAssetProvider::RegisterSceneIcon(const SeasonPassEventData& season,
                                                      const std::string& levelId) const {
    // The sprite goes under the encoded item ID, not the level ID, because the scene is shown as
    // an item here.
    const std::string itemId = HiddenObject::HOGReplayableRewardUtils::EncodeHOGReplayableInItemID(levelId);
    const engine::SpriteRef icon = FindHOGMasteryRewardThumbnail(season, levelId);
    // Nothing is registered without a picture, which leaves the ID free for a later call; an
    // existing sprite isn't replaced.
    if (icon && !m_icons.HasSprite(itemId)) m_icons.RegisterSprite(itemId, icon);
}

}  // namespace Velmora
