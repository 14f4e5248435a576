/*
 * Looks up what the settings and the player's save say about an item, searching by key on each
 * call. The settings are held as one copy that an update replaces whole, so a pointer into them
 * must not be kept beyond the next update.
 */
#include "events/timed/triggerable_events_data_manager.h"

#include <algorithm>

#include "core/utils/log_utils.h"

namespace Velmora {

TriggerableEventsDataManager::TriggerableEventsDataManager(GameDataModelProvider& dataModels,
                                                           GlobalRemoteSettingsProvider& settings)
    : m_dataModels(dataModels), m_settings(settings) {
    settings.OnRemoteSettingsUpdated.Add(this, &TriggerableEventsDataManager::ReadSettings);
    ReadSettings();
}

void TriggerableEventsDataManager::ReadSettings() {
    // When the provider has no model, the former copy stays.
    if (const auto settings = m_settings.GetDataModelCopy<TriggerableEventsSettingsModel>()) m_remoteData = *settings;
}

const SingleTriggerableEventValiditySettingsModel* TriggerableEventsDataManager::GetValidationData(
    const std::string& key) const {
    const SingleTriggerableEventSettingsModel* item = Find(key);
    return item ? &item->ValidityData : nullptr;
}

const RawPrerequisite* TriggerableEventsDataManager::TryGetGlobalPrerequisiteWithType(const std::string& key,
                                                                                      PrerequisiteType type) const {
    const auto* validity = GetValidationData(key);
    if (!validity) return nullptr;
    const auto& all = validity->GlobalPrerequisites;
    // The settings hold the type as text, so names are compared, and the first match wins.
    const auto found = std::ranges::find(all, NameOf(type), &RawPrerequisite::type);
    return found == all.end() ? nullptr : &*found;
}

bool TriggerableEventsDataManager::IsKillswitchActive(const std::string& key, const std::string& instanceID) const {
    const SingleTriggerableEventSettingsModel* item = Find(key);
    if (!item) {
        LogUtils::WarningLog("[Triggerables] " + key +
                             ": there is save data for this triggerable, but no remote data. Remote data for "
                             "triggerables should be perpetual");
        return true;
    }
    // Either switch is enough: with the item's off and that of form "B" on, "B" gives true, but an
    // empty ID gives false. An ID that the settings lack leaves the decision to the item's switch.
    const auto* instance = item->ValidityData.FindInstance(instanceID);
    return item->KillswitchActive || (!instanceID.empty() && instance && instance->KillswitchActive);
}

// The pointer leads into the save data itself, so a write through it changes the player's
// progress.
TriggerableEventProgressInfo* TriggerableEventsDataManager::TryGetSavedState(const std::string& key) const {
    auto& saved = SaveData().ProgressInfos;
    const auto found = std::ranges::find(saved, key, &TriggerableEventProgressInfo::Identifier);
    return found == saved.end() ? nullptr : &*found;
}

}  // namespace Velmora
