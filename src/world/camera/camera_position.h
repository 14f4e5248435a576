#pragma once

#include "world/model/serializable_vectors.h"

namespace Velmora {

// Where the camera is to look, and how much it is to see: the zoom is its orthographic size.
struct CameraPosition {
    SerializableVector3 DesiredCameraLocation;
    float DesiredCameraZoom = 0;

    bool operator==(const CameraPosition&) const = default;
    DESCRIBE(CameraPosition, (), DesiredCameraLocation, DesiredCameraZoom)
};

}  // namespace Velmora
