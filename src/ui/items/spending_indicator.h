#pragma once

#include "ui/text/localised_text.h"

namespace Velmora::UI {

// An amount that rises and fades where something was paid or won.
class SpendingIndicator : public engine::Component {
public:
    SpendingIndicator& Setup(int amount);
    // What its clip calls at the end.
    void Remove() { GetObject().Destroy(); }

private:
    engine::Ref<engine::Label> m_amountText;
    DESCRIBE(SpendingIndicator, (engine::Component), m_amountText, Remove)
};

}  // namespace Velmora::UI
