/*
 * Picks the tokens and chargers that match-three rules work on, and files what shall become of
 * them. Full chargers are found through the rule container and their charge is consumed directly
 * against the current model. Changes to creators and to the tokens they turn are only filed in the
 * current resolution stage; the model is not touched for them here. The choice of tokens draws on
 * the random source of that stage, so the number and order of draws affect what later draws give.
 */
#include "board/rules/match_tokens.h"

#include <algorithm>
#include <array>

#include "board/rules/grid_rule_container.h"

namespace Velmora::MatchThree {

using namespace Grid;

bool MatchTokenUtils::IsKnownTokenColour(std::string_view colour) {
    // The count must equal the number of names. One name too many does not compile, and one too
    // few leaves an empty entry, so that an empty colour would pass as known. The comparison is
    // exact: "Red" is found, "red" is not.
    static constexpr std::array<std::string_view, 8> k_colourNames{"Red",    "Blue",  "Pink", "Purple",
                                                                   "Yellow", "Green", "Cyan", "Orange"};
    return std::find(k_colourNames.begin(), k_colourNames.end(), colour) != k_colourNames.end();
}

namespace MatchChargerUtils {

GridEntityList GetAllFullChargers(GridResolver& resolver) {
    GridEntityList chargers =
        resolver.RuleContainer().GetEntitiesWithRule(GridEntityRuleID::IsCharger, resolver.CurrentModel());
    const EntityChargeModel& charges = resolver.RuleContainer().EntityChargeModel();
    std::erase_if(chargers,
                  [&](const auto* entity) { return !charges.IsEntityCharged(resolver.CurrentModel(), entity->ID()); });
    return chargers;
}

GridEntityList GetAndConsumeAllFullChargers(GridResolver& resolver) {
    // The list is collected before any charge is consumed, because being charged is what selects
    // its members.
    const GridEntityList chargers = GetAllFullChargers(resolver);
    for (const GridEntity* entity : chargers) {
        resolver.RuleContainer().EntityChargeModel().TryConsumeEntityCharge(resolver.CurrentModel(), entity->ID());
    }
    return chargers;
}

}  // namespace MatchChargerUtils

namespace MatchTokenCreatorUtils {

using enum GridEntityPropertyType;

namespace {

bool IsTransformed(const GridResolutionStage& stage, const GridEntity& entity) {
    const auto& transforms = stage.TransformedEntities();
    // Compares with the == of the entities, not by address.
    return std::any_of(transforms.begin(), transforms.end(),
                       [&](const auto& record) { return *record->entity == entity; });
}

}  // namespace

GridEntityList GetReplaceTargetsForCreator(GridResolver& resolver, SharedText ignoreMatchCategory,
                                           std::int32_t numberToCreate) {
    const GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const GridEntityModel& model = stage.GridEntityModel();
    GridEntityList candidates =
        resolver.RuleContainer().GetEntitiesWithRule(GridEntityRuleID::CreatorReplaceTarget, model);
    // Three kinds drop out: tokens of the colour to ignore, tokens with an entry for Marked,
    // whatever its value, and tokens with a transform already filed in this stage, which would
    // otherwise be turned twice.
    std::erase_if(candidates, [&](const GridEntity* entity) {
        return model.GetProperty<SharedText>(MatchCategory, entity->ID()) == ignoreMatchCategory ||
               model.PropertyModel().HasEntry(Marked, entity->ID()) || IsTransformed(stage, *entity);
    });

    GridEntityList targets;
    // Draws without putting back, so no token is chosen twice. With 5 candidates and 3 to create,
    // the draws are out of 5, 4 and 3; with 2 candidates the list ends at 2. A number of 0 or less
    // draws nothing.
    while (!candidates.empty() && static_cast<std::int32_t>(targets.size()) < numberToCreate) {
        const auto drawn = candidates.begin() + stage.Random().Next(static_cast<std::int32_t>(candidates.size()));
        targets.push_back(*drawn);
        candidates.erase(drawn);
    }
    return targets;
}

void AddTransformItemsActionToCurrentResolutionStage(GridResolver& resolver, const GridEntity& entityToConvert,
                                                     SharedText templateID, SharedText matchCategoryColour) {
    using enum EntityTransformedData::TransformType;
    using enum EntityTransformedData::ReplaceEntityAnimation;
    GridEntityData created(templateID, {entityToConvert.Origin()}, {{MatchCategory, matchCategoryColour}});
    // ReplaceEntity is not one of the update kinds, so HandleTransformedEntities passes such a
    // record to TransformEntity even when the template stays the same.
    resolver.CurrentResolutionStage().File<EntityTransformedData>(&entityToConvert, entityToConvert.Origin(),
                                                                  std::move(created), entityToConvert.ID(),
                                                                  ReplaceEntity, CreatorSpawn);
}

void GenerateResolutionActionResettingCharge(GridResolver& resolver, const GridEntity& creator,
                                             SharedText matchCategoryColour, SharedText createdEntityTemplateID,
                                             std::int32_t maxCharge, bool chargeRequiresMatchOfMyColour) {
    std::vector<GridEntityPropertyData> emptied;
    // Empty texts add no entry. With "Red", no template and a maximum of 9, four entries are
    // filed: the colour, Charge 0, MaxCharge 9 and the flag.
    if (!matchCategoryColour.empty()) emptied.emplace_back(MatchCategory, matchCategoryColour);
    if (!createdEntityTemplateID.empty()) emptied.emplace_back(CreatedEntityTemplateID, createdEntityTemplateID);
    emptied.emplace_back(Charge, 0);
    emptied.emplace_back(MaxCharge, maxCharge);
    emptied.emplace_back(ChargeRequiresMatchOfMyColour, chargeRequiresMatchOfMyColour);
    resolver.CurrentResolutionStage().File<EntityTransformedData>(
        &creator, creator.Origin(), GridUtils::BuildEntityDataWithProperties(creator, std::move(emptied)), creator.ID(),
        EntityTransformedData::TransformType::UpdateProperty);
}

}  // namespace MatchTokenCreatorUtils

}  // namespace Velmora::MatchThree
