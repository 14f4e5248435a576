#pragma once

#include <optional>

#include "engine/scene/component.h"

namespace Velmora {

// Where a finger meets a thing in the world: its pictures without their clear edges, or the area that data names.
// The interface's touches don't know of it, so that the world can still be moved by whatever lies under the finger.
class WorldEntityTouchArea : public engine::Component {
public:
    bool IsHit(engine::Vec2 worldPoint) const;

    // The upright box in the world around all that can be seen of an object and below; none without pictures.
    static std::optional<engine::Rect> VisibleBounds(const engine::Object& object);

private:
    float m_margin = 12;
    std::optional<engine::Rect> m_area;  // around the object's place
    DESCRIBE(WorldEntityTouchArea, (engine::Component), m_margin, m_area)
};

}  // namespace Velmora
