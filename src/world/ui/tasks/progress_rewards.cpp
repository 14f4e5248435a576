/*
 * Pays out the story's pending chapter rewards. Both methods read the same pending list, and
 * Credit moves the marker of what the player has seen, so FindAdLockedRewards has to be called
 * before it.
 */
#include "world/ui/tasks/progress_rewards.h"

#include <algorithm>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "economy/player/player.h"
#include "engine/base/storage/joint_write.h"
#include "progression/prerequisites_service.h"
#include "world/story/story_progression_manager.h"

namespace Velmora {

std::vector<ItemInformation> ProgressRewards::Credit() {
    const auto rewards = m_story.GetPendingRewards();
    // The goods, and that the player has had them: both are stored, or neither.
    const engine::JointWrite together;
    // Merged by item: two rewards with 50 and 30 of the same ItemID give one entry of 80.
    std::vector<ItemInformation> all;
    for (const ProgressRewardModel& reward : rewards) {
        for (const ItemInformation& item : m_playerProvider.Player().AddRewards(reward.StandardRewards(), false)) {
            const auto same = std::ranges::find(all, item.ItemID, &ItemInformation::ItemID);
            if (same == all.end()) all.push_back(item);
            else same->Quantity += item.Quantity;
        }
    }
    m_story.UpdateProgressionSeenByUserToChapterProgression();
    if (!rewards.empty()) m_gameData.RequestWriteProgressSaveDataToExternal("Story");
    return all;
}

std::vector<ItemInformation> ProgressRewards::FindAdLockedRewards() const {
    const auto pending = m_story.GetPendingRewards();
    if (pending.empty()) return {};
    // Of the last pending reward, the first extra whose prerequisites are met wins, and later ones
    // are not looked at.
    for (const AdLockedReward& extra : pending.back().AdLockedRewards) {
        if (m_prerequisites.AreAllPrerequisitesMet(extra.Prerequisites)) return extra.Rewards;
    }
    return {};
}

}  // namespace Velmora
