#pragma once

#include "core/audio/audio_mute_toggle.h"
#include "core/popups/popup_manager.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

namespace Velmora::UI {

// Takes its object away some time after it appeared: effects that nobody waits for.
class SelfDestructor : public engine::Component {
protected:
    void OnStart() override { GetObject().DestroyAfter(lifeTime); }

private:
    float lifeTime = 1;
    DESCRIBE(SelfDestructor, (engine::Component), lifeTime)
};

// Shows the player that this device can't vibrate, instead of a toggle that does nothing.
class HapticSupportToggleController : public engine::Component {
protected:
    void OnStart() override;

private:
    engine::Ref<engine::Toggle> m_toggle;
    engine::Ref<engine::Image> m_image;
    engine::SpriteRef m_sprite;  // what the image shows then
    engine::Inject<IHapticFeedbackService> m_hapticFeedbackService;
    DESCRIBE(HapticSupportToggleController, (engine::Component), m_toggle, m_image, m_sprite)
};

// The back key presses the button beside it, as long as that can be seen and no popup lies in front.
class BackKeyButton : public engine::Component {
protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnBackButtonPressed();

    engine::Ref<PopupManager> m_popupManager;  // of a stage that brings popups of its own
    engine::Inject<PopupManager> m_scenePopupManager;
    engine::Inject<InputService> m_inputService;
    DESCRIBE(BackKeyButton, (engine::Component), m_popupManager)
};

}  // namespace Velmora::UI
