#pragma once

#include <optional>
#include <string>
#include <vector>

namespace engine {

// Other programs of the player's desktop. They get their arguments as they are, since no shell reads them, and nothing
// of the game's files: one that stays open would keep the player's folder locked.
class Programs {
public:
    // It goes on without the game. False when there is no such program.
    static bool Start(const std::vector<std::string>& command);
    // Waits for its end; what it has written, or none when it failed. Not for the main thread.
    static std::optional<std::string> Run(const std::vector<std::string>& command);
};

}  // namespace engine
