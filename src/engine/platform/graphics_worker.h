#pragma once

#include <functional>

namespace engine {

// A thread that reaches the graphics memory beside the frames: without a graphics chip, making room for a large picture
// takes as long as several frames. It must neither draw nor change what is drawn, since not every driver guards that.
class GraphicsWorker {
public:
    // For the thread that draws, once the window is open.
    static void Start();
    // Drops what is still waiting.
    static void Stop();

    // One piece of work after the other. Any thread may ask.
    static void Run(std::function<void()> work);
    // Not every machine allows the thread. Without it the main loop does one piece of work in each frame.
    static bool HasThread();
    static void WorkInFrame();
};

}  // namespace engine
