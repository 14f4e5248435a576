#pragma once

#include <functional>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/task.h"

namespace engine {

// What the game still does after the player has closed it, such as a last message to a server. He doesn't see it, and
// it ends after a few seconds at most.
class LastWork {
public:
    static constexpr double k_longest = 3;  // seconds

    // Asks for the work, after everybody could save.
    static Event<std::vector<Task<>>&>& AskingEvent();
    // For the main loop: the game stands still meanwhile, only tasks go on.
    static void Finish(const std::function<void()>& hideGame);
};

}  // namespace engine
