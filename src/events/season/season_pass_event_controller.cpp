#include "events/season/season_pass_event_controller.h"

#include <algorithm>

#include "analytics/signals/event_signals.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

constexpr const char* k_localData = "EventData.json";

}  // namespace

SeasonPassEventController::SeasonPassEventController(KZREventService& events, EventNotifier& eventNotifier,
                                                     const SeasonPassServices& services,
                                                     SeasonPassIntroducer& introducer, IWorldContent& content,
                                                     ContentEngineService& catalogue, const TaskProgressListener& tasks,
                                                     engine::SignalBus& signalBus)
    : KZREventController(events, eventNotifier),
      m_events(events),
      m_services(services),
      m_introducer(introducer),
      m_content(content),
      m_catalogue(catalogue),
      m_tasks(tasks),
      m_signalBus(signalBus) {
    // Another save has other seasons behind it.
    events.AddReadyListener(this, [this] { m_seasons.clear(); });
    Begin();
}

// --- which seasons there are

std::vector<SeasonPassEventData*> SeasonPassEventController::GetEvents() const {
    std::vector<SeasonPassEventData*> seasons;
    for (const auto& season : m_seasons) seasons.push_back(season.get());
    return seasons;
}

SeasonPassEventData* SeasonPassEventController::FindEventWithState(const std::set<SeasonPassEventState>& states) const {
    const auto found =
        std::ranges::find_if(m_seasons, [&](const auto& season) { return states.contains(season->EventState); });
    return found == m_seasons.end() ? nullptr : found->get();
}

SeasonPassEventData* SeasonPassEventController::TryGetEventData(const std::string& eventId) const {
    const auto found = std::ranges::find_if(m_seasons, [&](const auto& season) { return season->ID == eventId; });
    return found == m_seasons.end() ? nullptr : found->get();
}

SeasonPassEventData* SeasonPassEventController::FindSeason(const std::string& theme) const {
    const auto found = std::ranges::find_if(m_seasons, [&](const auto& season) { return season->Theme == theme; });
    return found == m_seasons.end() ? nullptr : found->get();
}

bool SeasonPassEventController::HasEvent(const std::string& instanceID) const { return FindSeason(instanceID); }

bool SeasonPassEventController::IsTierRewardCollected(const std::string& instanceID, int tierIndex,
                                                      bool isFreeReward) const {
    const SeasonPassEventData* season = FindSeason(instanceID);
    const auto* reward =
        season ? season->TryGetTierReward(tierIndex, isFreeReward ? TierRewardType::Free : TierRewardType::Premium)
               : nullptr;
    return reward && season->IsCollected(*reward);
}

void SeasonPassEventController::Refresh() {
    if (!IsInitialized()) return;
    ParseAllEventData();
    m_events.UpdateEvents();
}

// --- building them

void SeasonPassEventController::ParseAllEventData() {
    ParseArchivedEvents();
    KZREventController::ParseAllEventData();
}

// What the player has won there stays his. A season that was only dropped may come back, and is built then.
void SeasonPassEventController::ParseArchivedEvents() {
    const auto* progress = m_services.models.TryGetForCurrentPlayer<SeasonPassProgressModel>();
    if (!progress) return;
    for (const auto& [id, saved] : progress->Events) {
        const bool wasDropped = saved.HasBeenActivated && !m_events.GetEventById(id);
        if ((!saved.IsArchived && !wasDropped) || TryGetEventData(id)) continue;
        auto season = std::make_shared<SeasonPassEventData>(id, saved.Theme, m_services);
        // Its files may have left the game with it.
        if (!m_content.Exists(season->ConvertAssetPathToCASPath(k_localData))) continue;
        if (!ReadFiles(*season)) continue;
        if (m_events.GetEventById(id) && season->BringBackFromTheFuture()) continue;
        m_introducer.IntroduceScenes(*season);
        if (!saved.IsArchived) continue;
        season->EventState = SeasonPassEventState::Archived;
        m_seasons.push_back(std::move(season));
    }
}

bool SeasonPassEventController::IsOnDevice(const char* need, const std::string& what) const {
    return Content::IsThereOrFetched(m_gate.Find(), fmt::format("{}_{}", need, what));
}

void SeasonPassEventController::ParseEventData(SeasonPassEvent& event) {
    if (event.EventDelegate()) return;
    if (TryGetEventData(event.Id())) return event.SetEventDelegate(this);
    const auto* proxy = event.GetComponentProxyByType<SeasonPassEventComponentProxy>();
    const std::string theme = proxy ? proxy->Theme() : std::string();
    if (theme.empty()) return LogUtils::ErrorLog(fmt::format("The season {} doesn't say its theme", event.Id()));
    // What is still on its way is asked for again when the player comes home.
    if (!IsOnDevice(SeasonPassEventData::k_baseNeed, theme)) return;
    auto season = std::make_shared<SeasonPassEventData>(event.Id(), theme, m_services);
    const std::string localData = season->ConvertAssetPathToCASPath(k_localData);
    if (!m_content.Exists(localData)) return LogUtils::ErrorLog(localData + " is missing from the content");
    const auto duration = proxy->DurationInMinutes();
    auto terms = proxy->GetData();
    if (!duration || !terms) return;
    season->DurationInMinutes = *duration;
    season->Terms = std::move(*terms);
    season->GlobalStartTime = event.StartTime();
    season->GlobalEndTime = event.EndTime();
    if (!ReadFiles(*season)) return;
    season->RequestStateUpdate = [this] { m_events.UpdateEvents(); };
    season->BringBackFromTheFuture();
    m_introducer.Introduce(*season);
    m_seasons.push_back(std::move(season));
    event.SetEventDelegate(this);
}

// A season without tiers would count as one in which everything is collected.
bool SeasonPassEventController::ReadFiles(SeasonPassEventData& season) const {
    const auto read = [&](auto& file, const char* name) {
        const std::string path = season.ConvertAssetPathToCASPath(name);
        if (!m_content.Exists(path)) return;
        if (auto read = m_content.LoadRecord<std::remove_reference_t<decltype(file)>>(path)) file = std::move(*read);
    };
    read(season.View, "EventViewConfig.json");
    read(season.UnlockRules, "TierUnlockConfiguration.json");
    SeasonPassRawLocalData local;
    read(local, k_localData);
    season.BuildTiers(local);
    if (season.Tiers.empty()) LogUtils::ErrorLog(season.ConvertAssetPathToCASPath(k_localData) + " has no tiers");
    return !season.Tiers.empty();
}

// It stands still until it comes back. What the player has open of it stays usable.
void SeasonPassEventController::OnEventDropped(const std::string& eventId) {
    SeasonPassEventData* season = TryGetEventData(eventId);
    if (!season || season->EventState == SeasonPassEventState::Archived) return;
    season->EventState = SeasonPassEventState::NotVisible;
    StateChangedEvent.Raise(*season);
}

// --- their course

bool SeasonPassEventController::HasWonAndDone(int level, const std::string& task) const {
    const auto* levels = m_services.models.TryGetForCurrentPlayer<MatchThreeLevelsProgressModel>();
    if (!levels || levels->CurrentLevelIndex <= level) return false;
    return task.empty() || m_tasks.GetCompletedTasks().contains(task);
}

bool SeasonPassEventController::HasLoaded(const std::string& eventId) {
    const SeasonPassEventData* season = TryGetEventData(eventId);
    return season && IsOnDevice(SeasonPassEventData::k_contentNeed, eventId);
}

bool SeasonPassEventController::CanEnterLocked(const std::string& eventId) {
    const SeasonPassEventData* season = TryGetEventData(eventId);
    return season && HasWonAndDone(season->Terms.MinimumVisibilityLevel, season->Terms.MinimumVisiblityTask);
}

bool SeasonPassEventController::CanBecomeLockedPending(const std::string& eventId) {
    const SeasonPassEventData* season = TryGetEventData(eventId);
    return season && HasWonAndDone(season->Terms.MinimumParticipationLevel, season->Terms.MinimumParticipationTask);
}

bool SeasonPassEventController::CanBecomeActive(const std::string& eventId) {
    const SeasonPassEventData* season = TryGetEventData(eventId);
    return season && CanBecomeLockedPending(eventId) &&
           (season->View.StartPopupIntroTask.empty() || season->SaveData().HasSeenSeasonStartPopup);
}

bool SeasonPassEventController::CanComplete(const std::string& eventId) {
    const SeasonPassEventData* season = TryGetEventData(eventId);
    return season && season->HasCollectedAllRewards();
}

bool SeasonPassEventController::CanArchive(const std::string& eventId) {
    const SeasonPassEventData* season = TryGetEventData(eventId);
    return season && season->SaveData().CanTerminate;
}

bool SeasonPassEventController::HasStarted(const std::string& eventId) {
    const SeasonPassEventData* season = TryGetEventData(eventId);
    return season && m_services.clock.UtcNow() >= season->GlobalStartTime;
}

bool SeasonPassEventController::HasEnded(const std::string& eventId) {
    const SeasonPassEventData* season = TryGetEventData(eventId);
    return season && (season->SaveData().IsArchived || m_services.clock.UtcNow() >= season->EndTime());
}

void SeasonPassEventController::OnStateChanged(const std::string& eventId, SeasonPassEventState state) {
    SeasonPassEventData* season = TryGetEventData(eventId);
    if (!season || season->EventState == SeasonPassEventState::Archived) return;
    season->EventState = state;
    if (state == SeasonPassEventState::Active) MarkAsSeenActive(*season);
    // Nobody needs to say goodbye to a season that he has never entered.
    if (state == SeasonPassEventState::Ended && !season->SaveData().HasBeenActivated)
        season->SaveData().CanTerminate = true;
    if (state == SeasonPassEventState::Archived) Archive(*season);
    StateChangedEvent.Raise(*season);
    UpdateAnalyticsUserProperties();
}

void SeasonPassEventController::MarkAsSeenActive(SeasonPassEventData& season) {
    SeasonPassEventProgress& progress = season.SaveData();
    if (std::exchange(progress.HasBeenActivated, true)) return;
    progress.IndividualStartTime = m_services.clock.UtcNow();
    progress.IndividualEndTime = progress.IndividualStartTime + std::chrono::minutes(season.DurationInMinutes);
    m_introducer.UnlockScenes(season);
    season.RequestSave();
    m_catalogue.EnterEvent(season.ID);
}

void SeasonPassEventController::Archive(SeasonPassEventData& season) {
    season.SaveData().IsArchived = true;
    for (SeasonPassTier& tier : season.Tiers) {
        tier.FreeReward.ItemRewards.clear();
        tier.PremiumReward.ItemRewards.clear();
    }
    m_introducer.TakeLeave(season);
    season.RequestSave();
}

void SeasonPassEventController::UpdateAnalyticsUserProperties() const {
    const SeasonPassEventData* season = GetActiveEvent();
    if (season)
        m_signalBus.Fire(SeasonPassEventAnalyticSignal{season->HasPurchasedPremiumPass(), season->CurrentTier()});
}

}  // namespace Velmora
