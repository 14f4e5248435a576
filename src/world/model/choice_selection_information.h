#pragma once

#include <optional>
#include <string>

#include "world/camera/camera_position.h"
#include "world/model/entry_list.h"

namespace Velmora {

// Where the icon stands with which the player changes a place again.
struct ChoiceSelectionInformation {
    std::string NodeGroupID;
    SerializableVector3 IconPosition;
    std::string IconResourceKey;

    DESCRIBE(ChoiceSelectionInformation, (), NodeGroupID, IconPosition, IconResourceKey)
};

// Where the camera goes while he does.
struct ChoiceCameraPosition {
    std::string NodeGroupID;
    SerializableVector3 CameraPosition;
    float CameraZoomLevel = 0;

    DESCRIBE(ChoiceCameraPosition, (), NodeGroupID, CameraPosition, CameraZoomLevel)
};

// And where it goes when a whole collection appears.
struct CollectionCameraPosition {
    std::string ChoiceCollectionID;
    CameraPosition DesiredCameraPosition;

    DESCRIBE(CollectionCameraPosition, (), ChoiceCollectionID, DesiredCameraPosition)
};

struct ChoiceSelectionInformationLibrary {
    EntryList<&ChoiceSelectionInformation::NodeGroupID> IconData;
    EntryList<&ChoiceCameraPosition::NodeGroupID> RedeployCameraPositions;
    EntryList<&CollectionCameraPosition::ChoiceCollectionID> CollectionCameraPositions;

    // From where a place is seen well, also while it is empty. None for places that nobody changes by hand.
    std::optional<CameraPosition> TryGetViewOf(const std::string& nodeGroupID) const {
        const ChoiceCameraPosition* view = RedeployCameraPositions.TryGet(nodeGroupID);
        return view ? std::optional(CameraPosition{view->CameraPosition, view->CameraZoomLevel}) : std::nullopt;
    }
    DESCRIBE(ChoiceSelectionInformationLibrary, (), IconData, RedeployCameraPositions, CollectionCameraPositions)
};

}  // namespace Velmora
