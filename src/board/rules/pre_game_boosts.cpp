/*
 * Swaps randomly drawn tokens for the special tokens of the chosen boosts. Keys of the tokens that
 * objectives ask for are compared with the limited items of the spawners, and what is in both is
 * kept out of the draw. Each boost id is then turned into one or more templates, and each template
 * takes one token from the shared list. Unlike the transforms that wait for the next stage, these
 * swaps change the current model at once and file a record of it as well.
 */
#include "board/rules/pre_game_boosts.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_set>

#include <fmt/format.h>

#include "board/creation/distribution_set.h"
#include "board/rules/grid_rule_container.h"
#include "board/solvers/spawner_configuration_set_controller.h"

namespace Velmora::Grid::PreGameBoostRuleUtils {

namespace {

using TokenKeys = std::unordered_set<SharedText>;

// Tokens are told apart by their first property, their colour; other things by their template.
SharedText KeyOf(const GridEntityData& entity) {
    // Objectives and spawners both go through this key, which makes them comparable. Only the
    // front property counts, so the order of properties in a description matters.
    return entity.Properties().empty() ? entity.TemplateID() : entity.Properties().front().stringValue;
}

TokenKeys GetObjectiveTokens(const GridResolver& resolver) {
    TokenKeys keys;
    for (const auto& objective : resolver.ObjectiveModel()->Objectives()) {
        // Only removal objectives give keys, and those already met are included.
        const auto* removal = dynamic_cast<const GameObjectiveDefs::RemoveGridEntitiesObjective*>(objective.get());
        if (!removal) continue;
        for (const GridEntityData& entry : removal->Entries()) keys.insert(KeyOf(entry));
    }
    return keys;
}

// What the level asks for and its spawners bring only so often.
TokenKeys GetFilteredMatchCategories(const GridResolver& resolver) {
    const TokenKeys wanted = GetObjectiveTokens(resolver);
    TokenKeys scarce;
    for (const auto& [name, spawnerSet] : resolver.RuleContainer().SpawnerConfigurationSetControllers()) {
        for (const auto& [id, distributionSet] : spawnerSet->GridEntityDistributionSetControllers()) {
            for (const auto& item : distributionSet->ItemModels()) {
                // An item with a maximum of 0 is passed over and does not make its tokens scarce.
                // One limited item is enough to do so, even if another item brings the same colour
                // with a maximum of 0.
                if (item->maximumTokensForDistribution == 0) continue;
                for (const GridEntityData& entity : item->entities) {
                    if (wanted.contains(KeyOf(entity))) scarce.insert(KeyOf(entity));
                }
            }
        }
    }
    return scarce;
}

GridEntityList GetTokensAvailableForTransform(const GridResolver& resolver) {
    const TokenKeys scarce = GetFilteredMatchCategories(resolver);
    const GridEntityModel& model = resolver.CurrentModel();
    GridEntityList tokens =
        resolver.RuleContainer().GetEntitiesWithRule(GridEntityRuleID::PreGameBoostSelectable, model);
    std::erase_if(tokens, [&](const GridEntity* token) {
        const auto colour = model.TryGetProperty<SharedText>(GridEntityPropertyType::MatchCategory, token->ID());
        // A token without a colour stays in the list, since there is nothing to look up.
        return colour && scarce.contains(*colour);
    });
    return tokens;
}

// Takes it out of the list, which must not be empty.
const GridEntity& GetRandomEntity(const GridResolver& resolver, GridEntityList& tokens) {
    // The upper bound is exclusive: with 3 tokens the offset is 0, 1 or 2.
    const auto drawn =
        tokens.begin() + resolver.CurrentResolutionStage().Random().Next(0, static_cast<std::int32_t>(tokens.size()));
    // The reference is to the entity and not to the place in the list, so it outlives the erase,
    // which makes the iterator invalid.
    const GridEntity& token = **drawn;
    tokens.erase(drawn);
    return token;
}

// In the current step itself.
void TransformItemsAction(GridResolver& resolver, const GridEntity& token, SharedText templateID,
                          std::int32_t placement) {
    // A local copy, because the factory is given a span of one cell that points to it.
    const GridIndex origin = token.Origin();
    auto boost = resolver.GridEntityFactory().CreateGridEntity(templateID, {&origin, 1});
    // Built before the boost is moved into the model, which leaves the pointer here null, and
    // before the token is removed, since the record takes the addresses of both.
    const auto record = std::make_shared<PregameBoostsTransformActionData>(&token, templateID, boost.get(), placement);
    resolver.CurrentModel().AddEntity(std::move(boost));
    resolver.CurrentModel().RemoveEntity(token.ID());
    resolver.CurrentResolutionStage().AddResolutionAction(record);
}

std::vector<SharedText> GetTransformTokenTemplateId(const GridResolver& resolver, const std::string& boostID) {
    if (boostID == "BoostM3PreGameDoubleRocketBombs") return {"SpecialObjectiveBomb", "SpecialObjectiveBomb"};
    if (boostID == "BoostM3PreGameColourBomb") return {"SpecialColorBomb"};
    if (boostID == "RewardableHorizontalLineBomb") return {"SpecialLineHorizontalBomb"};
    if (boostID == "RewardableVerticalLineBomb") return {"SpecialLineVerticalBomb"};
    if (boostID == "RewardableTargetBomb") return {"SpecialObjectiveBomb"};
    if (boostID == "BoostM3PreGameLineAreaBombs") {
        // Next(0, 2) gives 0 or 1, and 1 chooses the vertical bomb. The draw is made before the
        // caller checks whether a token is left.
        const bool isVertical = resolver.CurrentResolutionStage().Random().Next(0, 2) == 1;
        return {"SpecialAreaBomb", isVertical ? "SpecialLineVerticalBomb" : "SpecialLineHorizontalBomb"};
    }
    throw std::out_of_range(fmt::format("there is no boost \"{}\" before a level", boostID));
}

}  // namespace

void TransformRandomTokensToBoosts(GridResolver& resolver, const std::vector<std::string>& boostIDs) {
    // Gathered once, before the first swap, so a boost just placed cannot be drawn and replaced by
    // the next one.
    GridEntityList tokens = GetTokensAvailableForTransform(resolver);
    std::int32_t placement = 0;
    for (const std::string& boostID : boostIDs) {
        for (const SharedText templateID : GetTransformTokenTemplateId(resolver, boostID)) {
            // Ends the whole call, so later ids are not looked up either. With 2 tokens left, the
            // double boost takes placements 0 and 1, and a colour bomb after it is dropped.
            if (tokens.empty()) return;
            TransformItemsAction(resolver, GetRandomEntity(resolver, tokens), templateID, placement++);
        }
    }
}

}  // namespace Velmora::Grid::PreGameBoostRuleUtils
