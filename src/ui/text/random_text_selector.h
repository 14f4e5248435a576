#pragma once

#include <string>
#include <vector>

namespace Velmora::UI {

// Hands out texts in random order, all of them before any comes again: the tips of loading screens.
class RandomTextSelector {
public:
    // Empty and repeated keys count for nothing.
    explicit RandomTextSelector(const std::vector<std::string>& keys);
    // In the player's language. Empty when there are no keys.
    std::string GetNextRandomLocalisedText();

private:
    std::vector<std::string> m_masterKeyList;
    std::vector<std::size_t> m_availableSelectionIndices;
};

}  // namespace Velmora::UI
