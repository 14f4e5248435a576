/*
 * Pays out the moves left after a win as special tokens and coins. The tracker draws the specials
 * and sets the budget in advance; SetupHeroMode changes what refills the board,
 * ConvertMovesToSpecials places planned specials a few at a time, and ClaimRewardForEntity notes
 * the coins as each goes off. Tracker and board meet in the entity's ID, under which the value of
 * a planned special is kept.
 */
#include "match3/game/hero_mode.h"

#include <algorithm>
#include <cmath>

#include "board/rules/grid_rule_container.h"
#include "board/solvers/spawner_configuration_set_controller.h"
#include "economy/inventory/item_information.h"

namespace Velmora::MatchThree {

using namespace Grid;

HeroModeRewardTracker::HeroModeRewardTracker(const MatchThreeGameSettingsModel& settings, int movesLeft,
                                             RandomNumberProvider& random)
    : m_rewards(settings.heroModeTokenRewards), m_weights(settings.heroModeTokenMoveConversionWeights) {
    // Without weights nothing is planned, which also keeps DrawSpecial from reading the back of an
    // empty list.
    for (int move = 0; move < movesLeft && !m_weights.empty(); ++move) {
        m_plannedSpecials.push_back(DrawSpecial(random));
        m_budget += ValueOf(m_plannedSpecials.back());
    }
    float averageValue = 0;
    // The division stands inside the loop, so an empty reward list gives an average of 0 and never
    // divides by zero.
    for (const RewardSettingsTokenValue& reward : m_rewards)
        averageValue += static_cast<float>(reward.value) / static_cast<float>(m_rewards.size());
    // Halves round to the even number by default: 5 moves at 0.5 formations give 2.5, so 2, and at
    // an average value of 30 they add 60 to the budget.
    const float formations =
        std::nearbyint(settings.heroModeEstimatedSpecialFormationsPerMove * static_cast<float>(movesLeft));
    m_budget += static_cast<int>(std::nearbyint(averageValue * formations)) + settings.heroModeBaseRewardValue;
    // The base counts as spent from the start, since no token will ever claim it.
    m_spend = settings.heroModeBaseRewardValue;
}

int HeroModeRewardTracker::ValueOf(std::string_view templateID) const {
    const auto found = std::find_if(m_rewards.begin(), m_rewards.end(),
                                    [&](const auto& reward) { return reward.templateID == templateID; });
    return found == m_rewards.end() ? 0 : found->value;
}

std::string HeroModeRewardTracker::DrawSpecial(RandomNumberProvider& random) const {
    float total = 0;
    for (const RewardSettingsTokenWeight& special : m_weights) total += special.weight;
    // With weights 1 and 3 and a draw of 0.5, rest starts at 2, falls to 1 and then to -2, so the
    // second is chosen. The return after the loop catches a rest that rounding left just above 0.
    float rest = random.NextSingle() * total;
    for (const RewardSettingsTokenWeight& special : m_weights) {
        rest -= special.weight;
        if (rest <= 0) return special.templateID;
    }
    return m_weights.back().templateID;
}

std::string HeroModeRewardTracker::TakeSpecial(RandomNumberProvider& random, NumericID entityID) {
    const auto taken = m_plannedSpecials.begin() + random.Next(static_cast<std::int32_t>(m_plannedSpecials.size()));
    const std::string special = std::move(*taken);
    m_plannedSpecials.erase(taken);
    // Spent now and not when the token goes off; ClaimSpecial only looks the value up, so it is
    // not counted twice.
    m_spend += ValueOf(special);
    m_valueOfEntities.emplace(entityID, ValueOf(special));
    return special;
}

int HeroModeRewardTracker::ClaimSpecial(const GridEntity& entity) {
    const auto planned = m_valueOfEntities.find(entity.ID());
    if (planned != m_valueOfEntities.end()) return planned->second;
    const int value = ValueOf(entity.GridEntityTemplateID().ToString());
    // Only an unplanned special adds to the spending. With a budget of 500 and 400 spent, one
    // worth 50 leaves the cash-in value at 500; another worth 100 lifts it to 550.
    m_spend += value;
    return value;
}

namespace {

std::shared_ptr<GridEntityDistributionSetController> MakeDistribution(const HeroModeSettings& settings) {
    GridLoader::RawGridEntityDistributionSetModel set;
    for (const GridLoader::RawGridEntityData& entity : settings.gridEntities) {
        GridLoader::RawGridEntityDistributionItemModel& item = set.items.emplace_back();
        item.entities.push_back(entity);
        // The same number for each entity, so none is favoured.
        item.probability = 1;
    }
    return std::make_shared<GridEntityDistributionSetController>(GridEntityDistributionSetModel(set), nullptr);
}

}  // namespace

// Keeps the names of all sets and distributions and swaps only what is behind them, so that
// lookups by name still work. The new map is built aside, because the loop walks the one it
// replaces.
void HeroModeActions::SetupHeroMode(GridResolver& resolver, const HeroModeSettings& settings) {
    const auto distribution = MakeDistribution(settings);
    SpawnerConfigurationSetControllers remapped;
    for (const auto& [name, spawnerSet] : resolver.RuleContainer().SpawnerConfigurationSetControllers()) {
        const auto distributions = std::make_shared<GridEntityDistributionSetControllers>();
        for (const auto& [setName, old] : spawnerSet->GridEntityDistributionSetControllers())
            distributions->emplace(setName, distribution);
        remapped.emplace(name, std::make_shared<SpawnerConfigurationSetController>(
                                   spawnerSet->SpawnerConfigurationSetModel(), distributions));
    }
    resolver.RuleContainer().SetSpawnerConfigurationSetControllers(std::move(remapped));
}

void HeroModeActions::ConvertMovesToSpecials(GridResolver& resolver, const HeroModeSettings& settings,
                                             LossConditionMoveCount& moves, HeroModeRewardTracker& rewards) {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    GridEntityList tokens =
        resolver.RuleContainer().GetEntitiesWithRule(GridEntityRuleID::CanConvertToSpecial, stage.GridEntityModel());
    const int planned = rewards.RemainingSpecials();
    // With 3 per stage and a remainer of 2, 5 planned specials go as 3 and then 2, but 4 go all at
    // once, as a single one would be left over. Where the board has fewer tokens, the rest stay
    // planned for a later call.
    const bool isLastTime = planned < settings.specialsPerStage + settings.minViableSpecialCountRemainer;
    const int count = std::min(isLastTime ? planned : settings.specialsPerStage, static_cast<int>(tokens.size()));
    for (int i = 0; i < count; ++i) {
        const auto picked = tokens.begin() + stage.Random().Next(static_cast<std::int32_t>(tokens.size()));
        const GridEntity* entity = *picked;
        // Taken off the list so that no token is picked twice in one pass.
        tokens.erase(picked);
        const GridEntityData special(SharedText(rewards.TakeSpecial(stage.Random(), entity->ID())), {entity->Origin()});
        stage.File<SpecialConversionEffectData>(entity);
        // The entity's ID is handed on, for it is the one under which TakeSpecial filed the value.
        stage.File<EntityTransformedData>(entity, entity->Origin(), special, entity->ID(),
                                          EntityTransformedData::TransformType::ReplaceEntity);
        moves.DecrementMoveCount();
    }
}

void HeroModeActions::ClaimRewardForEntity(GridResolver& resolver, const GridEntity& entity,
                                           HeroModeRewardTracker& rewards) {
    const int value = rewards.ClaimSpecial(entity);
    if (value > 0)
        resolver.CurrentResolutionStage().File<ClaimedRewardFromEntityData>(&entity, ItemBankTypes::k_coin, value);
}

}  // namespace Velmora::MatchThree
