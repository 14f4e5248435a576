#pragma once

#include <functional>

#include "core/popups/abstract_popup_controller.h"
#include "core/utils/event_notifier.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Tells that there are not enough stars for what the player wants, and leads to where stars are won.
class OutOfStarsPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/OutOfStarsPopup";

    // Runs as soon as the button is pressed.
    OutOfStarsPopup& SetPrimaryButtonAction(std::function<void()> action);
    // All levels are won: the button only closes.
    void SetIsOutOfContent(bool isOutOfContent) { m_isOutOfContent = isOutOfContent; }
    void PrimaryButtonCallback();

    void Launch() override;

protected:
    void OnAwake() override { m_eventNotifier->NotifyListeners("OnOutOfStarsPopupCreated"); }
    void OnStart() override;

private:
    std::string m_primaryButtonSoundKey = "ui_select";
    engine::Ref<UI::LocalisedText> m_buttonText;
    std::function<void()> m_primaryAction;
    bool m_isOutOfContent = false;
    engine::Inject<EventNotifier> m_eventNotifier;
    DESCRIBE(OutOfStarsPopup, (AbstractPopupController), m_primaryButtonSoundKey, m_buttonText, PrimaryButtonCallback)
};

}  // namespace Velmora
