#pragma once

#include "engine/base/container.h"

namespace Velmora::Content {

// Says which packs scenes, dialogues, films and hidden-object pictures take. How packs are called stands in
// "assets/packs.json".
void BindStoryNeeds(engine::Container& container);

}  // namespace Velmora::Content
