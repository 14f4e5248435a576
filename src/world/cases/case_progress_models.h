#pragma once

#include <string>

#include "core/persistence/savemodels/saved_library.h"
#include "core/persistence/serialization/data_model.h"
#include "engine/base/ordered_map.h"
#include "hidden_object/hidden_object_progress_models.h"

// What the player knows of the story's cases, as it stands in the save.

namespace Velmora {

enum class CaseState { Locked, Unlocked, Complete, Claimed };
DESCRIBE_ENUM(CaseState, Locked, Unlocked, Complete, Claimed)

// One case of the story, twice: as the player saw it last, and as it stands now. Where the two differ, there is news.
struct CaseUserDataModel {
    struct Frame {
        CaseState State = CaseState::Locked;
        float NarrativeProgress = 0;
        float RestorationProgress = 0;
        bool RestorationEditEnabled = false;
        float HiddenObjectMasteryProgress = 0;
        engine::OrderedMap<std::string, ReplayState> HiddenObjectSceneState;
        engine::OrderedMap<std::string, std::string> ClueTask;

        bool operator==(const Frame&) const = default;
        DESCRIBE(Frame, (), State, NarrativeProgress, RestorationProgress, RestorationEditEnabled,
                 HiddenObjectMasteryProgress, HiddenObjectSceneState, ClueTask)
    };
    int CompareTo(const std::string& id) const { return ID.compare(id); }

    std::string ID;
    Frame Shown;
    Frame Pending;

    DESCRIBE(CaseUserDataModel, (), ID, Shown, Pending)
};

struct CaseProgressModel : DataModel<CaseProgressModel> {
    SavedLibrary<CaseUserDataModel> Cases;
    SavedVersion<1> Version;

    DESCRIBE(CaseProgressModel, (), Cases, Version)
};

}  // namespace Velmora
