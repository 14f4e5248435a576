#include "world/choices/preview_and_apply_world_builder_choices_from_store_controller.h"

#include "economy/unlockables/unlockable_service.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_pending_choices_provider.h"
#include "world/scene/world_builder_scene.h"

namespace Velmora {

std::vector<std::string> PreviewAndApplyWorldBuilderChoicesFromStoreController::GetUnlockablesFromBundle(
    const PurchasableBundleModel& bundle) const {
    std::vector<std::string> unlockables;
    for (const PurchasePair& item : bundle.Content) {
        if (m_unlockables.IsValidUnlockable(item.ID)) unlockables.push_back(item.ID);
    }
    return unlockables;
}

void PreviewAndApplyWorldBuilderChoicesFromStoreController::PreviewWBChoicesFromStoreFront(
    WorldBuilderPendingChoicesUIController& ceremonies, IWorldBuilderScene& scene, const PurchasableBundleModel& bundle,
    const std::string& captionKey) {
    WorldBuilderPendingChoicesUIController::Preview preview{.messageKey = captionKey, .overrideLocks = true};
    for (const std::string& unlockable : GetUnlockablesFromBundle(bundle)) {
        const auto items = m_choices.DetermineAllWorldItemsUnlockedByUnlockable(unlockable);
        preview.items.insert(preview.items.end(), items.begin(), items.end());
    }
    m_preview = std::move(preview);
    WaitForStoreToClose(ceremonies, scene);
    OnPreviewOrApplyBegan(false);
}

void PreviewAndApplyWorldBuilderChoicesFromStoreController::ApplyWBChoicesFromWBStoreFront(
    WorldBuilderPendingChoicesUIController& ceremonies, IWorldBuilderScene& scene,
    const PurchasableBundleModel& bundle) {
    ApplyWBChoicesFromNonWBStoreFront(bundle);
    m_hasBought = true;
    WaitForStoreToClose(ceremonies, scene);
    OnPreviewOrApplyBegan(true);
}

void PreviewAndApplyWorldBuilderChoicesFromStoreController::WaitForStoreToClose(
    WorldBuilderPendingChoicesUIController& ceremonies, IWorldBuilderScene& scene) {
    // Once for a visit, however much was bought in it.
    scene.UnSubscribeActionToShopClose(this);
    scene.SubscribeActionToShopClose(this, [this, &ceremonies, &scene] {
        scene.UnSubscribeActionToShopClose(this);
        engine::RoutineRunner::Start(ShowInWorld(ceremonies, scene), &ceremonies);
    });
}

// What was bought comes first, since a preview leads back into the store.
engine::Routine PreviewAndApplyWorldBuilderChoicesFromStoreController::ShowInWorld(
    WorldBuilderPendingChoicesUIController& ceremonies, IWorldBuilderScene& scene) {
    const auto preview = std::exchange(m_preview, std::nullopt);
    if (std::exchange(m_hasBought, false)) {
        co_await ceremonies.ProcessAllQueuedWorldBuilderItems();
        OnPreviewOrApplyEnded(true);
    }
    if (!preview) co_return;
    co_await ceremonies.ShowPreviewOfWorldBuilderItems(*preview);
    OnPreviewOrApplyEnded(false);
    scene.ActivateShop(false);
}

void PreviewAndApplyWorldBuilderChoicesFromStoreController::ApplyWBChoicesFromNonWBStoreFront(
    const PurchasableBundleModel& bundle) {
    auto items = m_choices.RetrieveWorldBuilderChoicesFromUnlockables(GetUnlockablesFromBundle(bundle));
    m_pendingChoices.QueueSetToBeApplied(std::move(items.available), std::move(items.unavailable));
}

}  // namespace Velmora
