#pragma once

#include <string>
#include <vector>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "events/event_progress_models.h"

namespace Velmora {

class EventCurrencyService;

// What the player holds of one event's currency. It may be kept: it finds its record anew each time, since a loaded
// save replaces them all.
class EventCurrencyHandler {
public:
    EventCurrencyHandler(EventCurrencyService& service, std::string id) : m_service(&service), m_id(std::move(id)) {}

    const std::string& ID() const { return m_id; }
    // 0 while there is no such currency.
    int Quantity() const;
    // Does nothing while there is no such currency.
    void SetQuantity(int quantity) const;

    bool ShouldSaveAutomatically = true;

private:
    EventCurrencyService* m_service;
    std::string m_id;
};

// Keeps the currencies of live events, such as the tokens that levels bring, in the player's save. A currency goes by
// the id of its event.
//
//     auto shells = m_currencies.RegisterEventCurrency({.ID = event.Id(), .DisplayName = "SHELLS", .IconPaths =
//     icons}); shells.SetQuantity(shells.Quantity() + 10);
class EventCurrencyService {
public:
    // The place in the bar at the top that the currencies share.
    static constexpr const char* k_currencyViewID = "EventCurrency";

    explicit EventCurrencyService(GameDataModelProvider& gameDataModelProvider)
        : m_gameDataModelProvider(gameDataModelProvider) {}

    // There is one, which an event has named just now.
    engine::Event<const EventCurrencyData&> CurrencyRegisteredEvent;
    // What the bar shows now, and what has just landed there.
    engine::Event<const std::string& /* currency id */> PrimaryCurrencyViewChangedEvent;
    engine::Event<int> PrimaryCurrencyViewQuantityIncrementedEvent;

    // One that is known keeps its quantity, and takes over how it looks.
    EventCurrencyHandler RegisterEventCurrency(const EventCurrencyData& currency);
    EventCurrencyHandler GetEventCurrencyHandler(const std::string& id) { return {*this, id}; }
    void RemoveEventCurrency(const std::string& id);

    // None when there is no such currency.
    EventCurrencyData* TryGetEventCurrencyData(const std::string& id) const;
    bool IsRegisteredCurrencyID(const std::string& id) const { return TryGetEventCurrencyData(id) != nullptr; }
    std::vector<EventCurrencyData> GetAllEventCurrencies() const;
    // The name under which the bar at the top shows the currency: the shared place, or its own id.
    std::string GetCurrencyViewID(const std::string& currencyID) const;

    const std::string& PrimaryEventCurrencyViewID() const { return m_primaryEventCurrencyViewID; }
    void SetPrimaryCurrencyView(const std::string& id);
    // Only what is seen of it.
    void IncrementPrimaryEventCurrencyView(int amount) const {
        PrimaryCurrencyViewQuantityIncrementedEvent.Raise(amount);
    }

    // immediate: without the short delay that gathers requests.
    void RequestSave(bool immediate = false) const;

private:
    GameDataModelProvider& m_gameDataModelProvider;
    std::string m_primaryEventCurrencyViewID;
};

}  // namespace Velmora
