/*
 * Refuses level data from which no working board can be made, with an error that names the place.
 * It works in two passes. CheckGridData needs only the raw data and the library, and goes from the
 * board's size to the sets and then to the entities, each step relying on those before.
 * CheckGravity needs the filled board and finished gravity directions, and follows the way things
 * fall. Both stop at the first problem.
 */
#include "board/creation/grid_data_check.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <unordered_map>
#include <unordered_set>

#include <fmt/format.h>

#include "board/rules/grid_utils.h"
#include "board/solvers/gravity_model.h"

namespace Velmora::Grid {

namespace {

using GridLoader::RawGridData;
using GridLoader::RawGridEntityData;
using SetNames = std::unordered_set<SharedText>;

// Never returns, so code after a call may rely on the condition that was checked, such as a
// pointer that is not null.
template <class... Args>
[[noreturn]] void Refuse(fmt::format_string<Args...> format, Args&&... args) {
    throw engine::DataError(fmt::format(format, std::forward<Args>(args)...));
}

// Checks entities one by one and remembers which cells are taken and where tunnels begin and end.
// The same object has to see all lists of a level, or clashes between two lists go unnoticed. It
// keeps references to the data, the library and both sets of names, which must outlive it.
class EntityCheck {
public:
    EntityCheck(const RawGridData& gridData, const GridEntityLibrary& library, const SetNames& distributionSets,
                const SetNames& spawnedSets)
        : m_gridData(gridData), m_library(library), m_distributionSets(distributionSets), m_spawnedSets(spawnedSets) {}

    void Check(const std::vector<RawGridEntityData>& entities, const char* list) {
        for (std::size_t i = 0; i < entities.size(); ++i) {
            const RawGridEntityData& entity = entities[i];
            // Opens every message about this entity: the fourth entry of "tokens" with the ID "A"
            // gives tokens[3] "A".
            const std::string place = fmt::format("{}[{}] \"{}\"", list, i, entity.id);
            const GridEntityRuleDefinition* definition = m_library.Definitions().Find(entity.id);
            if (!definition) Refuse("{}: expected a template of GridEntityLibrary", place);
            // Has to come first: the checks below take the first cell of the entity, which exists
            // only if the list is not empty.
            CheckCells(entity, *definition, place);
            if (definition->HasRule(GridEntityRuleID::SpawnsEntities)) CheckSpawner(entity, place);
            if (definition->HasRule(GridEntityRuleID::IsCharger)) CheckCharger(entity, place);
            if (definition->HasRule(GridEntityRuleID::IsCreator)) CheckCreator(entity, place);
            if (definition->HasRule(GridEntityRuleID::AppliesTunnel)) CheckTunnel(entity, place);
        }
    }

private:
    // Makes sure that the entity has cells, that each lies on the board and is named once, and
    // that no other entity with the same exclusive rule holds one of them.
    void CheckCells(const RawGridEntityData& entity, const GridEntityRuleDefinition& definition,
                    const std::string& place) {
        if (entity.gridIndices.empty()) Refuse("{}: \"gridIndices\" is empty, expected the cells it covers", place);
        std::unordered_set<GridIndex> own;
        for (const GridIndex index : entity.gridIndices) {
            // Indices start at 0, so on a board 9 wide, x may be 0 to 8.
            const bool isOnBoard =
                index.x >= 0 && index.y >= 0 && index.x < m_gridData.width && index.y < m_gridData.height;
            if (!isOnBoard)
                Refuse("{} at {}: expected a cell of the {} by {} board", place, index.ToString(), m_gridData.width,
                       m_gridData.height);
            if (!own.insert(index).second) Refuse("{}: names the cell {} twice", place, index.ToString());
            for (std::size_t i = 0; i < k_onePerCell.size(); ++i) {
                // A cell is claimed only for the rules that the entity has, and each rule has its
                // own table. A board tile and a falling token can share a cell, two falling tokens
                // can't. A failed emplace keeps the first owner, whom the message then names.
                if (definition.HasRule(k_onePerCell[i]) && !m_taken[i].emplace(index, place).second) {
                    Refuse("{} at {}: {} is there already, expected one entity with the rule {} in each cell", place,
                           index.ToString(), m_taken[i][index], engine::EnumName(k_onePerCell[i]));
                }
            }
        }
    }

    // The name must belong to a distribution set and also be listed by one of the spawner
    // configuration sets.
    void CheckSpawner(const RawGridEntityData& entity, const std::string& place) const {
        const std::string set = ValueOf(entity, GridEntityPropertyType::SpawnerConfigurationSet);
        if (!m_distributionSets.contains(set))
            Refuse("{} at {}: there is no distribution set \"{}\"", place, entity.gridIndices.front().ToString(), set);
        // Goals and boosts wouldn't know of what comes in there.
        if (!m_spawnedSets.contains(set))
            Refuse("{} at {}: expected \"{}\" in \"spawnerConfigurationSets\" too", place,
                   entity.gridIndices.front().ToString(), set);
    }

    // Gives the first property of that type as text. A missing property and an empty value look
    // the same to the callers.
    static std::string ValueOf(const RawGridEntityData& entity, GridEntityPropertyType type) {
        const auto property = std::ranges::find_if(
            entity.properties, [type](const auto& candidate) { return candidate.name == PropertyName(type); });
        return property == entity.properties.end() ? "" : property->value.ToString();
    }

    // What is full from the start goes off again and again, and no move ever ends.
    static void CheckCharger(const RawGridEntityData& entity, const std::string& place) {
        // Asks only that a value is written; "0" will do.
        if (ValueOf(entity, GridEntityPropertyType::Charge).empty())
            Refuse("{} at {}: expected a \"Charge\" to begin with", place, entity.gridIndices.front().ToString());
        // atoi gives 0 for a missing value or one that doesn't start with a number, so these are
        // refused along with 0 and negative ones.
        if (std::atoi(ValueOf(entity, GridEntityPropertyType::MaxCharge).c_str()) < 1)
            Refuse("{} at {}: expected a \"MaxCharge\" of 1 or more", place, entity.gridIndices.front().ToString());
    }

    // A creator must name a template that the library knows and a category for what it makes.
    void CheckCreator(const RawGridEntityData& entity, const std::string& place) const {
        const std::string created = ValueOf(entity, GridEntityPropertyType::CreatedEntityTemplateID);
        if (!m_library.Definitions().contains(created))
            Refuse("{} at {}: \"CreatedEntityTemplateID\" is \"{}\", expected a template of GridEntityLibrary", place,
                   entity.gridIndices.front().ToString(), created);
        if (ValueOf(entity, GridEntityPropertyType::MatchCategory).empty())
            Refuse("{} at {}: expected the \"MatchCategory\" of what it makes", place,
                   entity.gridIndices.front().ToString());
    }

    // Of two tunnels with a common end only one would work.
    void CheckTunnel(const RawGridEntityData& entity, const std::string& place) {
        // The first cell is the entrance and the last one the exit. A tunnel with a single cell
        // would end where it begins and is refused below.
        const GridIndex entrance = entity.gridIndices.front(), exit = entity.gridIndices.back();
        if (entrance == exit) Refuse("{} at {}: expected an exit elsewhere", place, entrance.ToString());
        // Entrances and exits are kept apart, so one tunnel may begin where another ends: A to B
        // and B to C pass, but A to B and C to B share an exit and are refused.
        if (const auto [other, isFree] = m_entrances.emplace(entrance, place); !isFree)
            Refuse("{} at {}: {} begins there already", place, entrance.ToString(), other->second);
        if (const auto [other, isFree] = m_exits.emplace(exit, place); !isFree)
            Refuse("{} at {}: {} ends there already", place, exit.ToString(), other->second);
    }

    // Rules that only one entity in a cell may have. The position in this list is also the index
    // into m_taken.
    static constexpr std::array k_onePerCell{GridEntityRuleID::IsBoardTile, GridEntityRuleID::SpawnsEntities,
                                             GridEntityRuleID::FallsWithGravity};
    const RawGridData& m_gridData;
    const GridEntityLibrary& m_library;
    const SetNames& m_distributionSets;
    const SetNames& m_spawnedSets;  // those that spawners may draw from
    // For each of these rules, the cells taken so far and the entity that holds them, worded as in
    // the messages.
    std::array<std::unordered_map<GridIndex, std::string>, k_onePerCell.size()> m_taken;
    std::unordered_map<GridIndex, std::string> m_entrances, m_exits;  // of tunnels
};

// Returns the names of all distribution sets, against which the later checks compare. Each must be
// unique, as the controllers are stored by name.
SetNames CheckDistributionSets(const RawGridData& gridData, const GridEntityLibrary& library) {
    SetNames names;
    for (const auto& set : gridData.distributionSets) {
        if (!names.insert(set.id).second) Refuse("distributionSets: there are two sets \"{}\"", set.id);
        for (const auto& item : set.items) {
            // An item without entities would leave DrawRandomToken nothing to take, and would
            // count as present in any cell when its limit is checked.
            if (item.entities.empty()) Refuse("distributionSets \"{}\": an item lacks its entities", set.id);
            for (const RawGridEntityData& entity : item.entities) {
                if (!library.Definitions().contains(entity.id)) {
                    Refuse("distributionSets \"{}\": \"{}\" is no template of GridEntityLibrary", set.id, entity.id);
                }
            }
        }
    }
    // The random tokens of the board are drawn from this set, so it must exist even if no spawner
    // uses it.
    if (!names.contains(gridData.defaultDistributionSet)) {
        Refuse("defaultDistributionSet: there is no distribution set \"{}\"", gridData.defaultDistributionSet);
    }
    return names;
}

// Follows gravity from cell to cell.
class FallCheck {
public:
    // Keeps references only, so it must not outlive the gravity model, the board or the rule
    // container.
    FallCheck(const GravityModel& gravity, const GridEntityModel& board, const GridRuleContainer& ruleContainer)
        : m_gravity(gravity),
          m_board(board),
          m_ruleContainer(ruleContainer),
          m_passedFrom(gravity.Layout().Width(), gravity.Layout().Height()) {}

    // Walks down from every cell and marks the way with the number of its start. Say A leads to B,
    // B to C and C back to B: start 1 marks all three, meets its own 1 at B and has found a
    // circle. A later start that meets a 1 has only joined a way already known to end.
    void RefuseCircles() {
        int start = 0;
        for (const GridIndex first : m_gravity.Layout().GridIndices()) {
            // Counts from 1, because 0 stands for a cell not yet passed.
            ++start;
            std::optional<GridIndex> cell = first;
            // Stops at marked cells, so each cell is marked once however many ways lead through
            // it.
            for (; cell && m_passedFrom[*cell] == 0; cell = CellBelow(*cell)) m_passedFrom[*cell] = start;
            if (cell && m_passedFrom[*cell] == start) RefuseCircle(*cell);
        }
    }

    // Looks at the step from each entrance in the direction in which its tunnel begins. A wall
    // there is refused whether or not it can be damaged, unlike in CellBelow. An entrance with no
    // neighbour on that side is passed over.
    void RefuseClosedTunnels() const {
        for (const GridIndex cell : m_gravity.Layout().GridIndices()) {
            const GravityDefs::Tunnel& tunnel = m_gravity.Tunnels().TryGetEntrance(cell);
            GridIndex ahead;
            if (!tunnel ||
                !m_gravity.Layout().TryGetAdjacentGridIndexInDirection(cell, tunnel->DirectionBegin(), ahead))
                continue;
            if (const GridEntity* wall = WallBetween(cell, ahead))
                Refuse("{} between {} and {} closes the tunnel that begins at {}", wall->GridEntityTemplateID(),
                       cell.ToString(), ahead.ToString(), cell.ToString());
        }
    }

private:
    // Where things fall from here; none where they stay.
    std::optional<GridIndex> CellBelow(GridIndex cell) const {
        GridIndex below;
        // Things stop where there is no next cell, or where this cell or the next lacks a board
        // tile.
        if (!m_gravity.TryGetGridIndexInDirection(cell, m_gravity.AllGravityData()[cell].gravityDirection, below) ||
            !GridUtils::IsBoardTile(m_board, m_ruleContainer, cell) ||
            !GridUtils::IsBoardTile(m_board, m_ruleContainer, below))
            return std::nullopt;
        const GridEntity* wall = WallBetween(cell, below);
        // A wall that can be damaged may go during play, so it counts as open, and a circle that
        // it still interrupts is refused right away.
        const bool staysClosed =
            wall && !m_ruleContainer.GridEntityHasRuleNonCached(*wall, GridEntityRuleID::Damageable);
        return staysClosed ? std::nullopt : std::optional(below);
    }

    // A wall is an entity that covers both cells and has the blocking rule. It is therefore found
    // from either side, and the order of the two cells doesn't matter.
    const GridEntity* WallBetween(GridIndex a, GridIndex b) const {
        for (const GridEntity* entity : m_board.EntitiesAt(a)) {
            if (entity->Covers(b) &&
                m_ruleContainer.GridEntityHasRuleNonCached(*entity, GridEntityRuleID::BlocksMoveBetweenGridIndices))
                return entity;
        }
        return nullptr;
    }

    // The cell must lie on the circle itself, not on a way leading into it, or the loop would
    // never come back to it. RefuseCircles passes the cell where a way met its own mark, which
    // does.
    [[noreturn]] void RefuseCircle(GridIndex first) const {
        std::string way = first.ToString();
        // The first cell is in the text already, so a circle of A, B and C is listed as "A, B, C".
        for (auto cell = CellBelow(first); cell != first; cell = CellBelow(*cell)) way += ", " + cell->ToString();
        Refuse("gravity leads in a circle, in which things would fall for ever: {}", way);
    }

    const GravityModel& m_gravity;
    const GridEntityModel& m_board;
    const GridRuleContainer& m_ruleContainer;
    CellTable<int> m_passedFrom;  // the number of the start, or 0
};

}  // namespace

// Call it once the tiles are on the board and the entities' rules have set gravity and tunnels;
// before that it would follow the wrong directions.
void CheckGravity(const GravityModel& gravity, const GridEntityModel& board, const GridRuleContainer& ruleContainer) {
    FallCheck check(gravity, board, ruleContainer);
    check.RefuseCircles();
    check.RefuseClosedTunnels();
}

void CheckGridData(const RawGridData& gridData, const GridEntityLibrary& library) {
    const auto isBoardSize = [](std::int32_t size) { return size > 0 && size <= RawGridData::k_maximumSize; };
    // Comes first, because the cells of all entities are measured against this size.
    if (!isBoardSize(gridData.width) || !isBoardSize(gridData.height)) {
        Refuse("a board of {} by {} cells, expected from 1 to {} each way", gridData.width, gridData.height,
               RawGridData::k_maximumSize);
    }
    const SetNames distributionSets = CheckDistributionSets(gridData, library);
    // The first set serves to find doubles. The second gathers every distribution set that some
    // spawner configuration refers to, for CheckSpawner.
    SetNames spawnerSets, spawnedSets;
    for (const SpawnerConfigurationSetModel& set : gridData.spawnerConfigurationSets) {
        if (!spawnerSets.insert(set.id).second) Refuse("spawnerConfigurationSets: there are two sets \"{}\"", set.id);
        for (const SpawnerConfigurationModel& entry : set.distributionSets) {
            if (!distributionSets.contains(entry.id)) {
                Refuse("spawnerConfigurationSets \"{}\": there is no distribution set \"{}\"", set.id, entry.id);
            }
            // Several configurations may refer to the same distribution set; it is then simply
            // kept once.
            spawnedSets.insert(entry.id);
        }
    }
    // One object for both lists, so that a token is also checked against cells and tunnels that
    // the tiles have claimed.
    EntityCheck check(gridData, library, distributionSets, spawnedSets);
    check.Check(gridData.tiles, "tiles");
    check.Check(gridData.tokens, "tokens");
}

}  // namespace Velmora::Grid
