#pragma once

#include <functional>

namespace engine {

// Brings work from other threads to the main thread, where everything that touches the game's objects runs.
class MainThread {
public:
    // Runs the work in a later frame, in the order of posting. Callable from any thread.
    static void Post(std::function<void()> work);
    static bool IsCurrent();

    // For the main loop: runs what was posted before this call; what comes meanwhile waits for the next frame.
    static void RunPosted();
    // Marks the calling thread as the main one; the first thread that asks is it otherwise.
    static void Claim();
    static void DropPosted();
};

}  // namespace engine
