/*
 * Loads the named blast shapes and works out which cells a shape reaches from a given origin.
 * Cells and rays are collected first, with each ray ending at a blocker or at the edge of the
 * board. Then a scan through the origin finds what lies in the shadow of blockers, and those cells
 * are taken out of the area. The blockers come from GetAOEBlockerIndices and are passed along as
 * one shared list, which may also be null.
 */
#include "board/rules/area_pattern_data.h"

#include <algorithm>

#include <fmt/format.h>

#include "board/resolution/grid_resolution_stage.h"

namespace Velmora::Grid {

AreaPatternData::AreaPatternData(const TextResourceLoader& resources) {
    constexpr const char* k_resource = "AreaPatterns";
    const auto text = resources(k_resource);
    if (!text) throw engine::DataError(fmt::format("{}: the text resource is missing", k_resource));
    for (auto& pattern : engine::FromJson<std::vector<AreaPattern>>(engine::ParseJson(*text, k_resource), k_resource)) {
        // Copied before the pattern is moved from, since both the key and the error message need
        // it afterwards.
        const std::string name = pattern.Name;
        if (!m_patterns.emplace(name, std::move(pattern)).second) {
            throw engine::DataError(fmt::format("{}: there are two patterns \"{}\"", k_resource, name));
        }
    }
}

namespace GridRuleUtils {

namespace {

bool Contains(const std::vector<GridIndex>& cells, GridIndex index) {
    return std::find(cells.begin(), cells.end(), index) != cells.end();
}
void AddOnce(std::vector<GridIndex>& cells, GridIndex index) {
    if (!Contains(cells, index)) cells.push_back(index);
}

// Looks from a cell of the area across the origin and on, and notes what lies behind the first blocker. Along a
// diagonal the shadow widens with the distance.
class ShadowScan {
public:
    // Keeps references only, so the four arguments must outlive the scan. The area must stay
    // complete until the last Run, because it decides how far a scan goes.
    ShadowScan(const std::vector<GridIndex>& area, const std::vector<GridIndex>& blockers, const IGridLayout& layout,
               std::vector<GridIndex>& shadow)
        : m_area(area), m_blockers(blockers), m_layout(layout), m_shadow(shadow) {}

    // The given cell itself is not examined: the first step already leaves it. From (1, 0) with a
    // step of (-1, 0) the scan looks at (0, 0), then (-1, 0), and so on.
    void Run(GridIndex cell, CoordinateOffset step) const {
        const bool isDiagonal = !step.IsCardinal();
        int width = 0;  // 0: no blocker met yet
        while (true) {
            cell += step;
            if (width == 0) {
                const bool isBlocker = Contains(m_blockers, cell);
                if (isBlocker) width = 1;
                // Until a blocker is met the scan ends where the area ends. Only a blocker on a
                // diagonal may lie outside the area and still cast a shadow.
                if (!(isBlocker && isDiagonal) && !IsInArea(cell)) return;
                continue;
            }
            AddOnce(m_shadow, cell);
            if (!isDiagonal) {
                if (!IsInArea(cell)) return;
                continue;
            }
            // Fills the wedge between the diagonal and the two axes. With a blocker at (2, 2) and
            // a step of (1, 1), cell (3, 3) at width 1 shades (2, 3) and (3, 2); cell (4, 4) at
            // width 2 shades (3, 4), (2, 4), (4, 3) and (4, 2).
            ShadeSideways(cell, {-step.x, 0}, width);
            ShadeSideways(cell, {0, -step.y}, width);
            // A diagonal does not stop at the edge of the area, so this is what ends the loop: it
            // handles widths 1 to 9 and then returns.
            if (++width >= k_widestShadow) return;
        }
    }
    bool IsInArea(GridIndex cell) const {
        return GridLayoutUtils::IsValidCoordinate(m_layout, cell) && Contains(m_area, cell);
    }

private:
    static constexpr int k_widestShadow = 10;

    void ShadeSideways(GridIndex cell, CoordinateOffset side, int width) const {
        for (int i = 1; i <= width; ++i) {
            const GridIndex shaded = cell + side * i;
            if (IsInArea(shaded)) AddOnce(m_shadow, shaded);
        }
    }

    const std::vector<GridIndex>& m_area;
    const std::vector<GridIndex>& m_blockers;
    const IGridLayout& m_layout;
    std::vector<GridIndex>& m_shadow;
};

}  // namespace

std::shared_ptr<GridDamageData> GetGridIndicesForAreaPatternAtGridIndex(const AreaPattern& pattern, GridIndex origin,
                                                                        const IGridLayout& layout,
                                                                        GridDamageData::SharedIndices blockers) {
    std::vector<GridIndex> area;
    GridDamageData::Rays rays;
    for (const AreaPatternEntry& entry : pattern.Pattern) {
        const GridIndex cell = origin + entry.offset;
        // An entry whose cell is off the board is dropped together with its rays.
        if (!GridLayoutUtils::IsValidCoordinate(layout, cell)) continue;
        AddOnce(area, cell);
        for (const Direction direction : entry.directions) {
            rays.push_back(GetOrderedIndicesFromDirection(cell, direction, layout, blockers));
            // A ray includes the blocker that stopped it, so the blocker itself is part of the
            // area and can be hit.
            for (const GridIndex index : rays.back().indices) AddOnce(area, index);
        }
    }

    std::vector<GridIndex> shadow;
    if (blockers && !blockers->empty()) {
        const ShadowScan scan(area, *blockers, layout, shadow);
        for (const CoordinateOffset offset : layout.CoordinateOffsets()) {
            const GridIndex neighbour = origin + offset;
            // Starts on the near side and walks back over the origin, so each scan covers the half
            // line opposite to its offset. With an offset of (1, 0) it looks for blockers at the
            // origin and to its negative x side.
            if (scan.IsInArea(neighbour)) scan.Run(neighbour, -offset);
        }
        // Done after all scans, since they test against the full area. The rays keep their cells;
        // only the area shrinks.
        std::erase_if(area, [&](GridIndex index) { return Contains(shadow, index); });
    }
    return std::make_shared<GridDamageData>(std::move(area), origin, NumericID::Invalid, GridDamageType::AreaEffect,
                                            std::move(rays), std::move(blockers),
                                            std::make_shared<const std::vector<GridIndex>>(std::move(shadow)));
}

// The start is always in the ray and is not tested for a blocker. From (2, 0) with a step of (1,
// 0) and a blocker at (4, 0) the ray is (2, 0), (3, 0), (4, 0) and counts as blocked. The
// direction must give a step other than zero, or the loop might not end.
GridDamageData::OrderedIndicesPair GetOrderedIndicesFromDirection(GridIndex start, Direction direction,
                                                                  const IGridLayout& layout,
                                                                  const GridDamageData::SharedIndices& blockers) {
    GridDamageData::OrderedIndicesPair ray{direction, {start}};
    const CoordinateOffset step = layout.GetCoordinateOffsetFromDirection(direction);
    for (GridIndex cell = start + step;; cell += step) {
        ray.wasBlocked = blockers && Contains(*blockers, cell);
        if (ray.wasBlocked) ray.blocker = cell;
        const bool isOnBoard = GridLayoutUtils::IsValidCoordinate(layout, cell);
        if (ray.wasBlocked || isOnBoard) ray.indices.push_back(cell);
        if (ray.wasBlocked || !isOnBoard) return ray;
    }
}

// Takes every cell of a blocker, not just its origin. The list is never null, only empty when
// nothing blocks.
GridDamageData::SharedIndices GetAOEBlockerIndices(const IGridRuleContainer& ruleContainer,
                                                   const GridResolutionStage& stage) {
    auto cells = std::make_shared<std::vector<GridIndex>>();
    for (const GridEntity* entity :
         ruleContainer.GetEntitiesWithRule(GridEntityRuleID::BlocksAOE, stage.GridEntityModel())) {
        for (const GridIndex index : entity->GridIndices()) AddOnce(*cells, index);
    }
    return cells;
}

}  // namespace GridRuleUtils

}  // namespace Velmora::Grid
