/*
 * Shows subtitles one at a time by setting triggers on an animator and waiting until its states
 * are left. NextDialog triggers "dismiss" and queues ShowNextText; once FlowEventStateExitTrigger
 * reports that state as left, the new text is set, placed and presented. Clips reach this through
 * CinematicDialogue, which finds the controller below their player.
 */
#include "story/cinematics/cinematic_dialogs_controller.h"

#include "core/utils/log_utils.h"

namespace Velmora::CinematicEngine {

REGISTER_COMPONENT(FlowEventStateExitTrigger);
REGISTER_COMPONENT(CinematicDialogsController);
REGISTER_COMPONENT(CinematicDialogue);

void FlowEventStateExitTrigger::OnCreated() {
    if (auto* animator = Get<engine::Animator>())
        animator->StateLeftEvent.Add(this, &FlowEventStateExitTrigger::OnStateLeft);
}

void FlowEventStateExitTrigger::OnStateLeft(int stateHash, int) {
    if (stateHash == engine::Animator::Hash("present")) OnExit.Raise(FlowEvents::Present);
    if (stateHash == engine::Animator::Hash("dismiss")) OnExit.Raise(FlowEvents::Dismiss);
}

void CinematicDialogsController::OnCreated() {
    // Without this trigger beside the animator no queued callback ever runs, so NextDialog would
    // dismiss a line and never show the next.
    auto* exits = m_dialogAnimator ? m_dialogAnimator->Get<FlowEventStateExitTrigger>() : nullptr;
    if (exits) exits->OnExit.Add(this, &CinematicDialogsController::OnAnimatorStateExit);
    else LogUtils::ErrorLog("_dialogAnimator has not enough trigger states, please check it");
    if (m_barsController) m_barsController->OnBarsChanged.Add(this, &CinematicDialogsController::PositionText);
    auto* player = GetObject().GetInParents<CinematicPlayer>();
    if (!player) return LogUtils::WarningLog("Cant find CinematicPlayer");
    player->OnSequenceStarted.Add(this, &CinematicDialogsController::SetEmptyText);
    player->OnSequenceFinished.Add(this, &CinematicDialogsController::SetEmptyText);
}

// The callback waits until the animator leaves the state. With no animator it is dropped, not
// called.
void CinematicDialogsController::Fire(FlowEvents event, const char* trigger, Callback callback) {
    if (!m_dialogAnimator) return;
    m_dialogAnimator->SetTrigger(trigger);
    // The event's value is the index, so the array needs a place for each member of FlowEvents.
    if (callback) m_eventFlowCallbacks[static_cast<std::size_t>(event)].push_back(std::move(callback));
}

void CinematicDialogsController::OnAnimatorStateExit(FlowEvents event) {
    // The list is emptied first, so a callback that queues another for the same event does not
    // disturb this loop; the new one waits for the next exit.
    for (const Callback& callback : std::exchange(m_eventFlowCallbacks[static_cast<std::size_t>(event)], {}))
        callback();
}

void CinematicDialogsController::NextDialog(const std::string& key) {
    // Kept in a member so that the latest key wins: if "a" and then "b" are asked for before the
    // dismissal is over, "b" is shown.
    m_nextKey = key;
    DismissText([this] { ShowNextText(); });
}

void CinematicDialogsController::ShowNextText() {
    // The text is set before it is placed, because PositionText goes by the height of the text
    // object.
    SetText(m_nextKey);
    PositionText();
    PresentText();
}

void CinematicDialogsController::SetText(const std::string& key) {
    if (!m_dialogText) return;
    if (key.empty()) m_dialogText->SetText({});
    else m_dialogText->SetKey(key);
}

// In the middle of the lower bar, or on top of it when the text needs more room.
void CinematicDialogsController::PositionText() {
    engine::Object* bar = m_barsController ? m_barsController->GetBottomBar() : nullptr;
    if (!bar || !m_dialogText) return;
    engine::Object& text = m_dialogText->GetObject();
    // With a bar of 100, a text 60 high gets y 50 and one 140 high gets 170. A hidden bar counts
    // as 0, so the text of 60 then gets 30.
    const float height = text.Size().y, barHeight = bar->IsActive() ? bar->Size().y : 0;
    const float y = height <= barHeight ? barHeight / 2 : barHeight + height / 2;
    text.SetAnchoredPosition({text.AnchoredPosition().x, y});
}

void CinematicDialogue::OnCreated() {
    const auto* player = GetObject().GetInParents<CinematicPlayer>();
    m_dialogueController = player ? player->GetObject().GetInChildren<CinematicDialogsController>(true) : nullptr;
    if (!m_dialogueController)
        LogUtils::WarningLog("Missing reference to a dialogue controller in " + GetObject().Name());
}

void CinematicDialogue::ShowDialogue(const std::string& key) {
    if (m_dialogueController) m_dialogueController->NextDialog(key);
}

void CinematicDialogue::DismissDialogue() {
    if (m_dialogueController) m_dialogueController->DismissText();
}

}  // namespace Velmora::CinematicEngine
