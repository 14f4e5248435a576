/*
 * Passes the events of a replay on to four bonus trackers and gathers their results in a HOGScore.
 * Taps and hints come in as calls, while time comes from the update controller once
 * BeginScoreTracking has registered OnUpdate. All of them pass the same gate, m_allowUpdates.
 * Ending closes the gate but keeps the trackers as they are, so Score can still be read, and
 * beginning again goes on from the old values.
 */
#include "hidden_object/scoring/hog_scoring_system.h"

#include "core/utils/log_utils.h"
#include "engine/base/frame_time.h"

namespace Velmora::HiddenObject {

HOGScoringSystem::HOGScoringSystem(UpdateController& updateController, const HOGSettingsModel& settings)
    : m_updateController(&updateController),
      m_timeBonusTracker(settings.TimeBonus),
      m_hintBonusTracker(settings.HintsBonus),
      m_accuracyBonusTracker(settings.AccuracyBonus),
      m_comboBonusTracker(settings.ComboBonus) {
    m_comboBonusTracker.ComboChanged.Add(this, [this](int multiplier) { MultiplierChanged(multiplier); });
    m_comboBonusTracker.TimerChanged.Add(this, [this](float fraction) { ComboTimerChanged(fraction); });
}

HOGScore HOGScoringSystem::Score() const {
    return {m_comboBonusTracker.GetBonusScore(),    m_comboBonusTracker.IsPerfect(),
            m_accuracyBonusTracker.GetBonusScore(), m_accuracyBonusTracker.IsPerfect(),
            m_hintBonusTracker.GetBonusScore(),     m_hintBonusTracker.IsPerfect(),
            m_timeBonusTracker.GetBonusScore(),     m_timeBonusTracker.IsPerfect()};
}

void HOGScoringSystem::BeginScoreTracking() {
    m_allowUpdates = true;
    // The exchange keeps a second call from registering the callback twice.
    if (!std::exchange(m_isRegistered, true)) m_updateController->RegisterCallback({this, &HOGScoringSystem::OnUpdate});
}

void HOGScoringSystem::EndScoreTracking() {
    m_allowUpdates = false;
    // Without a registration there is nothing to remove, so ending twice, or ending without a
    // beginning, does no harm.
    if (std::exchange(m_isRegistered, false) && m_updateController)
        m_updateController->RemoveCallback({this, &HOGScoringSystem::OnUpdate});
}

void HOGScoringSystem::OnUpdate() {
    // A pause leaves the callback registered, so frames still arrive and have to be dropped here.
    if (!m_allowUpdates) return;
    m_comboBonusTracker.Update(engine::Time::Delta());
    m_timeBonusTracker.Update(engine::Time::Delta());
}

bool HOGScoringSystem::IsTracking(const char* operation) const {
    if (!m_allowUpdates)
        LogUtils::WarningLog(fmt::format("{} {} but {} is {}", "HOGScoringSystem", operation, "m_allowUpdates", false));
    return m_allowUpdates;
}

int HOGScoringSystem::OnTapLanded() {
    if (!IsTracking("OnTapLanded")) return 0;
    // The combo score only grows, so the difference is what this find brought: from 3000 to 6000
    // gives 3000.
    const int before = m_comboBonusTracker.GetBonusScore();
    m_comboBonusTracker.TapLanded();
    return m_comboBonusTracker.GetBonusScore() - before;
}

void HOGScoringSystem::OnTapMissed() {
    if (!IsTracking("OnTapMissed")) return;
    // A miss counts twice: it ends the streak and lowers the accuracy bonus.
    m_comboBonusTracker.TapMissed();
    m_accuracyBonusTracker.IncreaseTapsMissed();
}

void HOGScoringSystem::OnHintUsed() {
    if (IsTracking("OnHintUsed")) m_hintBonusTracker.IncreaseHintsUsed();
}

}  // namespace Velmora::HiddenObject
