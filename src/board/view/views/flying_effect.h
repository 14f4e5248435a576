#pragma once

#include "engine/animation/curve.h"
#include "engine/animation/easing.h"
#include "engine/scene/component.h"
#include "engine/scene/template.h"
#include "engine/ui/sprite_renderer.h"

namespace Velmora::Grid {

// Something that flies from one place to another, and is gone then: a rocket, a ray, a coin. It may draw a line of
// light behind itself, and mark the place where it will come down.
class FlyingEffect : public engine::Component {
public:
    // Makes one and sends it off, in the world. The arc is how far it swings to the side, as a part of the way. None
    // when the template can't fly.
    static FlyingEffect* Send(const engine::TemplateLink& effect, engine::Object& parent, engine::Vec2 from,
                              engine::Vec2 to, float duration, float arc = 0);

    void SetTailColor(const engine::Color& color) const {
        if (m_tail) m_tail->SetColor(color);
    }
    // Until it arrives. Its own template may name a marker already.
    void MarkTarget(const engine::TemplateLink& marker, engine::Vec2 position);

protected:
    void Update() override;
    void OnDestroyed() override;

private:
    void Fly();
    void Arrive();
    void StretchTail() const;

    engine::TemplateLink m_landing;
    engine::TemplateLink m_marker;
    bool m_turns = true;  // towards where it flies
    engine::Ease m_ease = engine::Ease::Linear;
    engine::Curve m_scale;               // over a way of 1; a high flight looks larger
    engine::Ref<engine::Object> m_body;  // what is gone when it arrives; the rest may fade
    // From where it began to where it is. For those that fly straight.
    engine::Ref<engine::SpriteRenderer> m_tail;
    float m_fadeTime = 0;  // of what it leaves behind

    engine::Vec2 m_from, m_to, m_pull;
    float m_duration = 0, m_time = 0;
    float m_tailThickness = 1;
    bool m_hasArrived = false;
    engine::Ref<engine::Object> m_shownMarker;
    DESCRIBE(FlyingEffect, (engine::Component), m_landing, m_marker, m_turns, m_ease, m_scale, m_body, m_tail,
             m_fadeTime)
};

}  // namespace Velmora::Grid
