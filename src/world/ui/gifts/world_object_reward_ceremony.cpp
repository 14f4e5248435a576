/*
 * Puts rewards that are looks for the world into their places, either silently or with a camera
 * flight. Both ways parse the item into a choice and search the libraries for the node group that
 * offers it. Save records all choices at once, while PerformCeremonies shows them one by one and
 * saves after each placement. Rewards that aren't looks, or that no group offers, are skipped.
 */
#include "world/ui/gifts/world_object_reward_ceremony.h"

#include "core/popups/held_overlay.h"
#include "economy/unlockables/world_builder_unlockable_utils.h"
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_changes.h"
#include "world/model/world_builder_library_provider.h"
#include "world/scene/camera_moves.h"
#include "world/scene/impatience.h"

namespace Velmora {

namespace {
constexpr float k_timeToLook = 1;  // seconds
}

std::string WorldObjectRewardCeremony::TryGetWorldObjectIdentifiers(const std::string& choiceID) const {
    for (const NodeGroupLibraryEntry& group : m_worldBuilderLibraryProvider.NodeGroupLibrary.entries) {
        const auto* set = m_worldBuilderLibraryProvider.ChoiceSetLibrary.entries.TryGet(group.ChoiceSetID);
        // The search ends at the first group in library order, even if a later one offers the same
        // choice.
        if (set && set->Choices.TryGet(choiceID)) return group.NodeGroupID;
    }
    return {};
}

void WorldObjectRewardCeremony::Save(const std::vector<ItemInformation>& rewards) {
    for (const ItemInformation& reward : rewards) {
        const auto look = WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(reward.ItemID);
        const std::string nodeGroupID = look ? TryGetWorldObjectIdentifiers(look->choice) : std::string();
        if (!nodeGroupID.empty()) m_changes.SaveChoice(nodeGroupID, look->choice);
    }
    // One write after the loop covers all choices recorded in it.
    m_changes.SaveWorldDeltasDataStore();
}

CameraPosition WorldObjectRewardCeremony::ViewOf(const std::string& nodeGroupID) const {
    // A view from the library goes first. The fallback is an argument of value_or, so it is
    // computed even when it isn't used.
    return m_worldBuilderLibraryProvider.ChoiceSelectionInformationLibrary.TryGetViewOf(nodeGroupID)
        .value_or(CameraPositionOf(m_worldBuilderController, {nodeGroupID}));
}

// The choice is taken by value, so it lives in the routine across its waits.
engine::Routine WorldObjectRewardCeremony::PerformCeremony(std::string choiceID) {
    const std::string nodeGroupID = TryGetWorldObjectIdentifiers(choiceID);
    if (nodeGroupID.empty()) co_return;
    const HeldOverlay light(*m_popupManager, OverlayLook::Light);
    const CameraPosition view = ViewOf(nodeGroupID);
    // One object serves both the flight and the pause at the end.
    const Impatience impatience(*m_inputService);
    co_await FlyTo(m_worldBuilderController.CameraController(), view.DesiredCameraLocation, view.DesiredCameraZoom, -1,
                   impatience);
    // The routine goes on when done is called. Capturing by reference works because the locals
    // stay alive in the suspended routine.
    co_await engine::UntilDone([&](auto done) {
        m_changes.UpdateAndSaveWorldViewWithChoice(nodeGroupID, choiceID, done, true, false);
        // Who leaves now finds it in its place.
        m_changes.SaveWorldDeltasDataStore();
    });
    co_await impatience.Wait(k_timeToLook);
}

engine::Routine WorldObjectRewardCeremony::PerformCeremonies(std::vector<ItemInformation> rewards) {
    for (const ItemInformation& reward : rewards) {
        const auto look = WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(reward.ItemID);
        // Waiting here keeps the flights apart: the next begins only when this one has ended.
        if (look) co_await PerformCeremony(look->choice);
    }
}

}  // namespace Velmora
