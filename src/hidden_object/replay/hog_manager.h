#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "economy/player/advance_payments.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "hidden_object/hidden_object_progress_models.h"
#include "hidden_object/levels/hog_level_library.h"
#include "hidden_object/settings/hog_settings_model.h"

namespace Velmora::HiddenObject {

// What became of the wish to play a level again. NoEnergy is a flag: FailedNoEnergy has it too.
enum class RequestStatus { Success = 0, Failed = 1, NoEnergy = 2, FailedNoEnergy = 3 };
constexpr bool LacksEnergy(RequestStatus status) { return (static_cast<int>(status) & 2) != 0; }

struct ReplayEventArgs {
    RequestStatus Status = RequestStatus::Failed;
    std::string LevelID;
    int MasteryLevel = 0;                    // as it was asked for
    std::vector<ItemInformation> PaidPrice;  // without what is unlimited just now
    // Goes to the scene. Whoever hears of a success calls it when its own ceremony is over; the price is paid already.
    std::function<void()> Continuation;
};

// Everything about playing hidden-object levels again: which of them may be, what that costs, and what it has brought
// so far. A level's state and score only ever rise.
class HOGManager : public engine::Tracked {
public:
    HOGManager(HOGLevelLibrary& levelLibrary, GameDataModelProvider& dataModels,
               GlobalRemoteSettingsProvider& remoteSettings, PlayerProvider& playerProvider, AdvancePayments& payments,
               TransitionService& transitions, const SceneSettings& sceneSettings, PlayerLivesController& lives,
               EnergyController& energy);

    // As operators have set them by now.
    const HOGSettingsModel& Settings() const { return m_settings; }

    engine::Event<> OnReplayRequested;
    engine::Event<const ReplayEventArgs&> OnReplay;

    // Pays, and raises OnReplay with the way into the scene; without enough energy only the latter.
    void LaunchHogReplay(const std::string& levelId) { LaunchHogReplay(levelId, GetHogReplayMasteryLevel(levelId)); }
    void LaunchHogReplay(const std::string& levelId, int masteryLevel);
    bool CanAffordReplay(const std::string& levelId) {
        return CanAffordReplay(levelId, GetHogReplayMasteryLevel(levelId));
    }
    bool CanAffordReplay(const std::string& levelId, int masteryLevel);
    // The replay that was paid for is being played, or was given up.
    void RedeemReplay() { m_payments.Redeem(k_payment); }
    // Gives back what it has cost, when it can't be played after all.
    void RefundReplay() { m_payments.Refund(k_payment); }
    const std::vector<ItemInformation>& GetPricesForMasteryLevel(int masteryLevel) const {
        return m_settings.PricesFor(masteryLevel);
    }

    ReplayState GetHogReplayState(const std::string& levelId) { return ProgressOf(levelId).State; }
    int GetHogReplayScore(const std::string& levelId) { return ProgressOf(levelId).MasteryScore; }
    int GetHogReplayMasteryLevel(const std::string& levelId) { return ProgressOf(levelId).MasteryLevel; }
    // From 0 to 1, where the last mastery level is reached.
    float GetHogReplayNormalizedProgress(const std::string& levelId);
    // How many of the level's thresholds the score has reached.
    static int GetMasteryLevelForScore(const HOGLevelDescription& level, int score);

    // Unlocking and mastering are shown to the player later, in the replay list.
    void RevealHogReplay(const std::string& levelId) { Raise(levelId, ReplayState::Revealed, false); }
    void UnlockHogReplay(const std::string& levelId) { Raise(levelId, ReplayState::Unlocked, true); }
    void MasterHogReplay(const std::string& levelId) { Raise(levelId, ReplayState::Mastered, true); }
    void AddHogReplayScore(const std::string& levelId, int score);
    // For developers: as if it had never been played.
    void ResetHogReplayState(const std::string& levelId);

    bool HasUnseenProgress() const;
    // What the player has not been shown yet, by level; they count as shown now.
    using PendingStates = engine::OrderedMap<std::string, std::vector<HOGUnseenProgressModel::StateEntry>>;
    PendingStates PullPendingStates();

    void PermanentlyUnlockAdditionalHogLibrary(const std::string& virtualBasePath);
    void PermanentlySetVisibilityStateOfVirtualHogInBrowser(const std::string& virtualBasePath,
                                                            const std::string& levelId, bool show);
    void ResetLibrary() { m_levelLibrary.Reset(); }

    int LevelsCount() { return m_levelLibrary.LevelsCount(); }
    std::string GetDebugLevelId(int index) { return m_levelLibrary.GetLevelDescriptionAtIndex(index).id; }

private:
    static constexpr const char* k_requestFrom = "HOG Manager";
    static constexpr const char* k_payment = "HOGReplay";

    HiddenObjectLevelProgressModel& ProgressOf(const std::string& levelId);
    void Raise(const std::string& levelId, ReplayState state, bool isToBeShown);
    // Without what is unlimited for a while.
    std::vector<ItemInformation> PriceNow(int masteryLevel) const;
    // What changes hands is shown when it flies, unless nothing flies.
    bool Pay(const std::vector<ItemInformation>& price);
    void GoToScene(const HOGLevelDescription& level, int masteryLevel);
    void UpdateSettings();
    void Save() { m_dataModels.RequestWriteProgressSaveDataToExternal(k_requestFrom); }

    HOGLevelLibrary& m_levelLibrary;
    GameDataModelProvider& m_dataModels;
    GlobalRemoteSettingsProvider& m_remoteSettings;
    PlayerProvider& m_playerProvider;
    AdvancePayments& m_payments;
    TransitionService& m_transitions;
    const SceneSettings& m_sceneSettings;
    PlayerLivesController& m_lives;
    EnergyController& m_energy;
    HOGSettingsModel m_settings;
};

}  // namespace Velmora::HiddenObject
