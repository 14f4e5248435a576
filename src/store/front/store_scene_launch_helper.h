#pragma once

#include "analytics/performance_monitor.h"
#include "core/popups/popup_manager.h"
#include "core/scenes/scene_loader.h"
#include "economy/player/shop_door.h"
#include "store/purchase/game_iap_service.h"
#include "store/purchase/packs/pass_for_sale.h"
#include "store/purchase/store_service.h"
#include "world/choices/world_builder_pending_choices_ui_controller.h"
#include "world/scene/held_screen.h"
#include "world/scene/world_builder_scene.h"

namespace Velmora {

// Opens the shop over the scene that is played. What lies below waits, and goes on exactly where it was. Home, levels
// and hidden-object scenes have one each.
class StoreSceneLaunchHelper : public SceneLoader, public IShopDoor {
public:
    StoreSceneLaunchHelper(SceneSettings& settings, StoreService& storeService, GameIapService& purchases,
                           PerformanceMonitor* performance);

    void LaunchShop(bool cantAffordCoinPurchase, std::function<void()> onReturn) override;

protected:
    void BindAdditionally(engine::Container& container) override;
    void OnEnterCheckCanLoadState() override;
    void OnFailedCanLoadCheck() override;
    const std::string& GetSceneReference(const SceneSettings& settings) const override {
        return settings.storeFrontScene;
    }

private:
    void OnReturnFromStore();

    StoreService& m_storeService;
    GameIapService& m_purchases;
    PerformanceMonitor* m_performance;
    engine::Inject<PopupManager> m_popupManager;
    // Only at home.
    engine::Inject<IWorldBuilderUI> m_home;
    engine::Inject<IWorldBuilderScene> m_homeScene;
    engine::Inject<WorldBuilderPendingChoicesUIController> m_world;
    engine::Inject<IPassForSale> m_pass;
    bool m_cantAffordCoinPurchase = false;
    std::unique_ptr<HeldScreen> m_screen;
    std::vector<std::function<void()>> m_onReturn;  // none while the shop is closed
};

}  // namespace Velmora
