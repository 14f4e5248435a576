/*
 * Reads the inside of a bracketed character class, such as a-z\d, and tests or filters text with
 * it. The constructor sorts the body into ranges and kinds; a character belongs to the class if
 * any of them holds it. Work is done on whole code points, so UTF-8 is converted on the way in and
 * out.
 */
#include "ui/text/character_class.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/utf8.h"

namespace Velmora::UI {

namespace {

constexpr std::u32string_view k_kinds = U"sdwSDW";

bool IsOfKind(char32_t character, char32_t kind) {
    const bool isDigit = character >= U'0' && character <= U'9';
    switch (kind) {
        case U's':
            return std::u32string_view(U" \t\n\v\f\r\u00A0\u2003\u2009\u202F\u3000").find(character) !=
                   std::u32string_view::npos;
        case U'd': return isDigit;
        case U'w': {
            // Setting this bit turns ASCII capitals into small letters, so one comparison serves
            // both.
            const char32_t lower = character | 0x20;
            return isDigit || character == U'_' ||
                   (character < 0x80 ? lower >= U'a' && lower <= U'z' : character >= 0xC0);
        }
        // A capital kind is the opposite of its small one: S becomes s, and the answer is negated.
        default: return !IsOfKind(character, kind | 0x20);
    }
}

}  // namespace

CharacterClass::CharacterClass(std::string_view body) {
    const std::u32string characters = engine::FromUtf8(body);
    std::size_t at = 0;
    const auto take = [&] {
        // A backslash at the very end has nothing to escape and stands for itself.
        if (characters[at] == U'\\' && at + 1 < characters.size()) ++at;
        return characters[at++];
    };
    while (at < characters.size()) {
        // Has to be found out before take() swallows the backslash, or \d would look like a plain
        // d.
        const bool isKind =
            characters[at] == U'\\' && at + 1 < characters.size() && k_kinds.find(characters[at + 1]) != k_kinds.npos;
        const char32_t first = take();
        if (isKind) {
            m_kinds += first;
            continue;
        }
        // A hyphen with nothing after it is an ordinary character: "a-" yields a and the hyphen,
        // "a-z" one range.
        const bool isRange = at + 1 < characters.size() && characters[at] == U'-';
        if (isRange) ++at;
        const char32_t last = isRange ? take() : first;
        if (last < first) engine::Log::Error("[{}]: a range of characters ends before it begins", body);
        // A single character is stored as a range from itself to itself; a reversed range is
        // reported, then matches nothing.
        m_ranges.push_back({first, last});
    }
}

bool CharacterClass::Has(char32_t character) const {
    return std::ranges::any_of(m_ranges,
                               [=](Range range) { return range.first <= character && character <= range.last; }) ||
           std::ranges::any_of(m_kinds, [=](char32_t kind) { return IsOfKind(character, kind); });
}

std::string CharacterClass::Filter(std::string_view text) const {
    std::u32string characters = engine::FromUtf8(text);
    std::erase_if(characters, [this](char32_t character) { return !Has(character); });
    return engine::ToUtf8(characters);
}

}  // namespace Velmora::UI
