/*
 * Divides a byte count by 1024 until it fits a unit, and writes it with that unit's suffix.
 */
#include "content/packs/data_quantity.h"

#include <array>
#include <cmath>

#include <fmt/format.h>

namespace Velmora::Content {

namespace {

// Must keep the order of DataQuantityUnit, whose values are the indexes.
constexpr std::array k_unitSuffixes{"bytes", "KB", "MB", "GB", "TB", "PB", "EB", "ZB", "YB"};

const char* Suffix(DataQuantityUnit unit) { return k_unitSuffixes[static_cast<std::size_t>(unit)]; }

}  // namespace

DataQuantity::DataQuantity(std::int64_t bytes) : Negative(bytes < 0) {
    // Made a double before abs, since the lowest 64-bit number has no positive counterpart in its
    // own type. 1536 ends as 1.5 with Kilobytes.
    double value = std::abs(static_cast<double>(bytes));
    for (; value >= 1024 && Unit != DataQuantityUnit::Yottabytes; value /= 1024) {
        Unit = static_cast<DataQuantityUnit>(static_cast<int>(Unit) + 1);
    }
    Quantity = static_cast<float>(value);
}

std::string DataQuantity::AsIntegerString() const { return fmt::format("{} {}", std::floor(Quantity), Suffix(Unit)); }
std::string DataQuantity::AsFloatString(int decimals) const {
    return fmt::format("{:.{}f} {}", Quantity, decimals, Suffix(Unit));
}

}  // namespace Velmora::Content
