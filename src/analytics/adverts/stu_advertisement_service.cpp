/*
 * Decides whether a placement may be offered, fetches its advert and carries one showing from
 * request to reward. ShowAd stores the caller's callbacks in m_showing and hands over to
 * AdService; the provider's completion or AdService's failure event then finds them there, and
 * EndShowing clears them and tells the caller. Limits come from the remote settings, while views
 * and their times live in the current player's AdsDataModel. The provider's events are also passed
 * on as signals on the bus.
 */
#include "analytics/adverts/stu_advertisement_service.h"

#include <algorithm>
#include <ranges>

#include "analytics/signals/advert_signals.h"
#include "core/popups/top_popups.h"
#include "core/utils/log_utils.h"
#include "core/utils/weighted_random_item_provider.h"
#include "engine/base/storage/joint_write.h"
#include "progression/general_game_settings_model.h"
#include "ui/popups/generic_popup.h"

namespace Velmora {

namespace {

// This name is the key to the settings, the unlock conditions, the saved counts and the network
// alike, so renaming an enum value cuts a placement off from all of them.
std::string NameOf(AdPlacements placement) { return std::string(engine::EnumName(placement)); }

std::optional<ItemInformation> DrawReward(const PlacementConfiguration& placement) {
    WeightedRandomItemProvider<ItemInformation> rewards;
    for (const auto& reward : placement.Rewards) rewards.AddItem(reward.Item, reward.Chance);
    if (rewards.IsEmpty()) return std::nullopt;
    RandomNumberProvider random;
    return rewards.GetRandomItem(random);
}

}  // namespace

STUAdvertisementService::STUAdvertisementService(AdService& ads, IAdProvider& provider,
                                                 GlobalRemoteSettingsProvider& settings,
                                                 GameDataModelProvider& gameData, const ServerSyncedTimeService& time,
                                                 const KZRPrerequisitesService& prerequisites, AudioDispatcher& audio,
                                                 engine::SignalBus& signals)
    : m_adService(ads),
      m_settings(settings),
      m_gameData(gameData),
      m_time(time),
      m_prerequisites(prerequisites),
      m_audio(audio),
      m_signals(signals) {
    provider.OnAvailable.Add(this, [this](const std::string& placement) { OnRequestAnswered(placement, true); });
    provider.OnUnavailable.Add(this, [this](const std::string& placement) { OnRequestAnswered(placement, false); });
    // The sound goes off only when the advert is really on screen, not in ShowAd, since up to 20
    // seconds of waiting may lie between.
    provider.OnShow.Add(this, [this](const std::string& placement) {
        m_signals.Fire(AdShownSignal{{placement}});
        m_audio.MuteGameAudio();
    });
    provider.OnClick.Add(this, [this](const std::string& placement) { m_signals.Fire(AdClickedSignal{{placement}}); });
    provider.OnCompletion.Add(this, &STUAdvertisementService::OnCompletion);
    ads.OnShowFailure.Add(this, &STUAdvertisementService::OnShowFailure);
}

// --- what is open

bool STUAdvertisementService::IsEnabled() const {
    const auto settings = m_settings.TryGetDataModelCopy<AdvertisementSettingsModel>();
    return settings && settings->IsAdvertisementEnabled;
}

// Gives nothing both when adverts are off and when the placement is unknown, so callers needn't
// ask IsEnabled first.
std::optional<PlacementConfiguration> STUAdvertisementService::Configuration(const std::string& placement) const {
    const auto settings = m_settings.TryGetDataModelCopy<AdvertisementSettingsModel>();
    if (!settings || !settings->IsAdvertisementEnabled) return std::nullopt;
    for (const PlacementConfiguration& known : std::views::reverse(settings->Placements)) {
        if (known.PlacementId == placement) return known;
    }
    return std::nullopt;
}

// A placement that is closed to the player causes no request. If only the advert is missing, it is
// fetched and the answer is still false; OnAdArrived tells when asking again is worthwhile.
bool STUAdvertisementService::CanOffer(AdPlacements placement) {
    if (!IsAdEnabled(placement) || !HasComeFarEnough(NameOf(placement))) return false;
    if (IsAdAvailable(placement)) return true;
    RequestAd(placement);
    return false;
}

bool STUAdvertisementService::HasComeFarEnough(const std::string& placement) const {
    const auto settings = m_settings.TryGetDataModelCopy<GeneralGameSettingsModel>();
    if (!settings) return false;
    const auto* conditions = settings->AdUnlockPrerequisites.Find(placement);
    // A placement without conditions is open from the start, whereas missing settings, above, keep
    // it closed.
    return !conditions || m_prerequisites.AreAllPrerequisitesMet(*conditions);
}

bool STUAdvertisementService::IsAdEnabled(AdPlacements placement) const {
    const auto configuration = Configuration(NameOf(placement));
    return configuration && configuration->Enabled && !IsPlacementInCooldown(*configuration) &&
           !IsPlacementDailyLimitExceeded(*configuration);
}

bool STUAdvertisementService::IsAdAvailable(AdPlacements placement) const {
    return IsEnabled() && m_adService.IsAvailable(NameOf(placement));
}

bool STUAdvertisementService::IsPlacementInCooldown(const PlacementConfiguration& placement) const {
    const DateTime* last = Model().lastPlacementTime.Find(placement.PlacementId);
    if (!last || placement.AdCooldownInSeconds < 0) return false;
    // A view that lies ahead was counted before the clock was set back; it says nothing about the time since.
    const TimeSpan since = m_time.UtcNow() - *last;
    // With a cooldown of 300 seconds, a view 299 seconds ago still blocks the placement and one
    // 300 seconds ago no longer does.
    return since >= TimeSpan::zero() && since < std::chrono::seconds(placement.AdCooldownInSeconds);
}

bool STUAdvertisementService::IsPlacementDailyLimitExceeded(const PlacementConfiguration& placement) const {
    // A limit of 0 closes the placement for good, as 0 views already reach it; with a limit of 3
    // the third view of the day closes it.
    return placement.DailyLimit >= 0 && ViewsToday(placement.PlacementId) >= placement.DailyLimit;
}

int STUAdvertisementService::ViewsToday(const std::string& placement) const {
    const DateTime* last = Model().lastPlacementTime.Find(placement);
    const int* views = Model().placementsToday.Find(placement);
    // The stored count is not reset at midnight. It just stops counting once the last view bears
    // another UTC date, so the day changes at the same moment for players everywhere.
    return last && views && last->Date() == m_time.UtcNow().Date() ? *views : 0;
}

// --- fetching

void STUAdvertisementService::RequestAd(AdPlacements placement, std::function<void(bool isThere)> onStatus) {
    const std::string name = NameOf(placement);
    if (!IsEnabled() || m_adService.IsAvailable(name)) {
        // The callback hears true when the advert is already there and false when adverts are off,
        // in both cases before RequestAd returns.
        if (onStatus) onStatus(IsEnabled());
        return;
    }
    // Who only wants it to be there doesn't take the answer from somebody who waits for it.
    if (onStatus || !m_requests.contains(name)) m_requests[name] = std::move(onStatus);
    m_adService.RequestAd(name);
}

void STUAdvertisementService::OnRequestAnswered(const std::string& placement, bool isThere) {
    if (isThere) m_signals.Fire(AdAvailableSignal{{placement}});
    else m_signals.Fire(AdUnavailableSignal{{placement}});
    // There may be no entry: a request that AdService makes for TryRequestAndShow isn't noted
    // here. The entry is erased before its callback runs, so the callback may ask for the same
    // placement again.
    const auto request = m_requests.find(placement);
    std::function<void(bool)> onStatus;
    if (request != m_requests.end()) {
        onStatus = std::move(request->second);
        m_requests.erase(request);
    }
    if (onStatus) onStatus(isThere);
    if (isThere) OnAdArrived.Raise();
}

// --- watching

void STUAdvertisementService::ShowRewardedAd(AdPlacements placement, Reward onReward, End onEnd) {
    const auto configuration = Configuration(NameOf(placement));
    // The reward is drawn before the advert starts and kept in the callback, so settings that
    // change meanwhile can't alter it, and nobody watches an advert that has nothing to give.
    const auto reward = configuration ? DrawReward(*configuration) : std::nullopt;
    if (!reward) {
        LogUtils::ErrorLog("Reward for " + NameOf(placement) + " ad is not configured");
        return onEnd(false);
    }
    ShowAd(
        placement, [onReward = std::move(onReward), reward = *reward] { onReward(reward); }, std::move(onEnd));
}

void STUAdvertisementService::ShowAd(AdPlacements placement, std::function<void()> onWatched, End onEnd) {
    const std::string name = NameOf(placement);
    // A second call during a showing is turned down at once and leaves the first one's callbacks
    // untouched.
    if (m_showing || !IsEnabled()) return onEnd(false);
    // Must be set before AdService is called, because events that arrive within that call look for
    // their placement here.
    m_showing = Showing{name, std::move(onWatched), std::move(onEnd)};
    const AdFailure refusal = m_adService.TryRequestAndShow(name);
    // Without EnableDebug the refusal reads Unknown, which still differs from None, so the caller
    // gets his answer either way.
    if (refusal != AdFailure::None) OnShowFailure(name, refusal);
}

// A network may report the same end twice.
void STUAdvertisementService::OnCompletion(const std::string& placement, bool wasWatched) {
    if (!m_showing || m_showing->placement != placement) return;
    if (wasWatched) {
        const engine::JointWrite together;
        // Counted before the reward is handed out, so that code run by onWatched already finds
        // this view in the daily limit and the cooldown. The save is asked for last, when both are
        // in the model.
        CountView(placement);
        m_showing->onWatched();
        m_gameData.RequestWriteProgressSaveDataToExternal("Ad Service");
        m_signals.Fire(AdSeenSignal{{placement}});
    }
    EndShowing(wasWatched);
}

void STUAdvertisementService::CountView(const std::string& placement) {
    // Has to be worked out before the time below is written. After 4 views yesterday ViewsToday
    // gives 0 and 1 is stored; with today's time already in place it would give 4, and 5 would be
    // stored.
    const int views = ViewsToday(placement) + 1;
    Model().placementsToday[placement] = views;
    Model().lastPlacementTime[placement] = m_time.UtcNow();
}

void STUAdvertisementService::OnShowFailure(const std::string& placement, AdFailure failure) {
    // AdService also reports failures of placements that nobody is waiting for here; those bring
    // no message.
    if (!m_showing || m_showing->placement != placement) return;
    LogUtils::WarningLog(fmt::format("No advert for {}: {}", placement, engine::EnumName(failure)));
    EndShowing(false);
    // Who closes one himself knows why he gets nothing.
    if (PopupManager* popups = TopPopups())
        popups->Push<GenericPopup>(
            [](GenericPopup& popup) { popup.Populate("T[NO_POSTER]", "I[NO_POSTER]", "B[OK]"); });
}

void STUAdvertisementService::EndShowing(bool wasWatched) {
    m_audio.UnmuteGameAudio();
    // The callback is moved out and m_showing emptied before it is called, so that it may start
    // another ShowAd without meeting the check for a running one.
    const End onEnd = std::move(m_showing->onEnd);
    m_showing.reset();
    onEnd(wasWatched);
}

}  // namespace Velmora
