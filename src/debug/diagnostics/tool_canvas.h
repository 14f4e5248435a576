#pragma once

#include "engine/scene/camera.h"

namespace Velmora {

// Holds a canvas of the testers' tools before a camera that draws over films, dialogues and curtains, and whose touches
// come first.
class ToolCanvas : public engine::Component {
public:
    // Pictures of the game are taken without them.
    static void SetAllShown(bool areShown);

protected:
    void OnCreated() override;

private:
    static inline engine::Ref<engine::Camera> s_camera;  // of all tools
    DESCRIBE(ToolCanvas, (engine::Component))
};

}  // namespace Velmora
