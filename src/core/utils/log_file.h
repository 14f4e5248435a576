#pragma once

namespace Velmora {

// Keeps the warnings and errors of this run beside the player's files, and those of the run before: whoever started the
// game without a terminal has something to send after a fault.
class LogFile {
public:
    // From now on, once the player's folder is this game's own.
    static void Begin();
};

}  // namespace Velmora
