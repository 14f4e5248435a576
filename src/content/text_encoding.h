#pragma once

#include <string>

namespace Velmora::Content {

// A text file's content as UTF-8, without its byte-order mark. Files with a UTF-16 mark, which some editors write,
// are converted; all others are taken as UTF-8.
std::string DecodeText(std::string bytes);

}  // namespace Velmora::Content
