#pragma once

#include <functional>

#include "engine/base/container.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

namespace Velmora {

class InputService;

// The sheet over the whole screen that darkens it and catches taps. The back key counts as one.
class ScreenCoveringController : public engine::Component {
public:
    static constexpr const char* k_canvasTemplateResource = "Prefabs/UI/ScreenCoveringCanvas";

    engine::Event<> OnInput;

    bool ShouldCatchInput() const { return m_dimmingImage && m_dimmingImage->TakesTouches(); }
    void SetShouldCatchInput(bool shouldCatch);
    float Alpha() const { return m_dimmingImage ? m_dimmingImage->GetColor().a : 0; }
    // A new fade ends the one in progress, whose callback never runs.
    void SetAlpha(float alpha, bool shouldAnimate, std::function<void()> onComplete = {});
    // Fades out first when it can be seen.
    void Destroy();

    void OnInvisibleButtonClick() { OnInput.Raise(); }

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    engine::Routine Fade(float from, float to, float time, std::function<void()> onComplete);

    engine::Ref<engine::Button> m_invisibleButton;
    engine::Ref<engine::Image> m_dimmingImage;
    float m_alphaChangeTime = 0.25f;
    engine::RoutineHandle m_alphaChangeCoroutine;
    engine::Inject<InputService> m_inputService;

    DESCRIBE(ScreenCoveringController, (engine::Component), m_invisibleButton, m_dimmingImage, m_alphaChangeTime,
             OnInvisibleButtonClick)
};

}  // namespace Velmora
