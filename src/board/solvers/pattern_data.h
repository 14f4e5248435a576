#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "board/model/grid_layout.h"
#include "board/model/shared_text.h"
#include "board/rules/grid_entity_library.h"
#include "core/utils/weighted_random_item_provider.h"

namespace Velmora::Grid {

// A cell of a pattern, and the directions in which other cells of the pattern follow.
struct ConnectedPoint {
    CoordinateOffset offset;
    ConnectionData connections;

    std::int32_t CompareTo(const ConnectedPoint& other) const;
    bool operator==(const ConnectedPoint&) const = default;
    std::string ToString() const { return offset.ToString() + " " + connections.ToString(); }
};

// A shape of cells that hold the same colour. Its cells lie at and above (0, 0).
class Pattern {
public:
    Pattern(int id, std::int32_t priority, std::string name, std::vector<ConnectedPoint> points);

    // Counts up in the order of the resource: where matches overlap, the lower one wins.
    int ID() const { return m_id; }
    std::int32_t Priority() const { return m_priority; }
    // Empty for look-ahead shapes.
    const std::string& Name() const { return m_name; }
    const std::vector<ConnectedPoint>& Points() const { return m_points; }
    std::int32_t Width() const { return m_width; }
    std::int32_t Height() const { return m_height; }
    std::int32_t Length() const { return static_cast<std::int32_t>(m_points.size()); }

    bool operator==(const Pattern& other) const { return m_priority == other.m_priority && m_points == other.m_points; }

private:
    int m_id;
    std::int32_t m_priority;
    std::string m_name;
    std::vector<ConnectedPoint> m_points;
    std::int32_t m_width = 0;
    std::int32_t m_height = 0;
};

// Patterns and the colours they apply to.
struct PatternGroup {
    std::vector<SharedText> Categories;
    std::vector<Pattern> Patterns;
};

// A set of patterns, ready for the current layout.
class GridPatternData {
public:
    GridPatternData() = default;
    GridPatternData(GridPatternData&&) = default;  // a copy would look up the original's patterns
    GridPatternData& operator=(GridPatternData&&) = default;

    const std::vector<PatternGroup>& PatternGroups() const { return m_patternGroups; }
    // Throws when two groups name the same colour.
    void PopulatePatternGroups(std::vector<PatternGroup> groups);

    // None for an unknown id or colour.
    const Pattern* GetPatternByID(int id) const;
    const PatternGroup* TryGetPatternGroupForCategory(SharedText category) const;

private:
    std::vector<PatternGroup> m_patternGroups;
    std::unordered_map<int, const Pattern*> m_patternIDLookup;
    std::unordered_map<SharedText, std::size_t> m_categoryIndexLookup;
};

// A swap that completes a match: which cell of a shape moves, and where to.
struct PatternMoveOption {
    CoordinateOffset point;
    Grid::Direction direction{};

    bool operator==(const PatternMoveOption&) const = default;
    DESCRIBE(PatternMoveOption, (), point, direction)
};

class PatternMoves {
public:
    explicit PatternMoves(std::vector<PatternMoveOption> moveOptions) : m_moveOptions(std::move(moveOptions)) {}
    const std::vector<PatternMoveOption>& MoveOptions() const { return m_moveOptions; }

private:
    std::vector<PatternMoveOption> m_moveOptions;
};

// Shapes that are one swap away from a match, and those swaps.
class GridPatternMovesData {
public:
    using MovesByPatternID = std::unordered_map<int, PatternMoves>;

    const Grid::GridPatternData& GridPatternData() const { return m_gridPatternData; }
    void PopulatePatternGroups(std::vector<PatternGroup> groups, MovesByPatternID moves);
    // None for an unknown id.
    const PatternMoves* GetMoveOptionsForPattern(int id) const;

private:
    Grid::GridPatternData m_gridPatternData;
    MovesByPatternID m_patternMoves;
};

// Reads a text resource such as "GridPatterns" whenever the layout changes. An error in it leaves the layout change.
class GridPatternLoader {
public:
    GridPatternLoader(GridLayoutProvider& layoutProvider, GridPatternData& patternData, TextResourceLoader resources,
                      std::string resourceName);
    ~GridPatternLoader();
    GridPatternLoader(const GridPatternLoader&) = delete;
    GridPatternLoader& operator=(const GridPatternLoader&) = delete;

    void GeneratePatterns(const IGridLayout& layout);

private:
    GridLayoutProvider& m_layoutProvider;
    GridPatternData& m_patternData;
    TextResourceLoader m_resources;
    std::string m_resourceName;
};

// The same for a resource such as "LookAheadGridPatterns". Every shape there stands for all its rotations.
class GridPatternMovesLoader {
public:
    GridPatternMovesLoader(GridLayoutProvider& layoutProvider, GridPatternMovesData& patternMovesData,
                           TextResourceLoader resources, std::string resourceName);
    ~GridPatternMovesLoader();
    GridPatternMovesLoader(const GridPatternMovesLoader&) = delete;
    GridPatternMovesLoader& operator=(const GridPatternMovesLoader&) = delete;

    void GeneratePatterns(const IGridLayout& layout);

private:
    GridLayoutProvider& m_layoutProvider;
    GridPatternMovesData& m_patternMovesData;
    TextResourceLoader m_resources;
    std::string m_resourceName;
};

namespace GridPatternLoaderUtils {

// Connects the points of a shape with their neighbours in it.
std::vector<ConnectedPoint> GenerateInterconnectedPoints(const std::vector<CoordinateOffset>& points,
                                                         const IGridLayout& layout);
// One clockwise step of the layout. Gives out by how much the shape was shifted to start at (0, 0) again.
Pattern CreateRotatedPattern(const IGridLayout& layout, const Pattern& source, int id, CoordinateOffset& shift);
PatternMoves CreateRotatedPatternMoves(const IGridLayout& layout, const PatternMoves& source, CoordinateOffset shift);

}  // namespace GridPatternLoaderUtils

// A pattern laid on the board.
struct PatternPlacement {
    const Pattern* pattern = nullptr;
    GridIndex gridIndex;  // where its (0, 0) lies
};

// Both ends belong to it.
struct MoveRange {
    std::int32_t min = 0;
    std::int32_t max = std::numeric_limits<std::int32_t>::max();
};

struct PatternSizeDistributionSetEntry {
    Grid::MoveRange MoveRange;
    WeightedRandomItemProvider<std::int32_t> Distribution;
};

// How large the shapes are that a shuffle lays down, by how many it has laid before.
class PatternSizeDistributionSet {
public:
    std::vector<PatternSizeDistributionSetEntry> Entries;

    // The first that holds the number, or none.
    const WeightedRandomItemProvider<std::int32_t>* Get(std::int32_t numMoves) const;
};

}  // namespace Velmora::Grid
