/*
 * Keeps the enabled cameras in one list sorted by m_order, and converts points between the world,
 * the viewport and pixels. OnEnabled and OnDisabled maintain the list, and Main and All read it.
 * The conversions go through WorldView, which is computed anew on each call, so a moved camera or
 * a new target size needs no refresh.
 */
#include "engine/scene/camera.h"

#include <algorithm>

#include "engine/graphics/renderer.h"
#include "engine/scene/object.h"
#include "engine/scene/scene.h"
#include "engine/scene/screen.h"

namespace engine {

REGISTER_COMPONENT(Camera);

namespace {

std::vector<Camera*> s_cameras;

}  // namespace

const std::vector<Camera*>& Camera::All() { return s_cameras; }

Camera* Camera::Main() {
    for (Camera* camera : s_cameras) {
        if (&camera->GetObject().GetScene() == &Scenes::Active() && !camera->m_target) return camera;
    }
    // With no untargeted camera in the active scene, the lowest in order serves, even one of
    // another scene or with a target.
    return s_cameras.empty() ? nullptr : s_cameras.front();
}

void Camera::OnEnabled() {
    const auto isDeeper = [](const Camera* a, const Camera* b) { return a->m_order < b->m_order; };
    // upper_bound puts the camera behind those of equal order, so equals stay in the order they
    // were enabled.
    s_cameras.insert(std::upper_bound(s_cameras.begin(), s_cameras.end(), this, isDeeper), this);
}

void Camera::OnDisabled() { std::erase(s_cameras, this); }

Vec2 Camera::TargetSize() const { return m_target ? m_target->Size() : Screen::Size(); }

float Camera::Aspect() const { return TargetSize().x / TargetSize().y; }

Rect Camera::WorldView() const {
    const Vec2 half{m_halfHeight * Aspect(), m_halfHeight}, center = GetObject().WorldPosition().XY();
    return Rect::FromCorners(center - half, center + half);
}

Vec2 Camera::WorldToViewport(Vec2 point) const {
    const Rect view = WorldView();
    return (point - view.Min()) / view.Size();
}
Vec2 Camera::ViewportToWorld(Vec2 point) const {
    const Rect view = WorldView();
    return view.Min() + point * view.Size();
}
Vec2 Camera::WorldToScreen(Vec2 point) const { return WorldToViewport(point) * TargetSize(); }
Vec2 Camera::ScreenToWorld(Vec2 point) const { return ViewportToWorld(point / TargetSize()); }

}  // namespace engine
