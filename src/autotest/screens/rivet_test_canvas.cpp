/*
 * Shows a test run over the game by looking at the shared run in each Update. Before Initialize
 * has supplied the run, Update does nothing. Texts, timer and bar are renewed as long as the run
 * is in progress, while the views are switched only when its state differs from the one shown
 * last. The canvas writes just one thing back, the wish to abort, as a change of that state.
 */
#include "autotest/screens/rivet_test_canvas.h"

#include <cmath>

#include "autotest/hooks/rivet_utils.h"
#include "engine/base/frame_time.h"
#include "engine/platform/desktop.h"

namespace Velmora::Rivet::UI {

REGISTER_COMPONENT(RivetTestCanvas);

namespace {

// A spring that never swings beyond its end: how far it comes in this time, and how fast it is then.
float Follow(float value, float target, float& velocity, float smoothTime, float seconds) {
    // The lower bound keeps the division finite if the bar's time is set to 0.
    const float stiffness = 2 / std::max(smoothTime, 0.0001f);
    const float decay = std::exp(-stiffness * seconds);
    const float distance = value - target;
    // This needs the old velocity, so it comes before the next line overwrites it.
    const float push = (velocity + stiffness * distance) * seconds;
    velocity = (velocity - stiffness * push) * decay;
    // From rest at 0 towards 1, with a smooth time of 0.3 and after 0.3 seconds: push is -2, decay
    // e^-2 or 0.135, and the result 1 - 3 * 0.135, about 0.59.
    return target + (distance + push) * decay;
}

// Indices count from 0, so index 0 of 3 reads "(1/3)".
std::string PlaceText(int index, std::size_t count) { return fmt::format("({}/{})", index + 1, count); }

}  // namespace

void RivetTestCanvas::Initialize(RivetTestRunner& runner) {
    m_run = runner.CurrentRun();
    GetObject().KeepAcrossScenes();
}

void RivetTestCanvas::Update() {
    if (!m_run) return;
    m_gameSpeedText->SetText(fmt::format("{}x", engine::Time::Scale()));
    if (m_run->TestState == TestState::IN_PROGRESS) ShowProgress();
    if (m_run->TestState != m_currentState) ShowState(m_run->TestState);
}

void RivetTestCanvas::ShowProgress() {
    const RivetTestSuiteProgress& at = m_run->Progress;
    m_timerField->SetText(RivetUtils::ElapsedFromTimeSpanShort(m_run->Elapsed()));
    // The clock runs even without a current step, but the names below need one.
    if (!m_run->CurrentTestAction) return;
    m_testSuiteText->SetText(fmt::format("<b>{}</b> {}", m_run->CurrentTestSuite->Name,
                                         PlaceText(at.TestSuiteIndex, m_run->ChosenTestSuiteGUIDs.size())));
    m_testText->SetText(fmt::format("<b>{}</b> {}", m_run->CurrentTest->Name,
                                    PlaceText(at.TestIndex, m_run->CurrentTestSuite->Tests.size())));
    m_testActionText->SetText(fmt::format("{} {}", m_run->CurrentTestAction->Name,
                                          PlaceText(at.TestActionIndex, m_run->CurrentTest->Actions.size())));
    const float part = static_cast<float>(at.CurrentTotalTestActionCount) / static_cast<float>(at.TotalTestActionCount);
    m_progress = Follow(m_progress, part, m_progressVelocity, m_progressBarTime, engine::Time::Delta());
    DrawBar(m_progress);
}

void RivetTestCanvas::DrawBar(float part) {
    engine::Placement place = m_progressBar->Place();
    // The size tells how far the bar falls short of its background: a quarter done on a width of
    // 400 gives -300, and the end gives 0.
    place.size.x = (part - 1) * m_progressBarBg->Size().x;
    m_progressBar->SetPlace(place);
}

void RivetTestCanvas::ShowState(TestState state) {
    m_currentState = state;
    // Aborting still counts as running, so the cover goes only when the run has ended.
    m_screenCovering->SetActive(state == TestState::IN_PROGRESS || state == TestState::ABORTING);
    switch (state) {
        case TestState::NOT_STARTED: return;
        case TestState::IN_PROGRESS: return ShowView(m_inProgressView);
        case TestState::ABORTING: return ShowView(m_abortingView);
        case TestState::ABORTED: return ShowView(m_abortedView);
        case TestState::PASSED:
            m_passInfoText->SetText(fmt::format("{} Test Actions in {}", m_run->Progress.CurrentTotalTestActionCount,
                                                RivetUtils::ElapsedFromTimeSpanShort(m_run->Elapsed())));
            return ShowView(m_passedView);
        case TestState::FAILED: {
            // The run must still point at the step, test and suite where it failed.
            const std::string& step = m_run->CurrentTestAction->Name;
            m_failReasonA->SetText("failed at " + step.substr(step.rfind('.') + 1));
            m_failReasonB->SetText(m_run->CurrentTest->Name + ", " + m_run->CurrentTestSuite->Name);
            return ShowView(m_failedView);
        }
    }
}

void RivetTestCanvas::ShowView(engine::Object* view) {
    // A tester who has hidden the views gets them back when the state changes.
    UnhideViews();
    for (engine::Object* one :
         {m_inProgressView.Get(), m_passedView.Get(), m_failedView.Get(), m_abortingView.Get(), m_abortedView.Get()})
        one->SetActive(one == view);
}

void RivetTestCanvas::OnAbort() {
    // Only a run in progress can be aborted; one that has ended keeps its result.
    if (m_run && m_run->TestState == TestState::IN_PROGRESS) m_run->TestState = TestState::ABORTING;
}

void RivetTestCanvas::OnOpenLog() { engine::Desktop::ShowFolder(RivetTestRunner::GetLogFilePath().parent_path()); }

}  // namespace Velmora::Rivet::UI
