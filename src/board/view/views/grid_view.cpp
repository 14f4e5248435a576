/*
 * Keeps one view for each piece that has a picture, in a map by the piece's id, and a second map
 * for views that a playback still being built will show later. Setup must come first, since the
 * factory and the layout it stores are used for each view that is made. PopulateGridEntityViews
 * then replaces whatever was shown, and single views are added or destroyed as pieces come and go.
 * Repair compares the map with the model and corrects what differs.
 */
#include "board/view/views/grid_view.h"

#include "board/view/views/grid_entity_object_factory.h"
#include "core/utils/log_utils.h"

namespace Velmora::Grid {

REGISTER_COMPONENT(GridView);

void GridView::Setup(GridEntityObjectFactory& factory, const IGridLayout& layout) {
    m_gridEntityObjectFactory = &factory;
    m_gridLayout = GridLayoutSquare(layout.Width(), layout.Height());
    // Without this object the views hang directly below the grid's own, and nothing needs a size.
    if (!m_pieces) return;
    // There is room at the other sides. The pivot lies in the middle of the first cell, from which pieces are placed.
    const engine::Vec2 size{static_cast<float>(layout.Width()) + 2, static_cast<float>(layout.Height()) + 1};
    // The pivot is a fraction of the size: a board of 9 by 9 gives 11 by 10, so 1.5 units become
    // 1.5/11 and 1.5/10. That leaves one unit free at the left, right and bottom, and none at the
    // top.
    m_pieces->SetPivot(engine::Vec2{1.5f, 1.5f} / size);
    m_pieces->SetSize(size);
}

GridEntityView* GridView::GetGridEntityView(NumericID id) const {
    const auto found = m_entityViews.find(id);
    return found == m_entityViews.end() ? nullptr : found->second.Get();
}

// Falls back to the registered view when nothing is planned or the planned entry holds no view.
GridEntityView* GridView::GetPlannedEntityView(NumericID id) const {
    const auto planned = m_plannedViews.find(id);
    return planned != m_plannedViews.end() && planned->second ? planned->second.Get() : GetGridEntityView(id);
}

void GridView::Clear() {
    for (const auto& [id, view] : m_entityViews) {
        if (view) view->GetObject().Destroy();
    }
    m_entityViews.clear();
    m_plannedViews.clear();
}

void GridView::PopulateGridEntityViews(const GridEntityModel& gridEntityModel) {
    Clear();
    PopulateFringes(gridEntityModel);
    for (const GridEntity* entity : gridEntityModel.GridEntities()) CreateEntityView(*entity, gridEntityModel);
}

void GridView::PopulateFringes(const GridEntityModel& gridEntityModel) {
    std::vector<GridIndex> floor;
    gridEntityModel.ForEachCell([&](GridIndex index, const auto& entities) {
        for (const GridEntity* entity : entities) {
            if (entity->GridEntityTemplateID() == "BoardTile") floor.push_back(index);
        }
    });
    if (m_boardEdgeView) m_boardEdgeView->CalculateViewSegments(floor);
}

bool GridView::IsHidden(const GridEntity& entity, const GridEntityModel& gridEntityModel) {
    return gridEntityModel.TryGetProperty<bool>(GridEntityPropertyType::HideEntityView, entity.ID()).value_or(false);
}

GridEntityView* GridView::CreateEntityView(const GridEntity& entity, const GridEntityModel& gridEntityModel) {
    GridEntityView* view = CreateTemporaryEntityView(entity, gridEntityModel);
    if (!view) return nullptr;
    // Hidden pieces are registered too, so that they can be found and shown later.
    m_entityViews[entity.ID()] = view;
    if (IsHidden(entity, gridEntityModel)) view->SetVisible(false);
    return view;
}

// The view enters no map here, so Clear and Repair don't know it; the caller has to destroy or
// register it.
GridEntityView* GridView::CreateTemporaryEntityView(const GridEntity& entity, const GridEntityModel& gridEntityModel) {
    GridEntityView* view = m_gridEntityObjectFactory->CreateEntityView(entity, gridEntityModel, m_gridLayout,
                                                                       m_pieces ? *m_pieces : GetObject());
    if (!view) return nullptr;
    const bool isAtOrigin = view->Placement() == GridEntityView::PlacementType::AtOrigin;
    view->SetPosition(isAtOrigin ? CalculatePositionForEntity(entity) : engine::Vec2{});
    return view;
}

void GridView::DestroyGridEntityView(NumericID id) {
    if (GridEntityView* view = GetGridEntityView(id)) view->GetObject().Destroy();
    m_entityViews.erase(id);
    m_plannedViews.erase(id);
}

engine::Vec2 GridView::CalculatePositionForEntity(const GridEntity& entity, CoordinateOffset offset) const {
    return m_gridLayout.GetPositionOfGridIndex(entity.Origin() + offset);
}

void GridView::Repair(const GridEntityModel& gridEntityModel) {
    const auto tell = [](NumericID id, std::string_view problem) {
        LogUtils::WarningLog(fmt::format("The view of piece {} {}", id.ToString(), problem));
    };
    // The ids are gathered first because DestroyGridEntityView erases from the map that this loop
    // walks through.
    std::vector<NumericID> gone;
    for (const auto& [id, view] : m_entityViews) {
        if (!gridEntityModel.Get(id)) gone.push_back(id);
    }
    for (const NumericID id : gone) {
        if (const GridEntityView* view = GetGridEntityView(id))
            tell(id, fmt::format("({}) outlived it", view->GetObject().Name()));
        DestroyGridEntityView(id);
    }
    for (const GridEntity* entity : gridEntityModel.GridEntities()) {
        GridEntityView* view = GetGridEntityView(*entity);
        if (!view) {
            // A piece without a picture gives no view and so no message. A new view already has
            // its place and visibility, hence the early continue.
            if (CreateEntityView(*entity, gridEntityModel))
                tell(entity->ID(), fmt::format("({}) was missing", entity->ToString()));
            continue;
        }
        // RefreshState gives a pointer whenever the state changed, even to an empty sound name, so
        // the pointer alone is tested. The sound itself is not played here.
        if (view->HasStates() &&
            view->RefreshState(GridEntityObjectFactory::GetEntityPropertyData(*entity, gridEntityModel))) {
            tell(entity->ID(), fmt::format("({}) showed another state", entity->ToString()));
            view->PlayIdleAnimationForState();
        }
        const bool isAtOrigin = view->Placement() == GridEntityView::PlacementType::AtOrigin;
        // A view that isn't placed by its cell is compared with its own position, so only its
        // visibility can be corrected.
        const engine::Vec2 place = isAtOrigin ? CalculatePositionForEntity(*entity) : view->Position();
        const bool shouldShow = !IsHidden(*entity, gridEntityModel);
        if (view->Position() == place && view->GetObject().IsActive() == shouldShow) continue;
        tell(entity->ID(), fmt::format("({}) was {}", entity->ToString(),
                                       view->Position() == place ? "hidden or shown by mistake" : "elsewhere"));
        view->SetPosition(place);
        view->SetVisible(shouldShow);
    }
}

}  // namespace Velmora::Grid
