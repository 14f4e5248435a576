#pragma once

#include <string>

#include "content/asset_resolution.h"
#include "content/content_abstraction_system.h"
#include "events/season/data/season_pass_event_data.h"
#include "hidden_object/levels/hog_level_library.h"
#include "ui/items/item_icon_provider.h"

namespace Velmora {

// Finds the pictures and names of a season's gifts. Those of its stories and scenes come with the season, as sheets of
// named pictures: "NarrativeSceneThumbnails_AtlasData.asset" in its folder is {"fish_kite": "season/fish_kite"}, and
// the season's view configuration says which of them stands for what.
class SeasonPassRewardAssetProvider {
public:
    SeasonPassRewardAssetProvider(Content::ContentAbstractionSystem& content, UI::ItemIconProvider& icons,
                                  const Content::ResolvedAssetProvider& assets, HiddenObject::HOGLevelLibrary& levels)
        : m_content(content), m_icons(icons), m_assets(assets), m_levels(levels) {}

    // None when the season has no picture for it.
    engine::SpriteRef FindNarrativeTaskThumbnail(const SeasonPassEventData& season, int tierIndex) const;
    engine::SpriteRef FindHOGMasteryThumbnail(const SeasonPassEventData& season, const std::string& levelId) const;
    engine::SpriteRef FindHOGMasteryRewardThumbnail(const SeasonPassEventData& season,
                                                    const std::string& levelId) const;
    engine::SpriteRef FindHOGBrowserThumbnail(const SeasonPassEventData& season, const std::string& levelId) const;
    // The key of the scene's name; empty when it has none.
    std::string FindHOGTitleLocaleKey(const std::string& levelId) const;

    struct WorldBuilderItem {
        engine::SpriteRef thumbnail;
        std::string labelKey;
    };
    // What nobody knows looks like any thing for the world.
    WorldBuilderItem FindWorldBuilderItem(const std::string& unlockableId) const;

    // For ceremonies that show a scene among other gifts.
    void RegisterSceneIcon(const SeasonPassEventData& season, const std::string& levelId) const;

private:
    using Sheet = engine::OrderedMap<std::string, std::string>;
    engine::SpriteRef FindInSheet(const SeasonPassEventData& season, const char* sheet, const std::string& name) const;
    template <class Name>
    engine::SpriteRef FindForLevel(const SeasonPassEventData& season, const char* sheet, const std::string& levelId,
                                   Name name) const;

    Content::ContentAbstractionSystem& m_content;
    UI::ItemIconProvider& m_icons;
    const Content::ResolvedAssetProvider& m_assets;
    HiddenObject::HOGLevelLibrary& m_levels;
    mutable engine::OrderedMap<std::string, Sheet> m_sheets;  // by their paths
};

}  // namespace Velmora
