#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Velmora::UI {

// The characters that a text may hold, written like the inside of the brackets in a regular expression: "a-zäöü' ",
// "\S\s" for all. Knows ranges, \s \d \w with their opposites \S \D \W, and a backslash before any other character.
class CharacterClass {
public:
    explicit CharacterClass(std::string_view body);
    bool Has(char32_t character) const;
    // The text without what isn't in the class.
    std::string Filter(std::string_view text) const;

private:
    struct Range {
        char32_t first, last;
    };
    std::vector<Range> m_ranges;
    std::u32string m_kinds;  // the letters behind the backslashes
};

}  // namespace Velmora::UI
