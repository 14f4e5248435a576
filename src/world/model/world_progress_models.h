#pragma once

#include <deque>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/persistence/serialization/data_model.h"
#include "engine/base/ordered_map.h"
#include "world/camera/camera_position.h"

// What the player made of the story world, as it stands in the save.

namespace Velmora {

// What one place of the story world shows, and which choice put it there.
struct ResourceDeltaEntry {
    std::string ResourceDataID;
    std::string NodeGroupID;
    std::string ChoiceID;

    DESCRIBE(ResourceDeltaEntry, (), ResourceDataID, NodeGroupID, ChoiceID)
};

// The choices that the player bought for the story world, and those that are shown; by the places' ids.
struct WorldBuilderProgressModel : DataModel<WorldBuilderProgressModel> {
    SavedVersion<1> Version;
    int DataVersionNumber = 0;  // of the world's data when this was saved
    engine::OrderedMap<std::string, ResourceDeltaEntry> CurrentSelected;
    engine::OrderedMap<std::string, std::set<std::string>> PurchasedChoices;
    std::set<std::string> DataOverrideIDApplied;

    // What was set right once stays so.
    void Reset() override {
        CurrentSelected.clear();
        PurchasedChoices.clear();
    }
    DESCRIBE(WorldBuilderProgressModel, (), Version, DataVersionNumber, CurrentSelected, PurchasedChoices,
             DataOverrideIDApplied)
};

// One choice at one place, or at one group of places.
struct NodeGroupChoicePair {
    std::string NodeGroupID;
    std::string ChoiceID;

    bool operator==(const NodeGroupChoicePair&) const = default;
    DESCRIBE(NodeGroupChoicePair, (), NodeGroupID, ChoiceID)
};

// Choices of one purchase that wait until the player is back in the story world.
struct WorldBuilderPendingChoicesSet {
    std::vector<NodeGroupChoicePair> AvaiableItems;
    std::vector<NodeGroupChoicePair> UnavaiableItems;  // those whose place is not open yet
    std::optional<CameraPosition> DesiredCameraPosition;

    DESCRIBE(WorldBuilderPendingChoicesSet, (), AvaiableItems, UnavaiableItems, DesiredCameraPosition)
};

struct WorldBuilderPendingChoicesModel : DataModel<WorldBuilderPendingChoicesModel> {
    static constexpr const char* k_typeName = "Velmora.WorldBuilder.WorldBuilderPendingChoicesModel";

    SavedVersion<1> Version;
    std::deque<WorldBuilderPendingChoicesSet> PendingChoices;  // the oldest first

    DESCRIBE(WorldBuilderPendingChoicesModel, (), Version, PendingChoices)
};

}  // namespace Velmora
