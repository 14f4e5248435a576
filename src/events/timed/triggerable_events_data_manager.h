#pragma once

#include <string>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "events/event_progress_models.h"
#include "events/timed/triggerable_events_settings_model.h"

namespace Velmora {

// What is known of the items that are on for a while: the rules in the settings, and how far the player has got with
// each. The rules may change with every update of the settings, so nobody keeps them.
class TriggerableEventsDataManager : public engine::Tracked {
public:
    TriggerableEventsDataManager(GameDataModelProvider& dataModels, GlobalRemoteSettingsProvider& settings);

    const TriggerableEventsSettingsModel& TriggeringRemoteData() const { return m_remoteData; }
    // None for a key that the settings don't have.
    const SingleTriggerableEventSettingsModel* Find(const std::string& key) const {
        return m_remoteData.TriggerableEventData.Find(key);
    }
    const SingleTriggerableEventValiditySettingsModel* GetValidationData(const std::string& key) const;
    // Of that type among the conditions without which the item can't be on.
    const RawPrerequisite* TryGetGlobalPrerequisiteWithType(const std::string& key, PrerequisiteType type) const;
    // What was started and has left the settings counts as switched off, and the log tells: progress needs its rules.
    bool IsKillswitchActive(const std::string& key, const std::string& instanceID = {}) const;

    TriggerableEventUserData& SaveData() const {
        return m_dataModels.GetOrRegisterForCurrentPlayer<TriggerableEventUserData>();
    }
    // None when the item has never started.
    TriggerableEventProgressInfo* TryGetSavedState(const std::string& key) const;

private:
    void ReadSettings();

    GameDataModelProvider& m_dataModels;
    GlobalRemoteSettingsProvider& m_settings;
    TriggerableEventsSettingsModel m_remoteData;
};

}  // namespace Velmora
