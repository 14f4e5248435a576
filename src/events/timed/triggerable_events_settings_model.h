#pragma once

#include <string>
#include <vector>

#include "core/persistence/json/value_converters.h"
#include "core/persistence/settings/game_settings_data_model.h"
#include "engine/base/ordered_map.h"
#include "progression/raw_prerequisite.h"

namespace Velmora {

// The kinds of things that are on for a while. Data and notices name them, and a number stands for its place here.
enum class TriggerableType {
    SpecialOffer,
    Vault,
    DailyReward,
    LeagueOfMastery,
    TokenAndShopEvent,
    SeasonPass,
    Count  // none of them
};
DESCRIBE_ENUM(TriggerableType, SpecialOffer, Vault, DailyReward, LeagueOfMastery, TokenAndShopEvent, SeasonPass, Count)

// One of several forms in which an item may start, such as a dearer offer for those who buy often.
struct IndividualTriggerableEventInstanceValiditySettingsModel {
    // In place of the item's own.
    Nullable<TimeSpan> Duration;
    Nullable<TimeSpan> Cooldown;
    std::string InstanceID;
    bool KillswitchActive = false;
    std::vector<RawPrerequisite> TriggeringPrerequisites;
    std::vector<RawPrerequisite> ExpiryPrerequisites;

    DESCRIBE(IndividualTriggerableEventInstanceValiditySettingsModel, (), Duration, Cooldown, InstanceID,
             KillswitchActive, TriggeringPrerequisites, ExpiryPrerequisites)
};

// When an item may start, what ends it, and how long it rests afterwards.
struct SingleTriggerableEventValiditySettingsModel {
    std::vector<RawPrerequisite> GlobalPrerequisites;
    std::vector<RawPrerequisite> ExpiryPrerequisites;  // none: they never end it
    // The first that may start does. Without any, there is only one form.
    std::vector<IndividualTriggerableEventInstanceValiditySettingsModel> TriggerableInstances;
    int Priority = 0;  // smaller numbers come first
    bool OneTimeEvent = false;
    Nullable<TimeSpan> Duration;  // none: time doesn't end it
    Nullable<TimeSpan> Cooldown;

    const IndividualTriggerableEventInstanceValiditySettingsModel* FindInstance(const std::string& instanceID) const {
        const auto found = std::ranges::find(TriggerableInstances, instanceID,
                                             &IndividualTriggerableEventInstanceValiditySettingsModel::InstanceID);
        return found == TriggerableInstances.end() ? nullptr : &*found;
    }

    DESCRIBE(SingleTriggerableEventValiditySettingsModel, (), GlobalPrerequisites, ExpiryPrerequisites,
             TriggerableInstances, Priority, OneTimeEvent, Duration, Cooldown)
};

struct SingleTriggerableEventSettingsModel {
    std::string TriggerIdentifier;
    std::string TriggerableIdentifier;  // the offer, vault or event that this item is about
    std::string TriggerableType;        // a text, so that a kind from a later version doesn't spoil the others
    bool KillswitchActive = false;
    SingleTriggerableEventValiditySettingsModel ValidityData;

    DESCRIBE(SingleTriggerableEventSettingsModel, (), TriggerIdentifier, TriggerableIdentifier, TriggerableType,
             KillswitchActive, ValidityData)
};

// Everything that is on for a while, by its key.
struct TriggerableEventsSettingsModel : SettingsModel<TriggerableEventsSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.triggerable-events-settings-model.v6";

    engine::OrderedMap<std::string, SingleTriggerableEventSettingsModel> TriggerableEventData;

    DESCRIBE(TriggerableEventsSettingsModel, (GameSettingsDataModel), TriggerableEventData)
};

}  // namespace Velmora
