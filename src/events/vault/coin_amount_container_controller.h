#pragma once

#include "ui/text/localised_text.h"

namespace Velmora {

// A number of coins to reach, below the bar of a vault. The next one stands out, and what is reached has a tick.
class CoinAmountContainerController : public engine::Component {
public:
    enum class VisualState { Normal, Next, Reached, Hidden };

    void Show(int coins, VisualState state);

private:
    engine::Ref<engine::Object> m_normalView;
    engine::Ref<engine::Object> m_nextView;
    engine::Ref<engine::Object> m_tick;
    std::vector<engine::Ref<UI::LocalisedText>> m_numbers;
    DESCRIBE(CoinAmountContainerController, (engine::Component), m_normalView, m_nextView, m_tick, m_numbers)
};

}  // namespace Velmora
