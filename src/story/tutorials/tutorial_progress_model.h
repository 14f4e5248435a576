/*
 * Holds the saved record of tutorials and their actions. Tutorials have an entry with a state,
 * found by identifier, while an action is either in the set or not. Reading never creates an
 * entry; only GetOrCreate does, and through it MarkTutorialComplete.
 */
#pragma once

#include <set>
#include <string>

#include "core/persistence/savemodels/saved_library.h"
#include "core/persistence/serialization/data_model.h"

namespace Velmora {

enum class TutorialState { Incomplete, Complete };
DESCRIBE_ENUM(TutorialState, Incomplete, Complete)

struct TutorialStateModel {
    // Orders entries by identifier alone; the state plays no part.
    int CompareTo(const std::string& identifier) const { return Identifier.compare(identifier); }

    std::string Identifier;
    TutorialState State = TutorialState::Incomplete;

    DESCRIBE(TutorialStateModel, (), Identifier, State)
};

// Which tutorials the player has behind him, and which of their steps he has reached.
struct TutorialProgressModel : DataModel<TutorialProgressModel> {
    SavedVersion<1> Version;
    SavedLibrary<TutorialStateModel> Tutorials;
    std::set<std::string> Actions;  // ids of the tutorial actions that were performed

    // A new entry starts as Incomplete, as State has that default.
    TutorialStateModel& GetOrCreate(const std::string& identifier) {
        TutorialStateModel* state = Tutorials.TryGet(identifier);
        return state ? *state : Tutorials.Add(TutorialStateModel{identifier});
    }
    bool IsTutorialComplete(const std::string& identifier) const {
        // A missing entry and an Incomplete one give the same answer, false.
        const TutorialStateModel* state = Tutorials.TryGet(identifier);
        return state && state->State == TutorialState::Complete;
    }
    void MarkTutorialComplete(const std::string& identifier) {
        GetOrCreate(identifier).State = TutorialState::Complete;
    }
    // One that was never seen stays unknown.
    void MarkTutorialIncomplete(const std::string& identifier) {
        if (TutorialStateModel* state = Tutorials.TryGet(identifier)) state->State = TutorialState::Incomplete;
    }
    bool IsActionComplete(const std::string& identifier) const { return Actions.contains(identifier); }
    // Marking an action twice changes nothing, as a set keeps one copy.
    void SetActionComplete(const std::string& identifier) { Actions.insert(identifier); }

    DESCRIBE(TutorialProgressModel, (), Version, Tutorials, Actions)
};

}  // namespace Velmora
