#pragma once

#include <vector>

#include "engine/scene/component.h"

namespace Velmora::HiddenObject {

// What a finger has to meet: a shape without dents around its object's place.
class TouchCollider : public engine::Component {
public:
    // In order around the shape, from the object's place.
    void SetPoints(std::vector<engine::Vec2> points) { m_points = std::move(points); }
    const std::vector<engine::Vec2>& Points() const { return m_points; }
    static std::vector<engine::Vec2> Box(const engine::Rect& rect);
    static std::vector<engine::Vec2> Ellipse(const engine::Rect& rect);

    // 0 for points inside.
    float SquaredDistanceTo(engine::Vec2 worldPoint) const;
    engine::Rect Bounds() const;

private:
    std::vector<engine::Vec2> WorldPoints() const;

    std::vector<engine::Vec2> m_points;
    DESCRIBE(TouchCollider, (engine::Component), m_points)
};

}  // namespace Velmora::HiddenObject
