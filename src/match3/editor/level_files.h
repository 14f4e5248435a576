#pragma once

#include <string>

#include "board/rules/grid_entity_library.h"
#include "match3/editor/entity_layers_data.h"
#include "match3/editor/entity_library_data.h"
#include "match3/editor/level_data.h"

namespace Velmora::LevelEditor {

// An entity with its cells and all its properties, as level files have it.
Pattern DescribeEntity(const Grid::GridEntity& entity, const Grid::GridEntityModel& entityModel);

// Turns level files into what the editor works on, and back, without losing anything.
class LevelFiles {
public:
    // New levels and boards are made after this one.
    static constexpr const char* k_newLevelPath = "LevelEditor/NewLevel";

    // Boards lie in the middle of a sheet of this size, so that they can grow on every side.
    struct Sheet {
        int width = 9;
        int height = 9;
    };

    LevelFiles(const EntityLayersData& entityLayersData, const Grid::EditorGridRuleContainer& ruleContainer,
               Grid::GridEntityFactory& gridEntityFactory, const Sheet& sheet)
        : m_entityLayersData(entityLayersData),
          m_ruleContainer(ruleContainer),
          m_gridEntityFactory(gridEntityFactory),
          m_sheet(sheet) {}

    // Throws, naming the source and the place, when the text is no level.
    LevelData LoadLevelData(std::string_view json, std::string_view source) const;
    LevelData CreateEmptyLevelData() const;
    GridData CreateEmptyGridData() const { return CreateEmptyLevelData().CurrentGrid(); }

    // The level as its file will have it: boards are cut to the cells in use.
    LevelDataDefs::RawLevelData Commit(const LevelData& levelData) const;
    // The text of the file; whatever fits a line stands on one.
    static std::string SerializeLevel(const LevelDataDefs::RawLevelData& level);

    // The file's own name, or one made of the time for a level that has none yet.
    static std::string GetSaveFilename(const std::string& currentFilePath);

private:
    GridData CreateGridData(Grid::GridLoader::RawGridData rawGrid) const;
    Grid::GridLoader::RawGridData CreateRawGridData(const GridData& grid) const;

    const EntityLayersData& m_entityLayersData;
    const Grid::EditorGridRuleContainer& m_ruleContainer;
    Grid::GridEntityFactory& m_gridEntityFactory;
    const Sheet m_sheet;
};

}  // namespace Velmora::LevelEditor
