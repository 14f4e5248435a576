/*
 * Gives testers four pages over running services: language, consent, unlockables and locking
 * gates. The pages keep almost no state of their own; their toggles and texts are callbacks that
 * ask the service again when they are called, and their buttons write straight back to it. What a
 * callback needs from a loop or a local is captured by value, because it runs after Populate has
 * returned. The set of rows, however, is fixed when Populate runs, so a new row needs a rebuild.
 */
#include "debug/diagnostics/debug_locking_gate_overrides.h"
#include "debug/framework/debug_menu_items.h"
#include "debug/pages/missing_conditions.h"
#include "economy/unlockables/unlockable_service.h"
#include "economy/unlockables/world_builder_unlockable_utils.h"
#include "events/season/season_pass_event_controller.h"
#include "progression/locking_gate_service.h"
#include "progression/parameter_provider.h"
#include "services/consent/gdpr_service.h"
#include "ui/text/localisation_utils.h"
#include "world/choices/world_builder_choice_prerequisite_provider.h"
#include "world/model/world_builder_library_provider.h"

namespace Velmora {

namespace {

// Works as a choice of one among many, although it is made of toggles: a toggle is on when its
// code is the current locale.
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
            // A toggle has two states, so whatever is not Given shows as off. Switching it off
            // writes Denied.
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

// What a player has once and for all: looks for the world, and the passes of the seasons.
class UnlockablesPage : public DebugPage {
public:
    UnlockablesPage(UnlockableService& unlockables, const UnlockableAchievabilityService& achievability,
                    const WorldBuilderLibraryProvider& world, const WorldBuilderChoicePrerequisiteProvider& looks,
                    const KZRPrerequisitesService& prerequisites, const SeasonPassEventController& seasons)
        : m_unlockables(unlockables),
          m_achievability(achievability),
          m_world(world),
          m_looks(looks),
          m_prerequisites(prerequisites),
          m_seasons(seasons) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        // The text is only remembered here; nothing is given until the button is pressed.
        items.AddInput("Id", [this](const std::string& id) { m_typed = id; });
        // The library admits many that nobody has made yet.
        items.AddButton("Give it", [this, &items] {
            m_unlockables.AwardUnlockable(m_typed);
            // The page lists what is owned, so it is built again to get a row for the new ID.
            items.Rebuild();
        });
        items.AddFilter("Name");
        // Owned things come first. The passes and looks further down are added only if they are
        // not owned, so that one thing does not get two rows.
        for (const auto& unlockable : m_unlockables.GetOwnedUnlockables()) AddThing(items, unlockable->ID, {});
        for (const SeasonPassEventData* season : m_seasons.GetEvents()) {
            const std::string pass = season->PremiumPassUnlockableID();
            if (!m_unlockables.IsOwned(pass)) AddThing(items, pass, {});
        }
        for (const ChoiceSetLibraryEntry& place : m_world.ChoiceSetLibrary.entries) {
            for (const ChoiceSetChoice& look : place.Choices) AddLook(items, place.ChoiceSetID, look.ChoiceID);
        }
    }

private:
    using Ids = WorldBuilderUnlockableUtils;

    // Gifts and shops may have it under the name of another collection.
    void AddLook(DebugMenuItems& items, const std::string& place, const std::string& look) {
        // The star stands in for the collection, so a look that is owned under any pack is left
        // out here; its row is already among the owned things, under the ID it was really given
        // by.
        if (m_unlockables.IsOwned(Ids::UnlockableKeyForCollectionPlotChoice("*", place, look))) return;
        const auto* collection = m_world.ChoiceCollectionLibrary.TryGetChoiceCollectionFromChoice(look);
        // A look that belongs to no collection still gets a row, with the pack name that an empty
        // collection ID yields.
        const std::string pack = ChoiceCollectionUtils::GetPackNameFromCollectionID(collection ? collection->ID : "");
        AddThing(items, Ids::UnlockableKeyForCollectionPlotChoice(pack, place, look), look);
    }

    // The look is passed along only for things from the world's library; owned things and passes
    // come with an empty one.
    void AddThing(DebugMenuItems& items, const std::string& id, const std::string& look) {
        items.BeginRow();
        // The toggle asks for this exact ID, because that is the one it gives and takes. A row
        // that is switched off stays on the page, so it can be switched on again.
        items.AddToggle(
            id, [this, id] { return m_unlockables.IsExactUnlockableOwned(id); },
            [this, id](bool isOwned) {
                if (isOwned) m_unlockables.AwardUnlockable(id);
                else m_unlockables.RemoveUnlockable(id);
            });
        items.AddText([this, id, look] {
            const std::string missing = Missing(id, look);
            return missing.empty() ? "can be had now" : "lacks " + missing;
        });
    }

    // By the library of such things, and for looks also by the world's data.
    std::string Missing(const std::string& id, const std::string& look) const {
        // Collects the types of all unmet conditions, each with a space behind it. With unmet
        // conditions A and B the row reads "lacks A B ", and an empty result means that nothing
        // stands in the way.
        std::string missing;
        // What was owned once has an entry of its own, besides the one for all of its kind.
        const bool hasEntry = m_unlockables.TryGetExactUnlockable(id) != nullptr;
        if (const auto conditions = m_achievability.GetUnlockPrerequisites(id, !hasEntry)) {
            for (const PrerequisitePointer& condition : *conditions) {
                if (!condition->IsMet(m_prerequisites.EvaluationService()))
                    missing += condition->PrerequisiteType() + " ";
            }
        }
        // The second source is the look's own container. Without one, the answer of the library
        // stands alone.
        const auto* locks = m_looks.GetPrerequisiteContainerAndSourceForID(look).container;
        if (!locks) return missing;
        ParameterProvider parameters;
        // The conditions of a look are evaluated for one particular choice, so its ID is put into
        // the parameters before the context is passed on.
        parameters.TryAddStringParameter(ParameterProvider::k_choiceID, look);
        PrerequisiteEvaluationService context;
        context.AddDependency(parameters);
        return missing + MissingConditions(m_prerequisites, locks->UnlockPrerequisites, &context);
    }

    UnlockableService& m_unlockables;
    const UnlockableAchievabilityService& m_achievability;
    const WorldBuilderLibraryProvider& m_world;
    const WorldBuilderChoicePrerequisiteProvider& m_looks;
    const KZRPrerequisitesService& m_prerequisites;
    const SeasonPassEventController& m_seasons;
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
        // Without settings the page stays empty, as there are no gate IDs to list.
        const auto settings = m_settings.GetDataModelCopy<LockingGateSettingsModel>();
        if (!settings) return;
        std::vector<std::string> all;
        for (const auto& [gateID, gate] : settings->LockingGates) all.push_back(gateID);
        // The first row acts on the whole list of IDs, and the rows after it use the same helper
        // with a list of one.
        AddGates(
            items, [] { return std::string("All gates"); }, all);
        for (const auto& [gateID, gate] : settings->LockingGates) {
            // The date is worked out once from the settings, while the lock state is asked for
            // whenever the text is read, so it follows the buttons.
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
        // Takes the override away instead of setting a third status, so the gate is judged by its
        // own conditions again.
        items.AddButton("By conditions", [this, gates] {
            for (const std::string& gate : gates) m_overrides.RemoveForce(gate);
        });
        items.AddButton("Lock", [this, gates] { Force(gates, Status::ForceLocked); });
        items.AddButton("Unlock", [this, gates] { Force(gates, Status::ForceUnlocked); });
    }

    void Force(const std::vector<std::string>& gates, Status status) {
        for (const std::string& gate : gates) m_overrides.ForceGateStatus(gate, status);
    }

    // Gives the tail of a gate's label from the first date condition that has a date, as in "G:
    // LOCKED, until D". A gate without one gets an empty tail.
    static std::string UnlockDateOf(const LockingGateSettingsModel::LockingGateEvaluator& gate) {
        for (const TypedPrerequisite& condition : gate.Prerequisites) {
            // The key is checked before it is read, since a condition of this type may come
            // without it.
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
