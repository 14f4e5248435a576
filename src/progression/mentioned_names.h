#pragma once

#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Velmora {

// What a name in the game's data can refer to.
enum class NamedThing {
    Task,
    Chapter,  // with its episode: "E01-E01C02"
    Episode,
    Case,
    Tutorial,
    Entity,     // a place in the world
    NodeGroup,  // of places that change together
    Resource,   // a look of a place
    Dialogue,
    Cinematic,
    HiddenObjectLevel,
    MatchLevel
};
DESCRIBE_ENUM(NamedThing, Task, Chapter, Episode, Case, Tutorial, Entity, NodeGroup, Resource, Dialogue, Cinematic,
              HiddenObjectLevel, MatchLevel)

// A name that a condition, an action or another record of data mentions. Only its class knows what it refers to, so
// each tells its own; StoryDataCheck then finds those that lead nowhere. An empty one refers to nothing.
struct MentionedName {
    NamedThing thing;
    std::string name;
    bool ignoresCase = false;
};
using MentionedNames = std::vector<MentionedName>;

}  // namespace Velmora
