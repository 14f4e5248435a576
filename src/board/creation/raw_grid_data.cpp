/*
 * Converts between the grid block of a level file and the entity descriptions the board works
 * with. The JSON converter maps each property value to the matching kind of PropertyValue, and
 * Crop brings the cells of tiles and tokens to a common origin and sets the size from them. The
 * Create functions then translate entities and properties in either direction, and the two tests
 * at the end compare entities while they are still raw.
 */
#include "board/creation/raw_grid_data.h"

#include <algorithm>
#include <iterator>
#include <limits>

#include <fmt/format.h>

void engine::JsonConverter<Velmora::Grid::PropertyValue>::Read(Velmora::Grid::PropertyValue& value,
                                                               const JsonValue& json, JsonReader& reader) {
    // Whole numbers must be tested before numbers in general, as is_number holds for them too and
    // would turn a 3 into a floating-point 3.0.
    if (json.is_null()) value = Velmora::Grid::PropertyValue();
    else if (json.is_boolean()) value = json.get<bool>();
    else if (json.is_number_integer()) value = json.get<std::int64_t>();
    else if (json.is_number()) value = json.get<double>();
    else if (json.is_string()) value = json.get<std::string>();
    else reader.Expected("a text, a number, true or false", json);
}

void engine::JsonConverter<Velmora::Grid::PropertyValue>::Write(const Velmora::Grid::PropertyValue& value,
                                                                JsonValue& json, JsonWriter&) {
    // An absent value writes nothing and leaves the JSON value as it was passed in.
    if (const auto* flag = std::get_if<bool>(&value)) json = *flag;
    else if (const auto* whole = std::get_if<std::int64_t>(&value)) json = *whole;
    else if (const auto* number = std::get_if<double>(&value)) json = *number;
    else if (value.IsPresent()) json = value.ToString();
}

namespace Velmora::Grid {

namespace GridLoader {

void RawGridEntityData::Translate(CoordinateOffset offset) {
    for (GridIndex& index : gridIndices) index += offset;
}

void RawGridEntityDistributionItemModel::AfterRead() {
    if (!entity) return;
    entities.push_back(std::move(*entity));
    // Moving out of an optional leaves it engaged, so it is reset by hand. Otherwise the emptied
    // entity would still count as present, and a second call would append it again.
    entity.reset();
}

void RawGridData::Crop() {
    // With neither tiles nor tokens there is nothing to measure, so the width and height read from
    // the file stay.
    if (tiles.empty() && tokens.empty()) return;
    constexpr auto k_least = std::numeric_limits<std::int32_t>::min();
    constexpr auto k_most = std::numeric_limits<std::int32_t>::max();
    // Low starts at the largest number and high at the smallest, so that the first cell replaces
    // both, even a negative one.
    GridIndex low{k_most, k_most};
    GridIndex high{k_least, k_least};
    const auto include = [&](const std::vector<RawGridEntityData>& entities, const char* list) {
        for (std::size_t i = 0; i < entities.size(); ++i) {
            if (entities[i].gridIndices.empty()) {
                throw engine::DataError(fmt::format(
                    "{}[{}] \"{}\": \"gridIndices\" is empty, expected the cells it covers", list, i, entities[i].id));
            }
            for (const GridIndex index : entities[i].gridIndices) {
                low = {std::min(low.x, index.x), std::min(low.y, index.y)};
                high = {std::max(high.x, index.x), std::max(high.y, index.y)};
            }
        }
    };
    include(tiles, "tiles");
    include(tokens, "tokens");

    // Counted in 64 bits, since the distance between two 32-bit coordinates may not fit in 32.
    // Both ends count: cells from x = 3 to x = 7 make 7 - 3 + 1 = 5 columns.
    const std::int64_t columns = std::int64_t{high.x} - low.x + 1;
    const std::int64_t rows = std::int64_t{high.y} - low.y + 1;
    if (columns > k_maximumSize || rows > k_maximumSize) {
        throw engine::DataError(fmt::format("the cells reach from {} to {}, expected a board of at most {} by {}",
                                            low.ToString(), high.ToString(), k_maximumSize, k_maximumSize));
    }
    // The first write to the grid; every check that can throw stands above it. With low at (3, -2)
    // the offset is (-3, 2), which brings that corner to (0, 0).
    Translate(GridIndex::Zero - low);
    width = static_cast<std::int32_t>(columns);
    height = static_cast<std::int32_t>(rows);
}

// Shifts the placed entities alone; those in distributionSets keep their cells, and the size is
// left to the caller.
void RawGridData::Translate(CoordinateOffset offset) {
    for (RawGridEntityData& tile : tiles) tile.Translate(offset);
    for (RawGridEntityData& token : tokens) token.Translate(offset);
}

GridEntityData CreateEntityDataFromRawData(const RawGridEntityData& rawEntity) {
    return GridEntityData(rawEntity.id, {rawEntity.gridIndices.begin(), rawEntity.gridIndices.end()},
                          CreateEntityPropertyDataFromRawData(rawEntity.properties));
}

std::vector<GridEntityPropertyData> CreateEntityPropertyDataFromRawData(
    const std::vector<RawEntityPropertyData>& rawProperties) {
    std::vector<GridEntityPropertyData> properties;
    for (const RawEntityPropertyData& raw : rawProperties) {
        // A property without a value is no property.
        if (raw.value.IsPresent()) properties.emplace_back(raw.name, raw.value);
    }
    return properties;
}

RawGridEntityData CreateRawEntityDataFromGridEntityData(const GridEntityData& entityData) {
    return {{}, entityData.TemplateID(), CreateRawEntityPropertyDataFromEntityPropertyData(entityData.Properties())};
}

std::vector<RawEntityPropertyData> CreateRawEntityPropertyDataFromEntityPropertyData(
    const std::vector<GridEntityPropertyData>& properties) {
    std::vector<RawEntityPropertyData> rawProperties;
    for (const GridEntityPropertyData& property : properties) {
        // The value is rebuilt from the property's stringValue alone.
        rawProperties.push_back({property.type, PropertyValue(property.stringValue)});
    }
    return rawProperties;
}

}  // namespace GridLoader

namespace GridUtils {

bool HaveCommonProperties(const GridLoader::RawGridEntityData& lhs, const GridLoader::RawGridEntityData& rhs) {
    // Properties are compared only between entities with the same id.
    return lhs.id == rhs.id && EntityPropertiesOverlap(lhs, rhs);
}

bool EntityPropertiesOverlap(const GridLoader::RawGridEntityData& a, const GridLoader::RawGridEntityData& b) {
    // Two entities without properties overlap, but one without and one with don't. The search
    // below finds no pair in an empty list, so it would answer false for both cases.
    if (a.properties.empty() || b.properties.empty()) return a.properties.empty() && b.properties.empty();
    // One pair equal in both name and value is enough: {a: 1, b: 2} and {b: 2, c: 3} overlap, {a:
    // 1} and {a: 2} don't.
    return std::find_first_of(a.properties.begin(), a.properties.end(), b.properties.begin(), b.properties.end()) !=
           a.properties.end();
}

}  // namespace GridUtils

}  // namespace Velmora::Grid
