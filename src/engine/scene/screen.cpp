/*
 * Stores the window's size and dpi; only a new size of at least 1x1 raises the event.
 */
#include "engine/scene/screen.h"

namespace engine {

Event<>& Screen::ResizedEvent() {
    static Event<> event;
    return event;
}

void Screen::Set(Vec2 size, float dpi) {
    s_dpi = dpi;
    if (size == s_size || size.x < 1 || size.y < 1) return;
    s_size = size;
    ResizedEvent().Raise();
}

}  // namespace engine
