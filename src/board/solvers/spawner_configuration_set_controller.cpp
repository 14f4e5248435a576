/*
 * Draws a random item from the distribution set that a spawner names in its properties and files
 * the item's entities with the stage as spawn records. The listing of everything that may come
 * uses the same shared map of sets, but goes by the names in the model. The two reset calls go to
 * each set in that map.
 */
#include "board/solvers/spawner_configuration_set_controller.h"

#include <fmt/format.h>

namespace Velmora::Grid {

void SpawnerConfigurationSetController::Spawn(GridResolutionStage& stage, RandomNumberProvider& randomNumberProvider,
                                              GridIndex index, const GridEntity& spawner) const {
    const GridEntityModel& model = stage.GridEntityModel();
    const auto setName =
        model.TryGetProperty<SharedText>(GridEntityPropertyType::SpawnerConfigurationSet, spawner.ID());
    const auto set = setName ? m_distributionSets->find(*setName) : m_distributionSets->end();
    if (set == m_distributionSets->end()) return;
    const GridEntityDistributionSetController::Item item = set->second->GetRandomItem(model, randomNumberProvider);
    if (!item) return;

    const auto direction = model.TryGetProperty<Direction>(GridEntityPropertyType::Direction, spawner.ID());
    GridResolutionStage::Records<EntitySpawnData> spawns;
    for (const GridEntityData& entity : item->entities) {
        // The last argument is false only for the first record, as the list is still empty then:
        // an item of three entities gives false, true, true. Without a direction property the flag
        // before it is false and Right merely fills the slot.
        spawns.push_back(std::make_shared<EntitySpawnData>(entity.CloneWithCoordinates({index}), &spawner,
                                                           direction.has_value(), direction.value_or(Direction::Right),
                                                           !spawns.empty()));
    }
    // A second pass, because a record can only point to the others once they all exist. Of three
    // records each gets two others; a single one gets none.
    for (const auto& spawn : spawns) {
        for (const auto& other : spawns) {
            if (other != spawn) spawn->spawnedAlongWith.push_back(other);
        }
    }
    stage.AddResolutionActions(spawns);
}

std::vector<GridEntityData> SpawnerConfigurationSetController::GetAllItems() const {
    std::vector<GridEntityData> all;
    for (const SpawnerConfigurationModel& named : m_model.distributionSets) {
        const auto set = m_distributionSets->find(named.id);
        // Spawn passes over an unknown name, but here it is an error in the level's data.
        if (set == m_distributionSets->end()) {
            throw engine::DataError(fmt::format(
                "the spawner configuration set \"{}\" names the distribution set \"{}\", which the grid doesn't have",
                m_model.id, named.id));
        }
        for (const auto& item : set->second->ItemModels())
            all.insert(all.end(), item->entities.begin(), item->entities.end());
    }
    return all;
}

void SpawnerConfigurationSetController::StartNewResolution() const {
    for (const auto& [name, distributionSet] : *m_distributionSets) distributionSet->StartNewResolution();
}

void SpawnerConfigurationSetController::StartNewStage() const {
    for (const auto& [name, distributionSet] : *m_distributionSets) distributionSet->StartNewStage();
}

}  // namespace Velmora::Grid
