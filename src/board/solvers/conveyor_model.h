#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "board/model/grid_entity_model.h"
#include "board/model/grid_layout.h"

namespace Velmora::Grid {

class GridResolver;

namespace ConveyorDefs {

// A cell that says it belongs to a conveyor.
struct RawConveyorData {
    GridIndex index;
    NumericID conveyorEntityID;
    std::int32_t OrderNumber = 0;       // the cell's place along the conveyor
    std::int32_t ConveyorIDNumber = 0;  // which conveyor
};

// Where the contents of a conveyor cell come from and go to. Connected ends are neighbours on the same belt; to others
// the contents jump.
class ConveyorMoveData {
public:
    ConveyorMoveData(NumericID sourceEntityID, GridIndex sourceIndex, bool sourceConnected, GridIndex destIndex,
                     bool destConnected)
        : m_sourceEntityID(sourceEntityID),
          m_sourceIndex(sourceIndex),
          m_destIndex(destIndex),
          m_sourceConnected(sourceConnected),
          m_destConnected(destConnected) {}
    NumericID SourceEntityID() const { return m_sourceEntityID; }
    GridIndex SourceIndex() const { return m_sourceIndex; }
    bool SourceConnected() const { return m_sourceConnected; }
    GridIndex DestIndex() const { return m_destIndex; }
    bool DestConnected() const { return m_destConnected; }

private:
    NumericID m_sourceEntityID;
    GridIndex m_sourceIndex;
    GridIndex m_destIndex;
    bool m_sourceConnected;
    bool m_destConnected;
};

// The routes of all conveyors, by cell.
class MappedConveyors {
public:
    void AddMappedConveyorDataAtCurrentIndex(GridIndex current, std::shared_ptr<const ConveyorMoveData> data) {
        m_conveyorRouteData[current] = std::move(data);
    }
    // None for a cell that is on no conveyor.
    std::shared_ptr<const ConveyorMoveData> GetMappedConveyorMoveData(GridIndex index) const {
        const auto found = m_conveyorRouteData.find(index);
        return found == m_conveyorRouteData.end() ? nullptr : found->second;
    }
    bool ContainsActiveConveyors() const { return !m_conveyorRouteData.empty(); }

private:
    std::unordered_map<GridIndex, std::shared_ptr<const ConveyorMoveData>> m_conveyorRouteData;
};

}  // namespace ConveyorDefs

// Closed loops of cells that carry what stands on them one cell further after each move of the player.
class ConveyorModel {
public:
    // Lets the conveyor cells of the board report themselves, and joins them.
    void InvokeEntityRulesForApplyConveyor(GridResolver& resolver, const GridEntityModel& entityModel);
    void SetRawConveyorDataAtGridIndex(ConveyorDefs::RawConveyorData data) { m_rawData.push_back(data); }
    // Makes the routes of what was reported.
    void BuildModelFromRawConveyorData(const IGridLayout& layout);

    const ConveyorDefs::MappedConveyors& MappedConveyorBelts() const { return m_mappedConveyorBelts; }
    // False from a move of the player until the conveyors have answered it.
    bool ConveyorsProcessed() const { return m_conveyorsProcessed; }
    void MarkConveyorsMoved() { m_conveyorsProcessed = true; }
    void ResetConveyorsMoved() { m_conveyorsProcessed = false; }

private:
    ConveyorDefs::MappedConveyors m_mappedConveyorBelts;
    std::vector<ConveyorDefs::RawConveyorData> m_rawData;
    bool m_conveyorsProcessed = true;
};

}  // namespace Velmora::Grid
