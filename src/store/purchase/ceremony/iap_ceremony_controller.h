#pragma once

#include <functional>
#include <optional>
#include <string>

#include "analytics/performance_monitor.h"
#include "analytics/signals/purchase_signals.h"
#include "core/popups/popup_manager.h"
#include "engine/base/signal_bus.h"
#include "store/purchase/purchase_accounts.h"
#include "store/purchase/store_front_iap_controller.h"
#include "ui/currency/top_menu_view.h"

namespace Velmora {

// The one way in which a screen sells something for real money. It lets the player buy, shows him what he has got or
// why not, and tells the accounts. Each scene that sells has one of its own: BindPurchaseCeremony.
//
//     m_ceremony->StartSession(IAPCeremonyController::StoreTypes::special_offer);
//     m_ceremony->InitiatePurchase({.productId = "ferry_parcel", .onBought = [self] { ... }});
//     m_ceremony->EndSession();
//
// What is paid for is granted before any of this (GameIapService::GrantingEvent): the game may be killed meanwhile.
class IAPCeremonyController : public engine::Tracked {
public:
    enum class StoreTypes { full_store, curated_store, special_offer };
    DESCRIBE_NESTED_ENUM(StoreTypes, full_store, curated_store, special_offer)

    // Exactly one of the two callbacks comes, when the player has closed all that was shown to him. The screen may have
    // gone meanwhile: refer to it with engine::Ref.
    struct Order {
        std::string productId;
        std::function<void()> onBought = {};
        std::function<void()> onNotBought = {};
        std::string successSkin = {};  // see UI::PopupReskinner
    };

    IAPCeremonyController(StoreFrontIAPController& storeFront, GameIapService& purchases, PurchaseAccounts& accounts,
                          GlobalRemoteSettingsProvider& settings, engine::SignalBus& signalBus,
                          PerformanceMonitor* performance);

    engine::Event<> OnPurchaseBegins;
    engine::Event<> OnPurchaseEnds;  // whatever came of it; also when it could not begin
    engine::Event<> OnPurchaseComplete;
    engine::Event<> OnPurchaseResultPopup;
    engine::Event<> OnPurchaseFailed;  // the popup that says so has closed
    engine::Event<const StoreProduct&, const std::vector<ItemInformation>&> OnRewardClaimed;

    StoreFrontIAPController& GetIapController() { return m_storeFront; }

    // A screen that sells has opened. It may lie over the scene, with popups and a top menu of its own.
    void StartSession(StoreTypes type, PopupManager* popups = nullptr, UI::TopMenuView* topMenu = nullptr);
    void EndSession();
    void InitiatePurchase(Order order);
    // Shows what the player has got; at once over when nobody knows the product any more.
    void PresentPurchase(const UntoldPurchase& bought, std::function<void()> onClosed, const std::string& skin = {});

private:
    void OpenVisit(const std::string& storeType);
    void CloseVisit();
    void NoteInVisit(const char* interaction);

    void HandlePurchaseEnded(StoreFrontIAPController::PurchaseEndStatus status, const StoreProduct* product);
    void HandlePurchaseError(const StoreProduct& product, PurchaseFailureReason reason);
    std::optional<RealCurrencyPurchaseableModel> PurchasableOf(const std::string& productId) const;
    bool HasSuccessPopup(const StoreProduct& product) const;
    std::vector<ItemInformation> PayoutOf(const std::string& productId) const;
    PopupManager& Popups() const { return m_customPopupManager ? *m_customPopupManager : *m_popupManager; }

    StoreFrontIAPController& m_storeFront;
    GameIapService& m_purchases;
    PurchaseAccounts& m_accounts;
    GlobalRemoteSettingsProvider& m_settings;
    engine::SignalBus& m_signalBus;
    PerformanceMonitor* m_performance;
    engine::Inject<PopupManager> m_popupManager;

    std::optional<StoreInteractionSignal> m_visit;
    bool m_isVisitTold = true;  // offers come by themselves: they are no visit to the shop
    engine::Ref<PopupManager> m_customPopupManager;
    engine::Ref<UI::TopMenuView> m_customTopMenu;
    std::optional<Order> m_order;  // until the shop has answered
};

// For the installer of a scene that sells.
void BindPurchaseCeremony(engine::Container& container);

}  // namespace Velmora
