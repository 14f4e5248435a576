#pragma once

#include <vector>

#include "core/audio/audio_dispatcher.h"
#include "store/offers/special_offer_controller.h"
#include "store/purchase/packs/pass_for_sale.h"
#include "store/purchase/packs/store_item_view_controller.h"
#include "world/scene/world_builder_scene.h"

namespace Velmora {

// The pass of an event, as one of the packs on a shelf.
class PassPack : public engine::Component {
public:
    engine::Event<> OnPressedEvent;
    void OnPressed() { OnPressedEvent.Raise(); }
    DESCRIBE(PassPack, (engine::Component), OnPressed)
};

// A shelf of the shop. Its things come in one after the other, and now and then a light runs along them.
class StoreViewController : public engine::Component {
public:
    // The player wants to see something at home.
    engine::Event<> OnLeaveRequestedEvent;

    // Things that the shop doesn't show as a pack of their own are passed over.
    void Add(const RealCurrencyPurchaseableModel& purchasable, const PurchasableBundleModel& bundle);
    void AddOffer(const SpecialOffer& offer);
    void AddPass(IPassForSale& pass, const RealCurrencyPurchaseableModel& purchasable);
    bool IsEmpty() const { return m_items.empty(); }

    void Show();
    void Hide() { GetObject().SetActive(false); }
    void TearDown();
    void SetIsInteractive(bool isInteractive) { Get<engine::CanvasGroup>()->SetInteractable(isInteractive); }

private:
    StoreItemViewController* AddItem(StoreFrontItemType type, const RealCurrencyPurchaseableModel& purchasable,
                                     const PurchasableBundleModel& bundle, const std::string& successSkin = {});
    // Nobody may want to pay again for what he can have only once.
    void HideWhenPaidLate(StoreItemViewController& item, const RealCurrencyPurchaseableModel& purchasable);
    engine::Routine BuildUp();

    std::vector<engine::Ref<StoreItemViewController>> m_items;

    engine::Ref<engine::Object> m_list;
    float m_buildUpAnimationStagger = 0.06f;  // seconds
    float m_particleSystemLoopTime = 5;       // seconds
    std::string m_shimmerAudioKey = "shop_coinSparkle";
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<GameIapService> m_purchases;
    engine::Inject<SpecialOfferController> m_offers;
    engine::Inject<PreviewAndApplyWorldBuilderChoicesFromStoreController> m_looks;
    // Only where the shop was entered from home.
    engine::Inject<IWorldBuilderScene> m_home;
    engine::Inject<WorldBuilderPendingChoicesUIController> m_world;
    DESCRIBE(StoreViewController, (engine::Component), m_list, m_buildUpAnimationStagger, m_particleSystemLoopTime,
             m_shimmerAudioKey)
};

}  // namespace Velmora
