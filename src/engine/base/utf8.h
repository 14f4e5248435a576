#pragma once

#include <string>
#include <string_view>

namespace engine {

// Text as single characters and back. Broken bytes become U+FFFD.
std::u32string FromUtf8(std::string_view text);
std::string ToUtf8(std::u32string_view characters);
// Takes the first character off a text that isn't empty; a broken byte is taken alone.
char32_t TakeCharacter(std::string_view& text);

}  // namespace engine
