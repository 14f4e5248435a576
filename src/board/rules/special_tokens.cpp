/*
 * Turns two designer-filled JSON tables into lookups used while a board resolves: which entity two
 * special tokens combine into, and which tokens a named match pattern earns. Each constructor
 * fetches its text through the resource loader, parses it into the raw structs below and converts
 * those into runtime objects, so broken data throws on loading. Only the choice by swap direction
 * waits until play, since it depends on the resolver's current state.
 */
#include "board/rules/special_tokens.h"

#include <fmt/format.h>

#include "board/creation/raw_grid_data.h"
#include "board/rules/selectors.h"

namespace Velmora::MatchThree {

using namespace Grid;

namespace {

struct RawSpecialCombinationData {
    SharedText firstEntityType;
    SharedText secondEntityType;
    GridLoader::RawGridEntityData combinedEntity;

    DESCRIBE(RawSpecialCombinationData, (), firstEntityType, secondEntityType, combinedEntity)
};

// An entry needs "entitySpawnIDs" or "spawnBehavior"; CreateBehavior turns whichever is there into
// an object.
struct RawSpecialTokenSpawnData {
    std::string patternName;
    std::optional<std::vector<SharedText>> entitySpawnIDs;
    std::optional<RawDataWithType<SpawnBehaviorType>> spawnBehavior;
    SpawnPlacementType placementType = SpawnPlacementType::FindMidPoint;

    DESCRIBE(RawSpecialTokenSpawnData, (), patternName, entitySpawnIDs, spawnBehavior, placementType)
};

std::shared_ptr<ISpawnBehavior> CreateBehavior(const RawSpecialTokenSpawnData& raw, const std::string& source) {
    // The plain list wins when an entry has both, and even an empty list counts as given.
    if (raw.entitySpawnIDs) return std::make_shared<SpawnBehaviorSimple>(*raw.entitySpawnIDs);
    if (!raw.spawnBehavior) {
        throw engine::DataError(
            fmt::format("{}: \"{}\" lacks \"entitySpawnIDs\" or \"spawnBehavior\"", source, raw.patternName));
    }
    // The entry's type isn't consulted, as SwapDirection is the only SpawnBehaviorType. A second
    // value would need a branch here.
    auto behavior = std::make_shared<SpawnBehaviorSwapDirection>();
    engine::JsonReader(fmt::format("{}: \"{}\"", source, raw.patternName))
        .Read(*behavior, raw.spawnBehavior->data)
        .ThrowProblems();
    return behavior;
}

}  // namespace

SpecialTokenCombinationData::SpecialTokenCombinationData(const TextResourceLoader& resources, std::string_view name) {
    const auto text = resources(name);
    if (!text) return;
    const std::string source(name);
    std::vector<SpecialTokenCombinationEntry> entries;
    for (const auto& raw :
         engine::FromJson<std::vector<RawSpecialCombinationData>>(engine::ParseJson(*text, source), source)) {
        entries.push_back(
            {raw.firstEntityType, raw.secondEntityType, GridLoader::CreateEntityDataFromRawData(raw.combinedEntity)});
    }
    SetCombinationDefinitions(std::move(entries));
}

// Replaces the whole table, so pointers that TryGetCombination gave out before must not be used
// afterwards.
void SpecialTokenCombinationData::SetCombinationDefinitions(std::vector<SpecialTokenCombinationEntry> entries) {
    m_combinationData.clear();
    for (SpecialTokenCombinationEntry& entry : entries) {
        const Key key = CreateSortedKey(entry.FirstEntityType, entry.SecondEntityType);
        // The key is built before the entry is moved from, and the error message uses the key
        // because the entry may be empty by then.
        if (!m_combinationData.emplace(key, std::move(entry)).second) {
            throw engine::DataError(
                fmt::format("there are two combinations of \"{}\" and \"{}\"", key.first, key.second));
        }
    }
}

const SpecialTokenCombinationEntry* SpecialTokenCombinationData::TryGetCombination(SharedText first,
                                                                                   SharedText second) const {
    const auto found = m_combinationData.find(CreateSortedKey(first, second));
    return found == m_combinationData.end() ? nullptr : &found->second;
}

SpecialTokenCombinationData::Key SpecialTokenCombinationData::CreateSortedKey(SharedText lhs, SharedText rhs) {
    const auto [first, second] = std::minmax(lhs.ToString(), rhs.ToString());
    return {first, second};
}

const std::vector<SharedText>& SpawnBehaviorSwapDirection::GetEntitySpawnIDs(const GridResolver& resolver) const {
    std::vector<std::shared_ptr<EntityMovementData>> movements;
    if (GridRuleUtils::TryGetPlayerInputMovementData(resolver, movements)) {
        // The first movement is enough: two swapped pieces move in opposite directions along one
        // axis, and Left and Right both give onHorizontal.
        const Direction direction = resolver.Layout().GetDirectionFromCoordinateOffset(movements.front()->offset);
        return direction == Direction::Right || direction == Direction::Left ? onHorizontal : onVertical;
    }
    // Each call without a player's move draws a new number, so a repeated call may return the
    // other list and shifts later draws of the stage.
    return resolver.CurrentResolutionStage().Random().Next(2) == 0 ? onHorizontal : onVertical;
}

SpecialTokenSpawnData::SpecialTokenSpawnData(const TextResourceLoader& resources) {
    const std::string source = "SpecialTokenSpawnData";
    const auto text = resources(source);
    if (!text) throw engine::DataError(source + ": the text resource is missing");
    for (const auto& raw :
         engine::FromJson<std::vector<RawSpecialTokenSpawnData>>(engine::ParseJson(*text, source), source)) {
        if (!m_spawnBehaviorData.emplace(raw.patternName, CreateBehavior(raw, source)).second) {
            throw engine::DataError(
                fmt::format("{}: there are two entries for the pattern \"{}\"", source, raw.patternName));
        }
        // Reached only for a new pattern name, so both tables hold the same names in the same
        // order.
        m_spawnPlacementData.emplace(raw.patternName, raw.placementType);
    }
}

}  // namespace Velmora::MatchThree
