#pragma once

#include <functional>
#include <vector>

#include "core/popups/screen_covering_controller.h"

namespace Velmora {

// Darkens the screen, blocks all input, or waits for the next tap anywhere; tutorials work with it.
// The cover is made when something needs it and goes when nothing does any more.
class ScreenCoveringService {
public:
    using Callback = std::function<void()>;

    // Runs at the next tap. The number serves to take it back.
    int RegisterCallbackOnce(Callback callback);
    void UnregisterCallback(int number);

    // Taps run no callbacks meanwhile; those waiting stay.
    void StartBlockingInput();
    void StopBlockingInput();

    // What lies below can't be touched, nor be closed by the back key.
    bool CatchesInput() const { return m_screenCover && m_screenCover->ShouldCatchInput(); }

    void DimScreen(float alpha);
    void UnDimScreen();

private:
    struct WaitingCallback {
        int number;
        Callback callback;
    };
    // A cover ends with its scene, and with it what the scene wanted of it.
    void ForgetLostCover();
    bool IsCoverNeeded() const { return !m_callbacks.empty() || m_isDimmingScreen || m_isBlockingInput; }
    ScreenCoveringController* GetOrCreateCover();
    // Removes the cover, or lets taps through when it only has to be seen.
    void ReviewCover();
    void OnInput();

    engine::Ref<ScreenCoveringController> m_screenCover;
    bool m_hasCover = false;
    std::vector<WaitingCallback> m_callbacks;
    int m_lastNumber = 0;
    bool m_isDimmingScreen = false;
    bool m_isBlockingInput = false;
};

}  // namespace Velmora
