/*
 * Turns the raw objectives of a level into a model of goals. Each raw type selects a goal class
 * and one of two data shapes, a list of entries or a single entity, and the helper for that shape
 * parses the JSON and converts its descriptions. Bad data throws and ends the whole build, while a
 * known but unsupported type is logged and left out.
 */
#include "board/objectives/level_objectives.h"

#include <algorithm>
#include <iterator>

#include <fmt/format.h>

#include "core/utils/log_utils.h"

namespace Velmora::LevelDataUtils {

namespace {

using namespace GameObjectiveDefs;

// For goals whose data holds a list of entries; the goal value becomes the quota.
template <class Objective>
std::unique_ptr<IGameObjective> FromEntries(NumericID id, const Grid::RawObjective& raw) {
    const auto data =
        engine::FromJson<RawEntriesObjectiveData>(raw.data, fmt::format("{} objective", engine::EnumName(raw.type)));
    std::vector<Grid::GridEntityData> entries;
    std::transform(data.entries.begin(), data.entries.end(), std::back_inserter(entries),
                   Grid::GridLoader::CreateEntityDataFromRawData);
    // This goal is read from a list like the others but takes a single entity, so the first entry
    // is used and further ones are ignored. The choice is made at compile time because neither
    // constructor accepts the other's argument.
    if constexpr (std::is_same_v<Objective, CollectProgressionTokenObjective>) {
        if (entries.empty())
            throw engine::DataError("CollectProgressionObjective objective: \"entries\" is empty, expected one entity");
        return std::make_unique<Objective>(id, entries.front(), data.goal);
    } else {
        return std::make_unique<Objective>(id, std::move(entries), data.goal);
    }
}

// For goals whose data names one entity, without which no goal can be built.
template <class Objective>
std::unique_ptr<IGameObjective> FromEntity(NumericID id, const Grid::RawObjective& raw) {
    const std::string place = fmt::format("{} objective", engine::EnumName(raw.type));
    const auto data = engine::FromJson<RawEntityObjectiveData>(raw.data, place);
    if (!data.entity) throw engine::DataError(place + ": \"entity\" is missing");
    return std::make_unique<Objective>(id, Grid::GridLoader::CreateEntityDataFromRawData(*data.entity), data.goal);
}

// Returns null only for a type that is to be left out; the caller must check for it.
std::unique_ptr<IGameObjective> BuildObjective(NumericID id, const Grid::RawObjective& raw) {
    switch (raw.type) {
        case ObjectiveType::CollectableObjective: return FromEntries<CollectableObjective>(id, raw);
        case ObjectiveType::CollectProgressionObjective: return FromEntries<CollectProgressionTokenObjective>(id, raw);
        case ObjectiveType::RemoveEntities: return FromEntries<RemoveGridEntitiesObjective>(id, raw);
        case ObjectiveType::PermanentCollectable: return FromEntries<PermanentCollectableObjective>(id, raw);
        case ObjectiveType::SpreadEntity: return FromEntity<SpreadGridEntityObjective>(id, raw);
        case ObjectiveType::UncoverObjectives: return FromEntity<UncoverObjectivesObjective>(id, raw);
        case ObjectiveType::FindAllHiddenObjects:
            LogUtils::ErrorLog(fmt::format("Unsupported objective type {}", engine::EnumName(raw.type)));
            return nullptr;
    }
    // Reached when the stored number matches none of the enumerators, which is why the message
    // prints the number instead of a name.
    throw engine::DataError(fmt::format("objective: there is no type {}", static_cast<int>(raw.type)));
}

}  // namespace

GameObjectiveModel BuildObjectiveModel(const std::vector<Grid::RawObjective>& rawObjectives) {
    // IDs are drawn in the order of the raw list, so reordering that list changes which goal has
    // which ID.
    NumericIDGenerator ids;
    GameObjectiveModel::ObjectiveList objectives;
    for (const Grid::RawObjective& raw : rawObjectives) {
        // An objective that is left out uses up its number, too.
        if (auto objective = BuildObjective(ids.GenerateID(), raw)) objectives.push_back(std::move(objective));
    }
    return GameObjectiveModel(std::move(objectives));
}

}  // namespace Velmora::LevelDataUtils
