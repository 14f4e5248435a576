#pragma once

#include "engine/ui/image.h"
#include "engine/ui/toggle.h"

namespace Velmora {

// Shows one picture while its toggle is on and another while it is off.
class SwapSpriteToggle : public engine::Component {
public:
    void OnValueChanged(bool isOn);

protected:
    void OnStart() override;

private:
    engine::SpriteRef m_uncheckedSprite;
    engine::SpriteRef m_checkedSprite;
    engine::Ref<engine::Image> m_image;
    DESCRIBE(SwapSpriteToggle, (engine::Component), m_uncheckedSprite, m_checkedSprite, m_image)
};

}  // namespace Velmora
