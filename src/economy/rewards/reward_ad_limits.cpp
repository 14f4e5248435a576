/*
 * Decides whether another rewarded advert may be offered, by a daily count and a pause between
 * adverts. Both rest on the time and number kept in the player's data, under the first rules whose
 * prerequisites hold.
 */
#include "economy/rewards/reward_ad_limits.h"

#include "economy/player/economy_models.h"

namespace Velmora {

std::optional<RewardAdLimits::Rules> RewardAdLimits::CurrentRules() const {
    const auto model = m_settings.TryGetDataModelCopy<RewardAdSettingsModel>();
    if (!model) return std::nullopt;
    for (const Rules& rules : model->settings) {
        // The search ends here even if these rules are disabled; later entries don't stand in for
        // them.
        if (m_prerequisites.AreAllPrerequisitesMet(rules.Prerequisites)) return rules;
    }
    return std::nullopt;
}

bool RewardAdLimits::IsAvailable() const {
    const auto rules = CurrentRules();
    if (!rules || !rules->IsEnabled) return false;
    if (rules->IsDailyLimit && Count(*rules) >= rules->DailyLimit) return false;
    // An advert that lies ahead was counted before the clock was set back.
    const TimeSpan since =
        m_time.UtcNow() - m_gameData.GetOrRegisterForCurrentPlayer<RewardAdDataModel>().LastConsumedTime;
    return since < TimeSpan::zero() || since >= rules->CooldownTimeSpan;
}

int RewardAdLimits::Count(const Rules& rules) const {
    const auto& seen = m_gameData.GetOrRegisterForCurrentPlayer<RewardAdDataModel>();
    if (seen.LastConsumedTime == DateTime()) return 0;
    const DateTime last = seen.LastConsumedTime + m_time.LocalTimeOffset();
    // The stored time is UTC, so the offset is added before the date is cut off. With ResetHour 4,
    // an advert on Monday at 22:00 counts until Tuesday at 04:00.
    const DateTime reset = last.Date() + std::chrono::days(1) + std::chrono::hours(rules.ResetHour);
    const DateTime now = m_time.UtcNow() + m_time.LocalTimeOffset();
    return now >= reset || now < last ? 0 : seen.DailyCount;
}

void RewardAdLimits::Consume() {
    auto& seen = m_gameData.GetOrRegisterForCurrentPlayer<RewardAdDataModel>();
    const auto rules = CurrentRules();
    // Count reads LastConsumedTime, so it must run before the new time is written. A stored 3
    // whose reset has passed counts as 0 and becomes 1 here.
    seen.DailyCount = (rules ? Count(*rules) : 0) + 1;
    seen.LastConsumedTime = m_time.UtcNow();
    m_gameData.RequestWriteProgressSaveDataToExternal("GiftAward");
}

}  // namespace Velmora
