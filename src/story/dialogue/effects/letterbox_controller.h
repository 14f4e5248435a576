#pragma once

#include <functional>

#include "engine/animation/curve.h"
#include "engine/scene/component.h"
#include "engine/ui/fitters.h"

namespace Velmora::DialogueSystem {

// Brings in the bars above and below a dialogue, as in a film, and takes them away again. The mask is the rectangle
// between the bars; its distance from the edges in the template is how far they come in.
class LetterboxController : public engine::Component {
public:
    using Callback = std::function<void()>;

    void StartBringInLetterbox() { StartBringInLetterbox({}); }
    void StartBringInLetterbox(Callback onSetupComplete);
    void StartDismissLetterbox();

protected:
    void OnCreated() override;

private:
    enum class AnimationMode { Present, Dismiss };
    engine::Routine Present(Callback onSetupComplete);
    engine::Routine Animate(AnimationMode mode);
    void SetBars(float amount);

    engine::Ref<engine::Object> LetterboxRoot;
    engine::Ref<engine::AspectFitter> Constraint;
    engine::Ref<engine::Object> LetterboxMask;
    float TimeToAnimateLetterbox = 0.4f;
    engine::Curve LetterboxCurve;

    float m_height = 0;
    engine::RoutineHandle m_animation;
    DESCRIBE(LetterboxController, (engine::Component), LetterboxRoot, Constraint, LetterboxMask, TimeToAnimateLetterbox,
             LetterboxCurve, (void())StartBringInLetterbox, StartDismissLetterbox)
};

}  // namespace Velmora::DialogueSystem
