/*
 * Times the hiding, showing and containing of pieces, either together with what started last on
 * their cells or after those cells are ready.
 */
#include "board/view/actions/visibility_actions.h"

namespace Velmora::Grid::GridViewActions {

void ChangeEntityVisibility::CalculateViewTimings(const MappedTimeModel& times) {
    // With copyTime and a last start at 2.0, this comes at 2.01, just after a
    // CopyEntityViewToContainer on the same cells.
    m_startTime = m_change->copyTime ? times.GetLastStartTime(m_entity->GridIndices()) + k_copyTimeDelay
                                     : times.GetSynchronizedTime(m_entity->GridIndices());
}

void ChangeEntityVisibility::SetVisible(bool isVisible) const {
    if (GridEntityView* view = View()) view->SetVisible(isVisible);
}

void CopyEntityViewToContainer::CalculateViewTimings(const MappedTimeModel& times) {
    const auto cells = m_entity->GridIndices();
    m_startTime = m_copy->copyTime ? times.GetLastStartTime(cells) : times.GetSynchronizedTime(cells);
}

void CopyEntityViewToContainer::Start() {
    GridEntityView* container = View();
    const GridEntityView* contained = m_copy->internalEntity ? m_board.ViewOf(*m_copy->internalEntity) : nullptr;
    // Needs both views; otherwise the container stays as it is.
    if (container && contained) container->ShowContained(*contained);
}

}  // namespace Velmora::Grid::GridViewActions
