/*
 * Stores event currencies in the current player's progress and hands out handlers that reach them
 * by id. Reading and changing both go through TryGetEventCurrencyData, which looks the record up
 * afresh. Changes are made in the record itself, and RequestSave then asks the data provider to
 * write them out. The choice of the primary view is kept in the service, outside the progress
 * model.
 */
#include "events/event_currency_service.h"

#include "core/utils/log_utils.h"

namespace Velmora {

int EventCurrencyHandler::Quantity() const {
    const EventCurrencyData* currency = m_service->TryGetEventCurrencyData(m_id);
    return currency ? currency->Quantity : 0;
}

void EventCurrencyHandler::SetQuantity(int quantity) const {
    EventCurrencyData* currency = m_service->TryGetEventCurrencyData(m_id);
    if (!currency) return LogUtils::ErrorLog("There is no event currency " + m_id + " to change");
    currency->Quantity = quantity;
    // With automatic saving off, the new quantity stands in the model, and asking for a save is
    // left to the caller. The switch belongs to this handler, not to the currency.
    if (ShouldSaveAutomatically) m_service->RequestSave();
}

EventCurrencyHandler EventCurrencyService::RegisterEventCurrency(const EventCurrencyData& currency) {
    auto& currencies =
        m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<EventCurrencyProgressModel>().EventCurrencies;
    EventCurrencyData* known = currencies.Find(currency.ID);
    // The quantity passed in counts for a new currency alone: registering with 5 where 30 are held
    // leaves 30.
    if (!known) {
        currencies.emplace(currency.ID, currency);
        RequestSave();
    } else if (known->IconPaths != currency.IconPaths || known->UsesTopMenuView != currency.UsesTopMenuView) {
        known->DisplayName = currency.DisplayName;
        known->IconPaths = currency.IconPaths;
        known->UsesTopMenuView = currency.UsesTopMenuView;
        RequestSave();
    }
    // Raised for known currencies too, even when nothing changed, so listeners must expect the
    // same id again.
    CurrencyRegisteredEvent.Raise(*TryGetEventCurrencyData(currency.ID));
    return GetEventCurrencyHandler(currency.ID);
}

void EventCurrencyService::RemoveEventCurrency(const std::string& id) {
    if (!IsRegisteredCurrencyID(id))
        return LogUtils::ErrorLog("Tried to remove EventCurrency " + id + " which is not registered.");
    // The check above has shown that the progress model exists, so its pointer is used without
    // another test.
    m_gameDataModelProvider.TryGetForCurrentPlayer<EventCurrencyProgressModel>()->EventCurrencies.erase(id);
    RequestSave();
}

// Null means either no progress model or no such id. The pointer leads into the live model, so use
// it at once and don't keep it.
EventCurrencyData* EventCurrencyService::TryGetEventCurrencyData(const std::string& id) const {
    auto* progress = m_gameDataModelProvider.TryGetForCurrentPlayer<EventCurrencyProgressModel>();
    return progress ? progress->EventCurrencies.Find(id) : nullptr;
}

// These are copies, so changing them doesn't reach the save.
std::vector<EventCurrencyData> EventCurrencyService::GetAllEventCurrencies() const {
    std::vector<EventCurrencyData> all;
    const auto* progress = m_gameDataModelProvider.TryGetForCurrentPlayer<EventCurrencyProgressModel>();
    if (!progress) return all;
    for (const auto& [id, currency] : progress->EventCurrencies) all.push_back(currency);
    return all;
}

std::string EventCurrencyService::GetCurrencyViewID(const std::string& currencyID) const {
    const EventCurrencyData* currency = TryGetEventCurrencyData(currencyID);
    // An unknown id comes back as it is.
    return currency && currency->UsesTopMenuView ? k_currencyViewID : currencyID;
}

// Raises the event even when the id is the one already set, and doesn't check that it is
// registered.
void EventCurrencyService::SetPrimaryCurrencyView(const std::string& id) {
    m_primaryEventCurrencyViewID = id;
    PrimaryCurrencyViewChangedEvent.Raise(id);
}

void EventCurrencyService::RequestSave(bool immediate) const {
    m_gameDataModelProvider.RequestWriteProgressSaveDataToExternal("EventCurrencyService", immediate);
}

}  // namespace Velmora
