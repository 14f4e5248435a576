/*
 * Corrects a player's progress in memory from a list of settings, each of which can give places a
 * new resource or take their saved entry away. The ids of applied settings are kept in the
 * progress itself, which is what stops a second run from repeating them. Settings are handled in
 * the order of the list, so a later one wins over an earlier one for the same place.
 */
#include "world/model/world_builder_data_override_controller.h"

#include "world/choices/world_builder_choice_data_provider.h"
#include "world/model/world_content.h"

namespace Velmora {

void WorldBuilderDataOverrideController::ApplyOverrideWorldBuilderData(WorldBuilderProgressModel& progress) {
    const auto settings = m_remoteSettings.TryGetDataModelCopy<WorldBuilderDataOverrideSettingsModel>();
    if (!settings || settings->KillSwitchEngaged) return;
    if (!m_nodeResourceOverrideSettings) {
        using Settings = std::vector<NodeResourceOverrideSetting>;
        // Read on first use and then kept. A file that can't be loaded counts as an empty list and
        // isn't asked for again.
        m_nodeResourceOverrideSettings = m_content.LoadRecord<Settings>(k_configVirtualFilename).value_or(Settings{});
    }
    for (const NodeResourceOverrideSetting& setting : *m_nodeResourceOverrideSettings) {
        if (setting.CompatibleSaveDataVersionNumber != progress.DataVersionNumber) continue;
        // The version is checked before this line enters the id, so a setting skipped for its
        // version isn't marked as applied. The insertion fails for an id that is already there.
        if (!progress.DataOverrideIDApplied.insert(setting.OverrideID).second) continue;
        ApplyOverrideToSave(setting, progress);
        // Resets come after the overrides, so a place named in both ends up without an entry.
        for (const std::string& nodeID : setting.NodeResourceResets) progress.CurrentSelected.erase(nodeID);
    }
}

void WorldBuilderDataOverrideController::ApplyOverrideToSave(const NodeResourceOverrideSetting& setting,
                                                             WorldBuilderProgressModel& progress) const {
    for (const auto& [nodeID, resourceID] : setting.NodeResourceOverrides) {
        if (!resourceID.empty()) {
            progress.CurrentSelected[nodeID] = {resourceID, setting.OverrideID, setting.OverrideID};
        } else if (auto first = TryPurchaseAllAndApplyFirstChoiceForNode(progress, nodeID)) {
            progress.CurrentSelected[nodeID] = std::move(*first);
        }
    }
}

std::optional<ResourceDeltaEntry> WorldBuilderDataOverrideController::TryPurchaseAllAndApplyFirstChoiceForNode(
    WorldBuilderProgressModel& progress, const std::string& nodeID) const {
    const std::vector<ChoiceSetChoice> choices = m_choices.GetChoiceSetChoices(nodeID);
    if (choices.empty()) return std::nullopt;
    const std::string& first = choices.front().ChoiceID;
    const auto resourceID = m_choices.GetResourceIDForChoice(nodeID, first, true);
    // Leaves before anything is bought, so a place whose first choice has no resource keeps its
    // purchases and its entry as they were.
    if (!resourceID) return std::nullopt;

    auto& purchased = progress.PurchasedChoices[nodeID];
    for (const ChoiceSetChoice& choice : choices) {
        if (m_choices.AreAllChoiceVisibilityPrerequisitesMet(choice.ChoiceID) &&
            m_choices.AreAllChoiceUnlockPrerequisitesMet(choice.ChoiceID)) {
            purchased.insert(choice.ChoiceID);
        }
    }
    return ResourceDeltaEntry{*resourceID, nodeID, first};
}

}  // namespace Velmora
