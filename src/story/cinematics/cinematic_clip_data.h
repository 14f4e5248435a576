#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/ui/wired_calls.h"
#include "story/cinematics/orthographic_camera_data.h"

namespace Velmora::CinematicEngine {

// Something that a clip can set off by name: `{"time": 2, "call": "Trigger", "argument": "lampGoesOut"}`
struct CinematicCallbackBinding {
    std::string CallbackName;
    engine::WiredCalls Callback;
    DESCRIBE(CinematicCallbackBinding, (), CallbackName, Callback)
};

// One clip of a cinematic: a scene with an animator. It is over when the animator enters the state that a
// CinematicExitState beside it names, or when a clip event calls OnClipFinishState.
class CinematicClipData : public engine::Component {
public:
    engine::Event<> OnFinish;

    const std::string& Name() const { return m_name; }
    const OrthographicCameraData& GetCameraData() const { return CameraData; }
    void Play() { GetObject().SetActive(true); }
    void Disable() { GetObject().SetActive(false); }
    void Trigger(const std::string& callbackName);
    void OnClipFinishState() { OnFinish.Raise(); }
    // Scales what was made for one camera so that it fills the width of another.
    void FitInCamera(const OrthographicCameraData& camera);

protected:
    void OnStart() override;

private:
    engine::Ref<engine::Animator> Animator;  // none: the first below
    std::string m_name;
    std::vector<CinematicCallbackBinding> Callbacks;
    OrthographicCameraData CameraData;
    DESCRIBE(CinematicClipData, (engine::Component), Animator, m_name, Callbacks, CameraData, Trigger,
             OnClipFinishState)
};

// Beside a clip's animator: entering this state ends the clip.
class CinematicExitState : public engine::Component {
public:
    const std::string& State() const { return m_state; }

protected:
    void OnCreated() override;

private:
    void OnStateEntered(int stateHash, int pathHash);

    std::string m_state = "Exit";
    DESCRIBE(CinematicExitState, (engine::Component), m_state)
};

}  // namespace Velmora::CinematicEngine
