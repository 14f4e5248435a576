/*
 * Binds the energy popup as the offer for another replay and translates how it ended into an
 * Outcome.
 */
#include "hidden_object/ui/energy_popup_offer.h"

#include "economy/ui/refills/energy_popup.h"
#include "engine/scene/scene.h"

namespace Velmora::HiddenObject {

namespace {

void BindEnergyOffer(engine::Container& container) { container.Single<EnergyPopupOffer>().As<IEnergyOffer>(); }
REGISTER_INSTALLER(HiddenObject, BindEnergyOffer);

}  // namespace

void EnergyPopupOffer::Show(PopupManager& popups, std::function<void(Outcome)> onClosed) {
    const EnergyPopup* shown = popups.Enqueue<EnergyPopup>([&onClosed](EnergyPopup& popup) {
        popup.SetLaunchContext("out_of_energy");
        // Copies onClosed, since the popup can close long after Show has returned.
        popup.WhenGone(&popup, [&popup, onClosed] {
            // Going elsewhere is asked first, so it wins over a refill.
            if (popup.GoingToCrossFeature()) onClosed(Outcome::WentElsewhere);
            else onClosed(popup.WasRefilled() ? Outcome::Refilled : Outcome::Closed);
        });
    });
    // Without a popup nothing would ever close, so the caller gets its answer here.
    if (!shown) onClosed(Outcome::Closed);
}

}  // namespace Velmora::HiddenObject
