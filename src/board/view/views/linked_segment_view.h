#pragma once

#include <span>
#include <string>
#include <unordered_map>
#include <unordered_set>

#include "board/model/grid_index.h"
#include "engine/scene/component.h"

namespace Velmora::Grid {

// Draws many cells as one shape, and lets it grow and shrink by single cells: dirt, carpets, plants, the board's own
// edge.
class LinkedSegmentView : public engine::Component {
public:
    // Area: each cell is put together of four quarters. Frame: pieces lie around the cells, drawn once for the top side
    // and the top left corner, and turned for the others.
    enum class ViewType { Area, Frame };
    DESCRIBE_NESTED_ENUM(ViewType, Area, Frame)

    void CalculateViewSegments(std::span<const GridIndex> cells);
    void AddAndRecalculateIndex(GridIndex index);
    void RemoveAndRecalculateIndex(GridIndex index);
    bool IsEmpty() const { return m_shape.empty(); }

private:
    struct Corner {
        int x, y;  // towards it from the middle of the cell
        const char* name;
        const char* sideX;
        const char* sideY;
        float angle;
    };
    static const Corner k_corners[4];

    bool Has(GridIndex index) const { return m_shape.contains(index); }
    void Recalculate(GridIndex index);
    void RecalculateAround(GridIndex index);
    void AddQuarter(engine::Object& cell, GridIndex index, const Corner& corner);
    void AddFrame(engine::Object& cell, GridIndex index, const Corner& corner);
    void AddPicture(engine::Object& cell, const std::string& name, engine::Vec2 position, float angle);

    ViewType m_viewType = ViewType::Area;
    std::string m_sprites;  // what the names of its pictures begin with: "board/dirt"
    engine::Color m_color;
    int m_order = 0;

    std::unordered_set<GridIndex> m_shape;
    std::unordered_map<GridIndex, engine::Ref<engine::Object>> m_segments;

    DESCRIBE(LinkedSegmentView, (engine::Component), m_viewType, m_sprites, m_color, m_order)
};

}  // namespace Velmora::Grid
