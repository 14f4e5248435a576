/*
 * Carries levels between JSON text, the raw data of a file and the entity models that the editor
 * changes. Loading parses the text, puts each board in the middle of a sheet and fills the free
 * cells with gaps. Commit goes the other way: it leaves out gaps, crops the boards, and writes and
 * parses the result once more, so that faults show before a level is saved or played.
 */
#include "match3/editor/level_files.h"

#include <algorithm>
#include <chrono>

#include <fmt/chrono.h>

#include "board/rules/grid_utils.h"
#include "engine/base/resources.h"

namespace Velmora::LevelEditor {

using Grid::GridLoader::RawGridData;
using LevelDataDefs::RawLevelData;

namespace {

constexpr const char* k_boardGapID = "Gap";

// An "x" of 0 stays, while a 0 under most other names goes. Empty values go whatever their name,
// even under "value".
bool SaysNothing(const std::string& member, const engine::JsonValue& value) {
    if (value.empty() || value == "") return true;
    // Only where a cell lies, and what a property is, counts when it is nought.
    return (value == 0 || value == false) && member != "x" && member != "y" && member != "value";
}

// Works from the inside out: members are cleaned before they are judged, so {"a": {"b": 0}} ends
// as {}. Array elements are cleaned but not removed, since their position may matter.
void DropEmptyMembers(engine::JsonValue& json) {
    if (json.is_array()) {
        for (auto& element : json) DropEmptyMembers(element);
    }
    if (!json.is_object()) return;
    engine::JsonValue kept = engine::JsonValue::object();
    for (auto& [name, value] : json.items()) {
        DropEmptyMembers(value);
        if (!SaysNothing(name, value)) kept[name] = std::move(value);
    }
    json = std::move(kept);
}

std::string OneLine(const engine::JsonValue& json) {
    if (!json.is_structured()) return engine::FormatJson(json);
    std::string text;
    for (const auto& [name, value] : json.items()) {
        if (!text.empty()) text += ", ";
        // Array elements have no name of their own, so only the members of objects get one.
        if (json.is_object()) text += engine::FormatJson(name) + ": ";
        text += OneLine(value);
    }
    return json.is_object() ? '{' + text + '}' : '[' + text + ']';
}

void WriteLines(const engine::JsonValue& json, std::size_t depth, std::string& text) {
    constexpr std::size_t k_lineLength = 180;
    const std::string line = OneLine(json);
    // The indentation counts towards the limit: at depth 3 a value of up to 174 characters stays
    // on one line. Plain and empty values can't be split and stay whole at any length.
    if (!json.is_structured() || json.empty() || line.size() + 2 * depth <= k_lineLength) {
        text += line;
        return;
    }
    const std::string indentation(2 * (depth + 1), ' ');
    // Starts without a comma and gains one after the first element, so none is left hanging at the
    // end.
    const char* separator = "\n";
    text += json.is_object() ? '{' : '[';
    for (const auto& [name, value] : json.items()) {
        text += separator + indentation;
        if (json.is_object()) text += engine::FormatJson(name) + ": ";
        WriteLines(value, depth + 1, text);
        separator = ",\n";
    }
    text += '\n' + std::string(2 * depth, ' ') + (json.is_object() ? '}' : ']');
}

// The exit is still to be placed.
bool IsUnfinished(const Grid::GridEntity& entity) {
    return entity.GridEntityTemplateID() == "Teleporter" && !entity.MultiCell();
}

}  // namespace

Pattern DescribeEntity(const Grid::GridEntity& entity, const Grid::GridEntityModel& entityModel) {
    Pattern description{{entity.GridIndices().begin(), entity.GridIndices().end()}, entity.GridEntityTemplateID(), {}};
    for (const Grid::GridEntityPropertyType type : entityModel.PropertyModel().RegisteredTypes()) {
        // Properties are listed in the order in which their types are registered, and those the
        // entity doesn't have are left out.
        Grid::PropertyValue value = entityModel.PropertyModel().RawGet(type, entity.ID());
        if (value.IsPresent()) description.properties.push_back({Grid::PropertyName(type), std::move(value)});
    }
    return description;
}

LevelData LevelFiles::LoadLevelData(std::string_view json, std::string_view source) const {
    RawLevelData level = LevelDataDefs::ParseLevelData(json, source);
    // The boards are built first, as that still reads the raw level; its members are moved out
    // afterwards.
    std::vector<GridData> grids;
    for (RawGridData& grid : MatchThree::MatchGameDataDefs::LoadGameplayData(level, source))
        grids.push_back(CreateGridData(std::move(grid)));
    LevelData levelData;
    levelData.Mode = std::move(level.mode);
    levelData.Objectives = std::move(level.objectives);
    levelData.Tags = std::move(level.tags);
    levelData.SetGrids(std::move(grids));
    return levelData;
}

LevelData LevelFiles::CreateEmptyLevelData() const {
    const auto text = engine::Resources::Text(k_newLevelPath);
    if (!text)
        throw engine::DataError(fmt::format("{}: expected the level that new ones are made after", k_newLevelPath));
    return LoadLevelData(*text, k_newLevelPath);
}

GridData LevelFiles::CreateGridData(RawGridData rawGrid) const {
    // A board larger than the sheet keeps its size. A board of 5 by 6 on a sheet of 9 by 9 moves
    // by (2, 1), and the odd row left over falls on the far side.
    const int width = std::max(rawGrid.width, m_sheet.width), height = std::max(rawGrid.height, m_sheet.height);
    rawGrid.Translate({(width - rawGrid.width) / 2, (height - rawGrid.height) / 2});
    RawGridData settings = rawGrid;
    // From here on the entity model holds the tiles and tokens. CreateRawGridData starts from
    // these settings and fills both lists again, so entries left here would be written twice.
    settings.tiles.clear();
    settings.tokens.clear();
    GridData grid(Grid::GridLayoutSquare(width, height), std::move(settings));
    Grid::GridUtils::PopulateGridEntities(rawGrid, grid.EntityModel(), m_gridEntityFactory);
    // Must follow the entities, because gaps belong only in the cells these leave empty.
    Grid::GridUtils::PopulateEmptyCellsWithGap(grid.EntityModel(), m_gridEntityFactory, m_ruleContainer, grid.Layout);
    return grid;
}

RawGridData LevelFiles::CreateRawGridData(const GridData& grid) const {
    RawGridData rawGrid = grid.Settings;
    rawGrid.width = grid.Layout.Width();
    rawGrid.height = grid.Layout.Height();
    for (const Grid::GridEntity* entity : grid.EntityModel().GridEntities()) {
        const SharedText id = entity->GridEntityTemplateID();
        // Gaps exist only to fill the sheet, and loading makes them anew.
        if (id == k_boardGapID || IsUnfinished(*entity)) continue;
        auto& list = m_entityLayersData.IsToken(id) ? rawGrid.tokens : rawGrid.tiles;
        list.push_back(DescribeEntity(*entity, grid.EntityModel()));
    }
    // Takes away the margin that CreateGridData added: with cells in use from (2, 1) to (6, 6),
    // the board is 5 by 6 again.
    rawGrid.Crop();
    return rawGrid;
}

// Can throw when its own text doesn't parse, so SaveLevel and LaunchTestLevel call it inside a try
// block.
RawLevelData LevelFiles::Commit(const LevelData& levelData) const {
    std::vector<RawGridData> grids;
    for (const GridData& grid : levelData.Grids()) grids.push_back(CreateRawGridData(grid));
    RawLevelData level;
    level.mode = levelData.Mode;
    level.objectives = levelData.Objectives;
    level.tags = levelData.Tags;
    level.gameplay.type = LevelDataDefs::GameplayType::MatchThree;
    level.gameplay.data["grids"] = engine::JsonWriter().NameEnumerations().Write(grids);
    // What is handed on holds exactly what a file would.
    return LevelDataDefs::ParseLevelData(SerializeLevel(level), "the edited level");
}

std::string LevelFiles::SerializeLevel(const RawLevelData& level) {
    engine::JsonValue json = engine::JsonWriter().NameEnumerations().OmitNulls().Write(level);
    DropEmptyMembers(json);
    std::string text;
    WriteLines(json, 0, text);
    return text + '\n';
}

std::string LevelFiles::GetSaveFilename(const std::string& currentFilePath) {
    if (!currentFilePath.empty()) return engine::Path(currentFilePath).stem().string();
    const auto now = std::chrono::system_clock::now();
    const auto milliseconds = std::chrono::duration_cast<std::chrono::milliseconds>(now.time_since_epoch()).count();
    // The time is UTC. The milliseconds are padded to three digits, 7 becoming "007", which keeps
    // names in order of time when sorted as text.
    return fmt::format("{:%Y_%m_%d_%H_%M_%S}_{:03}", fmt::gmtime(std::chrono::system_clock::to_time_t(now)),
                       milliseconds % 1000);
}

}  // namespace Velmora::LevelEditor
