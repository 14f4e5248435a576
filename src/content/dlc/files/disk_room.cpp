/*
 * Compares the space free on a folder's disk with a wanted size plus a fixed reserve.
 */
#include "content/dlc/files/disk_room.h"

#include <limits>
#include <stdexcept>

namespace Velmora {

bool DiskRoom::Has(const engine::Path& folder, std::int64_t bytes) {
    std::error_code error;
    const std::uintmax_t available = std::filesystem::space(folder, error).available;
    // Whoever can't tell will say so when it is written.
    const bool isKnown = !error && available <= std::numeric_limits<std::int64_t>::max();
    // With 10 MiB free and 4 MiB in reserve, 6 MiB still fit, but not one byte more.
    return !isKnown || bytes <= static_cast<std::int64_t>(available) - k_reserve;
}

void DiskRoom::Demand(const engine::Path& folder, std::int64_t bytes) {
    if (!Has(folder, bytes))
        throw std::runtime_error(fmt::format("There is no room for {} bytes in {}", bytes, folder.string()));
}

}  // namespace Velmora
