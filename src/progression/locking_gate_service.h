#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "progression/prerequisites_service.h"

namespace Velmora {

// Gates hold back chapters and levels that are in the game already, until a day or until the player has done something.
struct LockingGateSettingsModel : SettingsModel<LockingGateSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.locking-gate-settings-model.v1";

    // Whether one met condition locks the gate, or only all of them.
    enum class SatisfiedOperation { AnySatisfied, AllSatisfied };
    DESCRIBE_NESTED_ENUM(SatisfiedOperation, AnySatisfied, AllSatisfied)
    struct LockingGateEvaluator {
        std::vector<TypedPrerequisite> Prerequisites;
        SatisfiedOperation IsLockedIf = SatisfiedOperation::AnySatisfied;
        DESCRIBE(LockingGateEvaluator, (), Prerequisites, IsLockedIf)
    };
    engine::OrderedMap<std::string, LockingGateEvaluator> LockingGates;
    DESCRIBE(LockingGateSettingsModel, (GameSettingsDataModel), LockingGates)
};

// Tells whether a gate is locked now.
class LockingGateService {
public:
    LockingGateService(GlobalRemoteSettingsProvider& remoteSettings, KZRPrerequisitesService& prerequisites)
        : m_remoteSettings(remoteSettings), m_prerequisites(prerequisites) {}

    // Throws for a gate that the settings don't know. One without conditions is open.
    bool IsLocked(const std::string& gateID) const;
    // Testers hold some gates open or closed; none leaves a gate to its conditions.
    std::function<std::optional<bool>(const std::string& gateID)> IsForcedLocked;

private:
    GlobalRemoteSettingsProvider& m_remoteSettings;
    KZRPrerequisitesService& m_prerequisites;
};

}  // namespace Velmora
