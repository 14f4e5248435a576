#include "analytics/reports/events/event_descriptions.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "economy/settings/currency_conversion_service.h"
#include "engine/base/json_mapping.h"

namespace Velmora {

namespace {

// Stands for something that does not apply, such as the event of a level outside any event. The
// word itself is sent, so changing it changes the data.
constexpr const char* k_none = "none";
// Stands for something that should have a value but came without one, such as a currency code.
constexpr const char* k_unknown = "unknown";

template <class Texts>
std::string Joined(const Texts& texts) {
    return fmt::format("{}", fmt::join(texts, "_"));
}

bool IsCurrency(const std::string& item) {
    // Lives count as currencies here too. An item that is not in this list is reported as a boost
    // by the purchase event, so a new currency has to be added here.
    constexpr std::array<std::string_view, 5> k_currencies{ItemBankTypes::k_coin, ItemBankTypes::k_energy,
                                                           ItemBankTypes::k_star, ItemBankTypes::k_lives,
                                                           ItemBankTypes::k_infiniteLives};
    return std::ranges::find(k_currencies, item) != k_currencies.end();
}

// An item may come in several parts.
engine::OrderedMap<std::string, int> SumsOf(const std::vector<ItemInformation>& items) {
    engine::OrderedMap<std::string, int> sums;
    // A new entry starts at 0, so two parts of 50 and 25 of the same item become one entry of 75.
    // Callers rely on each item coming up once, as its ID becomes part of a key.
    for (const ItemInformation& item : items) sums[item.ItemID] += item.Quantity;
    return sums;
}

std::int64_t UnixSeconds(const DateTime& time) {
    // Fractions of a second are cut off: one day and 60.9 seconds after the start of 1970 gives
    // 86460. The result is Unix time only if the time given is in UTC.
    return static_cast<std::int64_t>(TotalSeconds(time - DateTime(1970, 1, 1)));
}

}  // namespace

// The match, hidden object and store events all end with these keys, so those callers leave
// load_time to this method and do not add it themselves.
void AddPerformance(EventProperties& properties, float loadTime, const FPSSessionData& frameRate) {
    properties.Add("load_time", loadTime)
        .Add("framerate_mean", frameRate.MeanFPS)
        .Add("framerate_p1", frameRate.Percentile1)
        .Add("framerate_p5", frameRate.Percentile5)
        .Add("framerate_p50", frameRate.Percentile50);
}

// The load time here is that of the session, with its separate steps beside it, so AddPerformance
// is not used. The two notification keys carry a constant: they keep their place in the event
// although the session has nothing to put there.
EventProperties Describe(const SessionCompletedSignal& signal) {
    const SessionData& session = signal.Session;
    EventProperties properties;
    // The advert counts are given both a plain key and a pattern; the pattern makes a key for each
    // entry from the entry's own name. Start and end go out in Unix seconds, while duration comes
    // from the session itself.
    properties.Add("sessions_counter", session.SessionNumber)
        .Add("active_day", session.ActiveDays)
        .Add("duration", session.SessionTime())
        .Add("start_time", UnixSeconds(session.StartTime))
        .Add("end_time", UnixSeconds(session.EndTime))
        .Add("notif_type", k_none)
        .Add("notif_context", k_none)
        .AddEachOrNone("ads_requested", "ads_requested.{}", session.AdsRequested)
        .AddEachOrNone("ads_started", "ads_started.{}", session.AdsShown)
        .AddEachOrNone("ads_seen", "ads_seen.{}", session.AdsSeen)
        .AddEachOrNone("ads_seen_why", "ads_seen_why.{}", session.AdsSeenContext)
        .Add("ads_unfilled", session.AdsUnfilled)
        .Add("load_time", session.LoadTime)
        .Add("load_time_LoginToGm", session.LoadTimeLoginToGm)
        .Add("load_time_InitDLCService", session.LoadTimeInitDLCService)
        .Add("load_time_EnterContentRoot", session.LoadTimeEnterContentRoot)
        .Add("load_time_InitPlayerSave", session.LoadTimeInitPlayerSave)
        .Add("load_time_LoadPlayerSave", session.LoadTimeLoadPlayerSave)
        .Add("load_time_InitInventory", session.LoadTimeInitInventory)
        .Add("load_time_ConflictResolution", session.LoadTimeConflictResolution)
        .Add("load_time_GDPR", session.LoadTimeGDPR)
        .Add("world_load_mean", session.WorldLoadMean)
        .Add("world_load_median", session.WorldLoadMedian)
        .Add("world_load_first", session.WorldLoadFirst)
        .Add("dlc_wait_time", session.DLCWaitTime);
    return properties;
}

// Joins what happened in this one game with the player's record on the level. The record must
// already count this game, or the attempts and the replay flag would be one game behind.
EventProperties Describe(const MatchThree::MatchThreeSessionModel& session, const LevelStatistics& statistics) {
    const auto timesApplied = [&session](int tier) {
        // Find gives null for a tier that was never applied, which is reported as 0 so that the
        // three keys are present in every event.
        const int* times = session.NumberDifficultyBreakerTiersApplied.Find(tier);
        return times ? *times : 0;
    };
    const auto& applied = session.NumberDifficultyBreakerTiersApplied;
    // Sums all tiers in the map, including any beyond the three that have a key of their own. With
    // tier 0 applied twice and tier 1 once, the keys say 2, 1 and 0, and the total 3.
    const int allApplied =
        std::accumulate(applied.begin(), applied.end(), 0, [](int sum, const auto& tier) { return sum + tier.second; });
    EventProperties properties;
    // A game without a mode is reported as main_progression, and one without an event ID as none.
    // Tiers count from 0 in the model but from 1 in the keys, so timesApplied(0) belongs to
    // times_breaker1_applied.
    properties.Add("level_id", session.LevelId)
        .Add("level_name", session.LevelFilename)
        .Add("event_id", session.EventId, k_none)
        .Add("level_type", session.LevelType)
        .Add("mode", session.Mode, "main_progression")
        .Add("replay", statistics.IsReplay())
        .Add("coins_prehero", session.CoinsPreHero)
        .Add("coins_posthero", session.CoinsPostHero)
        .Add("lives_left", session.LivesLeft)
        .Add("stars_earned", session.StarsEarned)
        .AddEach("boost_used.{}", session.BoostsUsed)
        .Add("num_boosts_used", session.NumBoostsUsed)
        .Add("moves_limit", session.MovesLimit)
        .Add("moves_used", session.MovesUsed)
        .Add("moves_remaining", session.MovesRemaining)
        .Add("shuffles", session.NumShuffles)
        .Add("time_taken", session.TimeTaken())
        .Add("objective_band", session.ObjectiveBand())
        .Add("objective_percentage_completed", session.ObjectivePercentageCompleted, k_unknown)
        .Add("outcome", std::string(engine::EnumName(session.Result)))
        .Add("pass_fail", session.Passed())
        .Add("attempts", statistics.Attempts())
        .Add("stats_lost", statistics.lost)
        .Add("stats_quit", statistics.quit)
        .Add("stats_retried", statistics.retried)
        .Add("stats_won", statistics.won)
        .Add("difficulty_breaker_stage", session.DifficultyBreakerTier)
        .Add("times_breaker1_applied", timesApplied(0))
        .Add("times_breaker2_applied", timesApplied(1))
        .Add("times_breaker3_applied", timesApplied(2))
        .Add("total_breaker_applied", allApplied)
        .Add("num_spawner_colours", session.NumberColoursDistributed)
        .Add("vault_coins_added", session.VaultCoinsAdded)
        .Add("season_points_available", session.SeasonPointsAvailable)
        .Add("season_points_collected", session.SeasonPointsCollected)
        .Add("event_tokens_collected", session.EventTokensCollected)
        .Add("event_tokens_available", session.EventTokensAvailable);
    AddPerformance(properties, session.LoadTime, session.FrameRate);
    return properties;
}

// The signal knows only the scene just played, so the caller has to bring the counts of games won
// and quit.
EventProperties Describe(const HiddenObject::HogAccountSignal& signal, int timesWon, int timesQuit) {
    EventProperties properties;
    // Some keys differ from their fields: the accuracy bonus goes out as accuracy_score.
    properties.Add("scene_id", signal.m_sceneId)
        .Add("num_objects", signal.m_numObjects)
        .Add("objects_available", signal.m_objectsAvailable)
        .Add("hints_used", signal.m_hintsUsed)
        .Add("mode", signal.m_mode)
        .Add("clue_found", signal.m_clueFound)
        .Add("scene_entry", signal.m_sceneEntry)
        .Add("energy_cost", signal.m_energyCost)
        .Add("overall_score", signal.m_overallScore)
        .Add("base_score", signal.m_baseScore)
        .Add("accuracy_score", signal.m_accuracyBonus)
        .Add("time_bonus", signal.m_timeBonus)
        .Add("hint_bonus", signal.m_hintBonus)
        .Add("time_taken", signal.m_timeTaken)
        .Add("replay", signal.m_replay)
        .Add("stats_won", timesWon)
        .Add("stats_quit", timesQuit);
    AddPerformance(properties, signal.m_loadTime, signal.m_fpsSessionData);
    return properties;
}

// Looking at a choice and buying it make the same event; element_reselect tells them apart.
EventProperties Describe(const WorldInteraction& interaction) {
    EventProperties properties;
    // The cost counts only when it was paid: a choice with a cost of 200 that was merely looked at
    // sends 0. The names of plot and element are constants, so readers have to go by the IDs.
    properties.Add("plot_id", interaction.PlotID, k_none)
        .Add("plot_name", k_none)
        .Add("element_id", interaction.ElementID, k_none)
        .Add("element_name", k_none)
        .Add("element_type", "replace")
        .Add("element_chosen", interaction.ElementChosen, k_none)
        .Add("element_reselect", interaction.IsBought)
        .Add("times_reselected", interaction.TimesSelected)
        .Add("reselect_cost", interaction.IsBought ? interaction.Cost : 0);
    return properties;
}

EventProperties Describe(const DialogueLogInfoSignal& signal) {
    // Begins as an object, so a dialogue without segments still gives an empty object.
    engine::JsonValue seconds = engine::JsonValue::object();
    // Segments are numbered from 1 in the report: durations of 2.5 and 4 are stored under "1" and
    // "2".
    for (std::size_t i = 0; i < signal.SegmentDurations.size(); ++i)
        seconds[std::to_string(i + 1)] = signal.SegmentDurations[i];
    EventProperties properties;
    // The durations are packed into user_feedback as one JSON text instead of a key for each
    // segment.
    properties.Add("episode_id", signal.EpisodeID)
        .Add("chapter_id", signal.ChapterID)
        .Add("task_id", signal.TaskID)
        .Add("dialogue_placement", k_none)
        .Add("skip_at", signal.SegmentPlayed)
        .Add("user_feedback", engine::FormatJson(seconds));
    return properties;
}

EventProperties Describe(const TaskCompletedSignal& signal) {
    EventProperties properties;
    // The types of a task are joined into one value; a task without any gives an empty text and so
    // goes out as unknown.
    properties.Add("task_id", signal.TaskId, k_unknown)
        .Add("task_type", Joined(signal.TaskType), k_unknown)
        .Add("stars_required", signal.StarsRequired)
        .Add("outcome", signal.Outcome)
        .Add("task_replay", signal.Replay)
        .Add("timed_task", signal.TimedTask);
    return properties;
}

// Covers purchases that went through and those that failed; the failure reason decides which. The
// dollars are missing when there is no rate for the currency.
EventProperties Describe(const RevenueSignal& signal, const std::optional<DollarPrice>& dollars) {
    engine::OrderedMap<std::string, int> boosts, currencies;
    // A failed purchase reports no goods, even if the signal lists payouts: both maps then stay
    // empty.
    if (!signal.FailReason) {
        // Summing first is needed because the line below assigns and does not add: a second part
        // of the same item would otherwise replace the first.
        for (const auto& [item, quantity] : SumsOf(signal.Payouts))
            (IsCurrency(item) ? currencies : boosts)[item] = quantity;
    }
    EventProperties properties;
    // Failure codes are moved up by one, so the reason with the value 0 is sent as 1, and a
    // success says none. Without a rate, conversion_rate is 1.0, and only currency_converted tells
    // this from a real rate of 1. An empty list of world items is sent as an unset value and not
    // as a list.
    properties.Add("platform_id", signal.ProductStoreId)
        .Add("product_id", signal.ProductGameId)
        .Add("transaction_id", signal.TransactionId)
        .Add("error_code", signal.FailReason ? EventValue(static_cast<int>(*signal.FailReason) + 1) : k_none)
        .AddEachOrNone("boost_added", "{}_added", boosts)
        .AddEachOrNone("currency_added", "{}_added", currencies)
        .Add("conversion_file", CurrencyConversionService::GetConversionFilename())
        .Add("conversion_rate", dollars ? dollars->rate : 1.0)
        .Add("currency_code", signal.CurrencyCode, k_unknown)
        .Add("currency_converted", dollars.has_value())
        .Add("currency_value", signal.Price, 0)
        .Add("worlditem_added", signal.WorldItemsAdded.empty() ? EventValue() : EventValue(signal.WorldItemsAdded));
    return properties;
}

EventProperties Describe(const StoreInteractionSignal& signal) {
    EventProperties properties;
    // Time is cut to whole seconds, so 59.9 is sent as 59. A visit without a store type counts as
    // the full store.
    properties.Add("store_type", signal.StoreType, "full_store")
        .Add("outcome", Joined(signal.Interactions))
        .Add("time_spent", static_cast<int>(TotalSeconds(signal.TimeSpent())));
    AddPerformance(properties, signal.LoadTime, signal.FrameRate);
    return properties;
}

EventProperties Describe(const DlcBlockedSignal& signal) {
    return {{"dlc_name", signal.Name}, {"dlc_remaining", signal.RemainingSize}, {"dlc_total", signal.TotalSize}};
}

EventProperties Describe(const EventStartedSignal& signal) { return {{"event_identifier", signal.EventIdentifier}}; }

EventProperties Describe(const EventRewardClaimedSignal& signal) {
    EventProperties properties;
    // Rewards are summed by item first, so a reward given in two parts makes one key with the
    // whole quantity.
    properties.Add("event_identifier", signal.EventIdentifier)
        .Add("event_reward_tier_reached", signal.EventRewardTierReached, k_none)
        .AddEach("event_reward_collected.{}", SumsOf(signal.RewardsCollected))
        .Add("event_items_in_tier", signal.EventItemsInTier)
        .Add("token_shop_progress", signal.TokenShopProgress)
        .Add("reward_type", signal.RewardType)
        .Add("purchase", signal.Purchase)
        .Add("event_tokens_spent", signal.EventTokensSpent);
    return properties;
}

EventProperties Describe(const CurrencySpentSignal& signal) {
    EventProperties properties;
    // The first key is made from the currency: an ID of "Coin" would give "coin_spent". Renaming a
    // currency ID therefore also renames a key in the reports.
    properties.Add(InSmallLetters(signal.SpentCurrencyId) + "_spent", signal.SpentQuantity)
        .Add("purchase", signal.PurchasedItemId)
        .Add("quantity_purchased", signal.PurchasedQuantity)
        .Add("level_id", signal.LevelId)
        .Add("mode", signal.Mode, "main_progression");
    return properties;
}

EventProperties Describe(const Core::Analytics::Signals::GdprPopupShownSignal& signal) {
    const GdprPopupListenerModel& feedback = signal.Feedback;
    // The outcome is the name of the enumerator in small letters, so renaming one changes what is
    // sent.
    return {{"outcome", InSmallLetters(std::string(engine::EnumName(feedback.GivenConsentType)))},
            {"tos_opened", feedback.TOSOpenedCounter},
            {"pp_opened", feedback.PPOpenedCounter}};
}

EventProperties Describe(const PopupShownSignal& signal) {
    return {{"offer_name", signal.OfferName},
            {"type", signal.Type},
            {"popup_name", signal.PopupName},
            {"outcome", signal.Outcome},
            {"advert_available", signal.AdvertAvailable}};
}

EventProperties Describe(const AdSeenSignal& signal) {
    return {{"ad_provider", signal.Provider.empty() ? k_unknown : signal.Provider}};
}

EventProperties Describe(const ItemReceivedSignal& signal) {
    return {{"type", signal.Type},         {"coin_added", signal.CoinAdded}, {"item", signal.Item},
            {"quantity", signal.Quantity}, {"ad_offered", signal.AdOffered}, {"ad_watched", signal.AdWatched}};
}

// The keys come from the rewards themselves, so which ones the event has depends on what was
// given.
EventProperties Describe(const SignedUpSignal& signal) { return EventProperties().AddEach("{}_added", signal.Rewards); }

EventProperties Describe(const CrashAccountSignal& signal) {
    // Both times are in Unix seconds, so their difference is how long the game had run before the
    // crash. The reason is the whole stack trace and may have many lines.
    return {{"app_start_time", UnixSeconds(signal.Report.AppStartTime)},
            {"crash_time", UnixSeconds(signal.Report.AppErrorTime)},
            {"crash_reason", signal.Report.ExceptionStackTrace},
            {"crash_version", signal.Report.AppVersion},
            {"crash_id", signal.Report.Id}};
}

EventProperties Describe(const RateUsSignal& signal) {
    return {{"game_liked", signal.GameLiked}, {"game_rated", signal.GameRated}};
}

EventProperties Describe(const CrossPromoSignal& signal) {
    // The intention follows from whether the other game is installed. The reason goes out as a
    // number, so reordering its enumerators would change the meaning of reports already sent.
    return {{"creative_id", signal.CreativeId}, {"from_game", signal.FromGame},
            {"to_game", signal.ToGame},         {"intention", signal.IsInstalled ? "launch" : "install"},
            {"deeplink", signal.Deeplink},      {"reason", static_cast<int>(signal.Reason)}};
}

// The trigger holds the names of the passed rules, joined with commas by
// PredictedSpenderTracker::Evaluate.
EventProperties Describe(const PredictedSpenderSignal& signal) { return {{"trigger", signal.Trigger}}; }

}  // namespace Velmora
