#include "debug/diagnostics/debug_locking_gate_overrides.h"
#include "debug/framework/debug_menu_items.h"
#include "economy/unlockables/unlockable_service.h"
#include "progression/locking_gate_service.h"
#include "services/consent/gdpr_service.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

namespace {

class LanguagePage : public DebugPage {
public:
    void Populate(DebugMenuItems& items) override {
        items.BeginGrid();
        for (const auto& [name, code] : LocalisationUtils::GetLanguagesToCodes()) {
            items.AddToggle(
                name, [code = code] { return LocalisationUtils::GetCurrentLocaleCode() == code; },
                [code = code](bool) { LocalisationUtils::ChangeLanguage(code); });
        }
    }
};
REGISTER_DEBUG_PAGE(LanguagePage);

// What the player has agreed to.
class ConsentPage : public DebugPage {
public:
    explicit ConsentPage(GdprService& consents) : m_consents(consents) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginGrid();
        for (const char* category : ConsentCategory::ALL) {
            items.AddToggle(
                category, [this, category] { return m_consents.GetConsent(category) == ConsentType::Given; },
                [this, category](bool isGiven) {
                    m_consents.SetConsent(category, isGiven ? ConsentType::Given : ConsentType::Denied);
                });
        }
    }

private:
    GdprService& m_consents;
};
REGISTER_DEBUG_PAGE(ConsentPage);

// Things that a player has once and for all.
class UnlockablesPage : public DebugPage {
public:
    UnlockablesPage(UnlockableService& unlockables, const UnlockableAchievabilityService& achievability)
        : m_unlockables(unlockables), m_achievability(achievability) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        items.AddInput("Id", [this](const std::string& id) { m_typed = id; });
        // The library admits many that nobody has made yet.
        items.AddButton("Give it", [this, &items] {
            m_unlockables.AwardUnlockable(m_typed);
            items.Rebuild();
        });
        items.AddFilter("Name");
        items.BeginGrid();
        for (const UnlockableLibrary& library :
             {m_unlockables.GetOwnedUnlockables(), m_unlockables.GetNonOwnedUnlockables(false)}) {
            for (const auto& unlockable : library) AddThing(items, unlockable->ID);
        }
    }

private:
    void AddThing(DebugMenuItems& items, const std::string& id) {
        const bool isAchievable = m_achievability.IsAchievable(id);
        items.AddToggle(
            isAchievable ? id + " (can be had now)" : id,
            [this, id] { return m_unlockables.IsExactUnlockableOwned(id); },
            [this, id](bool isOwned) {
                if (isOwned) m_unlockables.AwardUnlockable(id);
                else m_unlockables.RemoveUnlockable(id);
            });
    }

    UnlockableService& m_unlockables;
    const UnlockableAchievabilityService& m_achievability;
    std::string m_typed;
};
REGISTER_DEBUG_PAGE(UnlockablesPage);

// What holds back chapters and levels that are in the game already.
class LockingGatesPage : public DebugPage {
public:
    LockingGatesPage(const GlobalRemoteSettingsProvider& settings, const LockingGateService& gates,
                     DebugLockingGateOverrides& overrides)
        : m_settings(settings), m_gates(gates), m_overrides(overrides) {}

    void Populate(DebugMenuItems& items) override {
        const auto settings = m_settings.GetDataModelCopy<LockingGateSettingsModel>();
        if (!settings) return;
        std::vector<std::string> all;
        for (const auto& [gateID, gate] : settings->LockingGates) all.push_back(gateID);
        AddGates(
            items, [] { return std::string("All gates"); }, all);
        for (const auto& [gateID, gate] : settings->LockingGates) {
            const std::string date = UnlockDateOf(gate);
            AddGates(items,
                     [this, gateID = gateID, date] {
                         return fmt::format("{}: {}{}", gateID, m_gates.IsLocked(gateID) ? "LOCKED" : "UNLOCKED", date);
                     },
                     {gateID});
        }
    }

private:
    using Status = DebugLockingGateOverrides::ForceStatus;

    void AddGates(DebugMenuItems& items, DebugMenuItems::Text text, const std::vector<std::string>& gates) {
        items.BeginRow();
        items.AddText(std::move(text));
        items.AddButton("By conditions", [this, gates] {
            for (const std::string& gate : gates) m_overrides.RemoveForce(gate);
        });
        items.AddButton("Lock", [this, gates] { Force(gates, Status::ForceLocked); });
        items.AddButton("Unlock", [this, gates] { Force(gates, Status::ForceUnlocked); });
    }

    void Force(const std::vector<std::string>& gates, Status status) {
        for (const std::string& gate : gates) m_overrides.ForceGateStatus(gate, status);
    }

    static std::string UnlockDateOf(const LockingGateSettingsModel::LockingGateEvaluator& gate) {
        for (const TypedPrerequisite& condition : gate.Prerequisites) {
            if (condition.type == NameOf(PrerequisiteType::DateIsBefore) && condition.data.contains("Date"))
                return ", until " + condition.data["Date"].get<std::string>();
        }
        return {};
    }

    const GlobalRemoteSettingsProvider& m_settings;
    const LockingGateService& m_gates;
    DebugLockingGateOverrides& m_overrides;
};
REGISTER_DEBUG_PAGE(LockingGatesPage);

}  // namespace

}  // namespace Velmora
