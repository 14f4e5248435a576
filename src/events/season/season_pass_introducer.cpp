/*
 * Hands what a season brings to the registries for currencies, icons, characters, backgrounds and
 * replays. Introduce covers everything that lasts with the season, while IntroduceScenes also
 * works alone. Level backgrounds and the character theme are single slots that seasons share,
 * filled by IntroduceLevels and emptied by TakeLeaveOfLevels.
 */
#include "events/season/season_pass_introducer.h"

#include "core/utils/log_utils.h"
#include "events/season/season_pass_reward_asset_provider.h"

namespace Velmora {

void SeasonPassIntroducer::Introduce(const SeasonPassEventData& season) {
    IntroduceTokens(season);
    Register(season.PremiumPassUnlockableID(),
             season.ConvertAssetPathToCASPath(season.PremiumPassUnlockableID() + ".sprite"));
    IntroduceScenes(season);
}

void SeasonPassIntroducer::IntroduceLevels(const SeasonPassEventData& season) {
    const auto& backgrounds = season.View.MatchBackgroundConfig;
    // Overwrites whatever was set before, so the season introduced last decides how levels look.
    m_backgrounds.SetEventBackgrounds(backgrounds.FallbackBackground, backgrounds.TaskToBackgroundMap);
    m_characters.CurrentTheme = season.View.CeremonyCharacterConfig.Theme;
}

void SeasonPassIntroducer::TakeLeaveOfLevels() {
    m_backgrounds.SetEventBackgrounds({}, {});
    m_characters.CurrentTheme.clear();
}

void SeasonPassIntroducer::IntroduceTokens(const SeasonPassEventData& season) {
    const std::string shadow = season.ConvertAssetPathToCASPath("event-token-icon-shadow.png");
    m_currencies.RegisterEventCurrency(
        {.ID = season.ID,
         .DisplayName = season.Theme,
         .IconPaths = {{ItemIconType::DropShadow, shadow},
                       {ItemIconType::ThickOutline, season.ConvertAssetPathToCASPath("event-token-icon-outline.png")}},
         .DefaultIconType = ItemIconType::DropShadow,
         .UsesTopMenuView = false});
    // The drop shadow picture serves twice: as the currency's default icon and as the sprite under
    // the season's ID.
    Register(season.ID, shadow);
}

void SeasonPassIntroducer::Register(const std::string& itemId, const std::string& picture) {
    // A known ID keeps its sprite, so repeated introductions load nothing; TakeLeave must free the
    // ID before another picture can have it.
    if (m_icons.HasSprite(itemId)) return;
    if (auto sprite = m_content.LoadAsset<const engine::Sprite>(picture)) m_icons.RegisterSprite(itemId, sprite);
    else LogUtils::ErrorLog(picture + " is missing from the content");
}

bool SeasonPassIntroducer::HasScenes(const SeasonPassEventData& season) const {
    // The library file stands for all scenes: without it, none are introduced or unlocked.
    return m_content.GetVirtualResourceInfo(season.HOGPath() + "/HOGLevelLibrary.json") != nullptr;
}

void SeasonPassIntroducer::IntroduceScenes(const SeasonPassEventData& season) {
    const auto& characters = season.View.CeremonyCharacterConfig;
    // Comes before the check for scenes, so that a season without any still gets its characters.
    for (const auto& [placement, description] : characters.CeremonyCharacterDescriptions)
        m_characters.RegisterCeremonyCharacterDescription(characters.Theme, placement, description);
    if (!HasScenes(season)) return;
    for (const HiddenObject::HOGLevelDescription& level : m_levels.LoadLevelDescriptions(season.HOGPath())) {
        const engine::SpriteRef thumbnail = m_pictures.FindHOGBrowserThumbnail(season, level.id);
        if (!thumbnail)
            LogUtils::ErrorLog(
                fmt::format("Tried to retrieve HOGBrowserThumbnail from {}, but it is not registered.", level.id));
        // A missing thumbnail is logged but doesn't keep the replay from being registered.
        m_replays.RegisterEventHOGReplay(level.id, thumbnail, season.View.HOGReplayBrowserTitleLocKey);
    }
}

void SeasonPassIntroducer::UnlockScenes(const SeasonPassEventData& season) {
    if (HasScenes(season)) m_hogManager.PermanentlyUnlockAdditionalHogLibrary(season.HOGPath());
}

void SeasonPassIntroducer::TakeLeave(const SeasonPassEventData& season) {
    // Only the two sprites go; currency, characters and replays stay registered.
    for (const std::string& id : {season.PremiumPassUnlockableID(), season.ID}) {
        if (m_icons.HasSprite(id)) m_icons.UnRegisterSprite(id);
    }
}

}  // namespace Velmora
