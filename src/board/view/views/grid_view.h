#pragma once

#include <unordered_map>

#include "board/model/grid_entity_model.h"
#include "board/view/views/grid_entity_view.h"
#include "board/view/views/linked_segment_view.h"
#include "engine/base/event.h"

namespace Velmora::Grid {

class GridEntityObjectFactory;

// The visible board: it has a view for each thing on it, by the thing's id, and draws the outline of the floor.
// In its own space each cell is one unit wide, with its middle on its coordinates.
class GridView : public engine::Component {
public:
    // Whoever plays on the board has its frame here; it ends with the board.
    engine::Event<> FrameEvent;

    // Pictures of the board are drawn this large for a cell.
    static constexpr float k_unitsPerCell = 128;
    static constexpr const char* k_layer = "Board";

    // Before the board is filled. The layout is copied.
    void Setup(GridEntityObjectFactory& factory, const IGridLayout& layout);
    const IGridLayout& Layout() const { return m_gridLayout; }

    // None for things without a picture.
    GridEntityView* GetGridEntityView(NumericID id) const;
    GridEntityView* GetGridEntityView(const GridEntity& entity) const { return GetGridEntityView(entity.ID()); }

    // Shows this board and nothing else.
    void PopulateGridEntityViews(const GridEntityModel& gridEntityModel);
    void Clear();
    // Each makes the view that the model asks for; the first one also registers it.
    GridEntityView* CreateEntityView(const GridEntity& entity, const GridEntityModel& gridEntityModel);
    GridEntityView* CreateTemporaryEntityView(const GridEntity& entity, const GridEntityModel& gridEntityModel);
    void DestroyGridEntityView(NumericID id);
    // Registers this view instead of the one that was there, which stays.
    void RestoreEntityView(NumericID id, GridEntityView* view) { m_entityViews[id] = view; }
    // A playback is built ahead of what is seen: this view will show the entity once everything planned so far has been
    // played.
    void PlanEntityView(NumericID id, GridEntityView* view) { m_plannedViews[id] = view; }
    GridEntityView* GetPlannedEntityView(NumericID id) const;
    // Lets go of a view for whoever flies it away.
    void ForgetEntityView(NumericID id) { m_entityViews.erase(id); }

    // Where the entity's view belongs, and where it would after a move.
    engine::Vec2 CalculatePositionForEntity(const GridEntity& entity, CoordinateOffset offset = {}) const;
    engine::Vec2 GetWorldPositionForIndex(GridIndex index) const {
        return GetObject().LocalToWorld(m_gridLayout.GetPositionOfGridIndex(index));
    }

    // Makes the views fit the board as it stands at the end of a playback, whatever went wrong on the way, and tells
    // what did not fit.
    void Repair(const GridEntityModel& gridEntityModel);

protected:
    void Update() override { FrameEvent.Raise(); }

private:
    void PopulateFringes(const GridEntityModel& gridEntityModel);
    static bool IsHidden(const GridEntity& entity, const GridEntityModel& gridEntityModel);

    GridEntityObjectFactory* m_gridEntityObjectFactory = nullptr;
    GridLayoutSquare m_gridLayout{0, 0};
    std::unordered_map<NumericID, engine::Ref<GridEntityView>> m_entityViews;
    std::unordered_map<NumericID, engine::Ref<GridEntityView>> m_plannedViews;
    engine::Ref<LinkedSegmentView> m_boardEdgeView;
    engine::Ref<engine::Object> m_pieces;  // what lies below it is cut off at the upper edge, where new pieces come in

    DESCRIBE(GridView, (engine::Component), m_boardEdgeView, m_pieces)
};

}  // namespace Velmora::Grid
