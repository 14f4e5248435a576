/*
 * Measures how much of an item's touch area lies within the camera's bounds, to tell whether
 * enough of it is on screen.
 */
#pragma once

#include "core/camera/camera_controller.h"
#include "hidden_object/view/hidden_object_item_view.h"

namespace Velmora::HiddenObject {

struct CameraControllerUtils {
    // Whether more than this part of the thing is seen.
    static bool IsObjectPartiallyContainedInCameraBounds(const CameraController& camera,
                                                         const HiddenObjectItemView& view, float containRatio) {
        const engine::Rect item = view.TouchBounds(), seen = camera.Bounds();
        if (!item.Overlaps(seen)) return false;
        const engine::Rect overlap = item.Intersected(seen);
        // The share must be greater than the ratio: an item of 2 by 2 with a strip of 1 by 2 in
        // view has 0.5, which does not pass a ratio of 0.5.
        return containRatio < overlap.width * overlap.height / (item.width * item.height);
    }
};

}  // namespace Velmora::HiddenObject
