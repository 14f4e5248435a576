#include "events/live/event_currency_counter.h"

#include "engine/scene/scene.h"

namespace Velmora {

namespace {

void BindEventCurrencyCounter(engine::Container& container) { container.Single<EventCurrencyCounter>().AtStart(); }
REGISTER_INSTALLER(Project, BindEventCurrencyCounter);

}  // namespace

EventCurrencyCounter::EventCurrencyCounter(EventCurrencyService& currencies, UI::TopMenuController& topMenu,
                                           Content::ContentAbstractionSystem& content)
    : m_currencies(currencies), m_topMenu(topMenu), m_content(content) {
    currencies.PrimaryCurrencyViewChangedEvent.Add(this, &EventCurrencyCounter::Show);
    // What lands there is seen before it is stored.
    currencies.PrimaryCurrencyViewQuantityIncrementedEvent.Add(
        this, [this](int amount) { m_topMenu.ShowEventCurrency(m_icon, m_quantity += amount); });
}

void EventCurrencyCounter::Show(const std::string& id) {
    const EventCurrencyData* currency = m_currencies.TryGetEventCurrencyData(id);
    if (!currency) return;
    const std::string* icon = currency->IconPaths.Find(currency->DefaultIconType);
    m_icon = icon ? m_content.LoadAsset<const engine::Sprite>(*icon) : nullptr;
    m_quantity = currency->Quantity;
    m_topMenu.ShowEventCurrency(m_icon, m_quantity);
}

}  // namespace Velmora
