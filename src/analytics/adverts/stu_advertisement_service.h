/*
 * Declares the service that the game's screens talk to about adverts. A screen asks CanOffer and
 * then calls ShowAd or ShowRewardedAd; the outcome comes back through callbacks, which can run
 * before the call returns. Between request and outcome the state lies in m_showing for the advert
 * being watched and in m_requests for those being fetched. The services are held by reference and
 * not owned, so they have to outlive this object.
 */
#pragma once

#include <optional>
#include <string>

#include "analytics/advertisement_service.h"
#include "analytics/adverts/ad_service.h"
#include "analytics/adverts/advertisement_settings_model.h"
#include "analytics/analytics_models.h"
#include "core/audio/audio_dispatcher.h"
#include "core/persistence/clock/server_synced_time_service.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "engine/base/signal_bus.h"
#include "progression/prerequisites_service.h"

namespace Velmora {

// The game's side of the adverts: decides where the player is offered one and how often, silences the game meanwhile,
// and sees to it that he gets his reward once, and only when he has watched.
class STUAdvertisementService final : public IAdvertisementService, public engine::Tracked {
public:
    STUAdvertisementService(AdService& ads, IAdProvider& provider, GlobalRemoteSettingsProvider& settings,
                            GameDataModelProvider& gameData, const ServerSyncedTimeService& time,
                            const KZRPrerequisitesService& prerequisites, AudioDispatcher& audio,
                            engine::SignalBus& signals);

    bool IsEnabled() const;
    // Not a mere question: it may start a request, which is why it isn't const.
    bool CanOffer(AdPlacements placement) override;
    bool IsAdEnabled(AdPlacements placement) const override;
    bool IsAdAvailable(AdPlacements placement) const override;
    void RequestAd(AdPlacements placement, std::function<void(bool isThere)> onStatus = {}) override;
    // Both callbacks are called without a check and must not be empty. onWatched runs first and
    // only after a full view; onEnd follows with true, or comes alone with false after a refusal,
    // a failure or an early close.
    void ShowAd(AdPlacements placement, std::function<void()> onWatched, End onEnd) override;
    // Without a configured reward nothing is shown and onEnd gets false.
    void ShowRewardedAd(AdPlacements placement, Reward onReward, End onEnd) override;

private:
    // The advert that the player has asked for. There is one at a time.
    struct Showing {
        std::string placement;
        std::function<void()> onWatched;
        End onEnd;
    };

    std::optional<PlacementConfiguration> Configuration(const std::string& placement) const;
    bool IsPlacementInCooldown(const PlacementConfiguration& placement) const;
    bool IsPlacementDailyLimitExceeded(const PlacementConfiguration& placement) const;
    int ViewsToday(const std::string& placement) const;
    bool HasComeFarEnough(const std::string& placement) const;
    // Looked up at each use and not kept, so that counts go to whoever is the current player after
    // a change.
    AdsDataModel& Model() const { return m_gameData.GetOrRegisterForCurrentPlayer<AdsDataModel>(); }
    void CountView(const std::string& placement);

    void OnRequestAnswered(const std::string& placement, bool isThere);
    void OnCompletion(const std::string& placement, bool wasWatched);
    void OnShowFailure(const std::string& placement, AdFailure failure);
    void EndShowing(bool wasWatched);

    AdService& m_adService;
    GlobalRemoteSettingsProvider& m_settings;
    GameDataModelProvider& m_gameData;
    const ServerSyncedTimeService& m_time;
    const KZRPrerequisitesService& m_prerequisites;
    AudioDispatcher& m_audio;
    engine::SignalBus& m_signals;
    // By placement name. The callback may be empty when nobody waits for the answer.
    engine::OrderedMap<std::string, std::function<void(bool)>> m_requests;
    // Filled by ShowAd and emptied by EndShowing; while it is empty, reports of an end or a
    // failure are ignored.
    std::optional<Showing> m_showing;
};

}  // namespace Velmora
