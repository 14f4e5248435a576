#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What kept the main thread busy in this frame, so that --stats can say why a frame took long. Costs nothing otherwise.
class FrameDiary {
public:
    static void Open();
    // What the calling thread itself has worked: whatever else the machine does meanwhile isn't in it.
    static double SecondsWorked();
    // What it has stood still for, such as the disk. A machine that had no processor free for it doesn't count either.
    static double SecondsHeldUp();

    // One thing that the main thread does, for as long as this lives:
    //     const FrameDiary::Work work("picture", "ui/panel");
    class Work {
    public:
        Work(std::string_view what, std::string_view name);
        ~Work();
        Work(const Work&) = delete;
        Work& operator=(const Work&) = delete;

    private:
        std::string m_name;  // empty when nobody will read it
        double m_start = 0, m_heldUpBefore = 0;
    };
    // A scene begins: nobody expects such a frame to be short.
    static void NoteScene();
    // Something that a player waits for: "WorldBuilderScene is open".
    static void NoteMoment(std::string_view what);
    // The main thread had nothing to do but to wait for others.
    static void NoteWaiting(double seconds);

    struct Page {
        std::vector<std::string> notes;
        bool isLoading = false;
        double secondsWaited = 0;
    };
    // The frame's notes; the next frame begins with none.
    static Page TurnPage();

    struct Moment {
        double second;  // since the program began, on a real clock
        std::string what;
    };
    static const std::vector<Moment>& Moments();
};

}  // namespace engine
