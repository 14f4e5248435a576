/*
 * Runs the shop's scene from entrance to unloading. OnStart() connects the events, fills both
 * views once and shows the curated one; changing tabs afterwards hides one view and shows the
 * other without filling them again. The ceremony reports when a purchase begins and ends, which
 * locks and unlocks the current view. Back button, leave requests, a claimed reward and the
 * closed-shop popup lead to OnClose(), after which m_closing keeps later calls from touching the
 * views.
 */
#include "store/front/store_front_scene_controller.h"

#include "economy/settings/economy_settings_model.h"
#include "engine/base/task.h"
#include "engine/scene/scene.h"
#include "store/purchase/iap_settings_model.h"
#include "ui/popups/generic_popup.h"

namespace Velmora {

REGISTER_COMPONENT(StoreFrontSceneController);

namespace {

constexpr double k_secondsToLeave = 0.3;  // for everything that goes out of sight

// A scene can't end within one of its own calls.
engine::Task<> UnloadStore(std::string scene) {
    // The parts dismissed by OnClose() need this time to move out before the scene goes.
    co_await engine::Seconds(k_secondsToLeave);
    engine::Scenes::Unload(scene);
}

}  // namespace

void StoreFrontSceneController::OnStart() {
    // The monitor may be missing. The load that ends here was started by StoreSceneLaunchHelper,
    // under the same event name.
    if (m_performance) {
        m_performance->Loads().LoadEnded(PerformanceDefs::k_storeLoadEvent);
        m_performance->StartAdditiveSceneFPSTracking();
    }
    m_inputService->OnBackButtonPressedEvent.Add(this, &StoreFrontSceneController::OnBackButtonPressed);
    m_ceremony->OnPurchaseBegins.Add(this, [this] { SetIsBuying(true); });
    m_ceremony->OnPurchaseEnds.Add(this, [this] { SetIsBuying(false); });
    m_ceremony->OnRewardClaimed.Add(this, [this](auto&&...) { OnClose(); });
    for (const auto& view : {m_curatedView, m_fullView})
        view->OnLeaveRequestedEvent.Add(this, &StoreFrontSceneController::OnClose);

    m_darkening->SetDarkening(true);
    m_audioDispatcher->Play("ui_panel_open");
    // Hidden first, so that each part makes its entrance from out of sight.
    for (const auto& part : m_stall) {
        part->Hide();
        part->Present();
    }
    m_topMenu->SetItemStateUsingAnimation(UI::TopMenuItems::Coins, false);
    PopulateStore();
    m_fullView->Hide();
    ShowCurrentTab();
    // This can be asked only after PopulateStore(). The curated view decides alone: if it got
    // nothing, the shop counts as closed even when the full view has goods.
    if (!m_curatedView->IsEmpty()) return;
    auto* popup = m_popupManager->Push<GenericPopup>(
        [](GenericPopup& made) { made.Populate("T[SHOP_CLOSED]", "I[SHOP_CLOSED]", "B[OK]"); });
    if (popup) popup->OnPopupClosed.Add(this, &StoreFrontSceneController::OnClose);
}

void StoreFrontSceneController::PopulateStore() {
    const auto products = m_settings->GetDataModelCopy<IAPSettingsModel>();
    const auto economy = m_settings->GetDataModelCopy<EconomySettingsModel>();
    // Without either settings both views stay empty, and OnStart() then tells the player that the
    // shop is closed.
    if (!products || !economy) return;
    const auto add = [&](StoreViewController& view, const RealCurrencyPurchaseableModel& product) {
        const PurchasableBundleModel* bundle = economy->purchasebaleBundles.Find(product.bundleIdentifier);
        // A product whose bundle is unknown, or which can't be presented in this store, is left
        // out silently; the others move up.
        if (bundle && m_purchases->CanBePresented(product.storeIDs.IdFor(k_currentStore), product.validationData))
            view.Add(product, *bundle);
    };
    const auto* pass = m_pass ? products->TryGet(m_pass->GetPurchasableID()) : nullptr;
    if (pass) m_fullView->AddPass(*m_pass, *pass);
    for (const std::string& key : m_offers->GetActiveOffers()) {
        if (const auto offer = m_offers->Find(key)) m_fullView->AddOffer(*offer);
    }
    std::vector<std::string> content = m_storeService->GetStoreContent();
    const auto bestOffer = m_offers->TryGetSpecialOfferWithHighestPriority();
    const auto offer = bestOffer ? m_offers->Find(*bestOffer) : std::nullopt;
    // The best offer goes before the pass, and just one of them is added here. It costs the
    // content its first entry: from a, b, c the player sees the offer, b and c.
    if (offer) m_curatedView->AddOffer(*offer);
    else if (pass) m_curatedView->AddPass(*m_pass, *pass);
    // It takes the first place.
    if ((offer || pass) && !content.empty()) content.erase(content.begin());
    for (const std::string& id : content) {
        if (const auto* product = products->TryGet(id)) add(*m_curatedView, *product);
    }
    // The full view takes the whole product list, including what the curated view already shows.
    for (const auto& product : products->IAPData) add(*m_fullView, product);
}

void StoreFrontSceneController::ShowCurrentTab() {
    using enum IAPCeremonyController::StoreTypes;
    const bool isCurated = m_currentTab == TabIdentifiers::CURATED;
    // Each change of tab starts a session anew, so that the ceremony knows which of the two stores
    // is being bought from.
    m_ceremony->StartSession(isCurated ? curated_store : full_store, m_popupManager, m_topMenu);
    // The label names the tab that a tap leads to, not the one on show.
    m_tabText->SetKey(isCurated ? "B[SHOP_EVERYTHING]" : "B[SHOP_PICKS]");
    CurrentView().Show();
}

void StoreFrontSceneController::ProgressToNextTab() {
    if (m_closing) return;
    // CurrentView() follows m_currentTab, so the old view must be hidden before the tab changes.
    CurrentView().Hide();
    m_currentTab = m_currentTab == TabIdentifiers::CURATED ? TabIdentifiers::NORMAL : TabIdentifiers::CURATED;
    ShowCurrentTab();
}

// Whoever left now would not see what becomes of his money.
void StoreFrontSceneController::SetIsBuying(bool isBuying) {
    // A purchase event that comes after closing must not bring the back button out again.
    if (m_closing) return;
    CurrentView().SetIsInteractive(!isBuying);
    if (isBuying) m_backButton->Dismiss();
    else m_backButton->Present();
}

void StoreFrontSceneController::OnBackButtonPressed() {
    // While a popup is open, the back button is not taken as a wish to leave the shop.
    if (m_popupManager->HasNoActivePopup()) OnClose();
}

void StoreFrontSceneController::OnClose() {
    // A call during a purchase or restore is dropped, not remembered; somebody has to ask again
    // later. The flag set next lets the closing run once, though several events lead here.
    if (m_closing || m_purchases->IsPurchaseOrRestoreInProgress()) return;
    m_closing = true;
    m_audioDispatcher->Play("shop/shop_close");
    m_ceremony->EndSession();
    CurrentView().TearDown();
    for (const auto& part : m_stall) part->Dismiss();
    m_topMenu->SetItemStateUsingAnimation(UI::TopMenuItems::None, false);
    m_darkening->SetDarkening(false);
    // The scene's name is copied into the task, which waits and unloads without needing this
    // controller. Nobody awaits it, hence Forget().
    UnloadStore(GetObject().GetScene().Name()).Forget();
}

}  // namespace Velmora
