#pragma once

#include <atomic>
#include <set>
#include <string>

#include "board/creation/distribution_set.h"
#include "core/persistence/settings/game_settings_data_model_provider.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/settings/match_level_difficulty_breaker_settings_model.h"
#include "match3/settings/match_three_game_settings_model.h"
#include "progression/prerequisites_service.h"

namespace Velmora::MatchThree {

// Helps players who are stuck in a level: colours that no objective needs come more or less often, and some levels give
// a few moves more. Which help they get is settled when the scene begins; the boards ask for it from their worker.
class MatchLevelDifficultyBreakerProvider final : public Grid::IDifficultyBreaker {
public:
    MatchLevelDifficultyBreakerProvider(ISceneRemoteSettingsDataProvider& remoteSettings,
                                        LevelConfigurationDataProvider& levelConfiguration,
                                        const KZRPrerequisitesService& prerequisites);

    bool TryApplyDifficultyBreakers(const Grid::GridEntityDistributionSetModel::Items& items,
                                    Provider& provider) override;
    bool WasApplied() const { return m_wasApplied; }
    // Of the help that this player gets; -1 for none.
    int TierIndex() const { return m_tierIndex; }
    int ExtraMoves() const { return m_extraMoves; }

private:
    bool MayChange(const LevelConfigurationDataProvider& levelConfiguration) const;

    const MatchLevelDifficultyBreakerConfig m_config;
    int m_tierIndex = -1;
    int m_extraMoves = 0;
    std::set<std::string, std::less<>> m_neededValues;  // colours and other properties that an objective asks for
    std::atomic<bool> m_wasApplied = false;
};

// How hard a level is called: what the operators say, else its own file, else "Easy".
class MatchDifficultyProvider {
public:
    MatchDifficultyProvider(ISceneRemoteSettingsDataProvider& remoteSettings,
                            LevelConfigurationDataProvider& levelConfiguration);

    std::string GetLevelDifficulty(const std::string& fileName) const;
    std::string GetCurrentLevelDifficulty() const;

private:
    std::string Rate(const std::string& fileName, const std::string& ownRating) const;

    const LevelConfigurationDataProvider& m_levelConfiguration;
    const std::unique_ptr<MatchThreeDifficultySettingsModel> m_settings;
};

}  // namespace Velmora::MatchThree
