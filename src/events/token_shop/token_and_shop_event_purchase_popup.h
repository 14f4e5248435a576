/*
 * Lets the player buy one choice in the world itself. Setup builds the choice controller for the
 * event and wires its callbacks, so it has to run before Launch, which reads both. Purchases are
 * reported through BoughtEvent and CantAffordEvent, and the code that pushed the popup decides
 * what comes next.
 */
#pragma once

#include <optional>

#include "core/popups/held_overlay.h"
#include "events/token_shop/token_and_shop_event_controller.h"
#include "world/ui/collect_event/collect_event_choice_ui_controller.h"
#include "world/ui/gifts/world_object_reward_ceremony.h"

namespace Velmora {

// Makes room for the world while the player looks at one of the things that an event sells, and buys it there.
class TokenAndShopEventPurchasePopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/TokenAndShopEvent/TokenAndShopEventPurchasePopup";

    engine::Event<> BoughtEvent;  // it stands in its place
    engine::Event<> CantAffordEvent;

    void Setup(TokenAndShopEventInstance& event, const std::string& choiceID, const std::string& nodeGroupID);
    void Launch() override;
    // Back takes the same way as the cancel button and a withdrawn event: through the choice
    // controller, whose cancel event Setup has wired to Dismiss.
    void OnBackButtonPressed() override { m_choice->OnCancelButtonPressed(); }

protected:
    void BeginDismissing() override;

private:
    engine::Routine CloseWhenWithdrawn();

    engine::Ref<TokenAndShopEventInstance> m_event;
    std::string m_choiceID, m_nodeGroupID;
    std::unique_ptr<CollectEventChoiceUIController> m_choice;
    // Empty until Launch, as it is built on the popup's manager.
    std::optional<HeldOverlay> m_light;
    engine::Inject<TokenAndShopEventController> m_events;
    engine::Inject<WorldBuilderController> m_world;
    engine::Inject<WorldChanges> m_changes;
    engine::Inject<WorldBuilderChoiceDataProvider> m_choices;
    engine::Inject<UnlockableService> m_unlockables;
    engine::Inject<EventCurrencyService> m_currencies;
    engine::Inject<WorldObjectRewardCeremony> m_worldObjects;
    DESCRIBE(TokenAndShopEventPurchasePopup, (AbstractPopupController))
};

}  // namespace Velmora
