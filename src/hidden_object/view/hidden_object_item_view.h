#pragma once

#include <functional>
#include <string>

#include "engine/animation/animator.h"
#include "engine/ui/sprite_renderer.h"
#include "hidden_object/view/touch_collider.h"
#include "ui/currency/currency_stream.h"

namespace Velmora::HiddenObject {

// One line of a scene's file: a thing and how it lies in the picture.
struct SceneItem {
    enum class Shape { Picture, Box, Ellipse };

    std::string id;
    std::string picture;  // as the id when empty
    engine::Vec2 at;      // its middle, from the picture's
    float scale = 1;
    float rotation = 0;  // degrees
    bool flip = false;
    engine::Color color;
    std::string found;  // another picture for the moment when it is lifted
    Shape shape = Shape::Picture;
    float touch = 0;  // more room for the finger, in units
    bool shadow = true;
    bool decor = false;  // only lies there
    DESCRIBE_NESTED_ENUM(Shape, Picture, Box, Ellipse)
    DESCRIBE(SceneItem, (), id, picture, at, scale, rotation, flip, color, found, shape, touch, shadow, decor)
};

// A thing in the picture. Its object's name is the thing's id. When it is found it is lifted out, and flies to its name
// in the list.
class HiddenObjectItemView : public engine::Component {
public:
    using Place = UI::CurrencyStream::Place;

    // The folder of its pictures, and the colour of the scene's light.
    void Setup(const SceneItem& item, const std::string& folder, const engine::Color& light,
               std::vector<engine::Vec2> touchShape);

    const std::string& ItemID() const { return GetObject().Name(); }
    // Higher ones lie on top.
    int OrderInLayer() const { return GetObject().SiblingIndex(); }
    bool IsHidden() const { return m_hiddenView && m_hiddenView->IsActiveInTree(); }
    bool IsFound() const { return m_isFound; }
    engine::Object* HiddenView() const { return m_hiddenView; }
    engine::Object* FoundView() const { return m_foundView; }
    engine::SpriteRef FoundSprite() const { return m_foundSprite ? m_foundSprite->GetSprite() : nullptr; }
    engine::Rect TouchBounds() const { return m_touchCollider ? m_touchCollider->Bounds() : engine::Rect{}; }

    bool IntersectsPoint(engine::Vec2 worldPoint, float tolerance) const;
    // The callback comes when the thing has arrived.
    void ShowItemFound(bool isClue, Place flightTarget, std::function<void()> onLanded);
    void ShowHiddenFlash();

    // What clips call when the thing has been seen: off it flies.
    void MoveToUIPosition();

protected:
    void OnStart() override;

private:
    engine::Routine Fly();
    // So small that it fits its name.
    float LandingScale() const;

    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::Object> m_foundView, m_hiddenView, m_touchView;
    engine::Ref<TouchCollider> m_touchCollider;
    engine::Ref<engine::SpriteRenderer> m_foundSprite, m_hiddenSprite, m_shadowSprite;
    engine::Ref<engine::Object> m_glow;  // as large as the thing
    float m_moveToUIDuration = 0.5f;     // seconds
    engine::Ease m_easeMethodType = engine::Ease::EaseInOutCubic;
    float m_landingSize = 90;  // in units of the interface
    engine::Vec2 m_shadowOffset{7, -9};

    bool m_isFound = false;
    float m_touchMargin = 0;
    Place m_flightTarget;
    std::function<void()> m_onLanded;
    DESCRIBE(HiddenObjectItemView, (engine::Component), m_animator, m_foundView, m_hiddenView, m_touchView,
             m_touchCollider, m_foundSprite, m_hiddenSprite, m_shadowSprite, m_glow, m_moveToUIDuration,
             m_easeMethodType, m_landingSize, m_shadowOffset, MoveToUIPosition)
};

}  // namespace Velmora::HiddenObject
