#pragma once

#include "engine/base/routine.h"
#include "engine/graphics/bitmap.h"
#include "engine/scene/camera.h"
#include "engine/scene/component.h"

namespace Velmora {

// Pictures of the game without what testers have put over it.
class Screenshots {
public:
    // A second later, beside the player's files; each side `scale` times as long as the screen's.
    static void TakeSuperScreenshot(int scale);
    // What the screen shows at this moment, or one of the cameras, also in runs that nobody watches.
    static engine::Bitmap TakeNow(engine::Camera* only = nullptr);
    // Leaves only the world to be seen, in this scene.
    static void SetInterfaceShown(bool isShown);
    static bool IsInterfaceShown();

private:
    static engine::Routine Take(int scale);
};

}  // namespace Velmora
