/*
 * Keeps lists of gates forced locked or unlocked, stores them as JSON in the preferences, and
 * answers the gate service from them. Start loads the lists and hooks IsForcedLocked up; later
 * changes go through Forget and are saved at once.
 */
#include "debug/diagnostics/debug_locking_gate_overrides.h"

#include <algorithm>

#include "debug/framework/debug_menu_service.h"
#include "progression/locking_gate_service.h"

namespace Velmora {

namespace {

bool Holds(const std::vector<std::string>& gates, const std::string& gateID) {
    return std::ranges::find(gates, gateID) != gates.end();
}

}  // namespace

DebugLockingGateOverrides::DebugLockingGateOverrides(engine::Preferences& preferences, LockingGateService& gates,
                                                     const DebugMenuService& menu)
    : m_preferences(preferences), m_gates(gates), m_menu(menu) {}

void DebugLockingGateOverrides::Start() {
    const std::string stored = m_preferences.GetText(k_playerPrefsKey);
    try {
        // If the stored text can't be read, the assignment never happens, so the lists stay as
        // they were and startup goes on with a warning.
        if (!stored.empty())
            m_forced = engine::FromJson<RawDebugLockingGateOverrides>(engine::ParseJson(stored, k_playerPrefsKey));
    } catch (const engine::DataError& error) { engine::Log::Warning("{}", error.what()); }
    // Captures this, so the object must live as long as the gate service may call it.
    m_gates.IsForcedLocked = [this](const std::string& gateID) -> std::optional<bool> {
        // Asked on each call: without the menu, stored overrides have no effect, though they stay
        // stored.
        const auto status = m_menu.IsThere() ? IsForced(gateID) : std::nullopt;
        if (!status) return std::nullopt;
        return *status == ForceStatus::ForceLocked;
    };
}

std::optional<DebugLockingGateOverrides::ForceStatus> DebugLockingGateOverrides::IsForced(
    const std::string& gateID) const {
    // Stored text could name a gate in both lists; locked then wins.
    if (Holds(m_forced.ForceLockedGateIDs, gateID)) return ForceStatus::ForceLocked;
    if (Holds(m_forced.ForceUnlockedGateIDs, gateID)) return ForceStatus::ForceUnlocked;
    return std::nullopt;
}

void DebugLockingGateOverrides::Forget(const std::string& gateID) {
    std::erase(m_forced.ForceLockedGateIDs, gateID);
    std::erase(m_forced.ForceUnlockedGateIDs, gateID);
}

void DebugLockingGateOverrides::ForceGateStatus(const std::string& gateID, ForceStatus status) {
    // Taking the gate out of both lists first keeps it in one of them at most, and once.
    Forget(gateID);
    (status == ForceStatus::ForceLocked ? m_forced.ForceLockedGateIDs : m_forced.ForceUnlockedGateIDs)
        .push_back(gateID);
    SaveToPrefs();
}

void DebugLockingGateOverrides::RemoveForce(const std::string& gateID) {
    Forget(gateID);
    SaveToPrefs();
}

void DebugLockingGateOverrides::SaveToPrefs() {
    m_preferences.SetText(k_playerPrefsKey, engine::FormatJson(engine::ToJson(m_forced)));
    m_preferences.Save();
}

}  // namespace Velmora
