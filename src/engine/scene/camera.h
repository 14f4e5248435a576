#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class RenderTarget;

// Looks straight at the scene. Its height in the world is fixed; its width follows from the screen's shape.
// The first working camera of the active scene is the main one.
class Camera : public Component {
public:
    static Camera* Main();
    // All working cameras, the deepest first.
    static const std::vector<Camera*>& All();

    // Half of the height that is seen, in world units.
    float HalfHeight() const { return m_halfHeight; }
    void SetHalfHeight(float halfHeight) { m_halfHeight = halfHeight; }
    float Aspect() const;
    // What the camera sees, in the world.
    Rect WorldView() const;

    // Screen points are pixels from the bottom left; viewport points go from 0, 0 to 1, 1.
    Vec2 WorldToScreen(Vec2 point) const;
    Vec2 ScreenToWorld(Vec2 point) const;
    Vec2 WorldToViewport(Vec2 point) const;
    Vec2 ViewportToWorld(Vec2 point) const;

    // Draws only these sorting layers; all when the list is empty.
    const std::vector<std::string>& ShownLayers() const { return m_layers; }
    void SetShownLayers(std::vector<std::string> layers) { m_layers = std::move(layers); }
    // Draws into a picture instead of the screen.
    void SetTarget(std::shared_ptr<RenderTarget> target) { m_target = std::move(target); }
    const std::shared_ptr<RenderTarget>& Target() const { return m_target; }
    Color Background() const { return m_background; }
    void SetBackground(Color color) { m_background = color; }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Vec2 TargetSize() const;

    float m_halfHeight = 540;
    int m_order = 0;  // higher ones draw over lower ones
    Color m_background{0, 0, 0, 0};
    std::vector<std::string> m_layers;
    std::shared_ptr<RenderTarget> m_target;

    DESCRIBE(Camera, (Component), m_halfHeight, m_order, m_background, m_layers)
};

}  // namespace engine
