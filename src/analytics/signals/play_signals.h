#pragma once

#include <cstdint>
#include <string>
#include <vector>

// How far the player has come, and what he has read. Levels, searches, dialogues, tasks and choices have signals of
// their own beside them.

namespace Velmora {

// The level that is played, or comes next in the story, by the number that the player knows.
struct MatchLevelSignal {
    int LevelIndex = 0;
    std::string Mode;  // as in the accounts of levels
};
// The picture in which the player looks for things. Its place in the list changes with the season.
struct HogLevelSignal {
    std::string LevelId;
};

// A dialogue is over.
struct DialogueLogInfoSignal {
    std::string EpisodeID, ChapterID, TaskID;
    int SegmentPlayed = 0;                       // where he skipped it; 0 when he read it all
    std::vector<std::int64_t> SegmentDurations;  // whole seconds; -1 for the one that he skipped
};

// A place can't be entered before its content is there.
struct DlcBlockedSignal {
    std::string Name;
    std::int64_t RemainingSize = 0, TotalSize = 0;  // bytes
};

}  // namespace Velmora
