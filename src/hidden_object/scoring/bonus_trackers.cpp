/*
 * Turns what happened during a replay into points. Time and hint bonuses are worked out when asked
 * for, while the combo adds up its score with each find.
 */
#include "hidden_object/scoring/bonus_trackers.h"

#include <cmath>

namespace Velmora::HiddenObject {

int TimeBonusTracker::GetBonusScore() const {
    // Only full seconds cost points: with the default settings 12.9 seconds give 5000 - 12 * 100 =
    // 3800.
    const float seconds = std::floor(m_timeTaken);
    const float score =
        static_cast<float>(m_config.TimeBaseScore) - seconds * static_cast<float>(m_config.TimeLossPerSecond);
    return static_cast<int>(std::max(score, 0.0f));
}

int HintBonusTracker::GetBonusScore() const {
    const auto multiplier = m_config.HintsToMultipliers.find(m_hintsUsed);
    return m_config.BaseScore *
           (multiplier == m_config.HintsToMultipliers.end() ? m_config.DefaultMultiplier : multiplier->second);
}

void ComboBonusTracker::TapLanded() {
    m_isCountingTime = true;
    m_timeSinceLastItemFound = 0;
    // The streak grows before the multiplier is read, so three quick finds bring 1000, 2000 and
    // 3000 by default.
    ++m_streak;
    const int multiplier = GetMultiplier();
    ComboChanged(multiplier);
    m_score += multiplier * m_config.BaseScore;
}

int ComboBonusTracker::GetMultiplier() const {
    if (m_streak > m_config.MaxStreak) return m_config.MaxMultiplier;
    const auto multiplier = m_config.ComboMultipliers.find(m_streak);
    return multiplier == m_config.ComboMultipliers.end() ? 1 : multiplier->second;
}

void ComboBonusTracker::LoseStreak() {
    m_isCountingTime = false;
    // Stays set, so one lost streak rules out a perfect combo for good.
    m_streakLost = true;
    m_streak = 0;
    ComboChanged(GetMultiplier());
}

void ComboBonusTracker::Update(float seconds) {
    if (!m_isCountingTime) return;
    m_timeSinceLastItemFound += seconds;
    if (m_config.Timeout < m_timeSinceLastItemFound) LoseStreak();
    TimerChanged(m_streak < 2 ? 0 : 1 - m_timeSinceLastItemFound / m_config.Timeout);
}

}  // namespace Velmora::HiddenObject
