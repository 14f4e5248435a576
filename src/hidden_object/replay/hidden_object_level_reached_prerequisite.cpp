/*
 * Compares the current player's saved mastery of one level with an optional lower and upper bound,
 * without creating progress for a level that has none.
 */
#include "hidden_object/replay/hidden_object_level_reached_prerequisite.h"

#include "core/persistence/serialization/game_data_model_provider.h"
#include "hidden_object/hidden_object_progress_models.h"

namespace Velmora::HiddenObject {

bool HiddenObjectLevelReachedPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* dataModels = context.Resolve<GameDataModelProvider>();
    const auto* levels = dataModels ? dataModels->TryGetForCurrentPlayer<HiddenObjectLevelsProgressModel>() : nullptr;
    const HiddenObjectLevelProgressModel* level = levels ? levels->Models.TryGet(LevelID) : nullptr;
    if (!level) return false;
    // A bound that isn't set becomes 0 and is skipped. With a minimum of 2 and no maximum, mastery
    // 3 is met and mastery 1 is not.
    const int least = MinMasteryLevelIndex.value_or(0), most = MaxMasteryLevelIndex.value_or(0);
    return (least < 1 || level->MasteryLevel >= least) && (most < 1 || level->MasteryLevel <= most);
}

}  // namespace Velmora::HiddenObject
