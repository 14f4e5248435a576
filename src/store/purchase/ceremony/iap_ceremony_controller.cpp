/*
 * Leads a purchase for real money from the tap to the last closed popup, and keeps a record of the
 * visit around it. InitiatePurchase stores the one open order; the events of the store front end
 * it, and the handlers take it out of m_order before they show anything, so its callbacks travel
 * on inside the popup's closing handler. A visit opens with a session or, failing that, with the
 * first purchase, gathers interactions and is fired as one signal when it closes.
 */
#include "store/purchase/ceremony/iap_ceremony_controller.h"

#include <ranges>

#include "engine/scene/scene.h"
#include "store/purchase/ceremony/purchase_failed_popup.h"
#include "store/purchase/ceremony/purchase_success_popup.h"
#include "store/purchase/iap_settings_model.h"
#include "store/purchase/packs/offer_look.h"
#include "ui/tweaks/popup_reskinner.h"

namespace Velmora {

namespace {

constexpr const char* k_storeScene = "StoreFrontScene";

// The shop's name at the top, which a popup's own title would fight with.
void ShowShopTitle(UI::TopMenuView* topMenu, bool isShown) {
    engine::Object* title = topMenu ? topMenu->GetObject().FindChild("Title") : nullptr;
    auto* view = title ? title->Get<UI::UIAnimatedGameComponent>() : nullptr;
    if (!view) return;
    if (isShown) view->Show();
    else view->Hide();
}

void Run(const std::function<void()>& callback) {
    if (callback) callback();
}

// Where the player was when he bought something; the shop lies over it.
std::string SceneBelowTheShop() {
    for (const auto& scene : engine::Scenes::Loaded()) {
        if (scene->Name() != k_storeScene) return scene->Name();
    }
    return {};
}

}  // namespace

IAPCeremonyController::IAPCeremonyController(StoreFrontIAPController& storeFront, GameIapService& purchases,
                                             PurchaseAccounts& accounts, GlobalRemoteSettingsProvider& settings,
                                             engine::SignalBus& signalBus, PerformanceMonitor* performance)
    : m_storeFront(storeFront),
      m_purchases(purchases),
      m_accounts(accounts),
      m_settings(settings),
      m_signalBus(signalBus),
      m_performance(performance) {
    m_storeFront.OnPurchaseInitiated.Add(this, [this] { OnPurchaseBegins.Raise(); });
    m_storeFront.OnPurchaseEnded.Add(this, &IAPCeremonyController::HandlePurchaseEnded);
    m_storeFront.OnPurchaseError.Add(this, &IAPCeremonyController::HandlePurchaseError);
}

void IAPCeremonyController::StartSession(StoreTypes type, PopupManager* popups, UI::TopMenuView* topMenu) {
    if (m_visit) {
        // With this note the old visit has an interaction, so CloseVisit doesn't put it down as
        // k_noPurchase.
        NoteInVisit(StoreInteractionSignal::k_changedStoreView);
        CloseVisit();
    }
    OpenVisit(std::string(engine::EnumName(type)));
    // Must follow OpenVisit, which sets the flag to true: in the other order the visits of special
    // offers would be fired as well.
    m_isVisitTold = type != StoreTypes::special_offer;
    m_customPopupManager = popups;
    m_customTopMenu = topMenu;
}

void IAPCeremonyController::EndSession() {
    CloseVisit();
    m_customPopupManager = nullptr;
    m_customTopMenu = nullptr;
}

void IAPCeremonyController::OpenVisit(const std::string& storeType) {
    m_visit = StoreInteractionSignal{.StoreType = storeType, .StartTime = DateTime::Now()};
    m_isVisitTold = true;
}

void IAPCeremonyController::CloseVisit() {
    if (!m_visit) return;
    // Taken out of m_visit at once, so a visit is closed one time only and a second call returns
    // above.
    StoreInteractionSignal visit = *std::exchange(m_visit, std::nullopt);
    if (!m_isVisitTold) return;
    visit.EndTime = DateTime::Now();
    visit.Context = SceneBelowTheShop();
    if (visit.Interactions.empty()) visit.Interactions.emplace_back(StoreInteractionSignal::k_noPurchase);
    if (m_performance) {
        visit.LoadTime = m_performance->TryGetLastLoadTime(PerformanceDefs::k_storeLoadEvent).value_or(0);
        visit.FrameRate = m_performance->StopAdditiveSceneFPSTrackingAndGetSessionResults();
    }
    m_signalBus.Fire(visit);
}

void IAPCeremonyController::NoteInVisit(const char* interaction) {
    if (m_visit) m_visit->Interactions.emplace_back(interaction);
}

void IAPCeremonyController::InitiatePurchase(Order order) {
    // A second tap must not take the first one's place.
    if (m_order) return Run(order.onNotBought);
    // A purchase outside any session gets a visit of its own, which stays open until the next
    // StartSession or EndSession closes it.
    if (!m_visit) OpenVisit("default");
    m_order = std::move(order);
    // The id is passed as a copy, because the handlers empty m_order: a reference into it would
    // dangle if the answer came during the call.
    if (m_storeFront.InitiatePurchase(std::string(m_order->productId))) return;
    Run(std::exchange(m_order, std::nullopt)->onNotBought);
}

void IAPCeremonyController::HandlePurchaseEnded(StoreFrontIAPController::PurchaseEndStatus status,
                                                const StoreProduct* product) {
    if (status == StoreFrontIAPController::PurchaseEndStatus::Complete) {
        // Emptied before any popup or callback, so that onBought can already start the next
        // purchase. A purchase that completes without an order gets an empty one, whose callbacks
        // do nothing.
        const Order order = std::exchange(m_order, std::nullopt).value_or(Order{});
        // Where there is nothing to see, the screen may end its visit at once.
        NoteInVisit(StoreInteractionSignal::k_purchaseCompleted);
        const auto onClosed = [this, order, bought = *product] {
            OnRewardClaimed.Raise(bought, PayoutOf(bought.id));
            Run(order.onBought);
        };
        // This also strikes the purchase off the untold list, even where no popup follows, so that
        // it isn't shown as late news afterwards.
        const auto news = m_purchases.TakeUntold(product->id);
        if (news && HasSuccessPopup(*product)) PresentPurchase(*news, onClosed, order.successSkin);
        else onClosed();
        // Comes while the success popup may still be open, whereas OnRewardClaimed waits until it
        // has closed. Without a popup OnRewardClaimed has already been raised by now.
        OnPurchaseComplete.Raise();
    }
    OnPurchaseEnds.Raise();
}

// Goes from the product's id through its information to the entry in the settings; a gap anywhere
// on the way gives none. The entry is copied, because its type and look may be changed below.
std::optional<RealCurrencyPurchaseableModel> IAPCeremonyController::PurchasableOf(const std::string& productId) const {
    const auto* information = m_purchases.FindProductInformation(productId);
    const auto settings = m_settings.GetDataModelCopy<IAPSettingsModel>();
    const auto* purchasable = settings && information ? settings->TryGet(information->purchaseableIdentifier) : nullptr;
    if (!purchasable) return std::nullopt;
    RealCurrencyPurchaseableModel found = *purchasable;
    // The shop lists nothing without a type, so such a bundle was sold as an offer.
    StoreFrontItemType& type = found.viewData.type;
    if (type == StoreFrontItemType::None && !found.bundleIdentifier.empty())
        type = StoreFrontItemType::SpecialOfferPack;
    if (type == StoreFrontItemType::SpecialOfferPack) OfferLook::Complete(found);
    return found;
}

// Passes and tins are shown by those who sell them.
bool IAPCeremonyController::HasSuccessPopup(const StoreProduct& product) const {
    using enum StoreFrontItemType;
    // A product without an entry counts as None and gets no popup. A bundle without a type has
    // become a SpecialOfferPack by now and gets one.
    const auto purchasable = PurchasableOf(product.id);
    const auto type = purchasable ? purchasable->viewData.type : None;
    return type == CoinPack || type == BundlePack || type == SpecialOfferPack;
}

void IAPCeremonyController::PresentPurchase(const UntoldPurchase& bought, std::function<void()> onClosed,
                                            const std::string& skin) {
    const auto purchasable = PurchasableOf(bought.ProductID);
    if (!purchasable) return onClosed();
    auto* popup = Popups().Push<PurchaseSuccessPopup>([&](PurchaseSuccessPopup& made) {
        made.Init(*purchasable, bought.Contents, m_customTopMenu);
        UI::PopupReskinningUtils::TryReskinPopup(made, skin);
        made.OnPopupClosed.Add(this, [onClosed, menu = m_customTopMenu] {
            ShowShopTitle(menu, true);
            onClosed();
        });
    });
    // No popup means no closing handler, so the order is answered here. The title is hidden only
    // after this check, since the closing handler is what brings it back.
    if (!popup) return onClosed();
    ShowShopTitle(m_customTopMenu, false);
    OnPurchaseResultPopup.Raise();
}

void IAPCeremonyController::HandlePurchaseError(const StoreProduct& product, PurchaseFailureReason reason) {
    const Order order = std::exchange(m_order, std::nullopt).value_or(Order{});
    const auto end = [this, order] {
        OnPurchaseFailed.Raise();
        Run(order.onNotBought);
    };
    // It may yet be paid.
    if (reason != PurchaseFailureReason::ExistingPurchasePending) NoteInVisit(StoreInteractionSignal::k_purchaseFailed);
    m_accounts.TellOfFailure(product, reason);
    auto* popup = Popups().Push<PurchaseFailedPopup>([&](PurchaseFailedPopup& made) {
        made.Explain(reason);
        made.OnPopupClosed.Add(this, end);
    });
    if (!popup) return end();
    OnPurchaseResultPopup.Raise();
}

// The product's standing list, without what handlers of GrantingEvent added to a single purchase;
// the success popup shows bought.Contents, which has those too.
std::vector<ItemInformation> IAPCeremonyController::PayoutOf(const std::string& productId) const {
    const auto* information = m_purchases.FindProductInformation(productId);
    return information ? information->contentList : std::vector<ItemInformation>();
}

void BindPurchaseCeremony(engine::Container& container) {
    container.Single<StoreFrontIAPController>();
    container.Single<IAPCeremonyController>();
}
REGISTER_INSTALLER(WorldBuilder, BindPurchaseCeremony);

}  // namespace Velmora
