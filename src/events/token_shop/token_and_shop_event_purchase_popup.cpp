#include "events/token_shop/token_and_shop_event_purchase_popup.h"

#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_changes.h"

namespace Velmora {

REGISTER_COMPONENT(TokenAndShopEventPurchasePopup);

void TokenAndShopEventPurchasePopup::Setup(TokenAndShopEventInstance& event, const std::string& choiceID,
                                           const std::string& nodeGroupID) {
    m_event = &event;
    m_choiceID = choiceID;
    m_nodeGroupID = nodeGroupID;
    m_choice = std::make_unique<CollectEventChoiceUIController>(event, *m_world, *m_changes, *m_choices, *m_unlockables,
                                                                *m_currencies, GetObject());
    m_choice->OnPurchasedEvent.Add(this, [this] {
        m_events->TellOfPurchase(*m_event, m_choiceID);
        m_worldObjects->Save(m_events->GiveProgressRewards(*m_event));
    });
    m_choice->OnWorldObjectAnimationEvent.Add(this, [this] { m_currencies->SetPrimaryCurrencyView(m_event->ID()); });
    m_choice->OnActionButtonPressedEvent.Add(this, [this] { BoughtEvent.Raise(); });
    m_choice->OnCancelButtonPressedEvent.Add(this, [this] { Dismiss(); });
    m_choice->OnCantAffordEvent.Add(this, [this] { CantAffordEvent.Raise(); });
}

void TokenAndShopEventPurchasePopup::Launch() {
    AbstractPopupController::Launch();
    m_light.emplace(*manager, OverlayLook::Light);
    // When the event is over no more tokens come in, and what the player can't pay he can only look at.
    const bool isForSale =
        m_event->State() != TokenAndShopEventState::Ended || m_choice->CanAffordWorldItem(m_choiceID);
    m_choice->Show(m_choiceID, m_nodeGroupID, isForSale);
    StartRoutine(CloseWhenWithdrawn(), true);
}

// The catalogue may drop the event while the player looks. He would pay, and not get what his progress brings.
engine::Routine TokenAndShopEventPurchasePopup::CloseWhenWithdrawn() {
    const auto isGone = engine::Until([this] { return !m_event || !m_event->IsThere(); });
    co_await isGone;
    m_choice->OnCancelButtonPressed();
}

void TokenAndShopEventPurchasePopup::BeginDismissing() {
    m_choice->Hide();
    AbstractPopupController::BeginDismissing();
}

}  // namespace Velmora
