/*
 * Decides whether a daily gift is due, which one it is, and grants it. The time of the last gift,
 * kept in the player's data model, leads to the reset time, and a gift is due from then on; the
 * calendar day picks it from the list. Gifts are timed in local time, refusals in UTC, so the two
 * stamps must not be compared. Declining only quiets the offer and leaves the gift due.
 */
#include "economy/rewards/daily_reward_system.h"

#include <algorithm>

#include "core/utils/date_time_utils.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/base/storage/joint_write.h"

namespace Velmora {

DailyRewardDataModel& DailyRewardSystem::Model() const {
    return m_dataModelProvider.GetOrRegisterForCurrentPlayer<DailyRewardDataModel>();
}

DailyRewardSettingsModel DailyRewardSystem::Settings() const {
    const auto settings = m_settings.TryGetDataModelCopy<DailyRewardSettingsModel>();
    return settings ? *settings : DailyRewardSettingsModel();
}

DateTime DailyRewardSystem::GetResetTime() const {
    DateTime& last = Model().m_lastConsumedTime;
    // A day that lies ahead was written before the clock was set back; until then there would be no gift.
    if (const DateTime now = m_timeService.LocalTimeNow(); last > now) {
        last = now;
        Save();
    }
    // An unset time is returned as it is, so a player who has never taken a gift needn't wait.
    return last == DateTime() ? last /* never yet */ : ResetAfter(last);
}

DateTime DailyRewardSystem::ResetAfter(const DateTime& taken) const {
    const DailyRewardSettingsModel settings = Settings();
    return DateTimeUtils::PlusHoursAtHourOfDay(taken, settings.TimeGapHours, settings.ResetHour);
}

static std::optional<ItemInformation> RewardOf(const DateTime& time) {
    const auto rewards = engine::Resources::Record<DailyRewards>(DailyRewards::k_path);
    if (rewards->Rewards.empty()) return std::nullopt;
    // Whole days since DateTime() choose the gift, so it stays the same all day. With 7 gifts, day
    // 740000 gives index 2. The lower bound of 0 keeps a negative number out of the unsigned cast.
    const auto day = static_cast<std::size_t>(std::max(0.0, TotalDays(time - DateTime())));
    return rewards->Rewards[day % rewards->Rewards.size()];
}

std::optional<ItemInformation> DailyRewardSystem::PeekReward() const {
    return IsDailyRewardActive() ? RewardOf(m_timeService.LocalTimeNow()) : std::nullopt;
}

std::optional<ItemInformation> DailyRewardSystem::PeekNextReward() const {
    return RewardOf(IsDailyRewardActive() ? ResetAfter(m_timeService.LocalTimeNow()) : GetResetTime());
}

std::optional<ItemInformation> DailyRewardSystem::TryTakeReward() {
    // Must be asked before the time is stamped below, since afterwards no gift is due and this
    // gives none.
    const auto reward = PeekReward();
    if (!reward) return std::nullopt;
    // The gift and the day on which it was taken are kept together, or neither is.
    {
        const engine::JointWrite together;
        if (m_playerProvider.Player().AddRewards({*reward}, false).empty()) return std::nullopt;
        Model().m_lastConsumedTime = m_timeService.LocalTimeNow();
        Save();
    }
    RewardTakenEvent.Raise(*reward);
    return reward;
}

void DailyRewardSystem::Decline() {
    Model().m_lastCancelTime = m_timeService.UtcNow();
    Save();
}

void DailyRewardSystem::Save() const { m_dataModelProvider.RequestWriteProgressSaveDataToExternal("DailyReward"); }

bool DailyRewardSystem::IsWithinCancelPeriod() const {
    const DateTime now = m_timeService.UtcNow(), last = Model().m_lastCancelTime;
    // With a cooldown of 300, a refusal at 12:00:00 holds until 12:04:59. With 0 this is never
    // true, nor for a refusal that lies ahead of the clock.
    return last <= now && now < last + std::chrono::seconds(Settings().PopupCooldownSecs);
}

}  // namespace Velmora
