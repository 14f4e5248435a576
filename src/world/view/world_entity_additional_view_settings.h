#pragma once

#include "engine/scene/component.h"

namespace Velmora {

// Says how long a look waits when it appears together with others, so that a new terrace doesn't land in one heap.
class WorldEntityAdditionalViewSettings : public engine::Component {
public:
    bool DoNotRemoveUntilNewChoiceSelectionApplied = false;

    bool DelayWhenAppliedAsNodeGroup = false;
    float NodeGroupSwapInDelayTime = -1;  // seconds, behind the leaving of what stood there
    float PreviousViewNodeGroupSwapOutDelayTime = -1;

    bool DelayWhenAppliedAsCollection = false;
    float CollectionSpawnInDelayTime = -1;
    float PreviousViewCollectionSwapOutDelayTime = -1;

    DESCRIBE(WorldEntityAdditionalViewSettings, (engine::Component), DoNotRemoveUntilNewChoiceSelectionApplied,
             DelayWhenAppliedAsNodeGroup, NodeGroupSwapInDelayTime, PreviousViewNodeGroupSwapOutDelayTime,
             DelayWhenAppliedAsCollection, CollectionSpawnInDelayTime, PreviousViewCollectionSwapOutDelayTime)
};

}  // namespace Velmora
