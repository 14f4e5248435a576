#pragma once

#include <span>
#include <vector>

#include "board/model/grid_layout.h"
#include "engine/graphics/picture_library.h"
#include "engine/scene/component.h"

namespace Velmora::Grid {

// Draws a path through cells, such as a conveyor belt: straight pieces, bends, and a cover over each end. A path of
// which only the ends are seen, such as a tunnel, has no other pieces. Clips may move the parts "Begin" and "End".
class LinkedDirectionTileView : public engine::Component {
public:
    // The directions in which the path comes to its first cell and leaves its last one.
    void CalculateViewSegments(std::span<const GridIndex> cells, Direction directionBegin, Direction directionEnd,
                               const IGridLayout& layout);

private:
    void AddPiece(const engine::SpriteRef& sprite, GridIndex index, float angle, bool isMirrored, int order,
                  const char* name = "");

    // All drawn for a path to the right, the bend for one that turns down.
    engine::SpriteRef m_straight;
    engine::SpriteRef m_bend;
    engine::SpriteRef m_begin;
    engine::SpriteRef m_end;
    engine::SpriteRef m_arrow;
    float m_endAngle = 0;  // by which the pictures of the ends must be turned for that
    int m_order = 0;
    std::vector<engine::Ref<engine::Object>> m_segmentViews;

    DESCRIBE(LinkedDirectionTileView, (engine::Component), m_straight, m_bend, m_begin, m_end, m_arrow, m_endAngle,
             m_order)
};

}  // namespace Velmora::Grid
