#pragma once

#include <string>

// What dialogues tell whoever counts how far players read. The interface at home sends the first and the last one, for
// it knows what a dialogue belongs to.
namespace Velmora::DialogueSystem {

struct DialogueStartedSignal {
    std::string EpisodeID;
    std::string ChapterID;
    std::string TaskID;
};
struct DialogueSegmentStartSignal {};
struct DialogueSegmentEndSignal {};
struct DialogueEndedSignal {
    bool Skipped = false;
};

}  // namespace Velmora::DialogueSystem
