/*
 * Turns the cells that report themselves as conveyor parts into closed routes, giving each cell
 * the one its contents come from and the one they go to. The entity rules run first to fill
 * m_rawData; the build then sorts, links and empties it. The routes stay in m_mappedConveyorBelts,
 * where they are looked up by cell.
 */
#include "board/solvers/conveyor_model.h"

#include <algorithm>

#include "board/rules/rule_runner.h"

namespace Velmora::Grid {

using ConveyorDefs::ConveyorMoveData;
using ConveyorDefs::RawConveyorData;

void ConveyorModel::InvokeEntityRulesForApplyConveyor(GridResolver& resolver, const GridEntityModel& entityModel) {
    GridRuleUtils::InvokeRuleOfAllEntities(resolver, entityModel, GridEntityRuleID::AppliesConveyor);
    BuildModelFromRawConveyorData(resolver.Layout());
}

void ConveyorModel::BuildModelFromRawConveyorData(const IGridLayout& layout) {
    const auto areConnected = [&](const RawConveyorData& first, const RawConveyorData& second) {
        return first.conveyorEntityID == second.conveyorEntityID &&
               layout.IsAdjacentGridIndex(first.index, second.index);
    };
    // Each conveyor in a row, its highest place first.
    std::stable_sort(m_rawData.begin(), m_rawData.end(), [](const RawConveyorData& a, const RawConveyorData& b) {
        return a.ConveyorIDNumber != b.ConveyorIDNumber ? a.ConveyorIDNumber < b.ConveyorIDNumber
                                                        : a.OrderNumber > b.OrderNumber;
    });
    for (auto first = m_rawData.begin(); first != m_rawData.end();) {
        const auto last = std::find_if(first, m_rawData.end(), [&](const RawConveyorData& other) {
            return other.ConveyorIDNumber != first->ConveyorIDNumber;
        });
        for (auto current = first; current != last; ++current) {
            // Things come from the next lower place and go to the next higher one; the ends are joined.
            const RawConveyorData& source = current + 1 == last ? *first : *(current + 1);
            // With the places 2, 1, 0 in this order, place 1 takes from 0 and gives to 2, while
            // place 2 gives to 0 over the joined ends. Position in the row counts, not the number
            // itself, so gaps in the numbering are fine. A conveyor of one cell leads to itself.
            const RawConveyorData& destination = current == first ? *(last - 1) : *(current - 1);
            m_mappedConveyorBelts.AddMappedConveyorDataAtCurrentIndex(
                current->index, std::make_shared<ConveyorMoveData>(current->conveyorEntityID, source.index,
                                                                   areConnected(*current, source), destination.index,
                                                                   areConnected(*current, destination)));
        }
        first = last;
    }
    // Reports are used up, so that a later build doesn't link them a second time.
    m_rawData.clear();
}

}  // namespace Velmora::Grid
