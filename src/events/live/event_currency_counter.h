#pragma once

#include "content/content_abstraction_system.h"
#include "events/event_currency_service.h"
#include "ui/currency/top_menu_controller.h"

namespace Velmora {

// Lets the bar at the top count the event currency that matters now, whichever event it belongs to.
class EventCurrencyCounter : public engine::Tracked {
public:
    EventCurrencyCounter(EventCurrencyService& currencies, UI::TopMenuController& topMenu,
                         Content::ContentAbstractionSystem& content);

private:
    void Show(const std::string& id);

    EventCurrencyService& m_currencies;
    UI::TopMenuController& m_topMenu;
    Content::ContentAbstractionSystem& m_content;
    engine::SpriteRef m_icon;
    int m_quantity = 0;
};

}  // namespace Velmora
