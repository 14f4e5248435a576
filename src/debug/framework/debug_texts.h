#pragma once

#include <algorithm>
#include <cctype>
#include <string>

namespace Velmora {

// How testers search: small and capital letters are the same. Only for the plain letters of names and files.
struct DebugTexts {
    static std::string Lower(std::string text) {
        std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::tolower(letter); });
        return text;
    }
    static bool Holds(const std::string& text, const std::string& term) {
        return Lower(text).find(Lower(term)) != std::string::npos;
    }
};

}  // namespace Velmora
