#pragma once

#include <cstdint>

#include "engine/base/files.h"

namespace Velmora {

// Sees to it that downloads leave the player's own files room to grow: a disk that is full to its last byte stores no
// progress either. Callable from any thread.
class DiskRoom {
public:
    // Whether so much more fits into an existing folder.
    static bool Has(const engine::Path& folder, std::int64_t bytes);
    // Throws std::runtime_error when so much more doesn't fit into an existing folder.
    static void Demand(const engine::Path& folder, std::int64_t bytes);

private:
    static constexpr std::int64_t k_reserve = 4 << 20;
};

}  // namespace Velmora
