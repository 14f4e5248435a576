/*
 * Builds the patterns for the current layout from text resources and keeps them findable by ID and
 * by category. Each layout change makes the loaders read their resource again, link neighbouring
 * points by the directions of that layout and hand the finished groups to the data object. The
 * loader for moves also adds the turned variants of each shape and files the moves under the same
 * IDs. Pointers from the lookups last until the next such change. A resource that is missing or
 * can't be parsed throws before the old data is touched.
 */
#include "board/solvers/pattern_data.h"

#include <algorithm>

#include <fmt/format.h>

namespace Velmora::Grid {

namespace {

struct RawPattern {
    std::int32_t priority = 0;
    std::string name;
    std::vector<CoordinateOffset> points;

    DESCRIBE(RawPattern, (), priority, name, points)
};
struct RawPatternGroup {
    std::vector<SharedText> categories;
    std::vector<RawPattern> patterns;

    DESCRIBE(RawPatternGroup, (), categories, patterns)
};

// Points and move options share one coordinate system, so whatever turns or shifts the points must
// do the same to the options.
struct RawPatternMoves {
    std::vector<CoordinateOffset> points;
    std::vector<PatternMoveOption> moveOptions;

    DESCRIBE(RawPatternMoves, (), points, moveOptions)
};
struct RawPatternMovesGroup {
    std::vector<SharedText> categories;
    std::vector<RawPatternMoves> patterns;

    DESCRIBE(RawPatternMovesGroup, (), categories, patterns)
};

template <class Group>
std::vector<Group> LoadGroups(const TextResourceLoader& resources, const std::string& name) {
    const auto text = resources(name);
    if (!text) throw engine::DataError(fmt::format("{}: the text resource is missing", name));
    return engine::FromJson<std::vector<Group>>(engine::ParseJson(*text, name), name);
}

// The layout turns cells, not offsets, so the offset is treated as a cell seen from zero and
// converted back. The result may be negative.
CoordinateOffset RotateOffset(const IGridLayout& layout, CoordinateOffset offset) {
    return layout.RotateGridIndexAroundOrigin(GridIndex::Zero + offset, RotationDirection::Clockwise) - GridIndex::Zero;
}

}  // namespace

std::int32_t ConnectedPoint::CompareTo(const ConnectedPoint& other) const {
    if (const std::int32_t order = offset.CompareTo(other.offset); order != 0) return order;
    const std::int32_t data = connections.Data(), otherData = other.connections.Data();
    // Yields -1, 0 or 1 without subtracting the values, which could overflow. For 3 and 5 it is 0
    // - 1 = -1.
    return (data > otherData) - (data < otherData);
}

Pattern::Pattern(int id, std::int32_t priority, std::string name, std::vector<ConnectedPoint> points)
    : m_id(id), m_priority(priority), m_name(std::move(name)), m_points(std::move(points)) {
    // Brings the points into one order, whatever order they came in, also after a turn.
    std::sort(m_points.begin(), m_points.end(), [](const auto& a, const auto& b) { return a.CompareTo(b) < 0; });
    for (const ConnectedPoint& point : m_points) {
        // Size is measured from zero, so offsets are expected to start there: a largest x of 2
        // means a width of 3.
        m_width = std::max(m_width, point.offset.x + 1);
        m_height = std::max(m_height, point.offset.y + 1);
    }
}

void GridPatternData::PopulatePatternGroups(std::vector<PatternGroup> groups) {
    // The ID lookup holds pointers into the old groups, which die with the assignment below.
    m_patternIDLookup.clear();
    m_categoryIndexLookup.clear();
    m_patternGroups = std::move(groups);
    for (std::size_t i = 0; i < m_patternGroups.size(); ++i) {
        // Points into the stored vectors, so the groups must not be changed afterwards without
        // filling the lookups anew.
        for (const Pattern& pattern : m_patternGroups[i].Patterns) m_patternIDLookup.emplace(pattern.ID(), &pattern);
        for (const SharedText category : m_patternGroups[i].Categories) {
            // A category leads to a single group. Naming it again, even within the same group,
            // ends in the error.
            if (m_categoryIndexLookup.emplace(category, i).second) continue;
            throw engine::DataError(fmt::format("two groups of patterns name the category \"{}\"", category));
        }
    }
}

const Pattern* GridPatternData::GetPatternByID(int id) const {
    const auto found = m_patternIDLookup.find(id);
    return found == m_patternIDLookup.end() ? nullptr : found->second;
}

const PatternGroup* GridPatternData::TryGetPatternGroupForCategory(SharedText category) const {
    const auto found = m_categoryIndexLookup.find(category);
    return found == m_categoryIndexLookup.end() ? nullptr : &m_patternGroups[found->second];
}

// Both parts must come from the same pass, since the moves are found by the IDs of these patterns.
void GridPatternMovesData::PopulatePatternGroups(std::vector<PatternGroup> groups, MovesByPatternID moves) {
    m_patternMoves = std::move(moves);
    m_gridPatternData.PopulatePatternGroups(std::move(groups));
}

const PatternMoves* GridPatternMovesData::GetMoveOptionsForPattern(int id) const {
    const auto found = m_patternMoves.find(id);
    return found == m_patternMoves.end() ? nullptr : &found->second;
}

GridPatternLoader::GridPatternLoader(GridLayoutProvider& layoutProvider, GridPatternData& patternData,
                                     TextResourceLoader resources, std::string resourceName)
    : m_layoutProvider(layoutProvider),
      m_patternData(patternData),
      m_resources(std::move(resources)),
      m_resourceName(std::move(resourceName)) {
    // Nothing is loaded yet; the patterns come with the first layout event. The provider must
    // outlive the loader, whose destructor unsubscribes from it.
    m_layoutProvider.OnLayoutChangedEvent.Add(this, &GridPatternLoader::GeneratePatterns);
}

GridPatternLoader::~GridPatternLoader() { m_layoutProvider.OnLayoutChangedEvent.RemoveAll(this); }

void GridPatternLoader::GeneratePatterns(const IGridLayout& layout) {
    // IDs start at 1 in each pass, so an ID kept from an earlier layout may mean another pattern.
    int id = 0;
    std::vector<PatternGroup> groups;
    for (RawPatternGroup& rawGroup : LoadGroups<RawPatternGroup>(m_resources, m_resourceName)) {
        PatternGroup& group = groups.emplace_back(PatternGroup{std::move(rawGroup.categories), {}});
        for (const RawPattern& raw : rawGroup.patterns) {
            group.Patterns.emplace_back(++id, raw.priority, raw.name,
                                        GridPatternLoaderUtils::GenerateInterconnectedPoints(raw.points, layout));
        }
    }
    m_patternData.PopulatePatternGroups(std::move(groups));
}

GridPatternMovesLoader::GridPatternMovesLoader(GridLayoutProvider& layoutProvider,
                                               GridPatternMovesData& patternMovesData, TextResourceLoader resources,
                                               std::string resourceName)
    : m_layoutProvider(layoutProvider),
      m_patternMovesData(patternMovesData),
      m_resources(std::move(resources)),
      m_resourceName(std::move(resourceName)) {
    m_layoutProvider.OnLayoutChangedEvent.Add(this, &GridPatternMovesLoader::GeneratePatterns);
}

GridPatternMovesLoader::~GridPatternMovesLoader() { m_layoutProvider.OnLayoutChangedEvent.RemoveAll(this); }

void GridPatternMovesLoader::GeneratePatterns(const IGridLayout& layout) {
    int id = 0;
    std::vector<PatternGroup> groups;
    GridPatternMovesData::MovesByPatternID moves;
    // One variant per adjacency direction: four neighbours give four turns, six give six.
    const std::size_t rotations = layout.AdjacencyDirections().size();
    for (RawPatternMovesGroup& rawGroup : LoadGroups<RawPatternMovesGroup>(m_resources, m_resourceName)) {
        PatternGroup& group = groups.emplace_back(PatternGroup{std::move(rawGroup.categories), {}});
        for (RawPatternMoves& raw : rawGroup.patterns) {
            Pattern shape(++id, 0, "", GridPatternLoaderUtils::GenerateInterconnectedPoints(raw.points, layout));
            PatternMoves options(std::move(raw.moveOptions));
            // With four directions the first shape gets IDs 1 to 4 and the next one 5 to 8. Shapes
            // that look the same after a turn are kept under each ID.
            for (std::size_t rotation = 0;; ++rotation) {
                group.Patterns.push_back(shape);
                moves.emplace(id, options);
                // Leaves before another turn is made, so no ID is used up in vain. The shape as
                // given is stored even if the layout has no directions.
                if (rotation + 1 >= rotations) break;
                CoordinateOffset shift;
                // Turns the previous variant by one more step and reports the shift, which the
                // next line needs to keep the moves in line with the shape.
                shape = GridPatternLoaderUtils::CreateRotatedPattern(layout, shape, ++id, shift);
                options = GridPatternLoaderUtils::CreateRotatedPatternMoves(layout, options, shift);
            }
        }
    }
    m_patternMovesData.PopulatePatternGroups(std::move(groups), std::move(moves));
}

namespace GridPatternLoaderUtils {

std::vector<ConnectedPoint> GenerateInterconnectedPoints(const std::vector<CoordinateOffset>& points,
                                                         const IGridLayout& layout) {
    std::vector<ConnectedPoint> connected;
    for (const CoordinateOffset point : points) {
        ConnectionData connections;
        for (const Direction direction : layout.AdjacencyDirections()) {
            const CoordinateOffset neighbour = point + layout.GetCoordinateOffsetFromDirection(direction);
            // A link is set if the neighbour belongs to the pattern, too. Of two adjacent points
            // each thus gets a link to the other.
            if (std::find(points.begin(), points.end(), neighbour) != points.end()) connections.Set(direction);
        }
        connected.push_back({point, connections});
    }
    return connected;
}

Pattern CreateRotatedPattern(const IGridLayout& layout, const Pattern& source, int id, CoordinateOffset& shift) {
    std::vector<ConnectedPoint> points = source.Points();
    for (ConnectedPoint& point : points) {
        point.offset = RotateOffset(layout, point.offset);
        // The links turn along with the points; otherwise they would point at neighbours that are
        // no longer there.
        point.connections = GridLayoutUtils::RotateConnectionData(
            layout, point.connections, RotationDirection::Clockwise, layout.AdjacencyDirections());
    }
    // Starts from a real point, not from zero, as the smallest offset may be above zero. Offsets
    // (0, -2) and (0, -1) give the shift (0, -2) and become (0, 0) and (0, 1).
    shift = points.empty() ? CoordinateOffset{} : points.front().offset;
    for (const ConnectedPoint& point : points) {
        shift = {std::min(shift.x, point.offset.x), std::min(shift.y, point.offset.y)};
    }
    for (ConnectedPoint& point : points) point.offset = point.offset - shift;
    return Pattern(id, source.Priority(), source.Name(), std::move(points));
}

PatternMoves CreateRotatedPatternMoves(const IGridLayout& layout, const PatternMoves& source, CoordinateOffset shift) {
    std::vector<PatternMoveOption> options = source.MoveOptions();
    for (PatternMoveOption& option : options) {
        // Uses the shift of the shape, not one of its own, so that the move keeps its place
        // relative to the pattern.
        option.point = RotateOffset(layout, option.point) - shift;
        option.direction = GridLayoutUtils::RotateDirection(layout, option.direction, RotationDirection::Clockwise,
                                                            layout.AdjacencyDirections());
    }
    return PatternMoves(std::move(options));
}

}  // namespace GridPatternLoaderUtils

const WeightedRandomItemProvider<std::int32_t>* PatternSizeDistributionSet::Get(std::int32_t numMoves) const {
    for (const PatternSizeDistributionSetEntry& entry : Entries) {
        // Both ends belong to the range: with 5 to 10, both 5 and 10 fit. Where ranges overlap the
        // first entry wins, and a number outside all of them gives null.
        if (entry.MoveRange.min <= numMoves && numMoves <= entry.MoveRange.max) return &entry.Distribution;
    }
    return nullptr;
}

}  // namespace Velmora::Grid
