#pragma once

#include <vector>

#include "match3/editor/grid_editor.h"

namespace Velmora::LevelEditor {

// The things that the designer has picked out on the board, in the order of picking.
class EntitySelection {
public:
    engine::Event<> OnSelectionChangedEvent;

    const std::vector<NumericID>& Entities() const { return m_entities; }
    bool Contains(NumericID id) const;

    void AddToSelection(NumericID id);
    void RemoveFromSelection(NumericID id);
    void SetSelection(std::vector<NumericID> entities);
    void RemoveAllFromSelection() { SetSelection({}); }
    // Everything on the board that is like this one.
    void SelectAllMatching(const Grid::GridEntity& entity, const Grid::GridEntityModel& entityModel);

    // A stroke that begins on a selected thing takes away what it passes; any other adds.
    void BeginStroke() { m_strokeAdds.reset(); }
    void UpdateSelection(NumericID id);

private:
    std::vector<NumericID> m_entities;
    std::optional<bool> m_strokeAdds;
};

}  // namespace Velmora::LevelEditor
