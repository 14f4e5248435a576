/*
 * Gives the tools' canvases one common camera, which the first of them to be created loads and
 * which outlives the scenes, so that a single switch hides them all.
 */
#include "debug/diagnostics/tool_canvas.h"

#include "engine/scene/drawable.h"
#include "engine/scene/template.h"

namespace Velmora {

REGISTER_COMPONENT(ToolCanvas);

void ToolCanvas::SetAllShown(bool areShown) {
    if (s_camera) s_camera->SetEnabled(areShown);
}

void ToolCanvas::OnCreated() {
    if (!s_camera) {
        s_camera = engine::Instantiate<engine::Camera>("Prefabs/UI/Popups/Debug/ToolCamera");
        if (!s_camera) return;
        s_camera->GetObject().KeepAcrossScenes();
    }
    if (auto* canvas = Get<engine::Canvas>()) canvas->SetCamera(s_camera);
}

}  // namespace Velmora
