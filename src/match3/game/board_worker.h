#pragma once

#include <condition_variable>
#include <memory>
#include <mutex>
#include <string>

#include "board/play/board_view_interfaces.h"

namespace Velmora::MatchThree {

// Resolves a board on a worker thread, and gives out the steps while later ones are still being made. One board at a
// time.
class BoardWorker {
public:
    BoardWorker() = default;
    ~BoardWorker() { Stop(); }
    BoardWorker(const BoardWorker&) = delete;
    BoardWorker& operator=(const BoardWorker&) = delete;

    // Only while idle. Until it is idle again, the board and its game belong to the worker.
    void Start(Grid::GridResolver& resolver);
    bool IsIdle() const;
    // The steps that were finished since the last call. The last ones come when the worker is idle again; after a
    // failure there may be none among them.
    Grid::StagesToShow TakeSteps();
    // What went wrong since the last call, or nothing.
    std::string TakeFailure();
    // Leaves the board as soon as its current pass is over, and waits for that.
    void Stop();

private:
    void Resolve(Grid::GridResolver& resolver);
    bool Publish(const Grid::GridResolver& resolver, bool isLast);

    mutable std::mutex m_lock;
    std::condition_variable m_ended;
    bool m_isBusy = false;
    bool m_shouldStop = false;
    Grid::StagesToShow m_ready;
    int m_publishedCount = 0;
    std::string m_failure;
};

}  // namespace Velmora::MatchThree
