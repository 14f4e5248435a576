/*
 * Sets up a scene for trying purchases: OnStart mounts the content packs, then runs two start-up
 * steps strictly one after the other, while SetMood changes the practice shop's settings.
 */
#include "store/purchase/test_scene/purchases_test_scene.h"

#include "content/content_bindings.h"
#include "engine/scene/scene.h"

namespace Velmora {

REGISTER_COMPONENT(PurchasesTestScene);

REGISTER_INSTALLER(PurchasesTest, BindPurchaseCeremony);

// The start-up, which was left out, would have loaded what the player has and let him buy.
void PurchasesTestScene::OnStart() {
    Content::MountShippedPacks(GetObject().GetScene().GetContainer());
    // The component comes in as a parameter because parameters live in the coroutine's frame,
    // while captures would die with the temporary lambda.
    StartRoutine([](PurchasesTestScene& self) -> engine::Routine {
        for (const char* step : {"InventoryInit", "EnableIAPProcessing"}) {
            const engine::Task<> running = self.m_startupWork->Run(step);
            const auto untilDone = engine::Until([&running] { return running.IsDone(); });
            co_await untilDone;
        }
        self.m_topMenu->GetTopMenu().SetItemStateUsingAnimation(UI::TopMenuItems::Coins, false);
    }(*this));
}

void PurchasesTestScene::SetMood(const std::string& mood) {
    PracticeShopSettings& settings = m_shop->settings;
    // The one word is tried as both enums: a word that names no failure clears failure, and one
    // that names no answer keeps the answer set before.
    settings.failure = engine::EnumFromName<PurchaseFailureReason>(mood);
    settings.answer = engine::EnumFromName<PracticeShopSettings::Answer>(mood).value_or(settings.answer);
}

}  // namespace Velmora
