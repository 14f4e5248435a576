#pragma once

#include <set>
#include <string>
#include <vector>

// What the story tells whoever counts, or prepares adverts.

namespace Velmora {

struct CurrentEpisodeSignal {
    std::string EpisodeId;
};
struct CurrentChapterSignal {
    std::string ChapterId;
};
struct TaskCompletedSignal {
    std::set<std::string> Context;      // where its steps took the player
    std::vector<std::string> TaskType;  // the kinds of its steps
    std::string TaskId;
    int StarsRequired = 0;
    bool Outcome = true;
    bool Replay = false;
    bool TimedTask = false;
};
// An advert may be wanted soon in this place.
struct CacheAdSignal {
    std::string Context;
};

}  // namespace Velmora
