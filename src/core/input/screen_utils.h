#pragma once

namespace Velmora {

// The display as the game's thresholds need it.
class ScreenUtils {
public:
    // Dots per inch. A display that does not tell counts as a dense one.
    static float Dpi();
};

}  // namespace Velmora
