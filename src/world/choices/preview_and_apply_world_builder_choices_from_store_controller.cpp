/*
 * Carries bundles from the store into the world. A preview is remembered and a purchase is
 * flagged, and both wait for a single handler that runs when the store closes. It starts a routine
 * that takes this state, shows what was bought, then the preview, and opens the store again after
 * a preview. Bundles bought elsewhere are only put in the queue of pending choices.
 */
#include "world/choices/preview_and_apply_world_builder_choices_from_store_controller.h"

#include "economy/unlockables/unlockable_service.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_pending_choices_provider.h"
#include "world/scene/world_builder_scene.h"

namespace Velmora {

std::vector<std::string> PreviewAndApplyWorldBuilderChoicesFromStoreController::GetUnlockablesFromBundle(
    const Items& bundle) const {
    std::vector<std::string> unlockables;
    for (const ItemInformation& item : bundle) {
        if (m_unlockables.IsValidUnlockable(item.ItemID)) unlockables.push_back(item.ItemID);
    }
    return unlockables;
}

WorldBuilderPendingChoicesUIController::Preview PreviewAndApplyWorldBuilderChoicesFromStoreController::PreviewOf(
    const Items& bundle, const std::string& captionKey) const {
    // Locks are overridden because the looks are shown before the bundle that unlocks them has
    // been bought.
    WorldBuilderPendingChoicesUIController::Preview preview{.messageKey = captionKey, .overrideLocks = true};
    for (const std::string& unlockable : GetUnlockablesFromBundle(bundle)) {
        const auto items = m_choices.DetermineAllWorldItemsUnlockedByUnlockable(unlockable);
        preview.items.insert(preview.items.end(), items.begin(), items.end());
    }
    return preview;
}

void PreviewAndApplyWorldBuilderChoicesFromStoreController::PreviewWBChoicesFromStoreFront(
    WorldBuilderPendingChoicesUIController& ceremonies, IWorldBuilderScene& scene, const Items& bundle,
    const std::string& captionKey) {
    // A later preview in the same visit replaces this one, so only the last is shown.
    m_preview = PreviewOf(bundle, captionKey);
    WaitForStoreToClose(ceremonies, scene);
    OnPreviewOrApplyBegan(false);
}

void PreviewAndApplyWorldBuilderChoicesFromStoreController::ApplyWBChoicesFromWBStoreFront(
    WorldBuilderPendingChoicesUIController& ceremonies, IWorldBuilderScene& scene) {
    // A flag is enough, because the routine works through the whole queue, however many purchases
    // filled it.
    m_hasBought = true;
    WaitForStoreToClose(ceremonies, scene);
    OnPreviewOrApplyBegan(true);
}

void PreviewAndApplyWorldBuilderChoicesFromStoreController::WaitForStoreToClose(
    WorldBuilderPendingChoicesUIController& ceremonies, IWorldBuilderScene& scene) {
    // Once for a visit, however much was bought in it.
    scene.UnSubscribeActionToShopClose(this);
    // The handler keeps references to both objects, so they must still exist when the store
    // closes.
    scene.SubscribeActionToShopClose(this, [this, &ceremonies, &scene] {
        scene.UnSubscribeActionToShopClose(this);
        engine::RoutineRunner::Start(ShowInWorld(ceremonies, scene), &ceremonies);
    });
}

// What was bought comes first, since a preview leads back into the store.
engine::Routine PreviewAndApplyWorldBuilderChoicesFromStoreController::ShowInWorld(
    WorldBuilderPendingChoicesUIController& ceremonies, IWorldBuilderScene& scene) {
    // Preview and flag are taken out before the first wait, so what a new store visit sets during
    // the ceremonies is neither overwritten nor shown twice.
    const auto preview = std::exchange(m_preview, std::nullopt);
    if (std::exchange(m_hasBought, false)) {
        co_await ceremonies.ProcessAllQueuedWorldBuilderItems();
        OnPreviewOrApplyEnded(true);
    }
    if (!preview) co_return;
    co_await ceremonies.ShowPreviewOfWorldBuilderItems(*preview);
    // Listeners hear that the preview is over before the store opens again.
    OnPreviewOrApplyEnded(false);
    scene.ActivateShop(false);
}

void PreviewAndApplyWorldBuilderChoicesFromStoreController::ApplyWBChoicesFromNonWBStoreFront(const Items& bundle) {
    const std::vector<std::string> unlockables = GetUnlockablesFromBundle(bundle);
    // A bundle that unlocks nothing leaves the queue untouched.
    if (unlockables.empty()) return;
    auto items = m_choices.RetrieveWorldBuilderChoicesFromUnlockables(unlockables);
    m_pendingChoices.QueueSetToBeApplied(std::move(items.available), std::move(items.unavailable));
}

}  // namespace Velmora
