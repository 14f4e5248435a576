#pragma once

#include <cstdint>
#include <string>

namespace Velmora::Content {

enum class DataQuantityUnit {
    Bytes,
    Kilobytes,
    Megabytes,
    Gigabytes,
    Terabytes,
    Petabytes,
    Exabytes,
    Zettabytes,
    Yottabytes
};

// A number of bytes as people read it: "12 MB".
struct DataQuantity {
    bool Negative = false;
    float Quantity = 0;
    DataQuantityUnit Unit = DataQuantityUnit::Bytes;

    explicit DataQuantity(std::int64_t bytes);
    // Neither shows the sign.
    std::string AsIntegerString() const;
    std::string AsFloatString(int decimals) const;
};

}  // namespace Velmora::Content
