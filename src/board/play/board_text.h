#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "board/creation/raw_grid_data.h"
#include "board/model/grid_entity_model.h"

namespace Velmora::Grid {

// Boards as text, one character a cell, the top row first:
//
//     r g b
//     r r #
//
// The legend is a data file: for each character the things in its cell, such as "BoardTile, Token MatchCategory=Red".
// Tests and tools read and write boards in this way.
class BoardText {
public:
    // Throws when the legend is broken.
    explicit BoardText(std::string_view legend);

    // The tiles and tokens of a grid with this picture. Throws, naming the character, when it is not in the legend.
    GridLoader::RawGridData Read(std::string_view picture) const;
    // Each cell by the character that tells most about it; '?' when none fits.
    std::string Write(const GridEntityModel& model, const IGridLayout& layout) const;
    // What the picture leaves out, a line for each cell.
    std::string WriteRest(const GridEntityModel& model, const IGridLayout& layout) const;

private:
    struct Thing {
        SharedText templateID;
        std::vector<GridLoader::RawEntityPropertyData> properties;
        bool IsLike(const GridEntity& entity, const GridEntityModel& model) const;
    };
    struct Entry {
        char character;
        std::vector<Thing> things;
        bool Fits(GridIndex index, const GridEntityModel& model) const;
    };
    const Entry* FindEntry(GridIndex index, const GridEntityModel& model) const;

    std::vector<Entry> m_entries;
};

class GridResolutionStage;
// What happened in a step, a line for each record.
std::string WriteRecords(const GridResolutionStage& stage);

}  // namespace Velmora::Grid
