#pragma once

#include <string>

#include "engine/base/container.h"

namespace Velmora::Content {

// Says which packs scenes, dialogues, films and hidden-object pictures take. How packs are called stands in
// "assets/packs.json".
void BindStoryNeeds(engine::Container& container);
// How a thing is called in the names of packs: OLDTOM for "Old_Tom".
std::string InPackName(std::string id);

}  // namespace Velmora::Content
