#pragma once

#include <functional>
#include <vector>

#include "engine/base/math.h"

namespace engine {

class Camera;
class Drawable;
class Renderer;

// Puts everything that can be seen in its order, draws it, and finds what a touch meets.
class Painter {
public:
    struct Hit {
        Drawable* drawable;
        Camera* camera;  // that shows it
    };

    static void Paint(Renderer& renderer);
    // What one camera sees, into the target that is set.
    static void PaintCamera(Renderer& renderer, Camera& camera);
    // Everything at a point of the screen that takes touches, from the front to the back.
    static std::vector<Hit> HitsAt(Vec2 screenPoint);
};

}  // namespace engine
