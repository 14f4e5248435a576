#pragma once

#include "engine/graphics/sprite.h"
#include "ui/text/localised_text.h"

namespace Velmora::UI {

// A button that says what something costs. It only looks inviting to those who can pay.
class PriceButton : public engine::Component {
public:
    void Show(int price, bool isAffordable);

private:
    engine::Ref<LocalisedText> m_label;
    engine::SpriteRef m_affordable, m_tooDear;
    DESCRIBE(PriceButton, (engine::Component), m_label, m_affordable, m_tooDear)
};

}  // namespace Velmora::UI
