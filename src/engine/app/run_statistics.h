#pragma once

#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/files.h"
#include "engine/base/json_value.h"

namespace engine {

// Measures a run for --stats: how long frames take the main thread, what they draw, what the longest ones did, and how
// much memory it took. Frames that begin a scene are counted apart.
class RunStatistics {
public:
    // `second` is the moment in the run; then come what the main thread itself worked, and what it was held up by, such
    // as the disk. Frames without calls were not drawn: behind a still cover nobody watches them.
    void AddFrame(double second, double workSeconds, double drawSeconds, double heldUpSeconds, int drawCalls);
    bool Write(const Path& file, double secondsToFirstFrame) const;
    // For what the game itself measures: its listeners add to the report.
    static Event<JsonValue&>& WritingEvent();

private:
    struct Frame {
        double second, work, draw, heldUp, waited;
        bool isLoading, isDrawn;
        std::vector<std::string> notes;

        double Length() const { return work + draw + heldUp; }
    };
    std::vector<Frame> m_frames;
    int m_mostDrawCalls = 0;
    long m_allDrawCalls = 0;
};

}  // namespace engine
