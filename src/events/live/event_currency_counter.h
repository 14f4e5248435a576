#pragma once

#include "content/content_abstraction_system.h"
#include "events/event_currency_service.h"
#include "ui/currency/top_menu_controller.h"
#include "ui/items/item_icon_provider.h"

namespace Velmora {

// Shows the currencies of events: the bar at the top counts the one that matters now, whichever event it belongs to,
// and whoever shows rewards finds their pictures.
class EventCurrencyCounter : public engine::Tracked {
public:
    EventCurrencyCounter(EventCurrencyService& currencies, UI::TopMenuController& topMenu, UI::ItemIconProvider& icons,
                         Content::ContentAbstractionSystem& content);

private:
    void Show(const std::string& id);
    engine::SpriteRef PictureOf(const EventCurrencyData& currency) const;

    EventCurrencyService& m_currencies;
    UI::TopMenuController& m_topMenu;
    Content::ContentAbstractionSystem& m_content;
    engine::SpriteRef m_icon;
    int m_quantity = 0;
};

}  // namespace Velmora
