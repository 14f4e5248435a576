/*
 * Reckons how many stars the player ought to hold, the levels won less the prices of the tasks
 * paid for, and puts the missing ones into his inventory. Update does this once after a load.
 * While the goods aren't compared or the number of stars isn't known, it stays due and tries again
 * at the next call.
 */
#include "world/story/lost_stars.h"

#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/utils/log_utils.h"
#include "economy/player/player.h"
#include "world/model/world_content.h"
#include "world/story/task_loader_utils.h"

namespace Velmora {

void LostStars::Update() {
    if (!m_isDue || (m_goods && !m_goods->HasBeenCompared())) return;
    PlayerInventory& inventory = m_players.Player().Inventory();
    const auto stars = inventory.TryGetItemQuantity(ItemBankTypes::k_star);
    if (!stars) return;
    m_isDue = false;
    const auto spent = CountSpent();
    // With 10 won, 6 spent and 3 held, 1 is missing. An unknown price makes it 0, so nothing is
    // given.
    const int missing = spent ? CountWon() - *spent - *stars : 0;
    if (missing <= 0) return;
    LogUtils::WarningLog(fmt::format("The player gets back {} stars that were lost", missing));
    inventory.AddItemToInventory(ItemBankTypes::k_star, missing, true);
}

int LostStars::CountWon() const {
    const auto* levels = m_progress.DataModelProvider.TryGetForCurrentPlayer<MatchThreeLevelsProgressModel>();
    // At index 11 ten levels are won, and the eleventh too once the content has ended.
    return levels ? levels->CurrentLevelIndex - 1 + (levels->EndOfContentReached ? 1 : 0) : 0;
}

std::optional<int> LostStars::CountSpent() const {
    engine::OrderedMap<std::string, int> prices;
    for (const ChapterDescription& chapter : m_story.chapterDescriptions) {
        const std::string file = chapter.taskListFileName();
        if (!m_content.Exists(fmt::format("{}/{}", TaskLoaderUtils::k_taskFilesVirtualPath, file))) continue;
        for (const auto& [taskID, costs] : TaskLoaderUtils::LoadTaskFile(file, m_content).unlockCosts) {
            for (const auto& cost : costs) prices[taskID] += cost.type == ItemBankTypes::k_star ? cost.quantity : 0;
        }
    }
    int spent = 0;
    for (const TaskStateModel& task : m_progress.GetTaskProgressModel().Tasks) {
        // Purchased tasks are paid for, just as complete ones are.
        if (task.State == TaskState::Incomplete) continue;
        const int* price = prices.Find(task.Identifier);
        if (!price) return std::nullopt;
        spent += *price;
    }
    return spent;
}

}  // namespace Velmora
