#pragma once

#include <string>

#include "economy/unlockables/unlockable_service.h"
#include "engine/scene/object.h"
#include "events/event_currency_service.h"
#include "events/token_and_shop_event_data.h"

namespace Velmora {

class HorizontalUIChoiceController;
class WorldBuilderChoiceDataProvider;
class WorldBuilderController;
class WorldChanges;

// Shows a thing that an event sells in its place in the world, and sells it there for the event's tokens. The event's
// shop makes one while it is open, and steps aside meanwhile.
class CollectEventChoiceUIController : public engine::Tracked {
public:
    engine::Event<> OnPurchasedEvent;             // stored as one with all that is changed now
    engine::Event<> OnWorldObjectAnimationEvent;  // it comes to its place
    engine::Event<> OnActionButtonPressedEvent;   // there it stands
    engine::Event<> OnCancelButtonPressedEvent;
    engine::Event<> OnCantAffordEvent;

    CollectEventChoiceUIController(const TokenAndShopEventData& eventData, WorldBuilderController& world,
                                   WorldChanges& changes, const WorldBuilderChoiceDataProvider& choices,
                                   UnlockableService& unlockables, EventCurrencyService& currencies,
                                   engine::Object& container)
        : m_eventData(eventData),
          m_worldBuilderController(world),
          m_changes(changes),
          m_worldBuilderChoiceDataProvider(choices),
          m_unlockables(unlockables),
          m_currencies(currencies),
          m_tokens(currencies.GetEventCurrencyHandler(eventData.TokenID)),
          m_containerTransform(&container) {}

    // Without leave to purchase it can only be looked at.
    void Show(const std::string& choiceID, const std::string& nodeGroupID, bool isPurchaseAllowed);
    void Hide();
    bool CanAffordWorldItem(const std::string& choiceID) const;

    // --- what the strip's buttons call
    void OnAcceptButtonPressed();
    void OnCancelButtonPressed();

private:
    bool TryPurchaseItem(const std::string& choiceID);
    void ShowPreview();
    void RestoreView();
    engine::Routine LetItBeSeen();

    const TokenAndShopEventData& m_eventData;
    WorldBuilderController& m_worldBuilderController;
    WorldChanges& m_changes;
    const WorldBuilderChoiceDataProvider& m_worldBuilderChoiceDataProvider;
    UnlockableService& m_unlockables;
    EventCurrencyService& m_currencies;
    const EventCurrencyHandler m_tokens;
    engine::Ref<engine::Object> m_containerTransform;

    engine::Ref<HorizontalUIChoiceController> m_choiceView;
    std::string m_selectedChoice, m_nodeGroupID;
    std::string m_originalResource;  // what stands there
    bool m_isAnimating = false;
};

}  // namespace Velmora
