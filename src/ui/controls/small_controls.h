#pragma once

#include "core/audio/audio_mute_toggle.h"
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

}  // namespace Velmora::UI
