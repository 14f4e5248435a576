/*
 * Fills the two mastery popups. One lines up a level's score thresholds, the rewards from its
 * config and the row views by index, and the shortest of these three lists decides how many rows
 * appear. The other only writes the energy price of a replay.
 */
#include "hidden_object/ui/mastery_popups.h"

#include "core/utils/log_utils.h"
#include "hidden_object/ui/mastery_panel.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(MasteryPopup);
REGISTER_COMPONENT(MasteryInfoPopup);

void MasteryPopup::Setup(const HOGSettingsModel& settings, const HiddenObjectLevelProgressModel& progress,
                         const HOGLevelDescription& level) {
    const LevelConfig* config = settings.FindLevelConfig(level.id);
    // An unknown level is logged but still shown, with the default config's rewards.
    if (!config)
        LogUtils::DebugLog(fmt::format("Could not obtain level config for {} , using default config", level.id));
    const auto& rewards = (config ? *config : settings.DefaultLevelConfig).RewardConfig.RewardsForMasteryLevels;
    const MasteryScoreModel scores(level.masteryLevels);
    const std::size_t count = scores.ScorePerLevel.size();
    std::size_t shown = 0;
    for (; shown < std::min(count, m_progressViews.size()); ++shown) {
        if (shown >= rewards.size()) {
            LogUtils::WarningLog(fmt::format("Not enough rewards configured to show mastery progress\r\n{} > {}", count,
                                             rewards.size()));
            break;
        }
        // Level numbers start at 1, indexes at 0. The last flag compares with the number of
        // thresholds, so a list cut short by missing rewards or views marks no row as the last.
        m_progressViews[shown]->Setup(*m_rewardIconProvider, rewards[shown], static_cast<int>(shown) + 1,
                                      scores.ProgressOf(shown, progress.MasteryScore),
                                      progress.MasteryScore >= scores.ScorePerLevel[shown], shown + 1 == count);
    }
    // Hides the rows that were not set up: with five views, three thresholds and two rewards, the
    // loop stops at 2 and views 2 to 4 go dark.
    for (std::size_t i = shown; i < m_progressViews.size(); ++i) m_progressViews[i]->GetObject().SetActive(false);
    if (count > m_progressViews.size()) {
        LogUtils::WarningLog(fmt::format("Not enough progress views to show mastery progress\r\n{} > {}", count,
                                         m_progressViews.size()));
    }
}

void MasteryInfoPopup::Setup(const HOGManager& replays) {
    // The sign is turned, so an energy amount of -20 in the price reads as 20.
    if (m_energyLabel)
        m_energyLabel->SetText(std::to_string(-EnergyIn(replays.GetPricesForMasteryLevel(k_firstMasteryLvl))));
}

}  // namespace Velmora::HiddenObject
