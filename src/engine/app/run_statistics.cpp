/*
 * Gathers a record of each frame it is given and condenses them into a JSON report. AddFrame joins
 * the caller's times with the page that FrameDiary kept meanwhile, which adds the waiting, the
 * notes and whether the frame was loading. Write then sorts the frames into series, has Spread
 * reduce each series to a few figures, and picks out the longest frames by name. Listeners of
 * WritingEvent get the finished report by reference before it goes to the file.
 */
#include "engine/app/run_statistics.h"

#include <algorithm>
#include <cmath>

#include <sys/resource.h>

#include "engine/app/frame_diary.h"
#include "engine/base/json_mapping.h"

namespace engine {

namespace {

// Keeps three decimals: 0.0166667 s becomes 16667 whole microseconds and then 16.667 ms.
double Milliseconds(double seconds) { return std::round(seconds * 1e6) / 1e3; }

// Works on a copy, since it has to sort. The position is rounded down: of ten values, p95 is at
// 0.95 * 9 = 8.55, so index 8, the ninth smallest. An empty series gives null instead of zeros.
JsonValue Spread(std::vector<double> seconds) {
    if (seconds.empty()) return nullptr;
    std::sort(seconds.begin(), seconds.end());
    const auto at = [&seconds](double part) {
        return Milliseconds(seconds[static_cast<std::size_t>(part * static_cast<double>(seconds.size() - 1))]);
    };
    return {{"median", at(0.5)}, {"p95", at(0.95)}, {"p99", at(0.99)}, {"most", at(1)}};
}

}  // namespace

void RunStatistics::AddFrame(double second, double workSeconds, double drawSeconds, double heldUpSeconds,
                             int drawCalls) {
    FrameDiary::Page page = FrameDiary::TurnPage();
    // Waiting is reported as a series of its own, so it is taken out here: 10 ms held up with 4 ms
    // waited leaves 6 ms. It never falls below zero.
    const double heldUp = std::max(heldUpSeconds - page.secondsWaited, 0.0);
    m_frames.push_back({second, workSeconds, drawSeconds, heldUp, page.secondsWaited, page.isLoading, drawCalls > 0,
                        std::move(page.notes)});
    m_mostDrawCalls = std::max(m_mostDrawCalls, drawCalls);
    m_allDrawCalls += drawCalls;
}

Event<JsonValue&>& RunStatistics::WritingEvent() {
    static Event<JsonValue&> event;
    return event;
}

bool RunStatistics::Write(const Path& file, double secondsToFirstFrame) const {
    constexpr std::size_t k_namedFrames = 20;
    std::vector<double> work, draw, heldUp, waited, loading;
    std::vector<const Frame*> longest;
    // Waiting and holdups count for all frames, but work and drawing only for drawn frames that
    // don't load. Loading frames go into one series of their own, drawn or not, so that they don't
    // distort the usual figures.
    for (const Frame& frame : m_frames) {
        waited.push_back(frame.waited);
        heldUp.push_back(frame.heldUp);
        if (frame.isDrawn) longest.push_back(&frame);
        if (frame.isLoading) {
            loading.push_back(frame.work + frame.draw);
        } else if (frame.isDrawn) {
            work.push_back(frame.work);
            draw.push_back(frame.draw);
        }
    }
    std::sort(longest.begin(), longest.end(), [](const Frame* a, const Frame* b) { return a->Length() > b->Length(); });
    longest.resize(std::min(longest.size(), k_namedFrames));
    JsonValue named = JsonValue::array();
    for (const Frame* frame : longest) {
        named.push_back({{"second", Milliseconds(frame->second) / 1e3},
                         {"workMilliseconds", Milliseconds(frame->work)},
                         {"drawMilliseconds", Milliseconds(frame->draw)},
                         {"heldUpMilliseconds", Milliseconds(frame->heldUp)},
                         {"did", frame->notes}});
    }
    JsonValue moments = JsonValue::array();
    for (const FrameDiary::Moment& moment : FrameDiary::Moments())
        moments.push_back({{"second", Milliseconds(moment.second) / 1e3}, {"what", moment.what}});
    // Linux gives ru_maxrss in kilobytes, hence the division by 1024 below.
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    JsonValue report{
        {"secondsToFirstFrame", secondsToFirstFrame},
        {"moments", moments},
        {"frames", m_frames.size()},
        {"workMilliseconds", Spread(work)},
        {"drawMilliseconds", Spread(draw)},
        {"loadingMilliseconds", Spread(loading)},
        {"heldUpMilliseconds", Spread(heldUp)},
        {"waitingMilliseconds", Spread(waited)},
        {"longestFrames", named},
        {"drawCalls",
         {{"mean", m_frames.empty() ? 0 : m_allDrawCalls / static_cast<long>(m_frames.size())},
          {"most", m_mostDrawCalls}}},
        {"peakMemoryMegabytes", usage.ru_maxrss / 1024},
    };
    WritingEvent().Raise(report);
    return Files::Write(file, FormatJson(report, true) + "\n");
}

}  // namespace engine
