#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/describe.h"

namespace Velmora::Content {

// Flags by which the download service tells variants of files apart.
enum class DLCLanguage : std::uint16_t {
    None = 0,
    English = 1,
    French = 2,
    Italian = 4,
    German = 8,
    Spanish = 16,
    SpanishLatinAmerican = 32,
    PortugueseBrazilian = 64,
    Russian = 128,
    Korean = 256,
    Japanese = 512,
    ChineseSimplified = 1024,
    ChineseTraditional = 2048,
    All = 65535
};
enum class DLCPlatform : std::uint16_t { None = 0, IOS = 1, Android = 2, Windows = 4, MacOSX = 8, All = 65535 };
enum class DLCQualityLevel : std::uint16_t { None = 0, Low = 1, Medium = 2, High = 4, All = 65535 };

// Turns the names in pack names into the download service's flags; an unknown name gives None.
class DownloadUtils {
public:
    static DLCLanguage LanguagePermutationsToDLCLanguageFlags(std::string_view localePermutation);
    static DLCPlatform PlatformPermutationsToDLCPlatformFlags(std::string_view platformPermutation);
    static DLCQualityLevel QualityPermutationsToDLCQualityFlags(std::string_view qualityPermutation);
};

}  // namespace Velmora::Content
