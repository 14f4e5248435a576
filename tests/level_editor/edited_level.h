/*
 * Provides a fixture for level editor tests that paint, erase and inspect a level without a scene.
 * SetUp loads the layers and the library and fills the level with an empty one. Paint picks a
 * palette entry and hands its patterns to the painter, which works on the level through the grid.
 * At and ValueOf then read the result back from the grid's model.
 */
#pragma once

#include <string>
#include <vector>

#include "../board/played_board.h"
#include "engine/base/resources.h"
#include "match3/editor/entity_painter.h"
#include "match3/editor/history.h"
#include "match3/editor/level_files.h"
#include "support/game_folders.h"

namespace Velmora::LevelEditor {

// The editor without its scene: a new level and a brush.
class EditedLevel : public GameFoldersTest {
protected:
    void SetUp() override {
        GameFoldersTest::SetUp();
        layers = *engine::Resources::Record<EntityLayersData>(EntityLayersData::k_entityLayersFilePath);
        library = *engine::Resources::Record<EntityLibraryData>(EntityLibraryData::k_entityLibraryFilePath);
        // Assigned into the existing object, because the grid was constructed with this level.
        level.AssignFromLevelData(files.CreateEmptyLevelData());
    }

    // The palette's entry of this name, in one stroke over the cells.
    void Paint(std::string_view name, const std::vector<Grid::GridIndex>& cells, Grid::CoordinateOffset side = {}) {
        for (const auto& folder : library.children) {
            for (const auto& entry : folder.entries) {
                // The name must match exactly. A name that is not found leaves the earlier
                // selection in place.
                if (entry.name == name) palette.UpdateSelection(entry, library);
            }
        }
        painter.BeginStroke();
        for (const Grid::GridIndex cell : cells) {
            for (const Pattern& pattern : palette.Patterns) painter.AddEntityAtIndex(cell, side, pattern);
        }
    }
    void Erase(std::string_view templateID, const std::vector<Grid::GridIndex>& cells) {
        for (const Grid::GridIndex cell : cells) painter.RemoveEntityAtIndex(cell, {}, templateID);
    }
    // "BoardTile, Token": what lies in the cell.
    std::string At(Grid::GridIndex cell) {
        std::string text;
        for (const Grid::GridEntity* entity : grid.Model().EntitiesAt(cell))
            text += (text.empty() ? "" : ", ") + entity->GridEntityTemplateID().ToString();
        return text;
    }
    template <class T>
    T ValueOf(std::string_view templateID, Grid::GridIndex cell, Grid::GridEntityPropertyType type) {
        const Grid::GridEntity* entity = grid.FindAt(cell, templateID);
        // T must be constructible from -1, which stands for a cell without such an entity.
        return entity ? grid.Model().GetProperty<T>(type, entity->ID()) : T(-1);
    }

    // Members are initialised in this order, so the level files, the grid and the painter must
    // stay below what they are given. The layers and the library are still empty at that point,
    // and SetUp fills them later.
    EntityLayersData layers;
    EntityLibraryData library;
    Grid::EditorGridRuleContainer rules{Grid::GameResources()};
    Grid::GridEntityFactory factory;
    LevelFiles files{layers, rules, factory, {}};
    LevelData level;
    GridEditor grid{level, layers, library, rules, factory};
    EntityPainter painter{grid};
    PaletteSelectionModel palette;
};

}  // namespace Velmora::LevelEditor
