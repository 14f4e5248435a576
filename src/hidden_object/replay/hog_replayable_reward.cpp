/*
 * Fills the view of a reward that lets a scene be played again. Setup goes from item id to level
 * id, from there to an asset owner, then to the title's text key and at last to the localised
 * caption. A step that fails logs an error and returns before caption and image are set.
 */
#include "hidden_object/replay/hog_replayable_reward.h"

#include "core/utils/log_utils.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(HOGReplayableRewardItemView);

void HOGReplayableRewardItemView::Setup(const ItemInformation& item, const engine::SpriteRef& customSprite) {
    const auto levelId = HOGReplayableRewardUtils::TryDecodeHOGReplayableFromItemID(item.ItemID);
    if (!levelId) return LogUtils::ErrorLog("Populated a HOGReplayableItemView with an invalid ItemID: " + item.ItemID);
    const HOGLevelDescription* level = m_hogLevelLibrary->GetLevelDescription(*levelId);
    // A level that is unknown to the library or has no filenames is looked up under its own id.
    const std::string owner = level && !level->filenames.empty() ? level->filenames.front() : *levelId;
    const auto title = m_assetProvider->TryGetResolvedAsset<std::string>(owner, "introTitle");
    if (!title)
        return LogUtils::ErrorLog(
            fmt::format("Tried to get HOG title but couldn't find {} in AssetManifest.json", owner));
    SetCaption(LocalisationUtils::GetLocalisedTextWithNamedParamsFromKey(
        m_captionLocKey, "SCENE_NAME", LocalisationUtils::GetLocalisedTextFromKey(*title)));
    SetImage(customSprite);
}

}  // namespace Velmora::HiddenObject
