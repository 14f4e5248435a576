#pragma once

#include <string>

namespace Velmora::MatchThree {

// The player has picked a boost in the level; without one he looks at what it costs.
struct SelectBoostSignal {
    std::string BoostID;
    bool HasInventory = false;
};
// No boost is picked any more.
struct ClearBoostSignal {};
// A boost has done its work on the board.
struct ConsumeBoostSignal {
    std::string BoostID;
    bool WillSubtractFromInventory = true;
};

}  // namespace Velmora::MatchThree
