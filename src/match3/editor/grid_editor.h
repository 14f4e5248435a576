#pragma once

#include <functional>

#include "match3/editor/entity_layers_data.h"
#include "match3/editor/entity_library_data.h"
#include "match3/editor/level_data.h"

namespace Velmora::LevelEditor {

// The few steps that all ways of placing and erasing are made of, on the board that is being edited. After each of them
// the cells without floor hold a gap, and nothing stands on a gap that may not.
class GridEditor {
public:
    GridEditor(LevelData& levelData, const EntityLayersData& layers, const EntityLibraryData& library,
               const Grid::EditorGridRuleContainer& ruleContainer, Grid::GridEntityFactory& gridEntityFactory)
        : m_levelData(levelData),
          m_layers(layers),
          m_library(library),
          m_ruleContainer(ruleContainer),
          m_gridEntityFactory(gridEntityFactory) {}

    Grid::GridEntityModel& Model() { return m_levelData.CurrentGrid().EntityModel(); }
    const Grid::IGridLayout& Layout() const { return m_levelData.CurrentGrid().Layout; }
    const EntityLayersData& Layers() const { return m_layers; }
    bool HasRule(const Grid::GridEntity& entity, Grid::GridEntityRuleID ruleID) const {
        return m_ruleContainer.GridEntityHasRule(entity, ruleID);
    }
    bool HasRule(SharedText templateID, Grid::GridEntityRuleID ruleID) const {
        return m_ruleContainer.DoesGridEntityTemplateHaveRule(templateID, ruleID);
    }

    // Each gives the first that fits, or none.
    const Grid::GridEntity* Find(SharedText templateID);
    const Grid::GridEntity* FindAt(Grid::GridIndex cell, SharedText templateID);
    // To walk over while the cell changes.
    std::vector<Grid::GridEntityPtr> EntitiesAt(Grid::GridIndex cell);
    // The first that something in the cell has; down when nothing has one.
    Grid::Direction GetDirectionForIndex(Grid::GridIndex cell);

    // The pattern with its first cell moved here.
    static Pattern MovedTo(const Pattern& pattern, Grid::GridIndex cell);
    // As described, with its cells. Nothing gives way to it.
    const Grid::GridEntity& Add(const Pattern& description);
    // Whole, and with its companions. Nothing happens when it is gone already.
    void RemoveEntity(NumericID id);
    void Spread(NumericID id, Grid::GridIndex cell);
    // The thing goes with its last cell.
    void TakeCell(NumericID id, Grid::GridIndex cell);
    // The one way to take something out of a cell. Things that spread only lose this cell, belts are cut; all others
    // go.
    void Erase(const Grid::GridEntity& entity, Grid::GridIndex cell);
    // A belt is several things that belong together: who lays it cuts it, too. False for what is no part of one.
    std::function<bool(const Grid::GridEntity&, Grid::GridIndex)> CutBelt;
    // Makes room for a thing of this template: what shares a layer with it is erased.
    void ClearOutExistingEntitiesAtThisLocation(Grid::GridIndex cell, SharedText templateID);
    // Things that grow cell by cell, of which a board has one.
    static bool IsSpreadable(SharedText templateID);

    template <class T>
    void Set(NumericID id, Grid::GridEntityPropertyType type, T value) {
        if (Model().TryGetProperty<T>(type, id) == value) return;
        Model().SetProperty<T>(type, id, value);
        m_hasChanged = true;
    }

    // Whether anything was changed since the change was last taken.
    bool HasChanged() const { return m_hasChanged; }
    bool TakeChange() { return std::exchange(m_hasChanged, false); }

private:
    void RefreshGap(Grid::GridIndex cell);
    void RemoveAnyEntitiesPlacedWith(SharedText templateID, Grid::GridIndex cell);

    LevelData& m_levelData;
    const EntityLayersData& m_layers;
    const EntityLibraryData& m_library;
    const Grid::EditorGridRuleContainer& m_ruleContainer;
    Grid::GridEntityFactory& m_gridEntityFactory;
    bool m_hasChanged = false;
};

}  // namespace Velmora::LevelEditor
