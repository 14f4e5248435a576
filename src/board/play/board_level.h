#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "board/creation/raw_grid_data.h"
#include "board/play/board_text.h"

namespace Velmora::Grid {

// The boards of a level with what is asked of the player.
struct BoardLevel {
    GridLoader::RawGridData grid;
    std::vector<RawObjective> objectives;
    std::int32_t moves = 0;                          // 0: as many as it takes
    std::vector<GridLoader::RawGridData> nextGrids;  // in the order of play

    // Reads a level file, or a sample: a picture with a few additions. Throws, naming the source, when it is neither.
    // A grid number begins the game with a later board.
    static BoardLevel Read(std::string_view json, std::string_view source, const BoardText& text,
                           std::size_t gridNumber = 0);
    // New pieces of these colours enter the picture at the top of each column, and stand for "Random" tokens.
    static GridLoader::RawGridData WithColours(GridLoader::RawGridData grid, const std::vector<std::string>& colours,
                                               bool addSpawners);
};

}  // namespace Velmora::Grid
