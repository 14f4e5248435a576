#pragma once

#include <optional>
#include <vector>

#include "core/camera/camera_controller.h"
#include "world/view/sprite_streaming_manager.h"
#include "world/view/world_entity_view.h"

namespace Velmora {

// Puts everything to sleep that the camera can't see, so that a large world costs no more than a small one.
class WorldVisibility : public engine::Component {
public:
    void SetCamera(CameraController& camera) { m_camera = &camera; }
    // Call when the thing is in its place. It leaves by itself when it is destroyed.
    void Add(WorldEntityView& view);
    // Something else than the player's camera looks there, too.
    void AlsoShow(std::optional<engine::Rect> area) {
        m_alsoSeen = area;
        m_isSettled = false;
    }

protected:
    void LateUpdate() override;

private:
    struct Sleeper {
        engine::Rect bounds;
        bool isAsleep = false;
        engine::Ref<WorldEntityView> view;
        SpriteStreamingManager::Pictures pictures;
        bool needsPictures = false, isPortrayed = false;
    };
    // A picture that is taken of a thing shows all there is, which the player may be too far away for.
    void SetNeedsPictures(Sleeper& sleeper, bool isNeeded, bool isPortrayed = false);
    bool IsPortrayed(const Sleeper& sleeper) const { return m_alsoSeen && sleeper.bounds.Overlaps(*m_alsoSeen); }
    // So fast that nobody can make them out. A jump shows a new place instead.
    bool IsFlyingPastThings(const engine::Rect& nowSeen) const;

    engine::Ref<CameraController> m_camera;
    engine::Inject<SpriteStreamingManager> m_streaming;
    std::vector<Sleeper> m_sleepers;
    engine::Rect m_seen;
    float m_pixelsPerUnit = 0;  // of the screen
    std::optional<engine::Rect> m_alsoSeen;
    bool m_isSettled = false;  // everybody is as the last look at them wanted
};

}  // namespace Velmora
