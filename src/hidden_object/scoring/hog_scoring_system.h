/*
 * Declares the scoring interface of a replay and the system that implements it with one tracker
 * for each bonus. BeginScoreTracking has to come before ToggleScoreTracking, since toggling only
 * opens or closes the gate and does not register for updates.
 */
#pragma once

#include "core/services/update_controller.h"
#include "hidden_object/scoring/bonus_trackers.h"
#include "hidden_object/scoring/hog_score.h"

namespace Velmora::HiddenObject {

class IScoringSystem {
public:
    virtual ~IScoringSystem() = default;

    // Both events pass on what the combo tracker reports.
    engine::Event<int> MultiplierChanged;
    engine::Event<float> ComboTimerChanged;

    virtual HOGScore Score() const = 0;
    virtual void BeginScoreTracking() = 0;
    virtual void ToggleScoreTracking(bool isOn) = 0;
    virtual void EndScoreTracking() = 0;
    // Gives the points that this find has brought.
    virtual int OnTapLanded() = 0;
    virtual void OnTapMissed() = 0;
    virtual void OnHintUsed() = 0;
};

// Judges one replay from its beginning to the last find. While the game is paused nothing counts.
class HOGScoringSystem final : public IScoringSystem {
public:
    HOGScoringSystem(UpdateController& updateController, const HOGSettingsModel& settings);
    // The update controller holds a callback to this object, which must be gone before the object
    // is.
    ~HOGScoringSystem() override { EndScoreTracking(); }
    // The combo handlers capture this, so a copy's tracker would need handlers of its own.
    HOGScoringSystem(const HOGScoringSystem&) = delete;
    HOGScoringSystem& operator=(const HOGScoringSystem&) = delete;

    HOGScore Score() const override;
    void BeginScoreTracking() override;
    void ToggleScoreTracking(bool isOn) override { m_allowUpdates = isOn; }
    void EndScoreTracking() override;
    int OnTapLanded() override;
    void OnTapMissed() override;
    void OnHintUsed() override;

private:
    void OnUpdate();
    // Complains otherwise.
    bool IsTracking(const char* operation) const;

    engine::Ref<UpdateController> m_updateController;
    // The trackers copy their configs, so settings changed later do not touch a running replay.
    TimeBonusTracker m_timeBonusTracker;
    HintBonusTracker m_hintBonusTracker;
    AccuracyBonusTracker m_accuracyBonusTracker;
    ComboBonusTracker m_comboBonusTracker;
    bool m_allowUpdates = false;
    // Kept apart from m_allowUpdates, because a paused replay is still registered.
    bool m_isRegistered = false;
};

}  // namespace Velmora::HiddenObject
