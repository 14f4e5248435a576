#pragma once

#include "engine/base/event.h"
#include "hidden_object/settings/hog_settings_model.h"

// The four things that a replay is judged by.
namespace Velmora::HiddenObject {

class IBonusTracker {
public:
    virtual ~IBonusTracker() = default;
    virtual int GetBonusScore() const = 0;
    virtual bool IsPerfect() const = 0;
};

// Less for every second.
class TimeBonusTracker final : public IBonusTracker {
public:
    explicit TimeBonusTracker(const TimeBonusConfig& config) : m_config(config) {}
    void Update(float seconds) { m_timeTaken += seconds; }
    int GetBonusScore() const override;
    bool IsPerfect() const override { return m_timeTaken <= m_config.PerfectTime; }

private:
    TimeBonusConfig m_config;
    float m_timeTaken = 0;
};

// Less for every hint.
class HintBonusTracker final : public IBonusTracker {
public:
    explicit HintBonusTracker(HintsBonusConfig config) : m_config(std::move(config)) {}
    void IncreaseHintsUsed() { ++m_hintsUsed; }
    int GetBonusScore() const override;
    bool IsPerfect() const override { return m_hintsUsed == 0; }

private:
    HintsBonusConfig m_config;
    int m_hintsUsed = 0;
};

// Less for every tap that found nothing.
class AccuracyBonusTracker final : public IBonusTracker {
public:
    explicit AccuracyBonusTracker(const AccuracyBonusConfig& config) : m_config(config) {}
    void IncreaseTapsMissed() { ++m_tapsMissed; }
    int GetBonusScore() const override { return std::max(m_config.BaseScore - m_config.LossPerMiss * m_tapsMissed, 0); }
    bool IsPerfect() const override { return m_tapsMissed <= m_config.MaxTapsMissed; }

private:
    AccuracyBonusConfig m_config;
    int m_tapsMissed = 0;
};

// Grows with every find, the faster the longer a streak lasts. A miss or a long wait ends the streak; what it brought
// stays.
class ComboBonusTracker final : public IBonusTracker {
public:
    explicit ComboBonusTracker(ComboBonusConfig config) : m_config(std::move(config)) {}

    engine::Event<int /* multiplier */> ComboChanged;
    engine::Event<float /* what is left of the time, from 1 to 0 */> TimerChanged;

    void TapLanded();
    void TapMissed() { LoseStreak(); }
    void Update(float seconds);
    int GetBonusScore() const override { return m_score; }
    bool IsPerfect() const override { return !m_streakLost; }

private:
    int GetMultiplier() const;
    void LoseStreak();

    ComboBonusConfig m_config;
    int m_streak = 0;
    int m_score = 0;
    bool m_streakLost = false;
    bool m_isCountingTime = false;
    float m_timeSinceLastItemFound = 0;
};

}  // namespace Velmora::HiddenObject
