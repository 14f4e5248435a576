#pragma once

#include <vector>

#include "board/model/grid_connections.h"
#include "board/solvers/pattern_data.h"

namespace Velmora::Grid {

class GridRuleContainer;

// One place where a pattern lies on the board.
struct MatchData {
    GridIndex origin;  // of the pattern's (0, 0)
    int patternID = 0;
    std::vector<GridIndex> matchedIndices;  // in the order of the pattern's points
};

// Finds every place where the patterns lie on the board, overlapping ones included. Made for one look at one board.
class PatternMatcher {
public:
    using MatchData = Grid::MatchData;

    // The matches of one group of joined cells.
    struct GroupedMatchData {
        std::vector<GridIndex> gridIndices;  // each cell once
        std::vector<MatchData> matches;
        ConnectionMap connections;
    };

    // Both must stay until GenerateMatches has run; the patterns as long as their ids are looked up.
    PatternMatcher(const GridConnectionsGrouped& connectionData, const GridPatternData& patternData);

    void GenerateMatches();

    // By group, then by pattern, then by column and row.
    const std::vector<MatchData>& Matches() const { return m_matches; }
    const std::vector<GroupedMatchData>& GroupedMatchedGridIndices() const { return m_groupedMatchedIndices; }
    // The colour of the match at each matched cell; empty elsewhere.
    const CellTable<SharedText>& MatchedGridIndices() const { return m_matchedGridIndices; }

    // Whether a cell has every connection that the pattern's point asks for.
    static bool DoesMatchPattern(const CellConnections& cell, ConnectionData point) {
        return cell.isPresent && cell.connections.Contains(point);
    }

private:
    friend class PatternMatchSolver;

    void CheckForPatternInArea(const Pattern& pattern, const ConnectionMap& map, std::vector<MatchData>& found);
    static bool LiesAt(const Pattern& pattern, const ConnectionMap& map, std::int32_t x, std::int32_t y);

    const GridConnectionsGrouped& m_gridConnectionData;
    const GridPatternData& m_gridPatternData;
    std::vector<MatchData> m_matches;
    std::vector<GroupedMatchData> m_groupedMatchedIndices;
    CellTable<SharedText> m_matchedGridIndices;
};

// Picks those matches that count: in each group the best pattern first, then whatever does not overlap it.
class PatternMatchSolver {
public:
    PatternMatchSolver(const GridConnectionsGrouped& connectionData, const GridPatternData& patternData)
        : m_patternMatcher(connectionData, patternData) {}

    void GenerateMatches() { m_patternMatcher.GenerateMatches(); }
    void Solve();

    const std::vector<MatchData>& PriorityMatches() const { return m_priorityMatches; }
    const std::vector<MatchData>& Matches() const { return m_patternMatcher.Matches(); }
    const std::vector<PatternMatcher::GroupedMatchData>& GroupedMatchedGridIndices() const {
        return m_patternMatcher.GroupedMatchedGridIndices();
    }
    const CellTable<SharedText>& MatchedGridIndices() const { return m_patternMatcher.MatchedGridIndices(); }

private:
    PatternMatcher m_patternMatcher;
    std::vector<MatchData> m_priorityMatches;
};

namespace GridUtils {

// How many places of the board match, overlapping ones included.
int GetNumMatches(const GridEntityList& entities, const GridEntityModel& entityModel,
                  const GridRuleContainer& ruleContainer, const IGridLayout& layout);
int GetNumMatches(const GridEntityModel& entityModel, const GridRuleContainer& ruleContainer,
                  const IGridLayout& layout);
int GetNumMatchesInSubSet(const GridEntityModel& entityModel, const GridRuleContainer& ruleContainer,
                          const IGridLayout& layout, const GridEntityList& subset);
bool AreAnyMatchesAvailable(const GridEntityModel& entityModel, const GridRuleContainer& ruleContainer,
                            const IGridLayout& layout);

}  // namespace GridUtils

}  // namespace Velmora::Grid
