#pragma once

#include <functional>
#include <string>

#include "engine/scene/component.h"

namespace Velmora::DialogueSystem {

// How scripts move whoever and whatever is on the stage, whether it is a cut-out figure or a single picture.
class DialogueAnimatorController : public engine::Component {
public:
    using Callback = std::function<void()>;
    virtual void PlayAnimation(const std::string& clipId, int layer, Callback onPlaybackComplete, bool randomStart,
                               bool randomSpeed) = 0;
    virtual void SetFlipX(bool flip) = 0;
    virtual void SetPose(const std::string& poseId) = 0;
    virtual void SetDarken(bool darken) = 0;
    // Moves the mouth for as long as a line is typed.
    virtual void SetTalking(bool /*isTalking*/) {}

    DESCRIBE(DialogueAnimatorController, (engine::Component))
};

}  // namespace Velmora::DialogueSystem
