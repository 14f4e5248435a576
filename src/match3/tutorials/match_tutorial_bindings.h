#pragma once

#include "engine/base/container.h"

namespace Velmora::MatchThree {

// Brings in what tutorials need to know of matches.
void BindMatchTutorials(engine::Container& container);

}  // namespace Velmora::MatchThree
