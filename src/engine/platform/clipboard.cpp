/*
 * Puts text on the desktop's clipboard through SDL, whose 0 means success.
 */
#include "engine/platform/clipboard.h"

#include <SDL.h>

namespace engine {

bool Clipboard::Set(const std::string& text) { return SDL_SetClipboardText(text.c_str()) == 0; }

}  // namespace engine
