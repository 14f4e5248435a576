/*
 * Builds routines from engine awaitables, with optional callbacks that run once the wait or the
 * work is over. The routines take their arguments by value, because they run on after the call
 * that made them has returned. The sequence and set helpers take over the routines they are given
 * and wait for them, while RunAsync only starts them.
 */
#include "core/animation/coroutine_utils.h"

#include <algorithm>

#include "core/utils/math_utils.h"

namespace Velmora {

using engine::Routine;

// Each call makes another object with its own runner.
CoroutineRunner& CoroutineRunner::Create() {
    engine::Object& object = engine::Object::Create("CoroutineRunner");
    object.KeepAcrossScenes();
    return object.Add<CoroutineRunner>();
}

Routine CoroutineUtils::WaitOn(std::function<bool()> condition, Callback onComplete) {
    const auto untilItHolds = engine::Until(std::move(condition));
    co_await untilItHolds;
    if (onComplete) onComplete();
}

Routine CoroutineUtils::WaitFor(float waitDurationInSeconds, Callback action) {
    // Zero or less skips the wait, so the action runs without losing a frame.
    if (waitDurationInSeconds > 0) co_await engine::Seconds(waitDurationInSeconds);
    if (action) action();
}

engine::RoutineHandle CoroutineUtils::WaitFor(engine::Component& host, float time, Callback action) {
    return host.StartRoutine(WaitFor(time, std::move(action)));
}

Routine CoroutineUtils::WaitForTaskToComplete(engine::Task<> task) { co_await task; }

Routine CoroutineUtils::RunCallbackAsCoroutine(Callback callback) {
    if (callback) callback();
    // In a sequence this puts the next step one frame after the callback, even when the callback
    // is empty.
    co_await engine::NextFrame();
}

Routine CoroutineUtils::MoveTo(engine::Ref<engine::Object> object, engine::Vec3 target, float duration,
                               Callback onFinished) {
    return MoveTo(object, target, duration, engine::Curve::Easing(engine::Ease::EaseInOutQuad), std::move(onFinished));
}

Routine CoroutineUtils::MoveTo(engine::Ref<engine::Object> object, engine::Vec3 target, float duration,
                               engine::Curve curve, Callback onFinished) {
    const engine::Vec3 start = object ? object->LocalPosition() : target;
    float elapsed = 0;
    // The object is tested again after each frame, as it may go away during the move; the loop
    // then ends and onFinished still runs.
    while (object && elapsed < duration) {
        // The cap makes the last step land on the duration: with 0.5 s and frames of 0.2 s,
        // elapsed goes 0.2, 0.4, 0.5, and the curve is read at 0.4, 0.8 and 1.
        elapsed = std::min(elapsed + engine::Time::Delta(), duration);
        object->SetLocalPosition(start + (target - start) * curve.At(elapsed / duration));
        // No wait after the last step, so onFinished runs in the frame in which the move ends.
        if (elapsed < duration) co_await engine::NextFrame();
    }
    if (onFinished) onFinished();
}

Routine CoroutineUtils::NormalisedTimeFunction(float duration, std::function<void(float)> onUpdate,
                                               Callback onComplete) {
    if (duration >= 0) {
        float time = 0;
        while (time < 1) {
            // A duration of 2 with frames of 0.5 s gives 0.25, 0.5, 0.75, 1. Zero gives a single
            // update with 1, which also avoids the division; a negative duration skips the updates
            // and goes straight to onComplete.
            time = duration > 0 ? std::min(time + engine::Time::Delta() / duration, 1.0f) : 1;
            if (onUpdate) onUpdate(time);
            co_await engine::NextFrame();
        }
    }
    if (onComplete) onComplete();
}

Routine CoroutineUtils::RunInMixedSequence(std::vector<Step> elements) {
    for (Step& element : elements) {
        if (auto* callback = std::get_if<Callback>(&element)) co_await RunCallbackAsCoroutine(std::move(*callback));
        else co_await std::move(std::get<Routine>(element));
    }
}

Routine CoroutineUtils::RunSequenceWithCallback(Callback onComplete, Routines routines) {
    co_await engine::InSequence(std::move(routines));
    if (onComplete) onComplete();
}

Routine CoroutineUtils::RunSetWithCallback(Callback onComplete, Routines routines) {
    co_await engine::AllOf(std::move(routines));
    if (onComplete) onComplete();
}

Routine CoroutineUtils::RunWithCallback(Routine routine, Callback onComplete) {
    co_await std::move(routine);
    if (onComplete) onComplete();
}

Routine CoroutineUtils::RunAsync(engine::Ref<engine::Component> host, Routines routines) {
    for (Routine& routine : routines) {
        // The host is checked before each start; once it is gone, the remaining routines are not
        // started.
        if (host) host->StartRoutine(std::move(routine));
    }
    co_await engine::NextFrame();
}

}  // namespace Velmora
