/*
 * Settles once, in the constructor, whether the player gets help in this level and from which
 * tier, and later applies it to the weights with which pieces are drawn. The constructor checks
 * that the level may be changed, gathers the property values that its removal objectives need and
 * takes the first tier that fits. TryApplyDifficultyBreakers only reads these results and raises a
 * flag that it was used. A second class, independent of the first, answers how hard a level is
 * called.
 */
#include "match3/game/match_level_difficulty_breaker_provider.h"

#include <algorithm>

#include "board/objectives/level_objectives.h"
#include "match3/game/match_level_difficulty_breaker_debugger.h"

namespace Velmora::MatchThree {

namespace {

template <class List>
bool Contains(const List& list, std::string_view text) {
    return std::find(list.begin(), list.end(), text) != list.end();
}

}  // namespace

MatchLevelDifficultyBreakerProvider::MatchLevelDifficultyBreakerProvider(
    ISceneRemoteSettingsDataProvider& remoteSettings, LevelConfigurationDataProvider& levelConfiguration,
    const KZRPrerequisitesService& prerequisites)
    : m_config(remoteSettings.GetSettingsData<MatchLevelDifficultyBreakerSettingsModel>()->Config) {
    // Leaving here keeps the tier at -1, which later turns TryApplyDifficultyBreakers into a
    // no-op. Going on means that Data() is not null, which the next line relies on.
    if (!MayChange(levelConfiguration)) return;
    const GameObjectiveModel objectives = LevelDataUtils::BuildObjectiveModel(levelConfiguration.Data()->objectives);
    for (const auto& objective : objectives.Objectives()) {
        const auto* remove = dynamic_cast<const GameObjectiveDefs::RemoveGridEntitiesObjective*>(objective.get());
        if (!remove) continue;
        for (const Grid::GridEntityData& entry : remove->Entries()) {
            for (const auto& property : entry.Properties()) m_neededValues.emplace(property.stringValue);
        }
    }
    const auto fits = [&](const MatchLevelDifficultyTier& tier) {
        using Debugger = MatchLevelDifficultyBreakerDebugger;
        // The distance from the start of the vector is the tier's index. A forced tier ignores the
        // prerequisites, and a forced index past the last tier matches none, so the player gets no
        // help.
        return Debugger::IsForcingTierLevel() ? &tier - m_config.Tiers.data() == Debugger::ForceTierLevel()
                                              : prerequisites.AreAllPrerequisitesMet(tier.Prerequisites);
    };
    // The first match wins, so the order of the tiers in the settings decides when a player meets
    // the prerequisites of several.
    const auto tier = std::find_if(m_config.Tiers.begin(), m_config.Tiers.end(), fits);
    if (tier == m_config.Tiers.end()) return;
    m_tierIndex = static_cast<int>(tier - m_config.Tiers.begin());
    if (const int* moves = tier->ExtraMoves.Find(levelConfiguration.LevelID())) m_extraMoves = *moves;
}

// The level must be on the white list, so an empty list turns the help off everywhere. One
// excluded objective is enough to rule the level out.
bool MatchLevelDifficultyBreakerProvider::MayChange(const LevelConfigurationDataProvider& levelConfiguration) const {
    const LevelDataDefs::RawLevelData* level = levelConfiguration.Data();
    if (!m_config.IsEnabled || !level || level->mode.excludeFromLevelDifficultyBreaker) return false;
    return Contains(m_config.WhiteListedLevels, levelConfiguration.LevelID()) &&
           std::none_of(level->objectives.begin(), level->objectives.end(),
                        [this](const Grid::RawObjective& objective) {
                            return Contains(m_config.ExcludedObjectives, engine::EnumName(objective.type));
                        });
}

// On false nothing has been added to the provider. On true it has got every item, in the same
// order, whether its weight changed or not.
bool MatchLevelDifficultyBreakerProvider::TryApplyDifficultyBreakers(
    const Grid::GridEntityDistributionSetModel::Items& items, Provider& provider) {
    if (m_tierIndex < 0) return false;
    const MatchLevelDifficultyTier& tier = m_config.Tiers[static_cast<std::size_t>(m_tierIndex)];
    // Counts properties, not items, across the whole list: an item with two unneeded properties
    // uses up two. Once it is spent, the items that follow keep their weight.
    int remaining = tier.NumberColoursAffected;
    for (const auto& item : items) {
        std::int32_t weight = item->probability;
        for (const Grid::GridEntityData& entity : item->entities) {
            for (const auto& property : entity.Properties()) {
                if (remaining < 1 || m_neededValues.contains(std::string_view(property.stringValue))) continue;
                // The percentage is the new share of the weight, not a difference: 200 turns 30
                // into 60, and 100 keeps 30. It starts from the item's own probability, so a
                // second property of the same item doesn't multiply it again. Zero leaves the
                // weight alone but still counts as one affected.
                if (tier.PercentageChanges != 0)
                    weight =
                        static_cast<std::int32_t>(tier.PercentageChanges / 100 * static_cast<float>(item->probability));
                --remaining;
            }
        }
        provider.AddItem(item, weight);
    }
    m_wasApplied = true;
    return true;
}

MatchDifficultyProvider::MatchDifficultyProvider(ISceneRemoteSettingsDataProvider& remoteSettings,
                                                 LevelConfigurationDataProvider& levelConfiguration)
    : m_levelConfiguration(levelConfiguration),
      m_settings(remoteSettings.GetSettingsData<MatchThreeDifficultySettingsModel>()) {}

// The level's file is read and parsed before any override is looked up, so a missing file throws
// even when the override would have answered.
std::string MatchDifficultyProvider::GetLevelDifficulty(const std::string& fileName) const {
    return Rate(fileName, m_levelConfiguration.GetRawLevelData(fileName).mode.difficultyRating);
}

std::string MatchDifficultyProvider::GetCurrentLevelDifficulty() const {
    const LevelDataDefs::RawLevelData* level = m_levelConfiguration.Data();
    return Rate(m_levelConfiguration.LevelFileName(), level ? level->mode.difficultyRating : "");
}

std::string MatchDifficultyProvider::Rate(const std::string& fileName, const std::string& ownRating) const {
    const DifficultySetting* setting = m_settings->FindOverride(fileName);
    // An override without a rating doesn't count; the level's own rating is used then.
    if (setting && !setting->difficultyRating.empty()) return setting->difficultyRating;
    return ownRating.empty() ? "Easy" : ownRating;
}

}  // namespace Velmora::MatchThree
