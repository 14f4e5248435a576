#pragma once

#include <string>

#include "core/utils/startup_work.h"
#include "store/purchase/ceremony/iap_ceremony_controller.h"
#include "store/purchase/practice/practice_shop.h"
#include "store/purchase/restore/restore_purchases_controller.h"
#include "ui/currency/top_menu_controller.h"

namespace Velmora {

// Lets people and picture tests buy everything, with a practice shop in any mood, without playing for it:
// ./play --scene PurchasesTestScene. No player ever comes here.
class PurchasesTestScene : public engine::Component {
public:
    void Buy(const std::string& productId) { m_ceremony->InitiatePurchase({.productId = productId}); }
    // How the shop answers from now on, such as "Twice", or why it fails, such as "PaymentDeclined".
    void SetMood(const std::string& mood);
    void Restore() { m_restore->RequestRestorePurchases(*m_popupManager); }

protected:
    void OnStart() override;

private:
    engine::Inject<IAPCeremonyController> m_ceremony;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<PracticeShop> m_shop;
    engine::Inject<RestorePurchasesController> m_restore;
    engine::Inject<StartupWork> m_startupWork;
    engine::Inject<UI::TopMenuController> m_topMenu;
    DESCRIBE(PurchasesTestScene, (engine::Component), Buy, SetMood, Restore)
};

}  // namespace Velmora
