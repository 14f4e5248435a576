/*
 * Drives coroutines that stretch over frames and keeps the list of started ones. A step goes down
 * to the innermost child: if its wait isn't over nothing happens, otherwise the body runs on to
 * its next wait. Entries leave the list only when no walk is under way, since a stepped routine
 * may start or stop others. The list has no lock, so starting, stopping and stepping belong on one
 * thread.
 */
#include "engine/base/routine.h"

#include "engine/base/log.h"

namespace engine {

bool Routine::Step() { return Advance(); }

bool Routine::StepAtEndOfFrame() {
    // A routine that waits for something else gives true below, or the runner would take it for
    // finished.
    if (IsDone()) return false;
    return IsWaitingForEndOfFrame() ? Advance() : true;
}

bool Routine::IsWaitingForEndOfFrame() const {
    const promise_type& promise = m_handle.promise();
    if (promise.child.m_handle) return promise.child.IsWaitingForEndOfFrame();
    return promise.wait && promise.wait->IsForEndOfFrame();
}

bool Routine::Advance() {
    if (IsDone()) return false;
    promise_type& promise = m_handle.promise();
    if (promise.child.m_handle) {
        // What a child throws here ends its parents too.
        if (promise.child.Advance()) return true;
        // Destroys the child's frame, with its local variables, before the parent goes on.
        promise.child = Routine();
    } else if (promise.wait) {
        if (!promise.wait->IsOver()) return true;
        promise.wait.reset();
    }
    m_handle.resume();
    if (promise.error) std::rethrow_exception(std::exchange(promise.error, nullptr));
    return !m_handle.done();
}

namespace {

struct Running {
    Routine routine;
    std::shared_ptr<RoutineHandle::State> state;
    const Tracked* owner;
    LifeWatch life;
    std::function<bool()> mustEnd;
    std::uint64_t startFrame;
    bool isStepping = false;

    bool IsOver() const { return !state->running || (life.WasGiven() && !life.IsAlive()); }
};

// Pointers, since a running routine may start others while it is stepped.
std::vector<std::unique_ptr<Running>> s_running;
int s_walks = 0;

template <class Step>
void StepOne(Running& running, Step step) {
    // A step may lead back to the same routine, and resuming a coroutine that isn't suspended is
    // undefined.
    if (running.IsOver() || running.isStepping) return;
    if (running.mustEnd && running.mustEnd()) {
        running.state->running = false;
        return;
    }
    running.isStepping = true;
    try {
        if (!step(running.routine)) running.state->running = false;
    } catch (...) {
        running.state->running = false;
        Log::CurrentException("A routine failed");
    }
    running.isStepping = false;
}

void Tidy() {
    if (s_walks > 0) return;
    std::vector<std::unique_ptr<Running>> ended;  // destroyed last: their variables may start or stop routines
    std::erase_if(s_running, [&](auto& running) {
        if (!running->IsOver() || running->isStepping) return false;
        // An owner's death leaves the state untouched; handles learn of it here.
        running->state->running = false;
        ended.push_back(std::move(running));
        return true;
    });
}

template <class Step>
void StepEach(Step step) {
    ++s_walks;
    // An index, since a step may add to the vector and move its storage. The count is taken first,
    // so newcomers aren't stepped by this walk.
    for (std::size_t i = 0, count = s_running.size(); i < count; ++i) step(*s_running[i]);
    --s_walks;
    Tidy();
}

}  // namespace

RoutineHandle RoutineRunner::Start(Routine routine, const Tracked* owner, std::function<bool()> mustEnd) {
    auto state = std::make_shared<RoutineHandle::State>();
    s_running.push_back(std::make_unique<Running>(
        Running{std::move(routine), state, owner, LifeWatch(owner), std::move(mustEnd), Time::Frame()}));
    Running& running = *s_running.back();
    ++s_walks;
    StepOne(running, [](Routine& started) { return started.Step(); });
    --s_walks;
    Tidy();
    return RoutineHandle(state);
}

// Null stops the routines started without an owner.
void RoutineRunner::StopAll(const Tracked* owner) {
    for (const auto& running : s_running) {
        if (running->owner == owner) running->state->running = false;
    }
    Tidy();
}

void RoutineRunner::StepAll() {
    StepEach([](Running& running) {
        // Start has already stepped it in this frame: begun in frame 10, it goes on in 11. The
        // walk at the end of the frame has no such check.
        if (running.startFrame == Time::Frame()) return;
        StepOne(running, [](Routine& routine) { return routine.Step(); });
    });
}

void RoutineRunner::StepAtEndOfFrame() {
    StepEach([](Running& running) { StepOne(running, [](Routine& routine) { return routine.StepAtEndOfFrame(); }); });
}

// Variables destroyed here may start routines anew, so this repeats until none are left.
void RoutineRunner::DropAll() {
    while (!s_running.empty()) std::exchange(s_running, {}).clear();
}

Routine AllOf(std::vector<Routine> routines) {
    bool running = true;
    while (running) {
        running = false;
        // Unlike ||, |= steps every routine. If two need 1 and 3 steps, this ends in the third.
        for (Routine& routine : routines) running |= routine.Step();
        if (running) co_await NextFrame();
    }
}

// Each begins only when the one before has ended; if one throws, the rest never start.
Routine InSequence(std::vector<Routine> routines) {
    for (Routine& routine : routines) co_await std::move(routine);
}

}  // namespace engine
