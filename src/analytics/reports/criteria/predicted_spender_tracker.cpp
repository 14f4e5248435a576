/*
 * Decides from play statistics whether a player passes a weighted set of rules, and announces it
 * by a signal. Update calls Evaluate when the minute changes; Evaluate measures the tests, adds up
 * the weights of the passed rules and stores the outcome. It reads the stored state first and does
 * nothing once that has left NotPassed.
 */
#include "analytics/reports/criteria/predicted_spender_tracker.h"

#include <algorithm>
#include <chrono>

#include "analytics/signals/session_signals.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "economy/inventory/item_information.h"
#include "engine/base/frame_time.h"
#include "engine/base/json_mapping.h"

namespace Velmora {

namespace {

constexpr const char* k_stateStorageKey = "predicted_spender_tracker_state";

}  // namespace

void PredictedSpenderTracker::Update() {
    if (!m_hasBegun) return;
    // The last minute starts at 0, so the first call after Begin evaluates at once. Calls at
    // 12:00:05 and 12:00:50 share a minute, and the second does nothing.
    const auto now = std::chrono::floor<std::chrono::minutes>(engine::Time::UtcNow()).time_since_epoch().count();
    if (std::exchange(m_lastMinute, now) != now) Evaluate();
}

PredictedSpenderTracker::CriteriaState PredictedSpenderTracker::State() const {
    // The state is stored by its name, so renaming an enumerator loses what was stored: a missing
    // or unknown name reads as NotPassed.
    const auto stored = m_storage.TryRead<std::string>(k_stateStorageKey);
    return engine::EnumFromName<CriteriaState>(stored.value_or("")).value_or(CriteriaState::NotPassed);
}

void PredictedSpenderTracker::SetState(CriteriaState state) {
    m_storage.Write(k_stateStorageKey, std::string(engine::EnumName(state)));
}

std::int64_t PredictedSpenderTracker::Measure(AnalyticsEventCriteriaType type) const {
    using Type = AnalyticsEventCriteriaType;
    switch (type) {
        case Type::TimeSinceFirstLaunchInHours:
            return static_cast<std::int64_t>(TotalHours(m_statistics.GetTimeSinceFirstLaunch()));
        // Whole minutes only: 119 seconds count as 1.
        case Type::TotalPlayTimeInMinutes: return m_statistics.GetTimePlayedSeconds() / 60;
        case Type::CoinsSpent: return m_statistics.GetSpentCurrency(ItemBankTypes::k_coin);
        case Type::LikedOrRatedGame: return m_statistics.GetRated();
        case Type::SignedIn: return m_statistics.GetSignedUp();
        case Type::IAPsPurchased: return m_statistics.GetIAPCount();
        case Type::HOGReplays: return m_statistics.GetHOGReplays();
        case Type::TotalStoreTimeInSeconds: return m_statistics.GetStoreTimeSeconds();
        case Type::WatchedAds: return m_statistics.GetAdShownTimes();
        case Type::MatchGameLevelReached: {
            const auto* progress = m_gameData.TryGetForCurrentPlayer<MatchThreeLevelsProgressModel>();
            // A player without a progress model counts as being at level 0.
            return progress ? progress->CurrentLevelIndex : 0;
        }
    }
    return 0;
}

bool PredictedSpenderTracker::IsPassed(const Rule& rule) const {
    // A rule without tests passes, since all_of is true for an empty list.
    return std::ranges::all_of(rule.tests, [this](const auto& test) { return Measure(test.type) >= test.atLeast; });
}

bool PredictedSpenderTracker::IsPassed(const PredictedSpenderSettings::RuleList& list) const {
    int weight = 0;
    // With weights 2 and 1 and a target of 2, the first rule is enough and the second alone is
    // not. A list without rules reaches only a target of 0 or less.
    for (const Rule& rule : list.rules) weight += IsPassed(rule) ? rule.weight : 0;
    return weight >= list.targetWeight;
}

// Who has shown it in the very minute in which his time ends has shown it.
void PredictedSpenderTracker::Evaluate() {
    if (State() != CriteriaState::NotPassed) return;
    if (IsPassed(m_settings.pass)) {
        std::vector<std::string> names;
        for (const Rule& rule : m_settings.pass.rules) {
            // Names every passed rule in the order of the settings, even those beyond what the
            // target needed.
            if (IsPassed(rule)) names.push_back(rule.name);
        }
        // Stored before the signal goes out, so a listener that leads back here finds the state
        // changed and nothing fires twice.
        SetState(CriteriaState::Passed);
        m_signals.Fire(PredictedSpenderSignal{fmt::format("{}", fmt::join(names, ","))});
    } else if (IsPassed(m_settings.expire)) {
        SetState(CriteriaState::Expired);
    }
}

std::string PredictedSpenderTracker::GetDebugText() const {
    std::string text = fmt::format("<b>State:</b> {}\n", engine::EnumName(State()));
    for (const auto* list : {&m_settings.pass, &m_settings.expire}) {
        for (const Rule& rule : list->rules) {
            text += fmt::format("\n<b>{}</b>{}\n", rule.name, IsPassed(rule) ? " (passed)" : "");
            for (const auto& test : rule.tests)
                text += fmt::format("{}: {} of {}\n", engine::EnumName(test.type), Measure(test.type), test.atLeast);
        }
    }
    return text;
}

}  // namespace Velmora
