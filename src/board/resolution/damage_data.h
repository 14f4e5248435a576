#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "board/model/direction.h"
#include "board/resolution/resolution_records.h"

namespace Velmora::Grid {

// AreaEffect: spread over a pattern. Direct: on named cells, as by a match.
enum class GridDamageType : std::int32_t { AreaEffect, Direct };
DESCRIBE_ENUM(GridDamageType, AreaEffect, Direct)

// Damage that reached a set of cells. Each is filed twice: raw, with all cells, and filtered to the cells where
// something was hit.
class GridDamageData final : public IResolutionActionData {
public:
    // One ray of an area pattern, from its start outward.
    struct OrderedIndicesPair {
        Direction direction{};
        std::vector<GridIndex> indices;
        bool wasBlocked = false;  // it ended at a blocker
        GridIndex blocker;
    };
    using SharedIndices = std::shared_ptr<const std::vector<GridIndex>>;
    using Rays = std::vector<OrderedIndicesPair>;

    GridDamageData(std::vector<GridIndex> damagedIndices, GridIndex sourceGridIndex, NumericID sourceEntityID,
                   GridDamageType damageType, Rays orderedIndices = {}, SharedIndices aoeBlockers = nullptr,
                   SharedIndices aoeOccludedIndices = nullptr, bool rawData = false, bool fromMultiDamage = false,
                   bool fromAdjacentDamage = false)
        : sourceEntityID(sourceEntityID),
          damagedIndices(std::move(damagedIndices)),
          sourceGridIndex(sourceGridIndex),
          damageType(damageType),
          orderedIndices(std::move(orderedIndices)),
          aoeBlockers(std::move(aoeBlockers)),
          aoeOccludedIndices(std::move(aoeOccludedIndices)),
          fromMultiDamage(fromMultiDamage),
          fromAdjacentDamage(fromAdjacentDamage),
          m_rawData(rawData) {}
    ResolutionActionType ActionType() const override {
        return m_rawData ? ResolutionActionType::RawDamageData : ResolutionActionType::DamagedGridIndices;
    }

    NumericID sourceEntityID;  // invalid when nothing on the board caused it
    std::vector<GridIndex> damagedIndices;
    GridIndex sourceGridIndex;
    GridDamageType damageType;
    Rays orderedIndices;               // empty for damage without rays
    SharedIndices aoeBlockers;         // what the area's expansion stopped at, or none
    SharedIndices aoeOccludedIndices;  // hidden behind blockers, or none
    bool fromMultiDamage;
    bool fromAdjacentDamage;  // passed on from a damaged neighbour

private:
    bool m_rawData;
};

}  // namespace Velmora::Grid
