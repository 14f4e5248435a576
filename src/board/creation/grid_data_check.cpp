#include "board/creation/grid_data_check.h"

#include <algorithm>
#include <array>
#include <unordered_map>
#include <unordered_set>

#include <fmt/format.h>

namespace Velmora::Grid {

namespace {

using GridLoader::RawGridData;
using GridLoader::RawGridEntityData;
using SetNames = std::unordered_set<SharedText>;

template <class... Args>
[[noreturn]] void Refuse(fmt::format_string<Args...> format, Args&&... args) {
    throw engine::DataError(fmt::format(format, std::forward<Args>(args)...));
}

class EntityCheck {
public:
    EntityCheck(const RawGridData& gridData, const GridEntityLibrary& library, const SetNames& distributionSets)
        : m_gridData(gridData), m_library(library), m_distributionSets(distributionSets) {}

    void Check(const std::vector<RawGridEntityData>& entities, const char* list) {
        for (std::size_t i = 0; i < entities.size(); ++i) {
            const RawGridEntityData& entity = entities[i];
            const std::string place = fmt::format("{}[{}] \"{}\"", list, i, entity.id);
            const GridEntityRuleDefinition* definition = m_library.Definitions().Find(entity.id);
            if (!definition) Refuse("{}: expected a template of GridEntityLibrary", place);
            CheckCells(entity, *definition, place);
            CheckSpawner(entity, place);
        }
    }

private:
    void CheckCells(const RawGridEntityData& entity, const GridEntityRuleDefinition& definition,
                    const std::string& place) {
        if (entity.gridIndices.empty()) Refuse("{}: \"gridIndices\" is empty, expected the cells it covers", place);
        std::unordered_set<GridIndex> own;
        for (const GridIndex index : entity.gridIndices) {
            const bool isOnBoard =
                index.x >= 0 && index.y >= 0 && index.x < m_gridData.width && index.y < m_gridData.height;
            if (!isOnBoard)
                Refuse("{} at {}: expected a cell of the {} by {} board", place, index.ToString(), m_gridData.width,
                       m_gridData.height);
            if (!own.insert(index).second) Refuse("{}: names the cell {} twice", place, index.ToString());
            for (std::size_t i = 0; i < k_onePerCell.size(); ++i) {
                if (definition.HasRule(k_onePerCell[i]) && !m_taken[i].emplace(index, place).second) {
                    Refuse("{} at {}: {} is there already, expected one entity with the rule {} in each cell", place,
                           index.ToString(), m_taken[i][index], engine::EnumName(k_onePerCell[i]));
                }
            }
        }
    }

    void CheckSpawner(const RawGridEntityData& entity, const std::string& place) const {
        for (const auto& property : entity.properties) {
            if (property.name != PropertyName(GridEntityPropertyType::SpawnerConfigurationSet)) continue;
            const std::string set = property.value.ToString();
            if (!m_distributionSets.contains(set))
                Refuse("{} at {}: there is no distribution set \"{}\"", place, entity.gridIndices.front().ToString(),
                       set);
        }
    }

    static constexpr std::array k_onePerCell{GridEntityRuleID::IsBoardTile, GridEntityRuleID::SpawnsEntities,
                                             GridEntityRuleID::FallsWithGravity};
    const RawGridData& m_gridData;
    const GridEntityLibrary& m_library;
    const SetNames& m_distributionSets;
    std::array<std::unordered_map<GridIndex, std::string>, k_onePerCell.size()> m_taken;
};

SetNames CheckDistributionSets(const RawGridData& gridData, const GridEntityLibrary& library) {
    SetNames names;
    for (const auto& set : gridData.distributionSets) {
        if (!names.insert(set.id).second) Refuse("distributionSets: there are two sets \"{}\"", set.id);
        for (const auto& item : set.items) {
            if (item.entities.empty()) Refuse("distributionSets \"{}\": an item lacks its entities", set.id);
            for (const RawGridEntityData& entity : item.entities) {
                if (!library.Definitions().contains(entity.id)) {
                    Refuse("distributionSets \"{}\": \"{}\" is no template of GridEntityLibrary", set.id, entity.id);
                }
            }
        }
    }
    if (!names.contains(gridData.defaultDistributionSet)) {
        Refuse("defaultDistributionSet: there is no distribution set \"{}\"", gridData.defaultDistributionSet);
    }
    return names;
}

}  // namespace

void CheckGridData(const RawGridData& gridData, const GridEntityLibrary& library) {
    const auto isBoardSize = [](std::int32_t size) { return size > 0 && size <= RawGridData::k_maximumSize; };
    if (!isBoardSize(gridData.width) || !isBoardSize(gridData.height)) {
        Refuse("a board of {} by {} cells, expected from 1 to {} each way", gridData.width, gridData.height,
               RawGridData::k_maximumSize);
    }
    const SetNames distributionSets = CheckDistributionSets(gridData, library);
    SetNames spawnerSets;
    for (const SpawnerConfigurationSetModel& set : gridData.spawnerConfigurationSets) {
        if (!spawnerSets.insert(set.id).second) Refuse("spawnerConfigurationSets: there are two sets \"{}\"", set.id);
        for (const SpawnerConfigurationModel& entry : set.distributionSets) {
            if (!distributionSets.contains(entry.id)) {
                Refuse("spawnerConfigurationSets \"{}\": there is no distribution set \"{}\"", set.id, entry.id);
            }
        }
    }
    EntityCheck check(gridData, library, distributionSets);
    check.Check(gridData.tiles, "tiles");
    check.Check(gridData.tokens, "tokens");
}

}  // namespace Velmora::Grid
