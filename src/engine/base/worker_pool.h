#pragma once

#include <functional>

namespace engine {

// A few threads for work that would hold up a frame: parsing, hashing, resolving a board, writing files.
class WorkerPool {
public:
    static void Run(std::function<void()> work);

    // Makes runs repeatable: one thread, whose work the main loop waits for in every frame.
    static void WorkInStep();
    static bool WorksInStep();
    static void WaitUntilIdle();
    // Finishes all work and ends the threads; they start again when needed.
    static void Stop();
};

}  // namespace engine
