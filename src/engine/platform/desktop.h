#pragma once

#include <string>

#include "engine/base/event.h"
#include "engine/base/files.h"

namespace engine {

// What the game asks of the desktop around it.
class Desktop {
public:
    // Whether anybody can see the game; runs for tests and tools have no window.
    static bool HasScreen();

    // Text that other programs can paste, and what they have copied; empty when that is no text.
    static void CopyText(const std::string& text);
    static std::string CopiedText();

    // Shows a page of the web or of a store in the program that the player uses for it. False when the address leads to
    // neither, since it may come from outside, or when there is no such program. Without a screen nothing opens.
    static bool Open(const std::string& address);
    // In the desktop's own window for files.
    static bool ShowFolder(const Path& folder);
    // Each address that was opened.
    static Event<const std::string&>& OpenedEvent();
};

}  // namespace engine
