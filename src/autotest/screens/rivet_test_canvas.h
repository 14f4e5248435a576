#pragma once

#include "autotest/framework/rivet_test_runner.h"
#include "engine/animation/animator.h"
#include "engine/ui/label.h"

namespace Velmora::Rivet::UI {

// Lies over the game while tests run: how far they are, how they ended, and a way to stop them. It keeps the tester's
// fingers off the game.
class RivetTestCanvas : public engine::Component {
public:
    void Initialize(RivetTestRunner& runner);

    void ToggleHidden() { m_viewContainer->SetActive(!m_viewContainer->IsActive()); }
    void UnhideViews() { m_viewContainer->SetActive(true); }
    void OnTouchedScreenCovering() { m_noTouchPrompt->SetTrigger(k_noTouchTrigger); }
    void OnAbort();
    void OnDismiss() { GetObject().Destroy(); }
    // Shows the folder in which log and pictures lie.
    void OnOpenLog();

protected:
    void Update() override;

private:
    static inline const int k_noTouchTrigger = engine::Animator::Hash("NoTouch");

    void ShowProgress();
    void ShowState(TestState state);
    void ShowView(engine::Object* view);
    void DrawBar(float part);

    std::shared_ptr<RivetTestRun> m_run;
    engine::Ref<engine::Object> m_viewContainer;
    engine::Ref<engine::Object> m_inProgressView, m_passedView, m_failedView, m_abortingView, m_abortedView;
    engine::Ref<engine::Object> m_screenCovering;  // only while tests run
    engine::Ref<engine::Label> m_timerField, m_gameSpeedText;
    engine::Ref<engine::Label> m_testSuiteText, m_testText, m_testActionText;
    engine::Ref<engine::Object> m_progressBar, m_progressBarBg;
    engine::Ref<engine::Label> m_passInfoText, m_failReasonA, m_failReasonB;
    engine::Ref<engine::Animator> m_noTouchPrompt;
    float m_progressBarTime = 0.3f;  // in which the bar follows, in seconds
    float m_progress = 0, m_progressVelocity = 0;
    TestState m_currentState = TestState::NOT_STARTED;
    DESCRIBE(RivetTestCanvas, (engine::Component), m_viewContainer, m_inProgressView, m_passedView, m_failedView,
             m_abortingView, m_abortedView, m_screenCovering, m_timerField, m_gameSpeedText, m_testSuiteText,
             m_testText, m_testActionText, m_progressBar, m_progressBarBg, m_passInfoText, m_failReasonA, m_failReasonB,
             m_noTouchPrompt, m_progressBarTime, ToggleHidden, OnTouchedScreenCovering, OnAbort, OnDismiss, OnOpenLog)
};

}  // namespace Velmora::Rivet::UI
