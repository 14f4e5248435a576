#pragma once

#include "engine/base/container.h"

namespace Velmora::Content {

// Says which packs home takes: more of it the further the player is in the story, and the looks that he owns.
void BindWorldNeeds(engine::Container& container);

}  // namespace Velmora::Content
