/*
 * Cuts texts by characters and looks for any of several substrings in them.
 */
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/utf8.h"

namespace Velmora::UI {

class StringExtensions {
public:
    // Texts of at least that many characters are cut there, and get the suffix.
    static std::string Truncate(const std::string& value, std::size_t length, std::string_view truncatedSuffix) {
        // Counted in code points, so that a letter of several bytes is never split. With length 3
        // and the suffix "..", "ab" stays as it is and "abc" becomes "abc..".
        const std::u32string characters = engine::FromUtf8(value);
        if (characters.empty() || characters.size() < length) return value;
        if (length == 0) return {};
        return engine::ToUtf8(characters.substr(0, length)) + std::string(truncatedSuffix);
    }
    static bool ContainsAny(std::string_view text, const std::vector<std::string>& questions) {
        // An empty list gives false; an empty question is found in every text.
        return std::ranges::any_of(questions,
                                   [&](const std::string& question) { return text.find(question) != text.npos; });
    }
};

}  // namespace Velmora::UI
