/*
 * Converts a physical distance to squared pixels: 160 dpi gives 20 pixels, hence 400.
 */
#include "core/input/gesture.h"

#include "core/input/screen_utils.h"

namespace Velmora {

float Gesture::DefaultDisplacementSquared() {
    constexpr float k_displacementInches = 0.125f;
    const float pixels = ScreenUtils::Dpi() * k_displacementInches;
    return pixels * pixels;
}

}  // namespace Velmora
