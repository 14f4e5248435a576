#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/files.h"

namespace Velmora::Content {

// Hashes that content and generated opponents are known by.
class HashUtils {
public:
    using Bytes = std::vector<std::uint8_t>;

    static Bytes GetMD5HashBytesForBytes(std::string_view bytes);
    // Letters beyond ASCII become "?".
    static std::string ConvertStringToBytes(std::string_view text);
    static Bytes GetMD5HashBytesForString(std::string_view text) {
        return GetMD5HashBytesForBytes(ConvertStringToBytes(text));
    }
    static std::optional<Bytes> GetMD5HashBytesForFileAtPath(const engine::Path& path);
    // Hexadecimal, in capitals.
    static std::string ConvertMD5HashBytesToString(const Bytes& bytes);
    static std::string GetMD5HashStringForBytes(std::string_view bytes) {
        return ConvertMD5HashBytesToString(GetMD5HashBytesForBytes(bytes));
    }
    static std::string GetMD5HashStringForString(std::string_view text) {
        return ConvertMD5HashBytesToString(GetMD5HashBytesForString(text));
    }
    // Empty when the file is missing.
    static std::string GetMD5HashStringForFileAtPath(const engine::Path& path);
    // The same id gives the same seed on every machine.
    static std::int32_t CreateIntSeedFromString(std::string_view id);
};

}  // namespace Velmora::Content
