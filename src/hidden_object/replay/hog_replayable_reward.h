#pragma once

#include <optional>
#include <string>

#include "hidden_object/levels/hog_level_library.h"
#include "ui/items/reward_item_views.h"

namespace Velmora::HiddenObject {

// A level that can be won as a reward has an item id of its own.
struct HOGReplayableRewardUtils {
    static std::string EncodeHOGReplayableInItemID(const std::string& levelId) { return k_prefix + levelId + ")"; }
    // None when the item is no level.
    static std::optional<std::string> TryDecodeHOGReplayableFromItemID(const std::string& itemId) {
        const auto begin = itemId.find(k_prefix), end = itemId.rfind(')');
        if (begin == std::string::npos || end == std::string::npos) return std::nullopt;
        const auto first = begin + std::string(k_prefix).size();
        return first < end ? std::optional(itemId.substr(first, end - first)) : std::nullopt;
    }

private:
    static constexpr const char* k_prefix = "HOGReplayable(";
};

// Names the scene that can now be played again.
class HOGReplayableRewardItemView : public UI::RewardItemView {
public:
    void Setup(const ItemInformation& item, const engine::SpriteRef& customSprite) override;

private:
    std::string m_captionLocKey = "T[HOG_REPLAYABLE]";
    engine::Inject<HOGLevelLibrary> m_hogLevelLibrary;
    engine::Inject<Content::ResolvedAssetProvider> m_assetProvider;
    DESCRIBE(HOGReplayableRewardItemView, (UI::RewardItemView), m_captionLocKey)
};

}  // namespace Velmora::HiddenObject
