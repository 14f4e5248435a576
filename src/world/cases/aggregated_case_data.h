#pragma once

#include <optional>

#include "world/cases/case_data_model.h"

namespace Velmora {

class GameDataModelProvider;
namespace HiddenObject {
class HOGManager;
}

// One case whole: what its author wrote, and how far the player is. What stands now is worked out afresh from the rest
// of the save (Pending); what he was shown last (Shown) follows when somebody has shown him the difference.
class AggregatedCaseData {
public:
    enum class FrameFlags {
        State = 1,
        NarrativeProgress = 2,
        RestorationProgress = 4,
        HiddenObjectMasteryProgress = 8,
        AllNormalizedProgress = 14,
        HiddenObjectSceneStates = 16,
        ClueTasks = 32,
        All = 63
    };

    AggregatedCaseData(CaseDataModel data, std::optional<CaseRewardDataModel> rewardData,
                       GameDataModelProvider& dataModels, HiddenObject::HOGManager& hogManager)
        : Data(std::move(data)),
          RewardData(std::move(rewardData)),
          m_dataModels(dataModels),
          m_hogManager(hogManager) {}

    const CaseDataModel Data;
    const std::optional<CaseRewardDataModel> RewardData;
    int Index = 0;  // in the story's order

    // The player's record; ask each time, since loading a save replaces it.
    CaseUserDataModel& UserData() const;
    const CaseUserDataModel::Frame& Shown() const { return UserData().Shown; }
    const CaseUserDataModel::Frame& Pending() const { return UserData().Pending; }

    bool IsReleased() const { return Data.ReleaseStatus == CaseReleaseStatus::Released; }
    bool ShouldDisplay() const { return Data.ReleaseStatus != CaseReleaseStatus::Hidden; }
    bool ShouldClaimReward() const { return Shown().State == CaseState::Complete; }
    // The player has not seen all that is known by now.
    bool HasNewClues() const;
    bool HasNewState() const { return Shown().State != Pending().State; }

    void EnsureUnlocked();
    void EnsureClaimed();
    void RefreshPending();
    void SetUserDataShown(FrameFlags parts);

private:
    bool IsTaskComplete(const std::string& taskID) const;
    float GetNormalizedTaskProgress(const std::vector<std::string>& taskIDs) const;
    float GetNormalizedHiddenObjectMasteryProgress() const;

    GameDataModelProvider& m_dataModels;
    HiddenObject::HOGManager& m_hogManager;
};

}  // namespace Velmora
