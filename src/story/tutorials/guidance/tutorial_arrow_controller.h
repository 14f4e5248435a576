#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/finder/sought_object.h"
#include "engine/base/ordered_map.h"
#include "story/tutorials/guidance/guidance_canvas.h"
#include "story/tutorials/guidance/tutorial_arrow.h"

namespace Velmora::Tutorial {

class PresetArrowComponent;

// Points arrows at things: at those that tutorials name, as soon as they are on the screen, and at places that a scene
// has marked for it (PresetArrowComponent).
class TutorialArrowController : public IObjectRequestListener, public engine::Tracked, public engine::IDisposable {
public:
    TutorialArrowController(ObjectFinderSystem& objectFinder, UpdateController& updateController);
    ~TutorialArrowController() override { Dispose(); }
    void Dispose() override;

    // Shown when the object is there and the seconds since this call have passed.
    void AddArrowRequest(const std::string& request, engine::Vec2 offset, TutorialArrowDirection direction,
                         float startDelay);
    // Those that were asked for; preset ones stay.
    void DismissArrows();

    // They are off until somebody switches them on.
    void SetPresetArrowsDisabled(bool areDisabled);
    bool ArePresetArrowsDisabled() const { return m_presetArrowsDisabled; }
    void UpdatePresetArrows();
    void RegisterPresetArrow(PresetArrowComponent& preset);
    void DeregisterPresetArrow(PresetArrowComponent& preset);

    void Update();
    void OnObjectBecomesAvailable(ObjectRequest& request) override;
    void OnObjectBecomesUnavailable(ObjectRequest& request) override;

private:
    struct ArrowRequest {
        std::unique_ptr<SoughtObject> target;
        engine::Vec2 offset;
        TutorialArrowDirection direction;
        double showsAt;
        engine::Ref<TutorialArrow> arrow;
    };
    struct PresetArrow {
        engine::Ref<PresetArrowComponent> preset;
        engine::Ref<TutorialArrow> arrow;
    };
    TutorialArrow* CreateArrow();
    void Follow(ArrowRequest& request);

    ObjectFinderSystem& m_objectFinderSystem;
    engine::Ref<UpdateController> m_updateController;
    std::unique_ptr<GuidanceCanvas> m_canvas;  // made with the first arrow
    std::vector<std::unique_ptr<ArrowRequest>> m_requests;
    std::vector<PresetArrow> m_presetArrows;
    bool m_presetArrowsDisabled = true;
};

// A place in a scene at which an arrow may point, as calls to action ask for it.
class PresetArrowComponent : public engine::Component {
public:
    void Show() { SetShown(true); }
    void Hide() { SetShown(false); }
    bool ShouldShow() const { return m_shouldShow; }
    TutorialArrowDirection Direction() const { return m_arrowDirection; }
    // In the camera's view.
    engine::Vec2 Position(const engine::Camera& camera) const {
        return camera.WorldToViewport(GetObject().LocalToWorld(m_position));
    }

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void SetShown(bool isShown);

    engine::Vec2 m_position;  // from the object
    TutorialArrowDirection m_arrowDirection = TutorialArrowDirection::Down;
    bool m_shouldShow = false;
    engine::Inject<TutorialArrowController> m_tutorialArrowController;
    DESCRIBE(PresetArrowComponent, (engine::Component), m_position, m_arrowDirection, Show, Hide)
};

}  // namespace Velmora::Tutorial
