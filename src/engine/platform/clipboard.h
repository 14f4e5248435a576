#pragma once

#include <string>

namespace engine {

// What the player can paste elsewhere.
class Clipboard {
public:
    // False where there is no desktop to keep it.
    static bool Set(const std::string& text);
};

}  // namespace engine
