#pragma once

#include <vector>

#include "core/input/gesture.h"
#include "core/input/input_service.h"

namespace Velmora {

// Feeds the touches of the game world to all recognisers whose kind is allowed. One that is destroyed leaves by itself.
class GestureService : public engine::IDisposable {
public:
    // The kinds that hear of touches; tutorials and popups take some away.
    GestureType AllowedGesturesMask = GestureType::All;

    GestureService(InputService& inputService, UpdateController& updateController);
    ~GestureService() override { Dispose(); }
    void Dispose() override;

    // Both take effect with the next frame.
    void AddGesture(Gesture& gesture) { m_gesturesToAdd.emplace_back(&gesture); }
    void RemoveGesture(Gesture& gesture) { m_gesturesToRemove.emplace_back(&gesture); }

    bool IsGestureAllowed(GestureType type) const;
    void CancelAllGestures();
    void Update();

private:
    using TouchHandler = void (Gesture::*)(int, const DateTime&, engine::Vec2);
    template <TouchHandler Handler>
    void HandOn(int touchIndex, const DateTime& timeStamp, engine::Vec2 position);

    InputService* m_inputService;
    engine::Ref<UpdateController> m_updateController;
    std::vector<engine::Ref<Gesture>> m_gestures;
    std::vector<engine::Ref<Gesture>> m_gesturesToAdd;
    std::vector<engine::Ref<Gesture>> m_gesturesToRemove;
};

}  // namespace Velmora
