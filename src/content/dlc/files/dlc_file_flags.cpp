/*
 * Turns a single language, platform or quality flag into its word, using the position of the one
 * set bit as index into a list.
 */
#include "content/dlc/files/dlc_file_flags.h"

#include <bit>

namespace Velmora {

namespace {

// In the order of the flags' bits.
template <class Flag, std::size_t Count>
std::string CodeAmong(Flag flag, const char* const (&codes)[Count]) {
    const auto bits = static_cast<std::uint16_t>(flag);
    if (flag == Flag::All) return "any";
    const auto index = static_cast<std::size_t>(std::countr_zero(bits));
    // Value 4 has its bit at index 2, "high" among the qualities. 5 has two bits and 0 none, so
    // both give no word.
    return std::has_single_bit(bits) && index < Count ? codes[index] : "";
}

}  // namespace

std::string DLCFileFlags::CodeOf(Content::DLCLanguage language) {
    return CodeAmong(language,
                     {"en", "fr", "it", "de", "es", "es-419", "pt-BR", "ru", "ko", "ja", "zh_Hans", "zh_Hant"});
}
std::string DLCFileFlags::CodeOf(Content::DLCPlatform platform) {
    return CodeAmong(platform, {"ios", "android", "windows", "macosx"});
}
std::string DLCFileFlags::CodeOf(Content::DLCQualityLevel quality) {
    return CodeAmong(quality, {"low", "medium", "high"});
}

}  // namespace Velmora
