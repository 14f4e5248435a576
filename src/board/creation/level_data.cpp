/*
 * Reads a level in two passes: ParseLevelData turns the text into the level's frame, and
 * LoadGameplayData later turns the data kept under gameplay into cropped boards, passing the
 * source along for error messages.
 */
#include "board/creation/level_data.h"

#include <fmt/format.h>

namespace Velmora {

namespace {

struct MatchThreeGameplayData {
    std::vector<Grid::GridLoader::RawGridData> grids;

    DESCRIBE(MatchThreeGameplayData, (), grids)
};

}  // namespace

std::string LevelDataDefs::GetMatchLevelPath(std::string_view fileName) {
    return fmt::format("{}/{}.json", k_matchLevelsVirtualBasePath, fileName);
}

LevelDataDefs::RawLevelData LevelDataDefs::ParseLevelData(std::string_view json, std::string_view source) {
    return engine::FromJson<RawLevelData>(engine::ParseJson(json, source), std::string(source));
}

std::vector<Grid::GridLoader::RawGridData> MatchThree::MatchGameDataDefs::LoadGameplayData(
    const LevelDataDefs::RawLevelData& level, std::string_view source) {
    auto data = engine::FromJson<MatchThreeGameplayData>(level.gameplay.data, fmt::format("{}: gameplay", source));
    if (data.grids.empty()) throw engine::DataError(fmt::format("{}: gameplay has no \"grids\"", source));
    for (auto& grid : data.grids) grid.Crop();
    // The grids are a member of a local, which a plain return would copy; std::move hands them
    // over.
    return std::move(data.grids);
}

}  // namespace Velmora
