/*
 * Makes a guidance sheet from a template, under a parent of its own that survives scene changes,
 * and turns viewport places into canvas units or screen pixels.
 */
#include "story/tutorials/guidance/guidance_canvas.h"

#include "engine/scene/screen.h"
#include "engine/scene/template.h"

namespace Velmora::Tutorial {

GuidanceCanvas::GuidanceCanvas(std::string_view templatePath) {
    const engine::Template* found = engine::Template::Load(templatePath);
    if (!found) return;
    // Made where it stays, so that its parts know the services that stay.
    engine::Object& home = engine::Object::Create("Tutorials");
    home.KeepAcrossScenes();
    m_object = &found->Instantiate(&home);
}

GuidanceCanvas::~GuidanceCanvas() {
    // The constructor made the parent for this canvas alone, so it goes too.
    if (m_object && m_object->Parent()) m_object->Parent()->Destroy();
}

engine::Rect GuidanceCanvas::ToCanvas(const engine::Rect& viewport) const {
    const engine::Vec2 size = m_object ? m_object->Size() : engine::Vec2{};
    // On a canvas of 2000 by 1000, the corner (0.5, 0.5) becomes (1000, 500). Without a canvas all
    // is zero.
    return engine::Rect::FromCorners(viewport.Min() * size, viewport.Max() * size);
}

engine::Vec2 DynamicScreenPositionProvider::GetPosition() {
    const engine::Camera* camera = engine::Camera::Main();
    if (camera && m_request && m_request->Available())
        m_position = m_request->PositionProvider()->GetViewportPosition(*camera) * engine::Screen::Size();
    return m_position;
}

}  // namespace Velmora::Tutorial
