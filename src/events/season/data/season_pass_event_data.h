#pragma once

#include <functional>
#include <optional>
#include <set>

#include "core/persistence/clock/server_synced_time_service.h"
#include "economy/unlockables/unlockable_service.h"
#include "events/event_currency_service.h"
#include "events/live/texts/kzr_event_localisation_provider.h"
#include "events/season/data/season_pass_tier.h"
#include "events/season/season_pass_event.h"
#include "progression/prerequisites_service.h"

namespace Velmora {

// What every season asks.
class SeasonPassServices {
public:
    SeasonPassServices(GameDataModelProvider& models_, EventCurrencyService& currencies_,
                       const UnlockableService& unlockables_, const KZRPrerequisitesService& prerequisites_,
                       const ServerSyncedTimeService& clock_)
        : models(models_),
          currencies(currencies_),
          unlockables(unlockables_),
          prerequisites(prerequisites_),
          clock(clock_) {}

    GameDataModelProvider& models;
    EventCurrencyService& currencies;
    const UnlockableService& unlockables;
    const KZRPrerequisitesService& prerequisites;
    const ServerSyncedTimeService& clock;
};

// One season: what its files and the operators say of it, how far its course is, and what the player has reached. Refer
// to it with engine::Ref.
class SeasonPassEventData : public engine::Tracked {
public:
    using Reward = SeasonPassTierReward;

    // The id of the event, and the name of the folder with all that it brings.
    SeasonPassEventData(std::string id, std::string theme, const SeasonPassServices& services)
        : ID(std::move(id)), Theme(std::move(theme)), m_services(services) {}

    // Where a file of the season lies in the content.
    static std::string ConvertAssetPathToCASPath(const std::string& fileName, const std::string& theme) {
        return "EVENTS/SEASONPASS/" + theme + "/" + fileName;
    }
    std::string ConvertAssetPathToCASPath(const std::string& fileName) const {
        return ConvertAssetPathToCASPath(fileName, Theme);
    }
    std::string HOGPath() const { return ConvertAssetPathToCASPath("Hog"); }

    const std::string ID, Theme;
    SeasonPassEventState EventState = SeasonPassEventState::NotVisible;
    DateTime GlobalStartTime, GlobalEndTime = DateTime::k_max;
    int DurationInMinutes = 0;  // of the player's own season
    SeasonPassRawGMCData Terms;
    SeasonPassPopupViewConfig View;
    KZREventLocalisationProvider Localisations;  // its own words, by the keys of the game's texts
    SeasonPassRewardEvaluatorConfig UnlockRules;
    SeasonPassDependencyData BaseDependencies;
    std::vector<SeasonPassTier> Tiers;

    // The event looks at once how it stands, instead of with the next second.
    std::function<void()> RequestStateUpdate;

    // The tiers of the files, with the items that the operators give.
    void BuildTiers(const SeasonPassRawLocalData& local);

    // --- the player's record, made now if there is none
    SeasonPassEventProgress& SaveData() const;
    void RequestSave() const { m_services.models.RequestWriteProgressSaveDataToExternal("SeasonPassEventController"); }
    // His own once he has entered the season.
    DateTime EndTime() const;
    // Corrects what was decided while the clock was wrong, such as a season that was over too early.
    void BringBackFromTheFuture() const;
    TimeSpan TimeLeft() const { return m_services.clock.GetTimeUntil(EndTime()); }

    // --- tokens and tiers
    EventCurrencyHandler Tokens() const { return m_services.currencies.GetEventCurrencyHandler(ID); }
    // The last tier that so many tokens reach; 0 also before the first.
    int CalculateTierFromTokens(int tokens) const;
    int CurrentTier() const { return CalculateTierFromTokens(Tokens().Quantity()); }
    // The same again for the last one.
    int GetNextAvailableTier(int tierIndex) const;
    bool IsLastTier(int tierIndex) const { return !Tiers.empty() && tierIndex == Tiers.back().Index; }
    bool HasReachedLastTier() const { return IsLastTier(CurrentTier()); }
    // The player has reached a tier, and has not seen it in the popup.
    bool HasPendingTierUpgradeCeremony() const {
        return CalculateTierFromTokens(SaveData().LastSeenTokenQuantity) != CurrentTier();
    }

    // --- the pass
    static std::string PremiumPassUnlockableID(const std::string& theme) {
        return fmt::format("SeasonPass.{}.PremiumPass", theme);
    }
    std::string PremiumPassUnlockableID() const { return PremiumPassUnlockableID(Theme); }
    bool HasPurchasedPremiumPass() const { return m_services.unlockables.IsOwned(PremiumPassUnlockableID()); }

    // --- gifts
    // None for tiers that the season doesn't have.
    const Reward* TryGetTierReward(int tierIndex, TierRewardType type) const;
    const Reward* GetTierRewardFromID(const std::string& rewardId) const;
    bool IsCollected(const Reward& reward) const { return Collected(reward.TierType).contains(reward.ID()); }
    TierRewardState StateOf(const Reward& reward) const;
    bool CanCollect(const Reward& reward) const { return StateOf(reward) == TierRewardState::Unlocked; }
    // Only notes it; SeasonPassRewards gives what is in it.
    void MarkAsCollected(const Reward& reward) const { Collected(reward.TierType).insert(reward.ID()); }
    bool HasCollectedAllRewards() const;
    bool HasCollectableReward() const;

    // What all gifts of a row hold together. Boxes count as such, unless their contents are asked for.
    engine::OrderedMap<std::string, int> GetTotalEventRewards(TierRewardType type, bool includeGiftboxContents) const;
    // What the pass would have brought by now. Of a series only the latest counts.
    std::vector<Reward> GetAllUnclaimedPremiumPassRewards() const;

    // What the tiers from one up to, but without, another need, and what the season needs in any case.
    SeasonPassDependencyData GetContentDependencyData(int fromTier, int toTier) const;

    static constexpr const char* k_itemGiftBox = "GiftBox";
    // Names of what it needs on the device: before it can be built, and before it can be seen.
    static constexpr const char* k_baseNeed = "SeasonPassEventBase";
    static constexpr const char* k_contentNeed = "SeasonPassEventContent";

private:
    std::set<std::string>& Collected(TierRewardType type) const;
    bool IsTierPrerequisitesMet(const Reward& reward) const;

    const SeasonPassServices& m_services;
};

}  // namespace Velmora
