#pragma once

#include <memory>
#include <vector>

#include "board/creation/level_data.h"
#include "board/model/grid_entity_model.h"
#include "engine/base/event.h"

namespace Velmora::LevelEditor {

// One board of the level under work. Copies are independent of each other.
class GridData {
public:
    GridData(Grid::GridLayoutSquare layout, Grid::GridLoader::RawGridData settings)
        : Layout(layout), Settings(std::move(settings)), m_entityModel(std::make_unique<Grid::GridEntityModel>()) {
        Grid::GridEntityPropertyDefs::RegisterProperties(m_entityModel->PropertyModel());
    }
    GridData(const GridData& other)
        : Layout(other.Layout),
          Settings(other.Settings),
          m_entityModel(std::make_unique<Grid::GridEntityModel>(*other.m_entityModel)) {}
    GridData(GridData&&) noexcept = default;
    GridData& operator=(GridData other) noexcept {
        Layout = other.Layout;
        std::swap(Settings, other.Settings);
        std::swap(m_entityModel, other.m_entityModel);
        return *this;
    }

    Grid::GridEntityModel& EntityModel() { return *m_entityModel; }
    const Grid::GridEntityModel& EntityModel() const { return *m_entityModel; }

    Grid::GridLayoutSquare Layout;
    // What else the file says of the board: what falls in, its own goals, its background. Has no tiles and tokens.
    Grid::GridLoader::RawGridData Settings;

private:
    std::unique_ptr<Grid::GridEntityModel> m_entityModel;
};

// The level that the editor works on. Main thread only.
class LevelData {
public:
    engine::Event<int> OnGridIndexChangedEvent;

    LevelDataDefs::RawModeData Mode;
    std::vector<Grid::RawObjective> Objectives;
    engine::OrderedMap<std::string, std::string> Tags;

    // There is always at least one board.
    const std::vector<GridData>& Grids() const { return m_grids; }
    int GridCount() const { return static_cast<int>(m_grids.size()); }
    GridData& CurrentGrid() { return m_grids[static_cast<std::size_t>(m_currentGridIndex)]; }
    const GridData& CurrentGrid() const { return m_grids[static_cast<std::size_t>(m_currentGridIndex)]; }
    int CurrentGridIndex() const { return m_currentGridIndex; }
    // Indices beyond the ends are those of the first or the last board.
    void SetCurrentGridIndex(int index);

    void SetGrids(std::vector<GridData> grids);
    // Takes over everything but the listeners.
    void AssignFromLevelData(const LevelData& other) { *this = other; }
    // Behind the current one, and makes it current.
    void InsertNewGrid(GridData grid);
    // The only board stays.
    void RemoveCurrentGrid();

private:
    std::vector<GridData> m_grids;
    int m_currentGridIndex = 0;
};

}  // namespace Velmora::LevelEditor
