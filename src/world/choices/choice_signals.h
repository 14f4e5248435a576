#pragma once

#include <string>

// What the world tells whoever counts the player's choices.

namespace Velmora {

// The player looks at a choice.
struct ElementSelectSignal {
    std::string PlotID;
    std::string ElementID;  // the group of places
    std::string ElementChosen;
};
// He has taken it.
struct ChoiceSelectedSignal {
    std::string PlotID;
    std::string ElementID;
    std::string ElementChosen;
    bool Purchased = true;
    int Cost = 0;
};

}  // namespace Velmora
