#pragma once

#include <memory>
#include <string>
#include <vector>

#include "board/model/grid_layout.h"
#include "board/resolution/damage_data.h"
#include "board/rules/grid_entity_library.h"

namespace Velmora::Grid {

class GridResolutionStage;

// A cell of an area, and the directions in which rays run on from it.
struct AreaPatternEntry {
    CoordinateOffset offset;
    std::vector<Direction> directions;

    DESCRIBE(AreaPatternEntry, (), offset, directions)
};

// The shape of a blast, by its name.
struct AreaPattern {
    std::string Name;
    std::vector<AreaPatternEntry> Pattern;

    DESCRIBE(AreaPattern, (), Name, Pattern)
};

// The shapes of all blasts, from the text resource "AreaPatterns".
class AreaPatternData {
public:
    AreaPatternData() = default;
    // Throws when the resource is missing, broken, or names a pattern twice.
    explicit AreaPatternData(const TextResourceLoader& resources);

    const engine::OrderedMap<std::string, AreaPattern>& Patterns() const { return m_patterns; }
    const AreaPattern* Find(std::string_view name) const { return m_patterns.Find(name); }

private:
    engine::OrderedMap<std::string, AreaPattern> m_patterns;
};

namespace GridRuleUtils {

// The cells that a blast around this origin reaches, without those in the shadow of blockers (none: no blockers).
std::shared_ptr<GridDamageData> GetGridIndicesForAreaPatternAtGridIndex(const AreaPattern& pattern, GridIndex origin,
                                                                        const IGridLayout& layout,
                                                                        GridDamageData::SharedIndices blockers);
GridDamageData::OrderedIndicesPair GetOrderedIndicesFromDirection(GridIndex start, Direction direction,
                                                                  const IGridLayout& layout,
                                                                  const GridDamageData::SharedIndices& blockers);
// The cells of everything that stops a blast.
GridDamageData::SharedIndices GetAOEBlockerIndices(const IGridRuleContainer& ruleContainer,
                                                   const GridResolutionStage& stage);

}  // namespace GridRuleUtils

}  // namespace Velmora::Grid
