#pragma once

namespace engine {

class Container;

// The steps of one frame, in the order that the whole game relies on. The main loop and tests play them:
// input, work posted from other threads, services, components, routines and tasks, animations, late updates, layout;
// then drawing; then what waits for the end of the frame, and destructions.
class Frame {
public:
    static void BeforeDrawing(double seconds, Container& project);
    static void AfterDrawing();
    // A whole frame without drawing.
    static void Step(double seconds, Container& project);
    // Ends everything that a run started: scenes, routines, tasks, threads.
    static void EndAll();
};

}  // namespace engine
