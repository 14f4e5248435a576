#pragma once

namespace Velmora::MatchThree {

// Lets tutorials hold the board still while they show something. A list of allowed moves goes before it.
class BoardLockingSystem {
public:
    bool IsLocked = false;
    bool IsMoveAllowed() const { return !IsLocked; }
};

}  // namespace Velmora::MatchThree
