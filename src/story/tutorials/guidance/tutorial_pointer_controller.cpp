/*
 * Shows the player one gesture at a time on objects that the finder looks for. A request waits
 * first for its one or two objects and then for its delay, is presented, and ends with a
 * dismissal; m_pointerState holds the step and decides which calls have an effect. The finder's
 * callbacks and Update drive it forward through TryPresent. One canvas and one pointer, created
 * with the first request, serve all later ones.
 */
#include "story/tutorials/guidance/tutorial_pointer_controller.h"

#include "engine/scene/scene.h"
#include "engine/scene/template.h"

namespace Velmora::Tutorial {

TutorialPointerController::TutorialPointerController(ObjectFinderSystem& objectFinder,
                                                     UpdateController& updateController)
    : m_objectFinderSystem(objectFinder), m_updateController(&updateController) {
    updateController.RegisterCallback({this, &TutorialPointerController::Update});
    engine::Scenes::ActiveChangedEvent().Add(this, &TutorialPointerController::OnSceneChanged);
}

void TutorialPointerController::Dispose() {
    if (!m_updateController) return;
    m_updateController->RemoveCallback({this, &TutorialPointerController::Update});
    m_updateController = nullptr;
    engine::Scenes::ActiveChangedEvent().RemoveAll(this);
    RemoveCurrentRequests();
    m_canvas.reset();
}

void TutorialPointerController::BeginNewRequest(RequestedAction action, float delay, const std::string& from,
                                                const std::string& to) {
    RemoveCurrentRequests();
    if (!m_canvas) {
        m_canvas = std::make_unique<GuidanceCanvas>("Tutorial/Prefabs/TutorialPointerCanvas");
        if (m_canvas->Get()) {
            m_currentPointer =
                engine::Instantiate<TutorialPointer>("Tutorial/Prefabs/TutorialPointer", m_canvas->Get());
        }
    }
    m_currentAction = action;
    // The delay counts from the request, not from finding the objects. With a delay of 2 at second
    // 20, objects found at 21 wait until 22, and objects found at 25 are pointed at immediately.
    m_showsAt = engine::Time::Now() + delay;
    // Set before seeking, because OnObjectBecomesAvailable ignores objects in any other state.
    m_pointerState = PointerState::WaitingForResolve;
    m_requestA = std::make_unique<SoughtObject>(m_objectFinderSystem, from, this);
    if (!to.empty()) m_requestB = std::make_unique<SoughtObject>(m_objectFinderSystem, to, this);
    // Both requests exist before either is sought. If the first object were reported while
    // m_requestB was still null, it would pass for a request with a single target.
    m_requestA->Seek();
    if (m_requestB) m_requestB->Seek();
}

void TutorialPointerController::OnObjectBecomesAvailable(ObjectRequest&) {
    if (m_pointerState != PointerState::WaitingForResolve) return;
    // Each of the two objects reports here, and only the later one finds both available.
    if (!m_requestA || !m_requestA->Available() || (m_requestB && !m_requestB->Available())) return;
    m_pointerState = PointerState::WaitingForDelay;
    TryPresent();
}

void TutorialPointerController::OnObjectBecomesUnavailable(ObjectRequest&) {
    // A gesture being shown ends for good: its state goes on to NoRequest, so the object's return
    // doesn't bring it back. One still waiting for its delay returns to the search and keeps its
    // m_showsAt.
    if (m_pointerState == PointerState::Presenting) DismissPointer();
    else if (m_pointerState == PointerState::WaitingForDelay) m_pointerState = PointerState::WaitingForResolve;
}

void TutorialPointerController::Update() {
    if (m_pointerState == PointerState::WaitingForDelay) TryPresent();
}

void TutorialPointerController::TryPresent() {
    // Before its time the state is left alone, so Update asks again in the next frame.
    if (engine::Time::Now() < m_showsAt || !m_currentPointer) return;
    m_canvas->SetActive(true);
    m_pointerState = PointerState::Presenting;
    const DynamicScreenPositionProvider where(m_requestA.get());
    switch (m_currentAction) {
        // A hand still shown for an earlier request leaves first; the pointer sees to that itself.
        case RequestedAction::Tap: return m_currentPointer->ShowExampleTap(where);
        case RequestedAction::DoubleTap: return m_currentPointer->ShowExampleDoubleTap(where);
        case RequestedAction::Pinch: return m_currentPointer->ShowExamplePinch(where, m_pinchDirection);
        case RequestedAction::Swipe:
            return m_currentPointer->ShowExampleDrag(where, DynamicScreenPositionProvider(m_requestB.get()));
    }
}

void TutorialPointerController::DismissPointer(std::function<void()> onComplete) {
    // One that was only asked for never comes.
    if (m_pointerState == PointerState::WaitingForResolve || m_pointerState == PointerState::WaitingForDelay)
        m_pointerState = PointerState::NoRequest;
    // With no hand to be seen there is nothing to animate, and onComplete isn't called.
    if (!m_currentPointer || !m_currentPointer->IsWorking() || m_currentPointer->IsPointerReset()) return;
    m_pointerState = PointerState::Dismissing;
    m_currentPointer->Dismiss([this, onComplete = std::move(onComplete)] {
        // Somebody may have asked for another one meanwhile.
        if (m_pointerState == PointerState::Dismissing) {
            // Reached only if no new request has changed the state during the animation; the
            // canvas would otherwise go off under the next gesture.
            m_pointerState = PointerState::NoRequest;
            m_canvas->SetActive(false);
        }
        if (onComplete) onComplete();
    });
}

void TutorialPointerController::RemoveCurrentRequests() {
    m_requestA.reset();
    m_requestB.reset();
}

void TutorialPointerController::OnSceneChanged() {
    DismissPointer();
    RemoveCurrentRequests();
}

}  // namespace Velmora::Tutorial
