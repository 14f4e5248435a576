/*
 * Passes the touches of the input service on to the listed gestures and gives them a turn once a
 * frame. Touches go through HandOn, which checks the mask for each gesture, while cancelling and
 * Update reach the masked kinds too. Additions and removals wait in two lists until Update, so a
 * gesture may ask for either while the main list is being walked.
 */
#include "core/input/gesture_service.h"

#include <algorithm>

namespace Velmora {

GestureService::GestureService(InputService& inputService, UpdateController& updateController)
    : m_inputService(&inputService), m_updateController(&updateController) {
    inputService.OnTouchBeganEvent.Add(this, &GestureService::HandOn<&Gesture::OnTouchBegan>);
    inputService.OnTouchMovedEvent.Add(this, &GestureService::HandOn<&Gesture::OnTouchMoved>);
    inputService.OnTouchEndedEvent.Add(this, &GestureService::HandOn<&Gesture::OnTouchEnded>);
    inputService.OnTouchStationaryEvent.Add(this, &GestureService::HandOn<&Gesture::OnTouchStationary>);
    inputService.OnTouchesLostEvent.Add(this, &GestureService::CancelAllGestures);
    inputService.OnOrientationOrResolutionChangedEvent.Add(this, &GestureService::CancelAllGestures);
    updateController.RegisterCallback({this, &GestureService::Update});
}

void GestureService::Dispose() {
    // The destructor calls this again after an explicit Dispose, and the null pointer makes that
    // second call do nothing. The input service must still be alive at the first.
    if (!m_inputService) return;
    m_inputService->OnTouchBeganEvent.RemoveAll(this);
    m_inputService->OnTouchMovedEvent.RemoveAll(this);
    m_inputService->OnTouchEndedEvent.RemoveAll(this);
    m_inputService->OnTouchStationaryEvent.RemoveAll(this);
    m_inputService->OnTouchesLostEvent.RemoveAll(this);
    m_inputService->OnOrientationOrResolutionChangedEvent.RemoveAll(this);
    m_inputService = nullptr;
    if (m_updateController) m_updateController->RemoveCallback({this, &GestureService::Update});
}

bool GestureService::IsGestureAllowed(GestureType type) const {
    // The whole type must be in the mask. The first test makes an empty mask refuse even
    // GestureType::None, which would pass the second.
    return AllowedGesturesMask != GestureType::None && (AllowedGesturesMask & type) == type;
}

template <GestureService::TouchHandler Handler>
void GestureService::HandOn(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) {
    for (const auto& gesture : m_gestures) {
        if (gesture && IsGestureAllowed(gesture->GetGestureType())) {
            (gesture.Get()->*Handler)(touchIndex, timeStamp, position);
        }
    }
}

void GestureService::CancelAllGestures() {
    for (const auto& gesture : m_gestures) {
        if (gesture) gesture->Cancel();
    }
}

void GestureService::Update() {
    m_gestures.insert(m_gestures.end(), m_gesturesToAdd.begin(), m_gesturesToAdd.end());
    m_gesturesToAdd.clear();
    for (const auto& gesture : m_gesturesToRemove) {
        // Additions came first and one request takes out one entry, so a listed gesture that is
        // removed and added again within a frame goes from two entries back to one and stays.
        const auto found = std::find(m_gestures.begin(), m_gestures.end(), gesture);
        if (found != m_gestures.end()) m_gestures.erase(found);
    }
    m_gesturesToRemove.clear();
    std::erase_if(m_gestures, [](const auto& gesture) { return !gesture; });
    for (const auto& gesture : m_gestures) {
        if (gesture) gesture->Update();
    }
}

}  // namespace Velmora
