/*
 * Keeps the picked things as a list of IDs and tells listeners when it changes. Single changes
 * raise the event only if the list really differs, while SetSelection replaces everything and
 * raises it each time. During a stroke, UpdateSelection chooses between adding and removing.
 */
#include "match3/editor/entity_selection.h"

#include <algorithm>

namespace Velmora::LevelEditor {

namespace {

bool EntityMatches(const Grid::GridEntity& a, const Grid::GridEntity& b, const Grid::GridEntityPropertyModel& values) {
    const auto types = values.RegisteredTypes();
    // The types come from the whole model, so a property that matters to neither thing is compared
    // too. One differing value is enough to tell them apart.
    return a.GridEntityTemplateID() == b.GridEntityTemplateID() &&
           std::all_of(types.begin(), types.end(), [&](Grid::GridEntityPropertyType type) {
               return values.GetRawTracker(type)->AreValuesEqual(a.ID(), b.ID());
           });
}

}  // namespace

bool EntitySelection::Contains(NumericID id) const {
    return std::find(m_entities.begin(), m_entities.end(), id) != m_entities.end();
}

void EntitySelection::AddToSelection(NumericID id) {
    if (Contains(id)) return;
    m_entities.push_back(id);
    OnSelectionChangedEvent.Raise();
}

void EntitySelection::RemoveFromSelection(NumericID id) {
    if (std::erase(m_entities, id) > 0) OnSelectionChangedEvent.Raise();
}

void EntitySelection::SetSelection(std::vector<NumericID> entities) {
    m_entities = std::move(entities);
    OnSelectionChangedEvent.Raise();
}

void EntitySelection::SelectAllMatching(const Grid::GridEntity& entity, const Grid::GridEntityModel& entityModel) {
    std::vector<NumericID> matching;
    for (const Grid::GridEntity* other : entityModel.GridEntities()) {
        if (EntityMatches(entity, *other, entityModel.PropertyModel())) matching.push_back(other->ID());
    }
    SetSelection(std::move(matching));
}

void EntitySelection::UpdateSelection(NumericID id) {
    // The first thing settles the whole stroke. Starting on selected A and passing unselected B
    // removes A and leaves B as it is, without an event for B.
    if (!m_strokeAdds) m_strokeAdds = !Contains(id);
    if (*m_strokeAdds) AddToSelection(id);
    else RemoveFromSelection(id);
}

}  // namespace Velmora::LevelEditor
