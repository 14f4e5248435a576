/*
 * Holds the seasons the player can see, is in or has finished, and answers the questions that move
 * each event through its states. Parsing first rebuilds seasons from the save, then builds those
 * of the catalogue, and finally picks the current one, whose levels are introduced and whose texts
 * come first. State changes come back through OnStateChanged, which writes progress, picks the
 * current season anew and tells the listeners. Seasons entered by the player whose event has left
 * the catalogue are moved on from here instead.
 */
#include "events/season/season_pass_event_controller.h"

#include <algorithm>

#include "analytics/signals/event_signals.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/utils/log_utils.h"
#include "services/localisation/event_texts.h"

namespace Velmora {

namespace {

constexpr const char* k_localData = "EventData.json";

// Among the seasons that the player is in, lower comes first: the one that he has entered last, but not one that he has
// entered while the clock was ahead.
std::pair<int, std::int64_t> TurnOfEntered(const PersonalPeriod& period) {
    // The ticks are negated so that a later start sorts first: starts at 300 and 500 give -300 and
    // -500, and -500 is lower. A moved start gives 0, which comes after all of these.
    return {0, period.MovedStartTime ? 0 : -period.IndividualStartTime.Ticks()};
}

}  // namespace

SeasonPassEventController::SeasonPassEventController(KZREventService& events, EventNotifier& eventNotifier,
                                                     const SeasonPassServices& services,
                                                     SeasonPassIntroducer& introducer, IWorldContent& content,
                                                     ContentEngineService& catalogue, const TaskProgressListener& tasks,
                                                     engine::SignalBus& signalBus, Content::ContentPackManager& packs)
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
    events.UpdatedEvent().Add(this, &SeasonPassEventController::OnEventsUpdated);
    // Only notes the change; the parsing waits for the next update of the events, so several packs
    // in a row cost one pass.
    packs.OnPackChanged.Add(this, [this](auto&&...) { m_hasContentChanged = true; });
    // The text source may be asked after the controller is gone, so it holds a Ref and then
    // answers with an empty text.
    Core::Localisation::EventTexts::SetSource([self = engine::Ref(this)](const std::string& key, bool isInTables) {
        return self ? self->FindText(key, isInTables) : std::string();
    });
    // Comes last, when the listeners and the text source are in place.
    Begin();
}

// --- which seasons there are

std::vector<SeasonPassEventData*> SeasonPassEventController::GetEvents() const {
    // A list of its own, so that a caller can go through it while m_seasons changes. The pointers
    // don't own the seasons.
    std::vector<SeasonPassEventData*> seasons;
    for (const auto& season : m_seasons) seasons.push_back(season.get());
    return seasons;
}

// Lower comes first: 0 is entered, 1 could be played, 2 is shown but closed, 3 isn't shown yet.
// The start time decides only within a rank, so {1, 900} comes before {2, 100}.
std::pair<int, std::int64_t> SeasonPassEventController::TurnOf(const SeasonPassEventData& season) {
    const SeasonPassEventProgress& progress = season.SaveData();
    if (progress.HasBeenActivated) return TurnOfEntered(progress);
    const bool isShown = HasStarted(season.ID) && CanEnterLocked(season.ID);
    return {!isShown ? 3 : CanBecomeLockedPending(season.ID) ? 1 : 2, season.GlobalStartTime.Ticks()};
}

// True when the save knows a season that the player is in and that would come before this one, but
// whose theme isn't on the device yet, so that it couldn't be built.
bool SeasonPassEventController::IsEarlierOneAwaited(const SeasonPassEventData& season) {
    const DateTime now = m_services.clock.UtcNow();
    const auto turn = TurnOf(season);
    const auto& saved = m_services.models.GetOrRegisterForCurrentPlayer<SeasonPassProgressModel>().Events;
    return std::ranges::any_of(saved, [&](const auto& entry) {
        const auto& [id, progress] = entry;
        // A copy of the period alone, so that HeedClock works on it and leaves the save as it is.
        PersonalPeriod period = progress;
        period.HeedClock(now);
        return progress.HasBeenActivated && !progress.IsArchived && !period.HasRunOut && !TryGetEventData(id) &&
               m_events.GetEventById(id) && TurnOfEntered(period) < turn &&
               !IsOnDevice(SeasonPassEventData::k_baseNeed, progress.Theme);
    });
}

// An entered season stays a candidate after its end, until it is archived; one never entered needs
// an event in the catalogue and time left.
void SeasonPassEventController::ChooseCurrent() {
    SeasonPassEventData* first = nullptr;
    for (const auto& season : m_seasons) {
        const SeasonPassEventProgress& progress = season->SaveData();
        const bool canEnter = m_events.GetEventById(season->ID) && !HasEnded(season->ID);
        if (progress.IsArchived || (!progress.HasBeenActivated && !canEnter)) continue;
        if (!first || TurnOf(*season) < TurnOf(*first)) first = season.get();
    }
    // Better no season for a while than a later one that would have to give way as soon as the
    // earlier one's files arrive.
    if (first && IsEarlierOneAwaited(*first)) first = nullptr;
    if (first == m_current.Get()) return;
    // The old season's levels go before the new one's come, and m_current already points to the
    // new season when these are introduced.
    if (m_current) m_introducer.TakeLeaveOfLevels();
    m_current = first;
    if (first) m_introducer.IntroduceLevels(*first);
}

SeasonPassEventData* SeasonPassEventController::TryGetEventData(const std::string& eventId) const {
    const auto found = std::ranges::find_if(m_seasons, [&](const auto& season) { return season->ID == eventId; });
    return found == m_seasons.end() ? nullptr : found->get();
}

// If two seasons share a theme, the one that was added first is found.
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
    // An unknown theme or a tier without such a reward counts as not collected.
    return reward && season->IsCollected(*reward);
}

void SeasonPassEventController::Refresh() {
    if (!IsInitialized()) return;
    // Parsing comes first, so that new seasons have their delegate when the events are asked for
    // their states.
    ParseAllEventData();
    m_events.UpdateEvents();
}

// --- building them

void SeasonPassEventController::ParseAllEventData() {
    // The saved ones go first: ParseEventData finds an archived season that is still in the
    // catalogue already built, and only attaches the delegate to its event.
    ParseSavedEvents();
    KZREventController::ParseAllEventData();
    ChooseCurrent();
}

// What the player has won there stays his, and who is in a season stays in it when the catalogue drops it.
void SeasonPassEventController::ParseSavedEvents() {
    const auto* progress = m_services.models.TryGetForCurrentPlayer<SeasonPassProgressModel>();
    if (!progress) return;
    for (const auto& [id, saved] : progress->Events) {
        if (!saved.HasBeenActivated || TryGetEventData(id)) continue;
        // A season still in the catalogue is left to ParseEventData, which has fresher terms.
        // Archived ones are built here either way.
        if (!saved.IsArchived && m_events.GetEventById(id)) continue;
        if (!saved.IsArchived && !IsOnDevice(SeasonPassEventData::k_baseNeed, saved.Theme)) continue;
        auto season = MakeSeason(id, saved.Theme);
        // Its files may have left the game with it.
        if (!m_content.Exists(season->ConvertAssetPathToCASPath(k_localData))) continue;
        // The terms and texts are the copies that MarkAsSeenActive has put into the save, as there
        // may be no event left to read them from.
        if (!saved.RawGMCData.empty())
            season->Terms =
                SeasonPassRawGMCData::FromText(saved.RawGMCData, "the season " + id).value_or(SeasonPassRawGMCData());
        season->Localisations.Init(saved.Localisations);
        if (!ReadFiles(*season)) continue;
        if (saved.IsArchived) {
            season->EventState = SeasonPassEventState::Archived;
            // Of a finished season only the scenes are introduced, while one still under way gets
            // the full introduction.
            m_introducer.IntroduceScenes(*season);
        } else {
            m_introducer.Introduce(*season);
        }
        m_seasons.push_back(std::move(season));
    }
}

bool SeasonPassEventController::IsOnDevice(const char* need, const std::string& what) const {
    // The key is the need and its subject joined by an underscore, so the subject must be the
    // theme for k_baseNeed and the event id for k_contentNeed.
    return Content::IsThereOrFetched(m_gate.Find(), fmt::format("{}_{}", need, what));
}

void SeasonPassEventController::ParseEventData(SeasonPassEvent& event) {
    // A delegate marks an event as done. Each early return below that sets none leaves the event
    // to be tried again at the next parsing.
    if (event.EventDelegate()) return;
    if (TryGetEventData(event.Id())) return event.SetEventDelegate(this);
    const auto* proxy = event.GetComponentProxyByType<SeasonPassEventComponentProxy>();
    const std::string theme = proxy ? proxy->Theme() : std::string();
    if (theme.empty()) return LogUtils::ErrorLog(fmt::format("The season {} doesn't say its theme", event.Id()));
    // What is still on its way is asked for again when the player comes home.
    if (!IsOnDevice(SeasonPassEventData::k_baseNeed, theme)) return;
    auto season = MakeSeason(event.Id(), theme);
    const std::string localData = season->ConvertAssetPathToCASPath(k_localData);
    if (!m_content.Exists(localData)) return LogUtils::ErrorLog(localData + " is missing from the content");
    const auto duration = proxy->DurationInMinutes();
    auto terms = proxy->GetData();
    if (!duration || !terms) return;
    season->DurationInMinutes = *duration;
    season->Terms = std::move(*terms);
    season->GlobalStartTime = event.StartTime();
    season->GlobalEndTime = event.EndTime();
    season->Localisations.Init(event.LocaleTexts());
    if (!ReadFiles(*season)) return;
    // Introduced, kept and only then given to the event, so that the delegate's answers find the
    // season by its id.
    m_introducer.Introduce(*season);
    m_seasons.push_back(std::move(season));
    event.SetEventDelegate(this);
}

std::shared_ptr<SeasonPassEventData> SeasonPassEventController::MakeSeason(const std::string& id,
                                                                           const std::string& theme) {
    auto season = std::make_shared<SeasonPassEventData>(id, theme, m_services);
    // Lets a season have the conditions of its state asked again without knowing the event
    // service.
    season->RequestStateUpdate = [this] { m_events.UpdateEvents(); };
    return season;
}

// A season without tiers would count as one in which everything is collected.
bool SeasonPassEventController::ReadFiles(SeasonPassEventData& season) const {
    // A file that is missing or can't be read leaves the defaults in place. For the local data
    // this ends in a season without tiers, which is refused below.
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

// Who is in it goes on; for all others it stands still until it comes back.
void SeasonPassEventController::OnEventDropped(const std::string& eventId) {
    SeasonPassEventData* season = TryGetEventData(eventId);
    if (!season || season->SaveData().HasBeenActivated || season->SaveData().IsArchived) return;
    // Set directly, as no event is left to walk it back and OnStateChanged has nothing to write
    // for a season never entered.
    season->EventState = SeasonPassEventState::NotVisible;
    ChooseCurrent();
    StateChangedEvent.Raise(*season);
}

void SeasonPassEventController::OnEventsUpdated() {
    if (!IsInitialized()) return;
    // A season may have waited for its pictures.
    if (std::exchange(m_hasContentChanged, false)) ParseAllEventData();
    // Goes through a copy of the list, because a state change calls listeners, and they may cause
    // another parsing.
    for (SeasonPassEventData* season : GetEvents()) {
        if (season->SaveData().HasBeenActivated && !m_events.GetEventById(season->ID)) GoOnWithoutCatalogue(*season);
    }
}

// Without an event nobody takes it through its course. Who has entered it has only the end of that before him.
void SeasonPassEventController::GoOnWithoutCatalogue(SeasonPassEventData& season) {
    using enum SeasonPassEventState;
    // After a start the season waits in NotVisible until its content is there, as it would with an
    // event.
    if (season.EventState == NotVisible && !HasLoaded(season.ID)) return;
    const bool isOver = HasEnded(season.ID) || CanComplete(season.ID);
    // Worked out afresh each time, so states can be skipped: a season that is over goes straight
    // from Active to Archived if CanTerminate is set, and otherwise rests in Ended. If it is no
    // longer over, it returns to Active.
    const SeasonPassEventState due = !isOver ? Active : CanArchive(season.ID) ? Archived : Ended;
    if (due != season.EventState) OnStateChanged(season.ID, due);
}

// --- its words

// Those of a season that is over fill gaps only: the next one may call the same things by other names.
std::string SeasonPassEventController::FindText(const std::string& key, bool isInTables) const {
    const auto textOf = [&key](const SeasonPassEventData& season) {
        return season.Localisations.GetLocalisation(key, nullptr, false, false);
    };
    std::string text = m_current ? textOf(*m_current) : std::string();
    // For a key that the game's tables know, only the current season may put its own text in
    // place; an empty answer leaves the key to the tables.
    if (isInTables) return text;
    for (auto season = m_seasons.begin(); text.empty() && season != m_seasons.end(); ++season) text = textOf(**season);
    return text;
}

// --- their course

bool SeasonPassEventController::HasWonAndDone(int level, const std::string& task) const {
    const auto* levels = m_services.models.TryGetForCurrentPlayer<MatchThreeLevelsProgressModel>();
    // The index must have passed the level: for level 20 an index of 20 is not enough, 21 is.
    // Without saved progress nothing counts as won.
    if (!levels || levels->CurrentLevelIndex <= level) return false;
    return task.empty() || m_tasks.GetCompletedTasks().contains(task);
}

bool SeasonPassEventController::HasLoaded(const std::string& eventId) {
    const SeasonPassEventData* season = TryGetEventData(eventId);
    // Asks for the season's whole need, which is more than the theme that was enough to build it.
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
    // Only the current season can open, so a second one that meets the same terms waits for its
    // turn. The start popup must have been seen only if the view names an intro task for it.
    return season && season == m_current.Get() && CanBecomeLockedPending(eventId) &&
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
    if (!season) return false;
    // Runs before the save and the end are read. An archived season counts as over whatever the
    // clock says, so it can come back only if this call has lifted that mark.
    season->BringBackFromTheFuture();
    return season->SaveData().IsArchived || m_services.clock.UtcNow() >= season->EndTime();
}

void SeasonPassEventController::OnStateChanged(const std::string& eventId, SeasonPassEventState state) {
    SeasonPassEventData* season = TryGetEventData(eventId);
    // Events start from the beginning after each launch; for an archived season their steps must
    // neither write to the save nor reach the listeners.
    if (!season || season->SaveData().IsArchived) return;
    // The clock was set back behind its end.
    if (std::exchange(season->EventState, state) == SeasonPassEventState::Archived) m_introducer.Introduce(*season);
    if (state == SeasonPassEventState::Active) MarkAsSeenActive(*season);
    // Nobody needs to say goodbye to a season that he has never entered.
    if (state == SeasonPassEventState::Ended && !season->SaveData().HasBeenActivated)
        season->SaveData().CanTerminate = true;
    if (state == SeasonPassEventState::Archived) Archive(*season);
    // Chosen before the event is raised, so that listeners already find the right current season.
    ChooseCurrent();
    StateChangedEvent.Raise(*season);
    UpdateAnalyticsUserProperties();
}

void SeasonPassEventController::MarkAsSeenActive(SeasonPassEventData& season) {
    SeasonPassEventProgress& progress = season.SaveData();
    // Renewed each time the season becomes active, also after a restart, so that the save holds
    // the latest terms and texts should the event leave the catalogue.
    if (const KZREvent* event = m_events.GetEventById(season.ID)) {
        progress.RawGMCData = Json::Serialize(season.Terms);
        progress.Localisations = event->LocaleTexts();
    }
    // What follows happens once per season; running it again would start the player's time anew.
    // With a duration of 1440 minutes he has one day from this moment, not from the global start.
    if (std::exchange(progress.HasBeenActivated, true)) return;
    progress.Begin(m_services.clock.UtcNow(), std::chrono::minutes(season.DurationInMinutes));
    m_introducer.UnlockScenes(season);
    season.RequestSave();
    m_catalogue.EnterEvent(season.ID);
}

void SeasonPassEventController::Archive(SeasonPassEventData& season) {
    // From here on ChooseCurrent passes the season over and OnStateChanged ignores it.
    season.SaveData().IsArchived = true;
    m_introducer.TakeLeave(season);
    season.RequestSave();
}

void SeasonPassEventController::UpdateAnalyticsUserProperties() const {
    const SeasonPassEventData* season = GetActiveEvent();
    // Without an active season no signal is sent, so the last values reported stay as they were.
    if (season)
        m_signalBus.Fire(SeasonPassEventAnalyticSignal{season->HasPurchasedPremiumPass(), season->CurrentTier()});
}

}  // namespace Velmora
