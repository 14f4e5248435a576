/*
 * Holds the parts of the records that do more than store values: they build entity lists, keep
 * followers unique, and convert a group of transforms to and from the general form in which a step
 * filters it.
 */
#include "board/resolution/resolution_records.h"

#include <algorithm>
#include <iterator>

namespace Velmora::Grid {

std::vector<GridEntityPtr> HoldEntities(const GridEntityList& entities) { return {entities.begin(), entities.end()}; }

DuplicateAndClaimEntitiesData::DuplicateAndClaimEntitiesData(const GridEntity* spawner,
                                                             const GridEntity* originalEntity,
                                                             std::vector<Duplicate> duplicates,
                                                             std::string cascadeAudioSetKey)
    : MultiEntityAction({GridEntityPtr(originalEntity)}),
      spawner(spawner),
      originalEntity(originalEntity),
      duplicatedToObjectiveMapping(std::move(duplicates)),
      cascadeAudioSetKey(std::move(cascadeAudioSetKey)) {
    // Runs over the member, since the parameter has been moved from. Two duplicates give three
    // entities, the original first. A step checks all of them when the record is filed, but not
    // the spawner.
    for (const Duplicate& duplicate : duplicatedToObjectiveMapping) entities.push_back(duplicate.entity);
}

// Compares entities, not addresses. The follower must not be null, as it is dereferenced.
void EntityMovementData::AddFollower(const GridEntity* follower) {
    const bool follows = std::any_of(followingEntities.begin(), followingEntities.end(),
                                     [follower](const GridEntityPtr& other) { return *other == *follower; });
    if (!follows) followingEntities.emplace_back(follower);
}

ICollectionResolutionAction::Collection EntityCollectionTransformedData::CollectionData() const {
    return {entityTransformDataCollection.begin(), entityTransformDataCollection.end()};
}

// Expects transforms, as CollectionData returns them; the cast would turn any other action into a
// null entry. Their order is kept.
void EntityCollectionTransformedData::SetCollectionData(const Collection& collection) {
    entityTransformDataCollection.clear();
    for (const auto& action : collection) {
        entityTransformDataCollection.push_back(std::dynamic_pointer_cast<EntityTransformedData>(action));
    }
}

std::shared_ptr<PlayAnimationData> PlayAnimationData::OfClip(std::vector<GridEntityPtr> entities,
                                                             std::string animationClip, bool resetTriggersFirst) {
    auto record = std::make_shared<PlayAnimationData>(std::move(entities), "", "", resetTriggersFirst);
    // The constructor has no parameter for a clip, so the path is set afterwards.
    record->animationClip = std::move(animationClip);
    return record;
}

}  // namespace Velmora::Grid
