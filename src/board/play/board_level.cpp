/*
 * Turns JSON text into a BoardLevel. A document with a "gameplay" member is read as a level file,
 * which may hold several boards; any other is taken for a sample, whose picture BoardText turns
 * into tiles and tokens. WithColours then gives the sample's grid its distribution set and, if
 * wanted, spawners, before Read appends the extra tiles and tokens.
 */
#include "board/play/board_level.h"

#include <algorithm>
#include <map>

#include <fmt/format.h>
#include <boost/algorithm/string/join.hpp>

#include "board/creation/level_data.h"

namespace Velmora::Grid {

namespace {

constexpr const char* k_setName = "default";

// A level as the tests draw it.
struct SampleLevel {
    std::int32_t moves = 0;
    std::vector<std::string> picture;
    std::vector<std::string> colours;
    bool spawners = true;
    // Whatever covers several cells, or lies under something else.
    std::vector<GridLoader::RawGridEntityData> tiles;
    std::vector<GridLoader::RawGridEntityData> tokens;
    std::vector<RawObjective> objectives;

    DESCRIBE(SampleLevel, (), moves, picture, colours, spawners, tiles, tokens, objectives)
};

template <class List>
void Append(List& list, const List& more) {
    list.insert(list.end(), more.begin(), more.end());
}

}  // namespace

BoardLevel BoardLevel::Read(std::string_view json, std::string_view source, const BoardText& text,
                            std::size_t gridNumber) {
    const engine::JsonValue document = engine::ParseJson(json, source);
    if (document.contains("gameplay")) {
        const LevelDataDefs::RawLevelData file = LevelDataDefs::ParseLevelData(json, source);
        auto grids = MatchThree::MatchGameDataDefs::LoadGameplayData(file, source);
        // Counts from 0: of three grids, 2 is the last and 3 throws. A file without grids throws
        // for any number, so front() below has an element.
        if (gridNumber >= grids.size())
            throw engine::DataError(fmt::format("{}: there is no grid {}", source, gridNumber));
        // With grids A, B, C and number 1, A is dropped, B becomes the grid and C the only next
        // one. Objectives and moves stay those of the whole file.
        grids.erase(grids.begin(), grids.begin() + static_cast<std::ptrdiff_t>(gridNumber));
        BoardLevel level{std::move(grids.front()), file.objectives,
                         file.mode.type == "Unlimited" ? 0 : file.mode.moves};
        // Starts at the second element, since the first has been moved from but still stands in
        // the list.
        level.nextGrids.assign(std::make_move_iterator(grids.begin() + 1), std::make_move_iterator(grids.end()));
        return level;
    }
    SampleLevel sample;
    // A misspelt member is reported instead of leaving its field silently at the default.
    engine::JsonReader(std::string(source)).RefuseUnknownMembers().Read(sample, document).ThrowProblems();
    BoardLevel level{WithColours(text.Read(boost::join(sample.picture, "\n")), sample.colours, sample.spawners),
                     sample.objectives, sample.moves};
    // Added after WithColours, so the spawners are placed by the picture's tiles alone.
    Append(level.grid.tiles, sample.tiles);
    Append(level.grid.tokens, sample.tokens);
    return level;
}

GridLoader::RawGridData BoardLevel::WithColours(GridLoader::RawGridData grid, const std::vector<std::string>& colours,
                                                bool addSpawners) {
    // One name serves the distribution set, the spawner configuration and the default, so that
    // their references to each other match. Equal probabilities give no colour an advantage.
    GridLoader::RawGridEntityDistributionSetModel set{k_setName, {}};
    for (const std::string& colour : colours) {
        GridLoader::RawGridEntityDistributionItemModel& item = set.items.emplace_back();
        item.entities.push_back({{}, "Token", {{"MatchCategory", colour}}});
        item.probability = 1;
    }
    grid.distributionSets.push_back(std::move(set));
    grid.spawnerConfigurationSets.push_back({k_setName, k_setName, {{k_setName, 1}}});
    grid.defaultDistributionSet = k_setName;
    if (!addSpawners) return grid;

    // The highest y for each column x, as y grows upwards: tiles at y 0, 1 and 3 put the spawner
    // at 3, whatever the gap. Only the first cell of a tile counts, and a column without tiles
    // gets no spawner.
    std::map<std::int32_t, std::int32_t> tops;
    for (const auto& tile : grid.tiles) {
        const auto [top, isNew] = tops.emplace(tile.gridIndices.front().x, tile.gridIndices.front().y);
        if (!isNew) top->second = std::max(top->second, tile.gridIndices.front().y);
    }
    for (const auto& [x, y] : tops) {
        grid.tiles.push_back({{{x, y}},
                              "SpawnerTile",
                              {{"SpawnerConfigurationSet", std::string(k_setName)}, {"Direction", std::string("Up")}}});
    }
    return grid;
}

}  // namespace Velmora::Grid
