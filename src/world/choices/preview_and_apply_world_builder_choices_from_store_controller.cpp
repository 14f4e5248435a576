#include "world/choices/preview_and_apply_world_builder_choices_from_store_controller.h"

#include "economy/unlockables/unlockable_service.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_pending_choices_provider.h"
#include "world/choices/world_builder_pending_choices_ui_controller.h"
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
    scene.SubscribeActionToShopClose(this, [this, &ceremonies, &scene, preview = std::move(preview)] {
        scene.UnSubscribeActionToShopClose(this);
        const auto onComplete = [this, &scene] {
            OnPreviewOrApplyEnded(false);
            scene.ActivateShop(false);
        };
        engine::RoutineRunner::Start(ceremonies.ShowPreviewOfWorldBuilderItems(preview, onComplete), &ceremonies);
    });
    OnPreviewOrApplyBegan(false);
}

void PreviewAndApplyWorldBuilderChoicesFromStoreController::ApplyWBChoicesFromWBStoreFront(
    WorldBuilderPendingChoicesUIController& ceremonies, IWorldBuilderScene& scene,
    const PurchasableBundleModel& bundle) {
    ApplyWBChoicesFromNonWBStoreFront(bundle);
    scene.SubscribeActionToShopClose(this, [this, &ceremonies, &scene] {
        scene.UnSubscribeActionToShopClose(this);
        const auto onComplete = [this] { OnPreviewOrApplyEnded(true); };
        engine::RoutineRunner::Start(ceremonies.ProcessAllQueuedWorldBuilderItems(onComplete), &ceremonies);
    });
    OnPreviewOrApplyBegan(true);
}

void PreviewAndApplyWorldBuilderChoicesFromStoreController::ApplyWBChoicesFromNonWBStoreFront(
    const PurchasableBundleModel& bundle) {
    auto items = m_choices.RetrieveWorldBuilderChoicesFromUnlockables(GetUnlockablesFromBundle(bundle));
    m_pendingChoices.QueueSetToBeApplied(std::move(items.available), std::move(items.unavailable));
}

}  // namespace Velmora
