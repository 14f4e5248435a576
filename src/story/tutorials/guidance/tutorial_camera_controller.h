#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/camera/camera_controller.h"
#include "core/finder/sought_object.h"

namespace Velmora::Tutorial {

// Brings the scene's camera to what a tutorial speaks of. Scenes whose camera can't be moved ignore it.
class TutorialCameraController : public IObjectRequestListener, public engine::Tracked {
public:
    explicit TutorialCameraController(ObjectFinderSystem& objectFinder);

    // From 0, all that can be seen, to 1, as near as the player may go. Without a name it goes where the last one went.
    // The callback comes when it is there, and never for a zoom that was cancelled.
    void AnimateZoomTo(const std::string& request, float factor, std::function<void()> onComplete);
    void CancelZoom();

    void OnObjectBecomesAvailable(ObjectRequest& request) override;
    void OnObjectBecomesUnavailable(ObjectRequest& request) override;

private:
    struct ZoomRequest {
        std::unique_ptr<SoughtObject> target;  // none without a name
        float factor;
        std::function<void()> onComplete;
    };
    void ExecuteZoom();

    ObjectFinderSystem& m_objectFinderSystem;
    std::unique_ptr<ZoomRequest> m_zoomRequest;
    engine::Vec2 m_lastZoomWorldPosition;
    engine::Ref<CameraController> m_flying;
};

}  // namespace Velmora::Tutorial
