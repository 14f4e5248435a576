/*
 * Installs the offers in two scopes: the controller, its handler for restored purchases and the
 * prerequisite go into Project, the popups at home into WorldBuilder. The prerequisite asks the
 * evaluation context for the controller each time it is evaluated and keeps no reference of its
 * own.
 */
#include "engine/base/signal_bus.h"
#include "engine/scene/scene.h"
#include "progression/prerequisite_provider.h"
#include "store/offers/special_offer_popup_ui_action.h"

namespace Velmora {

namespace {

// Holds while an offer is on.
struct SpecialOfferIsActivePrerequisite
    : PrerequisiteOf<SpecialOfferIsActivePrerequisite, PrerequisiteType::SpecialOfferIsActive> {
    std::string OfferID;

    bool IsMet(const PrerequisiteEvaluationService& context) override {
        // The context may have no controller to give; the condition then doesn't hold, just as for
        // an offer that is off.
        const auto* offers = context.Resolve<SpecialOfferController>();
        return offers && offers->IsOfferActive(OfferID);
    }
    DESCRIBE(SpecialOfferIsActivePrerequisite, (), OfferID)
};

void BindSpecialOffers(engine::Container& container) {
    container.Single<SpecialOfferController>().As<ISpecialOffers>().AtStart();
    container.Get<engine::SignalBus>().Handle<PurchasesRestoredSignal>(container,
                                                                       &SpecialOfferController::OnPurchasesRestored);
    container.Get<PrerequisiteProvider>().Add<SpecialOfferIsActivePrerequisite>();
}
REGISTER_INSTALLER(Project, BindSpecialOffers);

void BindSpecialOffersAtHome(engine::Container& container) { container.Single<SpecialOfferPopupUIAction>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindSpecialOffersAtHome);

}  // namespace

}  // namespace Velmora
