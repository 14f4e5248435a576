#pragma once

#include <optional>
#include <string>

#include "core/scenes/tutorial_watch.h"
#include "economy/settings/purchasable_models.h"
#include "events/timed/triggerable_event_controller.h"
#include "progression/unlock_sources.h"
#include "store/offers/special_offers_settings_model.h"
#include "store/purchase/game_iap_service.h"

namespace Velmora {

// An offer as it is shown.
struct SpecialOffer {
    std::string key;  // of the scheduler
    RealCurrencyPurchaseableModel purchasable;
    PurchasableBundleModel bundle;
    int percentageDiscount = 0;
    std::optional<DateTime> closingTime;
};

// Offers sell something cheaper for a while. When they come and how long they rest is up to the scheduler of timed
// items; this one knows what is in them, which matters most, and how often each was bought.
class SpecialOfferController : public ISpecialOffers, public engine::Tracked {
public:
    using Keys = TriggerableEventController::Keys;

    SpecialOfferController(KZRPrerequisitesService& prerequisites, TriggerableEventController& items,
                           GameIapService& purchases, GameDataModelProvider& dataModels,
                           GlobalRemoteSettingsProvider& settings);

    // Not during a lesson, nor before the player has got so far.
    bool CanShowSpecialOffers() const;
    Keys GetPendingOffers() const { return m_items.GetPendingItemsOfType(TriggerableType::SpecialOffer); }
    Keys GetActiveOffers() const { return m_items.GetActiveItemsOfType(TriggerableType::SpecialOffer); }
    bool IsOfferActive(const std::string& offerID) const;
    // The highest number wins, then whoever closes first. None when nothing is on.
    std::optional<std::string> TryGetSpecialOfferWithHighestPriority() const;
    // None, with an error in the log, when the settings don't say what is sold.
    std::optional<SpecialOffer> Find(const std::string& key) const;

    bool TryTriggerOffer(const std::string& key);
    void CheckForExpiry(const std::string& key);
    void CloseExpiredOffers();
    // Older saves keep the offers' progress with the purchases.
    void ProcessObsoleteSaveData();

    std::optional<std::string> GetAdviceLocalisationKey(const std::string& offerID) const override;

private:
    // Empty for offers that nobody knows.
    std::string GetPurchasableID(const std::string& offerID) const;
    void OnGranting(const GrantedPurchase& bought);

    KZRPrerequisitesService& m_prerequisites;
    TriggerableEventController& m_items;
    GameDataModelProvider& m_dataModels;
    GlobalRemoteSettingsProvider& m_settings;
    engine::Inject<ITutorialWatch> m_tutorials;
};

}  // namespace Velmora
