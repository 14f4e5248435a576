#pragma once

#include "economy/player/player.h"
#include "economy/rewards/general_reward_handler.h"
#include "events/season/season_pass_event_controller.h"
#include "hidden_object/replay/hog_manager.h"
#include "store/purchase/game_iap_service.h"

namespace Velmora {

// Gives the player what a season holds for him: each gift once. The pass comes with the purchase whose bundle holds it.
class SeasonPassRewards {
public:
    // Sells the pass in mid-season, with something besides: that of the latest season.
    static constexpr const char* k_midEventPurchasable = "kzr_sp_dravel_pass_bundle";

    SeasonPassRewards(SeasonPassEventController& seasons, const GameIapService& purchases,
                      PlayerProvider& playerProvider, const GeneralRewardHandler& rewardHandler)
        : m_seasons(seasons),
          m_purchases(purchases),
          m_playerProvider(playerProvider),
          m_rewardHandler(rewardHandler) {}

    // What he has got; the gift counts as taken then. None, and it can still be taken, when the game doesn't
    // know everything that is in it.
    std::vector<ItemInformation> Collect(SeasonPassEventData& season, const SeasonPassTierReward& reward) const;
    // Everything that he has reached, with equal things as one.
    std::vector<ItemInformation> CollectAll(SeasonPassEventData& season) const;
    // Players change seasons on different days, so that an offer may hold another pass than theirs.
    bool IsPassSoldIn(const std::string& purchasable, const SeasonPassEventData& season) const;

private:
    SeasonPassEventController& m_seasons;
    const GameIapService& m_purchases;
    PlayerProvider& m_playerProvider;
    const GeneralRewardHandler& m_rewardHandler;
};

// A hidden-object scene as a gift: it can be played again from then on, also when the season is over.
class HOGReplayableRewardHandlingStrategy : public IRewardHandlingStrategy {
public:
    bool CanHandleID(const std::string& itemId) const override { return FindSeason(itemId) != nullptr; }
    bool Handle(const ItemInformation& item, bool silent) override;

private:
    const SeasonPassEventData* FindSeason(const std::string& itemId) const;

    engine::Inject<SeasonPassEventController> m_seasons;
    engine::Inject<HiddenObject::HOGManager> m_hogManager;
};

}  // namespace Velmora
