/*
 * Gives the display's density, or 264 when the engine reports none, and logs that lack on the
 * first such call only.
 */
#include "core/input/screen_utils.h"

#include "core/utils/log_utils.h"
#include "engine/scene/screen.h"

namespace Velmora {

float ScreenUtils::Dpi() {
    constexpr float k_iPadProDPI = 264;
    if (engine::Screen::Dpi() > 0) return engine::Screen::Dpi();
    static bool s_isReported = false;
    if (!s_isReported) {
        s_isReported = true;
        LogUtils::ErrorLog("Screen.dpi reported 0 for this device.");
    }
    return k_iPadProDPI;
}

}  // namespace Velmora
