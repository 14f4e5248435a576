/*
 * Links the currency service to the top bar and to the icon provider. Nothing calls it after
 * construction: it works through the listeners that its constructor adds. Show sets the picture
 * and the stored quantity, and later increments are added to that figure until the next Show
 * replaces it.
 */
#include "events/live/event_currency_counter.h"

#include "engine/scene/scene.h"

namespace Velmora {

namespace {

void BindEventCurrencyCounter(engine::Container& container) { container.Single<EventCurrencyCounter>().AtStart(); }
REGISTER_INSTALLER(Project, BindEventCurrencyCounter);

}  // namespace

EventCurrencyCounter::EventCurrencyCounter(EventCurrencyService& currencies, UI::TopMenuController& topMenu,
                                           UI::ItemIconProvider& icons, Content::ContentAbstractionSystem& content)
    : m_currencies(currencies), m_topMenu(topMenu), m_content(content) {
    currencies.CurrencyRegisteredEvent.Add(this, [this, &icons](const EventCurrencyData& currency) {
        // A picture that is already registered under this id stays.
        if (!icons.HasSprite(currency.ID)) icons.RegisterSprite(currency.ID, PictureOf(currency));
    });
    currencies.PrimaryCurrencyViewChangedEvent.Add(this, &EventCurrencyCounter::Show);
    // What lands there is seen before it is stored.
    currencies.PrimaryCurrencyViewQuantityIncrementedEvent.Add(
        this, [this](int amount) { m_topMenu.ShowEventCurrency(m_icon, m_quantity += amount); });
}

engine::SpriteRef EventCurrencyCounter::PictureOf(const EventCurrencyData& currency) const {
    const std::string* icon = currency.IconPaths.Find(currency.DefaultIconType);
    // Without a path for the default icon type the picture is null.
    return icon ? m_content.LoadAsset<const engine::Sprite>(*icon) : nullptr;
}

void EventCurrencyCounter::Show(const std::string& id) {
    const EventCurrencyData* currency = m_currencies.TryGetEventCurrencyData(id);
    // An unknown id leaves the bar and the remembered count as they were.
    if (!currency) return;
    m_icon = PictureOf(*currency);
    m_quantity = currency->Quantity;
    m_topMenu.ShowEventCurrency(m_icon, m_quantity);
}

}  // namespace Velmora
