#pragma once

#include "engine/base/routine.h"
#include "engine/scene/component.h"

namespace Velmora {

// Pictures of the game without what testers have put over it.
class Screenshots {
public:
    // A second later, beside the player's files; each side `scale` times as long as the screen's.
    static void TakeSuperScreenshot(int scale);
    // Leaves only the world to be seen, in this scene.
    static void SetInterfaceShown(bool isShown);
    static bool IsInterfaceShown();

private:
    static engine::Routine Take(int scale);
};

}  // namespace Velmora
