/*
 * Carries events of the running game into the player's saved models for as long as the listener
 * lives. A win matters only outside mastery levels, where it opens the replay and moves the story
 * task on; picked items matter only in mastery levels, where they are stored and looked up again
 * through MasteryProgress. The game must outlive the listener, whose destructor still reaches into
 * it.
 */
#include "hidden_object/game/hog_progress_listener.h"

#include "core/scenes/task_steps_model.h"
#include "core/utils/log_utils.h"
#include "engine/base/storage/joint_write.h"
#include "hidden_object/replay/hog_progress.h"

namespace Velmora::HiddenObject {

HOGProgressListener::HOGProgressListener(HiddenObjectGameController& game, HOGManager& replays,
                                         GameDataModelProvider& dataModels, const TransitionService& transitions)
    : m_game(game), m_replays(replays), m_dataModels(dataModels), m_transitions(transitions) {
    game.OnLevelWon.Add(this, &HOGProgressListener::OnWon);
    game.OnItemsPicked.Add(this, &HOGProgressListener::OnItemsPicked);
    // This is a single slot, not a list of listeners, so assigning replaces what was there. It
    // captures this and has to be emptied in the destructor.
    game.OnItemUsedCheck = [this](const std::string& itemId) { return OnItemUsedCheck(itemId); };
}

HOGProgressListener::~HOGProgressListener() {
    m_game.OnLevelWon.RemoveAll(this);
    m_game.OnItemsPicked.RemoveAll(this);
    m_game.OnItemUsedCheck = {};
}

// Before the ceremony: who closes the game during it has won all the same.
void HOGProgressListener::OnWon() {
    if (m_game.GameplayData().IsMasteryLevel()) return;
    const engine::JointWrite together;
    const std::string& levelId = m_game.Level().description.id;
    m_replays.RevealHogReplay(levelId);
    m_replays.UnlockHogReplay(levelId);
    const auto task = m_transitions.SceneParameters->TryGetParameterOfType<TaskContext>(TaskContext::k_sceneParameter);
    // A scene entered without a task still keeps its opened replay; only the task step and the
    // story write are left out.
    if (!task) return;
    m_dataModels.GetOrRegisterForCurrentPlayer<TaskStepsModel>().GoOnAt(*task);
    m_dataModels.RequestWriteProgressSaveDataToExternal("Story");
}

HiddenObjectLevelProgressModel* HOGProgressListener::MasteryProgress() {
    if (!m_game.GameplayData().IsMasteryLevel()) {
        LogUtils::WarningLog("Getting progress model at non-mastery level");
        return nullptr;
    }
    // The record is found by level id alone, so all mastery levels of one scene share the same
    // UsedItems.
    return &GetOrCreate(m_dataModels.GetOrRegisterForCurrentPlayer<HiddenObjectLevelsProgressModel>(),
                        m_game.Level().description.id);
}

void HOGProgressListener::OnItemsPicked(const std::vector<std::string>& itemIds) {
    if (auto* progress = MasteryProgress()) progress->UsedItems.insert(itemIds.begin(), itemIds.end());
}

bool HOGProgressListener::OnItemUsedCheck(const std::string& itemId) {
    const auto* progress = MasteryProgress();
    return progress && progress->UsedItems.contains(itemId);
}

}  // namespace Velmora::HiddenObject
