#pragma once

#include <functional>

#include "core/popups/abstract_popup_controller.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Asks before a purchase in the practice shop, and says that it costs nothing.
class PracticePurchasePopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/PracticePurchasePopup";

    // Tells once whether the player wants it; closing the popup means that he doesn't.
    void Setup(const std::string& titleKey, const std::string& price, std::function<void(bool wantsIt)> answer);
    void OnBuyPressed();

protected:
    void OnDestroying() override { Answer(false); }
    void OnBeginDismissing() override { Answer(false); }

private:
    void Answer(bool wantsIt);

    engine::Ref<UI::LocalisedText> m_name;
    engine::Ref<engine::Label> m_price;
    std::function<void(bool)> m_answer;
    DESCRIBE(PracticePurchasePopup, (AbstractPopupController), m_name, m_price, OnBuyPressed)
};

}  // namespace Velmora
