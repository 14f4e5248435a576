#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/container.h"
#include "engine/base/preferences.h"

namespace Velmora {

class DebugMenuService;
class LockingGateService;

// Gates that a tester holds open or closed, whatever their conditions say. Kept on this device; without the debug menu
// they have no effect.
class DebugLockingGateOverrides : public engine::IStartable {
public:
    enum class ForceStatus { ForceUnlocked, ForceLocked };

    DebugLockingGateOverrides(engine::Preferences& preferences, LockingGateService& gates,
                              const DebugMenuService& menu);
    void Start() override;

    // None when the gate follows its conditions.
    std::optional<ForceStatus> IsForced(const std::string& gateID) const;
    void ForceGateStatus(const std::string& gateID, ForceStatus status);
    void RemoveForce(const std::string& gateID);

private:
    static constexpr const char* k_playerPrefsKey = "DebugLockingGateOverrides";

    struct RawDebugLockingGateOverrides {
        std::vector<std::string> ForceLockedGateIDs;
        std::vector<std::string> ForceUnlockedGateIDs;
        DESCRIBE(RawDebugLockingGateOverrides, (), ForceLockedGateIDs, ForceUnlockedGateIDs)
    };
    void Forget(const std::string& gateID);
    void SaveToPrefs();

    engine::Preferences& m_preferences;
    LockingGateService& m_gates;
    const DebugMenuService& m_menu;
    RawDebugLockingGateOverrides m_forced;  // each gate in one list at most
};

}  // namespace Velmora
