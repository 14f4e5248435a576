/*
 * Holds the table of sorting layers, the touch tests of drawables and groups, and the fitting of
 * canvases to their cameras. Working canvases stand in a shared list, which FollowCameras walks so
 * that each one takes its place and size from its camera's current view. Layers are known by their
 * position in the table, so replacing the names can change what an index means.
 */
#include "engine/scene/drawable.h"

#include <algorithm>
#include <set>

#include "engine/base/log.h"
#include "engine/scene/camera.h"
#include "engine/scene/object.h"
#include "engine/scene/scene.h"

namespace engine {

REGISTER_COMPONENT(SortingGroup);
REGISTER_COMPONENT(CanvasGroup);
REGISTER_COMPONENT(Canvas);

namespace {

std::vector<std::string> s_layers{"Default", "UI"};
std::set<std::string> s_unknownLayers;  // named once
std::vector<Canvas*> s_canvases;

}  // namespace

// The first match decides, so a class that is both a Drawable and a Mask counts as a Drawable.
Component::DrawingRole Component::FindDrawingRole() {
    if (dynamic_cast<engine::Drawable*>(this)) return DrawingRole::Drawable;
    if (dynamic_cast<engine::CanvasGroup*>(this)) return DrawingRole::CanvasGroup;
    if (dynamic_cast<engine::SortingGroup*>(this)) return DrawingRole::SortingGroup;
    if (dynamic_cast<engine::Canvas*>(this)) return DrawingRole::Canvas;
    if (dynamic_cast<engine::Mask*>(this)) return DrawingRole::Mask;
    return DrawingRole::None;
}

int SortingLayers::IndexOf(const std::string& name) {
    const auto found = std::find(s_layers.begin(), s_layers.end(), name);
    if (found != s_layers.end()) return static_cast<int>(found - s_layers.begin());
    // insert tells whether the name is new, which keeps a lookup repeated at every frame from
    // filling the log.
    if (s_unknownLayers.insert(name).second) Log::Error("There is no sorting layer \"{}\"", name);
    return 0;
}

void SortingLayers::Set(std::vector<std::string> names) { s_layers = std::move(names); }
const std::vector<std::string>& SortingLayers::Names() { return s_layers; }

void Drawable::SetLayer(const std::string& layer) {
    m_layer = layer;
    // Drops the index that belonged to the old name.
    m_layerIndex = -1;
}

bool Drawable::IsHit(Vec2 point) const {
    const Rect rect = GetObject().LocalRect();
    const Vec2 margin{m_touchMargin, m_touchMargin};
    // The point is brought into the object's own space, so the margin grows with the object's
    // scale: 10 units at scale 2 reach 20 world units.
    return Rect::FromCorners(rect.Min() - margin, rect.Max() + margin).Contains(GetObject().WorldToLocal(point));
}

bool CanvasGroup::IsInteractable(const Object& object) {
    // Starts at the object itself, so a group on it counts as well. One working group that forbids
    // it is enough, and groups further up can't allow it again.
    for (const Object* above = &object; above; above = above->Parent()) {
        for (const Component* component : above->Components()) {
            const auto* group = dynamic_cast<const CanvasGroup*>(component);
            if (group && group->IsWorking() && !group->m_interactable) return false;
        }
    }
    return true;
}

void Canvas::SetCamera(Camera* camera) { m_camera = camera; }

Camera* Canvas::GetCamera() const { return m_camera ? m_camera.Get() : Camera::Main(); }

void Canvas::OnCreated() { Follow(); }

void Canvas::OnEnabled() {
    s_canvases.push_back(this);
    Follow();
}

void Canvas::OnDisabled() { std::erase(s_canvases, this); }

float Canvas::ScaleFactor() const {
    const Camera* camera = GetCamera();
    if (!camera) return 1;
    // What was laid out for the reference size always fits; the rest of the screen is extra room.
    const Vec2 view = camera->WorldView().Size();
    // The smaller ratio wins. A view of 2400x1080 gives min(1.25, 1) = 1 and a canvas of 2400x1080
    // units; one of 1920x1200 gives min(1, 1.11) = 1 and 1920x1200.
    return std::min(view.x / k_referenceSize.x, view.y / k_referenceSize.y);
}

void Canvas::Follow() {
    Object& object = GetObject();
    const Camera* camera = GetCamera();
    // Without a camera the reference size centred on the origin stands in, matching the scale of 1
    // that ScaleFactor gives then.
    const Rect view = camera ? camera->WorldView() : Rect{-960, -540, 1920, 1080};
    const float scale = ScaleFactor();
    Placement place = object.Place();
    // Size times scale must equal the view: a view 960 wide at scale 0.5 makes the canvas 1920
    // units wide.
    place.size = view.Size() / scale;
    place.anchorMin = place.anchorMax = place.pivot = {0.5f, 0.5f};
    place.scale = {scale, scale};
    place.position = view.Center();
    const Placement& now = object.Place();
    // This runs for each canvas at every FollowCameras, so an unchanged place is left alone.
    if (now.position == place.position && now.size == place.size && now.scale == place.scale) return;
    object.SetPlace(place);
    // A canvas inside another object still covers the view.
    if (object.Parent()) {
        // The place set above is relative to the parent, so scale and position are set again in
        // world terms. The depth is kept, as the view has none.
        object.SetWorldScale({scale, scale});
        object.SetWorldPosition({view.Center(), object.WorldPosition().z});
    }
}

void Canvas::FollowCameras() {
    for (Canvas* canvas : s_canvases) canvas->Follow();
}

}  // namespace engine
