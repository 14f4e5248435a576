#include "engine/app/run_statistics.h"

#include <algorithm>

#include <sys/resource.h>

#include "engine/base/json_mapping.h"

namespace engine {

namespace {

JsonValue Milliseconds(std::vector<double> seconds) {
    if (seconds.empty()) return nullptr;
    std::sort(seconds.begin(), seconds.end());
    const auto at = [&seconds](double part) {
        const auto place = static_cast<std::size_t>(part * static_cast<double>(seconds.size() - 1));
        return std::round(seconds[place] * 1e6) / 1e3;
    };
    return {{"median", at(0.5)}, {"p95", at(0.95)}, {"p99", at(0.99)}, {"most", at(1)}};
}

}  // namespace

void RunStatistics::AddFrame(double workSeconds, double drawSeconds, int drawCalls) {
    m_work.push_back(workSeconds);
    m_draw.push_back(drawSeconds);
    m_mostDrawCalls = std::max(m_mostDrawCalls, drawCalls);
    m_allDrawCalls += drawCalls;
}

bool RunStatistics::Write(const Path& file, double secondsToFirstFrame) const {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    const JsonValue report{
        {"secondsToFirstFrame", secondsToFirstFrame},
        {"frames", m_work.size()},
        {"workMilliseconds", Milliseconds(m_work)},
        {"drawMilliseconds", Milliseconds(m_draw)},
        {"drawCalls",
         {{"mean", m_work.empty() ? 0 : m_allDrawCalls / static_cast<long>(m_work.size())}, {"most", m_mostDrawCalls}}},
        {"peakMemoryMegabytes", usage.ru_maxrss / 1024},
    };
    return Files::Write(file, FormatJson(report, true) + "\n");
}

}  // namespace engine
