#pragma once

#include <string>
#include <vector>

#include "economy/settings/purchasable_models.h"
#include "engine/base/event.h"
#include "world/choices/world_builder_pending_choices_ui_controller.h"

namespace Velmora {

class IWorldBuilderScene;
class UnlockableService;
class WorldBuilderChoiceDataProvider;
class WorldBuilderPendingChoicesProvider;

// Brings the store's bundles into the world: what a bundle unlocks can be seen there before the player buys it, and
// finds its place there afterwards. Both wait until the store has closed.
//
// What was bought is queued together with the purchase, wherever that was: if nobody shows it at once, it waits for the
// player's next visit at home.
class PreviewAndApplyWorldBuilderChoicesFromStoreController : public engine::Tracked {
public:
    PreviewAndApplyWorldBuilderChoicesFromStoreController(WorldBuilderPendingChoicesProvider& pendingChoices,
                                                          const WorldBuilderChoiceDataProvider& choices,
                                                          const UnlockableService& unlockables)
        : m_pendingChoices(pendingChoices), m_choices(choices), m_unlockables(unlockables) {}

    // With true when things are put in place, with false when they are only shown.
    engine::Event<bool> OnPreviewOrApplyBegan;
    engine::Event<bool> OnPreviewOrApplyEnded;

    using Items = std::vector<ItemInformation>;

    std::vector<std::string> GetUnlockablesFromBundle(const Items& bundle) const;
    WorldBuilderPendingChoicesUIController::Preview PreviewOf(const Items& bundle, const std::string& captionKey) const;
    // The store opens again behind it.
    void PreviewWBChoicesFromStoreFront(WorldBuilderPendingChoicesUIController& ceremonies, IWorldBuilderScene& scene,
                                        const Items& bundle, const std::string& captionKey);
    // Shows what waits when the store has closed.
    void ApplyWBChoicesFromWBStoreFront(WorldBuilderPendingChoicesUIController& ceremonies, IWorldBuilderScene& scene);
    void ApplyWBChoicesFromNonWBStoreFront(const Items& bundle);

private:
    void WaitForStoreToClose(WorldBuilderPendingChoicesUIController& ceremonies, IWorldBuilderScene& scene);
    engine::Routine ShowInWorld(WorldBuilderPendingChoicesUIController& ceremonies, IWorldBuilderScene& scene);

    WorldBuilderPendingChoicesProvider& m_pendingChoices;
    const WorldBuilderChoiceDataProvider& m_choices;
    const UnlockableService& m_unlockables;

    // What was pressed in the store that is open.
    bool m_hasBought = false;
    std::optional<WorldBuilderPendingChoicesUIController::Preview> m_preview;
};

}  // namespace Velmora
