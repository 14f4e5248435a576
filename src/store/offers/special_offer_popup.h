#pragma once

#include "store/offers/special_offer_details.h"
#include "store/purchase/packs/store_item_view_controller.h"

namespace Velmora {

// Shows an offer to the player, who buys it or goes on. The icon beside the world brings it back while it lasts.
class SpecialOfferPopup : public AbstractPopupController {
public:
    // Followed by the name of a SpecialOfferPopupType.
    static constexpr const char* k_variantPath =
        "Prefabs/UI/WorldBuilder/SpecialOffer/SpecialOfferPopupVariants/SpecialOfferPopUp_";

    engine::Event<> PurchaseSuccessfulEvent;

    void Setup(const SpecialOffer& offer);
    engine::OrderedMap<std::string, std::string> GetAnalyticsProperties() const override {
        return {{"offer_name", m_triggerableKey}};
    }
    std::string GetAnalyticsNameSuffix() const override { return m_isLastChanceVersion ? "last_chance" : ""; }

protected:
    void BeginDismissing() override;

private:
    void Preview(const SpecialOffer& offer);

    std::string m_triggerableKey;
    bool m_isLastChanceVersion = false;  // its time was over when it opened
    engine::Ref<StoreItemViewController> m_item;
    engine::Ref<SpecialOfferDetails> m_details;
    engine::Ref<UI::LocalisedText> m_caption;
    engine::Inject<IAPCeremonyController> m_ceremony;
    engine::Inject<SpecialOfferController> m_offers;
    engine::Inject<GameIapService> m_purchases;
    engine::Inject<ServerSyncedTimeService> m_timeService;
    engine::Inject<PreviewAndApplyWorldBuilderChoicesFromStoreController> m_looks;
    engine::Inject<WorldBuilderPendingChoicesUIController> m_world;
    DESCRIBE(SpecialOfferPopup, (AbstractPopupController), m_item, m_details, m_caption)
};

}  // namespace Velmora
