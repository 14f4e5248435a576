#pragma once

#include "economy/player/player.h"
#include "economy/rewards/general_reward_handler.h"
#include "events/season/season_pass_event_controller.h"
#include "hidden_object/replay/hog_manager.h"
#include "store/purchase/game_iap_service.h"
#include "store/purchase/iap_settings_model.h"

namespace Velmora {

// Gives the player what a season holds for him: each gift once, and the pass when he has paid for it.
class SeasonPassRewards : public engine::Tracked {
public:
    // Sells the pass in mid-season, with something besides.
    static constexpr const char* k_midEventPurchasable = "kzr_sp_dravel_pass_bundle";

    SeasonPassRewards(SeasonPassEventController& seasons, GameIapService& purchases,
                      GlobalRemoteSettingsProvider& settings, GameDataModelProvider& models,
                      PlayerProvider& playerProvider, const GeneralRewardHandler& rewardHandler);

    // What he has got; the gift counts as taken then. None, and it can still be taken, when the game doesn't
    // know everything that is in it.
    std::vector<ItemInformation> Collect(SeasonPassEventData& season, const SeasonPassTierReward& reward) const;

private:
    void OnGranting(const GrantedPurchase& bought);
    std::string ThemeOfPass() const;

    SeasonPassEventController& m_seasons;
    GlobalRemoteSettingsProvider& m_settings;
    GameDataModelProvider& m_models;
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
