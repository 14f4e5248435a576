/*
 * Declares the cards for other games, the browser that lays them out, and the badge on the button
 * leading there. Cards know nothing of signals or stores: they raise an event, and the browser
 * that made them does the rest. The badge works apart from both and asks the flow controller
 * whether there is news.
 */
#pragma once

#include "core/scenes/transition_service.h"
#include "engine/base/signal_bus.h"
#include "engine/ui/image.h"
#include "services/cross_promotion/cross_promo_flow_controller.h"
#include "ui/text/localised_text.h"
#include "world/ui/call_to_action/abstract_call_to_action_controller.h"
#include "world/ui/hub/base_browser_controller.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

// Another game as a card. One that is still to come has no button.
class CrossPromoBrowserEntry : public BrowserEntryView {
public:
    engine::Event<const CrossPromo&> MainActionPressed;

    void Setup(CrossPromoService::Promo promo);
    // Needs Setup to have run, because it dereferences the promotion stored there.
    void OnMainActionButtonPressed() { MainActionPressed.Raise(*m_promo); }

private:
    engine::Ref<engine::Image> m_picture;
    engine::Ref<UI::LocalisedText> m_text;
    engine::Ref<engine::Object> m_button;
    engine::Ref<UI::LocalisedText> m_buttonText;
    engine::Ref<UI::LocalisedText> m_notYetText;  // instead of the button
    // Kept after Setup so that a later press can still pass it on.
    CrossPromoService::Promo m_promo;
    DESCRIBE(CrossPromoBrowserEntry, (BrowserEntryView), m_picture, m_text, m_button, m_buttonText, m_notYetText,
             OnMainActionButtonPressed)
};

// The other games side by side; without any, a card that says so.
class CrossPromoBrowserViewController : public BaseBrowserController {
public:
    // Call it before the view is shown; signals already fired keep the earlier type.
    void SetPromoType(CrossPromoSignal::PromotionType type) { m_promoType = type; }

protected:
    void ConstructViews() override;
    // These cards have no progress to report, so the result is always empty.
    engine::OrderedMap<std::string, std::vector<BrowserDelta>> CacheUnseenProgress() override { return {}; }

private:
    void OnCrossPromoAction(const CrossPromo& promo);
    CrossPromoSignal SignalFor(const CrossPromo& promo) const;

    engine::TemplateLink m_entryTemplate;
    // Used in place of the cards when the list of promotions is empty.
    engine::TemplateLink m_comingSoonTemplate;
    CrossPromoSignal::PromotionType m_promoType = CrossPromoSignal::PromotionType::Manual;
    engine::Inject<CrossPromoService> m_promos;
    engine::Inject<engine::SignalBus> m_signalBus;
    DESCRIBE(CrossPromoBrowserViewController, (BaseBrowserController), m_entryTemplate, m_comingSoonTemplate)
};

// The badge on the button that leads to the other games.
class CrossPromoCTAController : public AbstractCallToActionController {
protected:
    void SubscribeToEvents() override {
        // Takes whatever arguments an event brings and ignores them, so one function fits all five
        // events.
        const auto update = [this](const auto&...) { UpdateCallToActionState(); };
        if (auto* ui = m_ui.Find()) ui->OnUIModeChanged.Add(this, update);  // only home has one
        m_popupManager->OnPopupLaunchedEvent.Add(this, update);
        m_popupManager->OnPopupShownEvent.Add(this, update);
        m_popupManager->OnPopupClosedEvent.Add(this, update);
        m_transitions->TransitionCompleteEvent.Add(this, update);
    }
    // Without a flow controller there is no badge.
    bool NewIconEnabled() const override { return m_flow && m_flow->HasNews(); }

private:
    engine::Inject<CrossPromoFlowController> m_flow;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<WorldBuilderUIController> m_ui;
    engine::Inject<TransitionService> m_transitions;
    DESCRIBE(CrossPromoCTAController, (AbstractCallToActionController))
};

}  // namespace Velmora
