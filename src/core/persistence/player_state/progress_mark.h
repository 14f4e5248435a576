#pragma once

#include <cstdint>
#include <string>

#include "core/persistence/serialization/save_document.h"

namespace Velmora {

// Tells a save with which the player has got on from one that only says that he was there. Two saves have the same text
// when they differ in nothing that anybody would miss.
struct ProgressMark {
    std::string Text;              // empty when nobody knows
    std::uint64_t SaveNumber = 0;  // of the save

    static ProgressMark Of(const PlayerDataObj& save);

    bool operator==(const ProgressMark&) const = default;
    DESCRIBE(ProgressMark, (), Text, SaveNumber)
};

}  // namespace Velmora
