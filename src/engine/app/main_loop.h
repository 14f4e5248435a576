#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>

#include "engine/app/run_options.h"
#include "engine/app/run_statistics.h"
#include "engine/app/touch_script.h"
#include "engine/base/container.h"
#include "engine/base/event.h"

namespace engine {

class Renderer;
class Window;

// Another game has the player's folder.
class FolderInUse : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Opens the window, plays frames until somebody quits, and takes the pictures and measurements that were asked for.
class MainLoop {
public:
    // `name` is the game's, for the window and the player's folder. Throws FolderInUse when the game is running
    // already.
    MainLoop(RunOptions options, const std::string& title, const std::string& name);
    ~MainLoop();

    const RunOptions& Options() const { return m_options; }
    // Plays the game that hangs below the project's container; gives the program's exit code.
    int Run(Container& project);

    static void Quit(int exitCode = 0);
    // Frames each second, at most.
    static void SetFrameRate(int frameRate);
    // For a chain of steps that each take a frame, with little to see meanwhile: for so long at most, frames follow
    // each other at once, and few are drawn. The start begins so.
    static void Hurry(double seconds);
    static bool IsHurrying();
    // So far. A frame that equals the last one isn't drawn.
    static long FramesDrawn();
    // For who draws a picture of his own between two frames.
    static Renderer& GetRenderer() { return *s_renderer; }
    // Before anything ends, so that the game can save.
    static Event<>& QuittingEvent();

private:
    void FeedInput();
    bool IsDrawnNow() const;
    bool IsPictureDue() const;
    bool ShowsTheSame();
    void Draw();
    void TakePictures();
    void WaitForNextFrame();

    RunOptions m_options;
    std::unique_ptr<Window> m_window;
    std::unique_ptr<Renderer> m_renderer;
    static inline Renderer* s_renderer = nullptr;
    TouchScript m_touches;
    RunStatistics m_statistics;
    double m_now = 0;  // game time of a run without a window
    double m_lastDrawn = -1;
    int m_movingFrames = 0;  // in a row
};

}  // namespace engine
