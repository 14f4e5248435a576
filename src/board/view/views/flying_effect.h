#pragma once

#include "engine/animation/easing.h"
#include "engine/scene/component.h"
#include "engine/scene/template.h"

namespace Velmora::Grid {

// Something that flies from one place to another, and is gone then: a rocket, a spark, a coin.
class FlyingEffect : public engine::Component {
public:
    // Makes one and sends it off, in the world. The arc is how far it swings to the side, as a part of the way.
    static void Send(const engine::TemplateLink& effect, engine::Object& parent, engine::Vec2 from, engine::Vec2 to,
                     float duration, float arc = 0);

protected:
    void Update() override;

private:
    engine::TemplateLink m_landing;
    bool m_turns = true;  // towards where it flies
    engine::Ease m_ease = engine::Ease::Linear;

    engine::Vec2 m_from, m_to, m_pull;
    float m_duration = 0, m_time = 0;
    DESCRIBE(FlyingEffect, (engine::Component), m_landing, m_turns, m_ease)
};

}  // namespace Velmora::Grid
