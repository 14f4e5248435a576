#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/finder/sought_object.h"
#include "story/tutorials/guidance/tutorial_pointer.h"

namespace Velmora::Tutorial {

// Has the hand show a gesture on things that tutorials name: as soon as they are on the screen and the delay is over.
// There is one hand, and the newest request has it.
class TutorialPointerController : public IObjectRequestListener, public engine::Tracked, public engine::IDisposable {
public:
    TutorialPointerController(ObjectFinderSystem& objectFinder, UpdateController& updateController);
    ~TutorialPointerController() override { Dispose(); }
    void Dispose() override;

    void AddPointerTapObjectRequest(const std::string& request, float delay) {
        BeginNewRequest(RequestedAction::Tap, delay, request);
    }
    void AddPointerDoubleTapRequest(const std::string& request, float delay) {
        BeginNewRequest(RequestedAction::DoubleTap, delay, request);
    }
    void AddPointerPinchRequest(const std::string& request, TutorialPinchDirection direction, float delay) {
        m_pinchDirection = direction;
        BeginNewRequest(RequestedAction::Pinch, delay, request);
    }
    void AddPointerSwipeBetweenObjectsRequest(const std::string& from, const std::string& to, float delay) {
        BeginNewRequest(RequestedAction::Swipe, delay, from, to);
    }
    // The callback comes when the hand has gone; never when there was none.
    void DismissPointer(std::function<void()> onComplete = {});
    void RemoveCurrentRequests();

    void Update();
    void OnObjectBecomesAvailable(ObjectRequest& request) override;
    void OnObjectBecomesUnavailable(ObjectRequest& request) override;

private:
    enum class RequestedAction { Tap, DoubleTap, Pinch, Swipe };
    enum class PointerState { NoRequest, WaitingForResolve, WaitingForDelay, Presenting, Dismissing };

    void BeginNewRequest(RequestedAction action, float delay, const std::string& from, const std::string& to = {});
    void TryPresent();
    void OnSceneChanged();

    ObjectFinderSystem& m_objectFinderSystem;
    engine::Ref<UpdateController> m_updateController;
    std::unique_ptr<GuidanceCanvas> m_canvas;  // made with the first request
    engine::Ref<TutorialPointer> m_currentPointer;
    std::unique_ptr<SoughtObject> m_requestA, m_requestB;  // the second one for a swipe
    RequestedAction m_currentAction = RequestedAction::Tap;
    TutorialPinchDirection m_pinchDirection = TutorialPinchDirection::In;
    double m_showsAt = 0;
    PointerState m_pointerState = PointerState::NoRequest;
};

}  // namespace Velmora::Tutorial
