/*
 * Changes the current board in small steps and puts its gaps right after them. Add, Spread,
 * TakeCell and RemoveEntity write to the model, note the change for TakeChange and call RefreshGap
 * for the cells they touched. RefreshGap may call Erase, which leads back to TakeCell or
 * RemoveEntity, and RemoveEntity clears companions away by the same route. Because these calls
 * nest, the steps that take things away first check that the entity is still there, and loops that
 * erase walk over a copy of the cell.
 */
#include "match3/editor/grid_editor.h"

#include "board/rules/grid_utils.h"

namespace Velmora::LevelEditor {

using Grid::Direction;
using Grid::GridEntity;
using Grid::GridEntityPropertyType;
using Grid::GridEntityPtr;
using Grid::GridEntityRuleID;
using Grid::GridIndex;

const GridEntity* GridEditor::Find(SharedText templateID) {
    for (const GridEntity* entity : Model().GridEntities()) {
        if (entity->GridEntityTemplateID() == templateID) return entity;
    }
    return nullptr;
}

const GridEntity* GridEditor::FindAt(GridIndex cell, SharedText templateID) {
    return Grid::GridUtils::FindEntityWithTemplateID(cell, templateID, Model());
}

std::vector<GridEntityPtr> GridEditor::EntitiesAt(GridIndex cell) {
    const auto& entities = Model().EntitiesAt(cell);
    return {entities.begin(), entities.end()};
}

Direction GridEditor::GetDirectionForIndex(GridIndex cell) {
    const auto found = Grid::GridUtils::TryGetFirstEntityAtIndexWithProperty<Direction>(
        cell, GridEntityPropertyType::Direction, Model());
    return found ? found->second : Direction::Down;
}

Pattern GridEditor::MovedTo(const Pattern& pattern, GridIndex cell) {
    Pattern moved = pattern;
    // The pattern needs at least one cell. With the cells (2,3) and (3,3) and the target (5,5) the
    // shift is (3,2), which gives (5,5) and (6,5).
    moved.Translate(cell - pattern.gridIndices.front());
    return moved;
}

const GridEntity& GridEditor::Add(const Pattern& description) {
    const auto entity = m_gridEntityFactory.CreateGridEntity(description.id, description.gridIndices);
    Model().AddEntity(entity);
    Grid::GridUtils::PopulateGridEntityProperties(entity->ID(), description.properties, Model().PropertyModel());
    m_hasChanged = true;
    for (const GridIndex cell : description.gridIndices) RefreshGap(cell);
    return *entity;
}

void GridEditor::RemoveEntity(NumericID id) {
    const GridEntityPtr entity = Model().Get(id);
    if (!entity) return;
    // It has to leave the model before its companions go: two templates that are companions of
    // each other would otherwise remove one another without end. The pointer taken above still
    // serves for the cells.
    Model().RemoveEntity(id);
    m_hasChanged = true;
    for (const GridIndex cell : entity->GridIndices()) {
        RemoveAnyEntitiesPlacedWith(entity->GridEntityTemplateID(), cell);
        RefreshGap(cell);
    }
}

void GridEditor::RemoveAnyEntitiesPlacedWith(SharedText templateID, GridIndex cell) {
    for (const SharedText companion : m_library.CompanionsOf(templateID))
        ClearOutExistingEntitiesAtThisLocation(cell, companion);
}

void GridEditor::Spread(NumericID id, GridIndex cell) {
    const GridEntity* entity = Model().Get(id);
    if (!entity || entity->Covers(cell)) return;
    Model().SpreadEntity(id, cell);
    m_hasChanged = true;
    RefreshGap(cell);
}

void GridEditor::TakeCell(NumericID id, GridIndex cell) {
    const GridEntity* entity = Model().Get(id);
    if (!entity || !entity->Covers(cell)) return;
    // The last cell can't be taken from a thing that stays, so it goes whole, companions included.
    if (!entity->MultiCell()) return RemoveEntity(id);
    Model().UnspreadEntity(id, cell);
    m_hasChanged = true;
    RefreshGap(cell);
}

void GridEditor::ClearOutExistingEntitiesAtThisLocation(GridIndex cell, SharedText templateID) {
    for (const GridEntityPtr& entity : EntitiesAt(cell)) {
        const SharedText id = entity->GridEntityTemplateID();
        // Things of the same template give way too, whatever the layers say about them.
        if (id != templateID && !m_layers.InSameLayer(id, templateID)) continue;
        Erase(*entity, cell);
    }
}

// Presence is checked before CutBelt is asked, so the handler gets no entity that has left the
// model. When it answers true, the cut is done and nothing more happens here.
void GridEditor::Erase(const GridEntity& entity, GridIndex cell) {
    // Others may have taken it along.
    if (!Model().Contains(entity.ID()) || (CutBelt && CutBelt(entity, cell))) return;
    const SharedText id = entity.GridEntityTemplateID();
    // CoveringBlockerTile loses single cells as well, though IsSpreadable does not name it.
    if (IsSpreadable(id) || id == "CoveringBlockerTile") TakeCell(entity.ID(), cell);
    else RemoveEntity(entity.ID());
}

bool GridEditor::IsSpreadable(SharedText templateID) {
    return templateID == "SpreadableBlocker" || templateID == "SpreadingTile" || templateID == "DirtTile";
}

void GridEditor::RefreshGap(GridIndex cell) {
    if (!Grid::GridLayoutUtils::IsValidCoordinate(Layout(), cell)) return;
    const GridEntity* gap = FindAt(cell, "Gap");
    if (m_ruleContainer.GetGridEntityAtIndexWithRule(Model(), cell, GridEntityRuleID::IsBoardTile)) {
        // Goes straight to the model, as RemoveEntity would come back to this method for the same
        // cell.
        if (gap) Model().RemoveEntity(gap->ID());
        return;
    }
    // The gap must be in place before anything is erased: Erase can lead back here for this cell,
    // and finding the gap then keeps a second one from being added.
    if (!gap) Model().AddEntity(Grid::GridUtils::CreateGapEntity(m_gridEntityFactory, cell));
    for (const GridEntityPtr& entity : EntitiesAt(cell)) {
        const SharedText id = entity->GridEntityTemplateID();
        if (id != "Gap" && m_layers.FindConflict(id, {"Gap"})) Erase(*entity, cell);
    }
}

}  // namespace Velmora::LevelEditor
