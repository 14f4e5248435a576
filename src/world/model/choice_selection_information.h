#pragma once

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

    DESCRIBE(ChoiceSelectionInformationLibrary, (), IconData, RedeployCameraPositions, CollectionCameraPositions)
};

}  // namespace Velmora
