#pragma once

#include <optional>

#include "economy/inventory/item_information.h"
#include "economy/ui/gifts/gift_award_controller.h"
#include "events/live/data/event_components.h"
#include "ui/tweaks/tweak.h"
#include "world/camera/camera_position.h"

// How the data of a token-and-shop event is written.

namespace Velmora {

class KZREvent;

// Names the event's criteria that say what it is like, and the asset with what it sells:
//
//     {"type": "token-and-shop-event-view.v1", "rel": "view", "data": {"themeRel": "theme", ...}}
struct TokenAndShopEventComponentView : EventComponent {
    static constexpr const char* k_typeAndVersion = "token-and-shop-event-view.v1";
    struct DataModel {
        static constexpr WireRules k_wire{.required = "*"};
        std::string themeRel, tokensEasyRel, tokensNormalRel, tokensHardRel, visibilityTaskReqRel,
            participationTaskReqRel, shopPrizeDataRel;
        DESCRIBE(DataModel, (), themeRel, tokensEasyRel, tokensNormalRel, tokensHardRel, visibilityTaskReqRel,
                 participationTaskReqRel, shopPrizeDataRel)
    } data;
    DESCRIBE(TokenAndShopEventComponentView, (EventComponent), data)
};

struct ShopPrize {
    std::string ID;  // "WorldBuilder.Collections.Shells.BARREL.RAIN_BARREL"
    int Cost = 0;    // tokens
    DESCRIBE(ShopPrize, (), ID, Cost)
};

// For who has bought so much of the shop.
struct ShopProgressReward {
    std::string ID;  // by which saves know it; its place from 1 when it is empty
    std::vector<ItemInformation> Rewards;
    std::string ProgressIcon;  // of its mark, as ChapterTaskRewardsSettings names them
    GiftAwardPopupType AwardPopupType = GiftAwardPopupType::Default;
    float ProgressThreshold = 0;  // from 0 to 1
    DESCRIBE(ShopProgressReward, (), ID, Rewards, ProgressIcon, AwardPopupType, ProgressThreshold)
};

// For the tokens that are left at the end.
struct ShopConclusionRewardTier {
    int MaximumTokensForTier = 0;  // for fewer than that
    std::vector<ItemInformation> Rewards;
    DESCRIBE(ShopConclusionRewardTier, (), MaximumTokensForTier, Rewards)
};

struct ShopPrizeDataFile {
    std::vector<ShopPrize> Prizes;
    std::vector<ShopProgressReward> ProgressRewards;
    std::vector<ShopConclusionRewardTier> ConclusionRewardTiers;
    std::optional<CameraPosition> PreviewCameraData;
    engine::OrderedMap<std::string, UI::Tweak> UITweaks;
    DESCRIBE(ShopPrizeDataFile, (), Prizes, ProgressRewards, ConclusionRewardTiers, PreviewCameraData, UITweaks)
};

// Reads all that.
class TokenAndShopEventComponentProxy {
public:
    using Component = TokenAndShopEventComponentView;

    explicit TokenAndShopEventComponentProxy(const KZREvent& event);

    std::string GetTheme() const { return GetCriterionValue(m_view.themeRel); }
    std::string GetVisibilityTask() const { return GetCriterionValue(m_view.visibilityTaskReqRel); }
    std::string GetParticipationTask() const { return GetCriterionValue(m_view.participationTaskReqRel); }
    // Each of these throws, naming what is wrong, when the event's data can't be used.
    int GetEasyTokens() const { return GetNumber(m_view.tokensEasyRel); }
    int GetNormalTokens() const { return GetNumber(m_view.tokensNormalRel); }
    int GetHardTokens() const { return GetNumber(m_view.tokensHardRel); }
    ShopPrizeDataFile GetShopPrizes() const;

private:
    // Empty when there is none.
    std::string GetCriterionValue(const std::string& type) const;
    int GetNumber(const std::string& type) const;

    const KZREvent& m_event;
    const TokenAndShopEventComponentView::DataModel m_view;
};

}  // namespace Velmora
