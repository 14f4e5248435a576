/*
 * Slides the patterns of a colour over each group of joined cells of that colour, records the
 * places where they fit, and then picks matches that don't overlap. GenerateMatches fills the flat
 * list, the grouped list and the colour table in one pass. Solve reads the grouped list, so it
 * needs GenerateMatches first; it sorts the matches there in place, while the flat list keeps its
 * order. The counting helpers build their own connections and matcher for each call.
 */
#include "board/solvers/pattern_matcher.h"

#include <algorithm>

#include "board/rules/grid_rule_container.h"

namespace Velmora::Grid {

PatternMatcher::PatternMatcher(const GridConnectionsGrouped& connectionData, const GridPatternData& patternData)
    : m_gridConnectionData(connectionData),
      m_gridPatternData(patternData),
      m_matchedGridIndices(connectionData.Layout().Width(), connectionData.Layout().Height()) {}

void PatternMatcher::GenerateMatches() {
    m_matches.clear();
    m_groupedMatchedIndices.clear();
    const IGridLayout& layout = m_gridConnectionData.Layout();
    // A new table drops the colours of an earlier run, as the two clears above do for the lists.
    m_matchedGridIndices = CellTable<SharedText>(layout.Width(), layout.Height());

    for (const ConnectionMap& map : m_gridConnectionData.MappedConnections()) {
        const PatternGroup* group = m_gridPatternData.TryGetPatternGroupForCategory(map.category);
        if (!group) continue;
        std::vector<MatchData> found;
        for (const Pattern& pattern : group->Patterns) {
            // Shapes that can't fit are skipped before any cell is looked at: a shape 3 wide needs
            // a map at least 3 wide.
            if (map.width < pattern.Width() || map.height < pattern.Height() || map.count < pattern.Length()) continue;
            CheckForPatternInArea(pattern, map, found);
        }
        if (found.empty()) continue;

        // Copied, because found is moved into the group below.
        m_matches.insert(m_matches.end(), found.begin(), found.end());
        std::vector<GridIndex> cells;
        for (const MatchData& match : found) {
            for (const GridIndex index : match.matchedIndices) {
                // Overlapping matches share cells: a line of three fits twice in a line of four,
                // which gives six indices but only four cells.
                if (std::find(cells.begin(), cells.end(), index) == cells.end()) cells.push_back(index);
            }
        }
        for (const GridIndex index : cells) m_matchedGridIndices[index] = map.category;
        m_groupedMatchedIndices.push_back({std::move(cells), std::move(found), map});
    }
}

void PatternMatcher::CheckForPatternInArea(const Pattern& pattern, const ConnectionMap& map,
                                           std::vector<MatchData>& found) {
    // The last position counts too: a shape 3 wide on a map 5 wide is tried at x = 0, 1 and 2.
    for (std::int32_t x = 0; x <= map.width - pattern.Width(); ++x) {
        for (std::int32_t y = 0; y <= map.height - pattern.Height(); ++y) {
            if (!LiesAt(pattern, map, x, y)) continue;
            MatchData match{map.origin + CoordinateOffset{x, y}, pattern.ID(), {}};
            match.matchedIndices.reserve(pattern.Points().size());
            for (const ConnectedPoint& point : pattern.Points())
                match.matchedIndices.push_back(match.origin + point.offset);
            found.push_back(std::move(match));
        }
    }
}

// A cell may have more connections than the point asks for, so a line of three is also found
// inside a longer one. There is no range check here; the caller's loops limit x and y.
bool PatternMatcher::LiesAt(const Pattern& pattern, const ConnectionMap& map, std::int32_t x, std::int32_t y) {
    return std::all_of(pattern.Points().begin(), pattern.Points().end(), [&](const ConnectedPoint& point) {
        return DoesMatchPattern(map.connections(x + point.offset.x, y + point.offset.y), point.connections);
    });
}

void PatternMatchSolver::Solve() {
    m_priorityMatches.clear();
    for (PatternMatcher::GroupedMatchData& group : m_patternMatcher.m_groupedMatchedIndices) {
        // Lower ids come first. The stable sort keeps matches of the same pattern in column and
        // row order, which settles ties between them.
        std::stable_sort(group.matches.begin(), group.matches.end(),
                         [](const MatchData& a, const MatchData& b) { return a.patternID < b.patternID; });
        // Covers only the group's own map: with an origin of (2, 3), cell (4, 3) is looked up at
        // (2, 0).
        CellTable<char> taken(group.connections.width, group.connections.height);
        const auto isTaken = [&](GridIndex index) -> char& {
            const CoordinateOffset offset = index - group.connections.origin;
            return taken(offset.x, offset.y);
        };
        for (const MatchData& match : group.matches) {
            // One shared cell is enough to drop a match.
            if (std::any_of(match.matchedIndices.begin(), match.matchedIndices.end(), isTaken)) continue;
            for (const GridIndex index : match.matchedIndices) isTaken(index) = true;
            m_priorityMatches.push_back(match);
        }
    }
}

namespace GridUtils {

int GetNumMatches(const GridEntityList& entities, const GridEntityModel& entityModel,
                  const GridRuleContainer& ruleContainer, const IGridLayout& layout) {
    GridConnectionsGrouped connections(layout);
    connections.GenerateGridConnections(entities, entityModel.PropertyModel());
    PatternMatcher matcher(connections, ruleContainer.MatchPatternData());
    matcher.GenerateMatches();
    return static_cast<int>(matcher.Matches().size());
}

int GetNumMatches(const GridEntityModel& entityModel, const GridRuleContainer& ruleContainer,
                  const IGridLayout& layout) {
    return GetNumMatches(ruleContainer.GetEntitiesWithRule(GridEntityRuleID::Matchable, entityModel), entityModel,
                         ruleContainer, layout);
}

int GetNumMatchesInSubSet(const GridEntityModel& entityModel, const GridRuleContainer& ruleContainer,
                          const IGridLayout& layout, const GridEntityList& subset) {
    GridEntityList matchables = ruleContainer.GetEntitiesWithRule(GridEntityRuleID::Matchable, entityModel);
    // Done before the connections are built, so a line of three with only two entities in the
    // subset does not count. Entities are compared by value, not by address.
    std::erase_if(matchables, [&](const GridEntity* entity) {
        return std::none_of(subset.begin(), subset.end(), [&](const GridEntity* chosen) { return *chosen == *entity; });
    });
    return GetNumMatches(matchables, entityModel, ruleContainer, layout);
}

bool AreAnyMatchesAvailable(const GridEntityModel& entityModel, const GridRuleContainer& ruleContainer,
                            const IGridLayout& layout) {
    return GetNumMatches(entityModel, ruleContainer, layout) > 0;
}

}  // namespace GridUtils

}  // namespace Velmora::Grid
