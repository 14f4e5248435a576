#pragma once

#include <optional>
#include <string>

#include "analytics/signals/purchase_signals.h"
#include "core/scenes/tutorial_watch.h"
#include "economy/settings/purchasable_models.h"
#include "events/timed/triggerable_event_controller.h"
#include "progression/unlock_sources.h"
#include "store/offers/special_offers_settings_model.h"
#include "store/purchase/game_iap_service.h"
#include "world/choices/preview_and_apply_world_builder_choices_from_store_controller.h"

namespace Velmora {

// The popups in which an offer can come.
enum class SpecialOfferPopupType { Default, Christmas, WBChoices, WBHalloween, WBValentines, WBWinter };
DESCRIBE_ENUM(SpecialOfferPopupType, Default, Christmas, WBChoices, WBHalloween, WBValentines, WBWinter)

// What the product's settings say about the offer.
struct SingleSpecialOfferViewSettingsModel {
    Velmora::SpecialOfferPopupType SpecialOfferPopupType = {};
    std::string CaptionLocalisationKey;
    std::string AdviceLocalisationKey;                  // for who lacks what is in it
    std::string PreviewCaptionLocalisationKey;          // while the world shows what is in it
    std::string HubIconAssetPath, HubOverlayAssetPath;  // of its icon at home
    DESCRIBE(SingleSpecialOfferViewSettingsModel, (), SpecialOfferPopupType, CaptionLocalisationKey,
             AdviceLocalisationKey, PreviewCaptionLocalisationKey, HubIconAssetPath, HubOverlayAssetPath)
};

// An offer as it is shown.
struct SpecialOffer {
    std::string key;  // of the scheduler
    RealCurrencyPurchaseableModel purchasable;
    PurchasableBundleModel bundle;
    SingleSpecialOfferViewSettingsModel view;
    int percentageDiscount = 0;
    std::optional<DateTime> closingTime;

    // Only looks for the world can be seen there before they are bought.
    bool CanBePreviewed() const { return view.SpecialOfferPopupType >= SpecialOfferPopupType::WBChoices; }
    // What the popup wears that shows what was bought.
    std::string SuccessSkin() const { return CanBePreviewed() ? "SpecialOfferWithWBChoices" : ""; }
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
    // What is sold in an offer, or the same at its full price; none when the settings don't know it.
    std::optional<RealCurrencyPurchaseableModel> TryGetPurchaseData(const std::string& offerID,
                                                                    bool useOriginal = false) const;

    bool TryTriggerOffer(const std::string& key);
    void CheckForExpiry(const std::string& key);
    void CloseExpiredOffers();
    // What has come back to the player isn't offered to him any longer.
    void OnPurchasesRestored(const PurchasesRestoredSignal&) { CloseWhatIsBought(); }
    // Older saves keep the offers' progress with the purchases.
    void ProcessObsoleteSaveData();

    std::optional<std::string> GetAdviceLocalisationKey(const std::string& offerID) const override;

private:
    // Empty for offers that nobody knows.
    std::string GetPurchasableID(const std::string& offerID) const;
    void OnGranting(const GrantedPurchase& bought);
    void CloseWhatIsBought();

    KZRPrerequisitesService& m_prerequisites;
    TriggerableEventController& m_items;
    GameDataModelProvider& m_dataModels;
    GlobalRemoteSettingsProvider& m_settings;
    engine::Inject<ITutorialWatch> m_tutorials;
    engine::Inject<PreviewAndApplyWorldBuilderChoicesFromStoreController> m_looks;  // which asks for offers itself
};

}  // namespace Velmora
