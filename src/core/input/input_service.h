#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/services/update_controller.h"
#include "core/utils/date_time.h"
#include "engine/base/container.h"
#include "engine/base/event.h"
#include "engine/base/math.h"

namespace Velmora {

// Tells the game world what the player's fingers do, once a frame. Touches that begin on the interface never get here.
// The mouse counts as fingers too, one for each button, and its wheel as two fingers that pinch.
//
// A scene that lies over another one binds a service of its own. While it lives, the ones below hear neither fingers
// nor the back key.
class InputService : public engine::Tracked, public engine::IDisposable {
public:
    // The finger, the moment in world time, and the place in pixels from the bottom left.
    using TouchEvent = engine::Event<int, const DateTime&, engine::Vec2>;

    TouchEvent OnTouchBeganEvent;
    TouchEvent OnTouchMovedEvent;
    TouchEvent OnTouchEndedEvent;
    TouchEvent OnTouchStationaryEvent;
    // Fingers were taken away without an end: by the system, or because input was switched off. Forget about them.
    engine::Event<> OnTouchesLostEvent;
    engine::Event<> OnBackButtonPressedEvent;
    engine::Event<const std::string& /* key */> OnKeyPressedEvent;
    engine::Event<> OnOrientationOrResolutionChangedEvent;

    explicit InputService(UpdateController& updateController);
    ~InputService() override { Dispose(); }
    void Dispose() override;

    // Switches the game world's and the interface's touches and the back key off together.
    bool Active() const { return m_active; }
    void SetActive(bool isActive);

    static inline bool UIBlocksInput = true;

    void Update();
    // Two fingers that pinch around a point: the mouse's wheel, and tests.
    void SpoofPinchZoom(float delta, engine::Vec2 mousePosition);

private:
    bool IsOnTop() const { return s_services.back() == this; }
    void HandleOrientationOrResolutionChange();
    void ReadTouches();
    void LoseTouches();

    static inline std::vector<const InputService*> s_services;  // the one on top last

    engine::Ref<UpdateController> m_updateController;
    std::set<int> m_activeTouches;  // those that began in the game world
    bool m_active = true;
    engine::Vec2 m_resolution;
};

}  // namespace Velmora
