/*
 * Converts between UTF-8 bytes and single code points. TakeCharacter decodes one character at a
 * time, and FromUtf8 repeats it until the text is used up; ToUtf8 encodes by the size of each
 * value.
 */
#include "engine/base/utf8.h"

#include <cstdint>

namespace engine {

namespace {

constexpr char32_t k_broken = 0xFFFD;

// How many bytes the character has that begins with this one; 0 when none does.
std::size_t LengthOf(std::uint8_t first) {
    if (first < 0x80) return 1;
    if (first >> 5 == 0b110) return 2;
    if (first >> 4 == 0b1110) return 3;
    return first >> 3 == 0b11110 ? 4 : 0;
}

bool IsCharacter(char32_t character, std::size_t length) {
    // The smallest value for each length, so that overlong forms fail: C0 80 decodes to 0, which
    // is below 0x80.
    constexpr char32_t k_smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isSurrogate = character >= 0xD800 && character <= 0xDFFF;
    return character >= k_smallest[length] && character <= 0x10FFFF && !isSurrogate;
}

}  // namespace

char32_t TakeCharacter(std::string_view& text) {
    const auto byte = [&text](std::size_t i) { return static_cast<std::uint8_t>(text[i]); };
    const std::uint8_t first = byte(0);
    const std::size_t length = LengthOf(first);
    // The mask drops the length marker: E2 82 AC starts as 2, then grows to 0x82 and 0x20AC as
    // each further byte adds six bits.
    char32_t character = length == 1 ? first : first & (0x7F >> length);
    bool isWhole = length > 0 && length <= text.size();
    for (std::size_t i = 1; isWhole && i < length; ++i) {
        isWhole = byte(i) >> 6 == 0b10;
        character = character << 6 | (byte(i) & 0x3F);
    }
    const bool isValid = isWhole && IsCharacter(character, length);
    // After an error just one byte goes, so E2 41 gives U+FFFD and then a proper A.
    text.remove_prefix(isValid ? length : 1);
    return isValid ? character : k_broken;
}

std::u32string FromUtf8(std::string_view text) {
    std::u32string characters;
    // Enough for any text, as each character takes at least one byte.
    characters.reserve(text.size());
    while (!text.empty()) characters += TakeCharacter(text);
    return characters;
}

std::string ToUtf8(std::u32string_view characters) {
    std::string text;
    text.reserve(characters.size());
    for (const char32_t c : characters) {
        const auto add = [&text](char32_t byte) { text += static_cast<char>(byte); };
        const auto rest = [&](int shift) { add(0x80 | (c >> shift & 0x3F)); };
        if (c < 0x80) add(c);
        else if (c < 0x800) add(0xC0 | c >> 6), rest(0);
        else if (c < 0x10000) add(0xE0 | c >> 12), rest(6), rest(0);
        else add(0xF0 | c >> 18), rest(12), rest(6), rest(0);
    }
    return text;
}

}  // namespace engine
