/*
 * Supplies the shared percentage formula, the goals that do not count towards a quota, and the
 * model that owns a game's goals and answers questions about them as a whole.
 */
#include "board/objectives/game_objectives.h"

#include <algorithm>
#include <iterator>

namespace Velmora {

namespace GameObjectiveDefs {

// Multiplies in 64 bits so that large progress cannot overflow, and rounds towards zero: 1 of 3
// gives 33. Progress beyond the quota stays at 100.
std::int32_t CalculatePercentageComplete(std::int32_t progress, std::int32_t quota) {
    if (quota < 1) return 0;
    return static_cast<std::int32_t>(std::min<std::int64_t>(100, std::int64_t{progress} * 100 / quota));
}

// Counts as a removal wherever goals are told apart by type.
const std::string& FindAllHiddenObjectsObjective::Type() const {
    static const std::string type(engine::EnumName(ObjectiveType::RemoveEntities));
    return type;
}

// Measures what is left and subtracts it: with 1 of 3 items remaining, 100 - 33 gives 67.
std::int32_t FindAllHiddenObjectsObjective::PercentageComplete() const {
    return 100 - CalculatePercentageComplete(static_cast<std::int32_t>(m_remainingItems.size()),
                                             static_cast<std::int32_t>(m_itemsToFind.size()));
}

// Takes out one occurrence at most, so an item listed twice must be found twice. Unlisted IDs
// change nothing.
void FindAllHiddenObjectsObjective::SetItemFound(const std::string& itemID) {
    const auto found = std::find(m_remainingItems.begin(), m_remainingItems.end(), itemID);
    if (found != m_remainingItems.end()) m_remainingItems.erase(found);
}

const std::string& HeroModeObjective::Type() const {
    static const std::string none;
    return none;
}

}  // namespace GameObjectiveDefs

void GameObjectiveModel::SetObjectives(ObjectiveList objectives) {
    std::move(objectives.begin(), objectives.end(), std::back_inserter(m_objectives));
}

// Clones keep their ID and progress, but later progress on one side does not reach the other.
void GameObjectiveModel::SetObjectivesFromClone(const GameObjectiveModel& other) {
    for (const auto& objective : other.m_objectives) m_objectives.push_back(objective->Clone());
}

bool GameObjectiveModel::AllObjectivesMet() const {
    return std::all_of(m_objectives.begin(), m_objectives.end(),
                       [](const auto& objective) { return objective->IsMet(); });
}

// The model keeps ownership of the result, which is null when no goal has the ID.
IGameObjective* GameObjectiveModel::FindByID(NumericID id) const {
    const auto found =
        std::find_if(m_objectives.begin(), m_objectives.end(), [id](const auto& o) { return o->ID() == id; });
    return found == m_objectives.end() ? nullptr : found->get();
}

}  // namespace Velmora
