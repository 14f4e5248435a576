#pragma once

#include <functional>
#include <variant>
#include <vector>

#include "engine/animation/curve.h"
#include "engine/scene/component.h"

namespace Velmora {

// Where services that are no components run their routines.
class CoroutineRunner : public engine::Component {
public:
    // On an object that survives scene loads.
    static CoroutineRunner& Create();
};

// Ready-made routines for waiting, moving things and playing routines together. None runs before it is started;
// callbacks may be left out.
class CoroutineUtils {
public:
    using Callback = std::function<void()>;
    using Routines = std::vector<engine::Routine>;
    using Step = std::variant<Callback, engine::Routine>;

    static engine::Routine WaitOn(std::function<bool()> condition, Callback onComplete = {});
    // In scaled game time; at once when there is nothing to wait for.
    static engine::Routine WaitFor(float waitDurationInSeconds, Callback action);
    static engine::RoutineHandle WaitFor(engine::Component& host, float time, Callback action);
    static engine::Routine WaitForTaskToComplete(engine::Task<> task);
    // Takes a frame.
    static engine::Routine RunCallbackAsCoroutine(Callback callback);

    // Moves an object within its parent, and has it in place at the end.
    static engine::Routine MoveTo(engine::Ref<engine::Object> object, engine::Vec3 target, float duration,
                                  Callback onFinished = {});
    static engine::Routine MoveTo(engine::Ref<engine::Object> object, engine::Vec3 target, float duration,
                                  engine::Curve curve, Callback onFinished = {});
    // Tells a time that runs from 0 to exactly 1, then the end in the frame behind that.
    static engine::Routine NormalisedTimeFunction(float duration, std::function<void(float)> onUpdate,
                                                  Callback onComplete = {});

    static engine::Routine RunInSequence(Routines routines) { return RunSequenceWithCallback({}, std::move(routines)); }
    static engine::Routine RunInMixedSequence(std::vector<Step> elements);
    static engine::Routine RunSequenceWithCallback(Callback onComplete, Routines routines);
    static engine::Routine RunInParallel(Routines routines) { return RunSetWithCallback({}, std::move(routines)); }
    static engine::Routine RunSetWithCallback(Callback onComplete, Routines routines);
    static engine::Routine RunWithCallback(engine::Routine routine, Callback onComplete);
    // Starts them on the host without waiting for their end.
    static engine::Routine RunAsync(engine::Ref<engine::Component> host, Routines routines);
};

}  // namespace Velmora
