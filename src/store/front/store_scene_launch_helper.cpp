/*
 * Opens the shop's scene for whoever asks and calls them back when it is over. At home the screen
 * is held first and loading begins from its callback; elsewhere it begins at once. The loader then
 * checks whether there is anything to sell. Both the unloading of the scene and a failed check end
 * in OnReturnFromStore(), which lets the screen go and empties the list of callbacks.
 */
#include "store/front/store_scene_launch_helper.h"

#include "ui/popups/generic_popup.h"

namespace Velmora {

StoreSceneLaunchHelper::StoreSceneLaunchHelper(SceneSettings& settings, StoreService& storeService,
                                               GameIapService& purchases, PerformanceMonitor* performance)
    : SceneLoader(settings), m_storeService(storeService), m_purchases(purchases), m_performance(performance) {
    OnSceneUnloaded.Add(this, &StoreSceneLaunchHelper::OnReturnFromStore);
}

void StoreSceneLaunchHelper::LaunchShop(bool cantAffordCoinPurchase, std::function<void()> onReturn) {
    // An empty callback is added too, because the length of the list tells whether the shop is in
    // use. Later callers just join it, and their cantAffordCoinPurchase has no effect.
    m_onReturn.push_back(std::move(onReturn));
    if (m_onReturn.size() > 1) return;  // it is open, or on its way
    m_cantAffordCoinPurchase = cantAffordCoinPurchase;
    if (!m_home) return Load();
    // The screen stays held as long as m_screen lives. Its callback may come after this helper is
    // gone, so it checks the reference first.
    m_screen = std::make_unique<HeldScreen>(&*m_home, WorldBuilderUIMode::UIHiddenMode, true, false,
                                            HeldScreen::Callback{}, [self = engine::Ref(this)] {
                                                if (self) self->Load();
                                            });
}

// What is sold for the world can be seen there.
void StoreSceneLaunchHelper::BindAdditionally(engine::Container& container) {
    SceneLoader::BindAdditionally(container);
    if (m_homeScene) container.Instance(*m_homeScene);
    if (m_world) container.Instance(*m_world);
    // Who lacks coins has come for them, and the pass would take the first place.
    if (m_pass && !m_cantAffordCoinPurchase) container.Instance(*m_pass);
}

void StoreSceneLaunchHelper::OnEnterCheckCanLoadState() {
    const bool canOpen = m_purchases.IsInitialized() && !m_storeService.GetStoreContent().empty();
    // Started only when the shop can open, since the matching LoadEnded() comes from the shop's
    // own scene.
    if (canOpen && m_performance) m_performance->Loads().LoadStarted(PerformanceDefs::k_storeLoadEvent);
    OnCanLoadCheckFinished(canOpen);
}

void StoreSceneLaunchHelper::OnFailedCanLoadCheck() {
    auto* popup = m_popupManager->Push<GenericPopup>(
        [](GenericPopup& made) { made.Populate("T[SHOP_CLOSED]", "I[SHOP_CLOSED]", "B[OK]"); });
    // Without a popup there is no closing to wait for. The return must still happen, or the list
    // would stay filled and LaunchShop() would never load again.
    if (popup) popup->OnPopupClosed.Add(this, &StoreSceneLaunchHelper::OnReturnFromStore);
    else OnReturnFromStore();
}

void StoreSceneLaunchHelper::OnReturnFromStore() {
    m_screen = nullptr;
    // The list is emptied before the first call, so a callback may open the shop again: it starts
    // a fresh list instead of changing the one being walked.
    for (const auto& tell : std::exchange(m_onReturn, {})) {
        if (tell) tell();
    }
}

}  // namespace Velmora
