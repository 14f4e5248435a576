#pragma once

#include <vector>

#include "engine/base/files.h"

namespace engine {

// Measures a run for --stats: how long frames take the main thread, what they draw, and how much memory it took.
class RunStatistics {
public:
    void AddFrame(double workSeconds, double drawSeconds, int drawCalls);
    bool Write(const Path& file, double secondsToFirstFrame) const;

private:
    std::vector<double> m_work, m_draw;
    int m_mostDrawCalls = 0;
    long m_allDrawCalls = 0;
};

}  // namespace engine
