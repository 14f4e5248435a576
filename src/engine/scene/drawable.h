#pragma once

#include <string>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class Renderer;

// Names that decide what is drawn over what, from the back to the front. Listed in Settings/SortingLayers.
class SortingLayers {
public:
    // An unknown name is logged once and lies with the first layer.
    static int IndexOf(const std::string& name);
    static void Set(std::vector<std::string> names);
    static const std::vector<std::string>& Names();
};

// Base of components that can be seen: pictures, texts, particles.
// Drawn in the order of layer, order number, depth and place in the tree; touches meet the frontmost first.
class Drawable : public Component {
public:
    // The world transform is the object's; `tint` carries the opacity of the groups above.
    virtual void Draw(Renderer& renderer, const Color& tint) = 0;
    // Whether a touch at this point of the world meets it.
    virtual bool IsHit(Vec2 point) const;
    // Small things are met a little outside their edge, too.
    float TouchMargin() const { return m_touchMargin; }
    void SetTouchMargin(float margin) { m_touchMargin = margin; }

    bool TakesTouches() const { return m_takesTouches; }
    void SetTakesTouches(bool takes) { m_takesTouches = takes; }
    int Order() const { return m_order; }
    void SetOrder(int order) { m_order = order; }
    const std::string& Layer() const { return m_layer; }
    void SetLayer(const std::string& layer);
    // Looks switched off; controls that don't answer do this to all their parts.
    bool IsDimmed() const { return m_isDimmed; }
    void SetDimmed(bool isDimmed) { m_isDimmed = isDimmed; }

protected:
    bool m_takesTouches = false;

private:
    friend class DrawingOrder;
    float m_touchMargin = 0;
    bool m_isDimmed = false;
    std::string m_layer;  // empty: that of the group above
    int m_order = 0;
    int m_layerIndex = -1;

    DESCRIBE(Drawable, (Component), m_layer, m_order, m_takesTouches, m_touchMargin)
};

// Draws an object and all below it as one, at one layer and order among its surroundings.
class SortingGroup : public Component {
public:
    const std::string& Layer() const { return m_layer; }
    void SetLayer(const std::string& layer) { m_layer = layer; }
    int Order() const { return m_order; }
    void SetOrder(int order) { m_order = order; }

private:
    std::string m_layer;
    int m_order = 0;
    DESCRIBE(SortingGroup, (Component), m_layer, m_order)
};

// Base of components that show only a part of what lies below their object. Masks may lie inside masks.
class Mask : public Component {
public:
    // Everything that is drawn between the two is masked.
    virtual void Begin(Renderer& renderer) = 0;
    virtual void End(Renderer& renderer) = 0;
    // Whether touches at this point of the world reach what is masked.
    virtual bool LetsThrough(Vec2 point) const = 0;

    DESCRIBE(Mask, (Component))
};

// Fades an object with all below it, and says whether touches reach it.
class CanvasGroup : public Component {
public:
    float Alpha() const { return m_alpha; }
    void SetAlpha(float alpha) { m_alpha = alpha; }
    // Controls below answer to touches.
    bool IsInteractable() const { return m_interactable; }
    void SetInteractable(bool interactable) { m_interactable = interactable; }
    // Touches stop here instead of reaching what lies behind.
    bool BlocksTouches() const { return m_blocksTouches; }
    void SetBlocksTouches(bool blocks) { m_blocksTouches = blocks; }

    // Whether all groups above allow it.
    static bool IsInteractable(const Object& object);

private:
    float m_alpha = 1;
    bool m_interactable = true;
    bool m_blocksTouches = true;
    DESCRIBE(CanvasGroup, (Component), m_alpha, m_interactable, m_blocksTouches)
};

// The screen as a sheet for the interface: 1920x1080 units, and more where the screen is wider or taller.
// It lies in the world in front of its camera, so that everything is drawn, hit and measured in one way.
class Canvas : public Component {
public:
    static constexpr int k_executionOrder = -1000;
    static constexpr Vec2 k_referenceSize{1920, 1080};

    // The camera it is held before: the main one unless another is set.
    void SetCamera(class Camera* camera);
    Camera* GetCamera() const;
    const std::string& Layer() const { return m_layer; }
    int Order() const { return m_order; }
    void SetOrder(int order) { m_order = order; }
    void SetLayer(const std::string& layer) { m_layer = layer; }
    // World units for one canvas unit.
    float ScaleFactor() const;

    // For the main loop: all canvases take the place and size their cameras give them.
    static void FollowCameras();

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Follow();

    Ref<Camera> m_camera;
    std::string m_layer = "UI";
    int m_order = 0;
    DESCRIBE(Canvas, (Component), m_layer, m_order)
};

}  // namespace engine
