#pragma once

#include <set>
#include <string>

#include "core/persistence/savemodels/saved_library.h"
#include "core/persistence/serialization/data_model.h"

namespace Velmora {

enum class TutorialState { Incomplete, Complete };
DESCRIBE_ENUM(TutorialState, Incomplete, Complete)

struct TutorialStateModel {
    int CompareTo(const std::string& identifier) const { return Identifier.compare(identifier); }

    std::string Identifier;
    TutorialState State = TutorialState::Incomplete;

    DESCRIBE(TutorialStateModel, (), Identifier, State)
};

struct TutorialProgressModel : DataModel<TutorialProgressModel> {
    SavedVersion<1> Version;
    SavedLibrary<TutorialStateModel> Tutorials;
    std::set<std::string> Actions;  // ids of the tutorial actions that were performed

    DESCRIBE(TutorialProgressModel, (), Version, Tutorials, Actions)
};

}  // namespace Velmora
