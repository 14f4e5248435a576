/*
 * Builds a board in a fixed order: check the data, create the sets and the resolver, place the
 * entities, draw the random tokens, then set up gravity and conveyors. The local board holds the
 * starting layout, while the resolver's current model is what gets shuffled and played. If no
 * shuffle helps, the random tokens get new categories in the local board and the resolver is
 * initialized from it again. The IDs collected in ResolveRandomTokens tie these steps together, as
 * only those tokens are moved or redrawn.
 */
#include "board/creation/grid_controller.h"

#include <algorithm>

#include <fmt/format.h>

#include "board/creation/grid_data_check.h"
#include "board/creation/grid_layering_provider.h"
#include "board/objectives/level_objectives.h"
#include "board/rules/grid_utils.h"
#include "board/rules/rule_runner.h"
#include "board/rules/swaps.h"
#include "board/solvers/conveyor_model.h"
#include "board/solvers/gravity_model.h"
#include "board/solvers/pattern_matcher.h"
#include "board/solvers/shuffle_solver.h"
#include "board/solvers/spawner_configuration_set_controller.h"
#include "core/utils/log_utils.h"

namespace Velmora::Grid {

using GridLoader::RawGridData;

namespace {

// The category that marks a token in the level's data as still to be drawn.
constexpr const char* k_randomCategory = "Random";

// Builds one controller for each set, all with the same difficulty breaker. Names are distinct
// here, because CheckGridData has refused doubles.
std::shared_ptr<const GridEntityDistributionSetControllers> CreateDistributionSets(
    const RawGridData& rawGridData, IDifficultyBreaker* difficultyBreaker) {
    auto controllers = std::make_shared<GridEntityDistributionSetControllers>();
    for (const auto& rawSet : rawGridData.distributionSets) {
        controllers->emplace(rawSet.id, std::make_shared<GridEntityDistributionSetController>(
                                            GridEntityDistributionSetModel(rawSet), difficultyBreaker));
    }
    return controllers;
}

// Hands every spawner set the same map of controllers that the first filling of the board draws
// from. The map is const, but the controllers in it are not, so drawing can still change their
// counts.
SpawnerConfigurationSetControllers CreateSpawnerSets(
    const RawGridData& rawGridData,
    const std::shared_ptr<const GridEntityDistributionSetControllers>& distributionSets) {
    SpawnerConfigurationSetControllers controllers;
    for (const SpawnerConfigurationSetModel& model : rawGridData.spawnerConfigurationSets) {
        controllers.emplace(model.id, std::make_shared<SpawnerConfigurationSetController>(model, distributionSets));
    }
    return controllers;
}

}  // namespace

std::shared_ptr<GridResolver> GridController::CreateGrid(IGameStateController& gameStateController,
                                                         const RawGridData& rawGridData) {
    // The library outlives a single board, so it is filled only when it is still empty. This has
    // to come before CheckGridData, which looks up every template in it.
    if (m_services.rules.gridEntityLibrary.Definitions().empty()) {
        BuildGridEntityRules(m_services.resources, m_services.rules.gridEntityLibrary);
    }
    // Comes before anything is built, since later steps rely on it, such as the lookup of the
    // default set and the first entity of a drawn item.
    CheckGridData(rawGridData, m_services.rules.gridEntityLibrary);
    const GameObjectiveModel transitionObjectives =
        LevelDataUtils::BuildObjectiveModel(rawGridData.transitionObjectives);

    const auto distributionSets = CreateDistributionSets(rawGridData, m_services.difficultyBreaker);
    const auto layout = std::make_shared<GridLayoutSquare>(rawGridData.width, rawGridData.height);
    // One gravity model is shared with the rule container; its directions are filled in further
    // down, once the entities are on the board.
    const auto gravityModel = std::make_shared<GravityModel>(layout);
    const auto ruleContainer = std::make_shared<GridRuleContainer>(m_services.rules, gravityModel,
                                                                   CreateSpawnerSets(rawGridData, distributionSets));
    m_gridResolver = std::make_shared<GridResolver>(gameStateController, ruleContainer, m_services.gridEntityFactory,
                                                    m_services.layoutProvider, m_services.resolverSettings);
    GridResolver& resolver = *m_gridResolver;
    m_services.layoutProvider.SetLayout(layout);

    GridEntityModel board;
    GridEntityPropertyDefs::RegisterProperties(board.PropertyModel());
    GridUtils::PopulateGridEntities(rawGridData, board, m_services.gridEntityFactory);
    GridEntityDistributionSetController& defaultSet = *distributionSets->at(rawGridData.defaultDistributionSet);
    // Must come before the resolver is initialized, so that it starts with drawn tokens and not
    // with placeholders.
    ResolveRandomTokens(board, defaultSet);
    resolver.InitializeBoardTileRules(board);
    GridUtils::PopulateEmptyCellsWithGap(board, m_services.gridEntityFactory, *ruleContainer, *layout);

    // Used again after each new choice of categories, always with the same local board.
    const auto initialize = [&] {
        resolver.Initialize(gameStateController.ObjectiveModel(), transitionObjectives, board, m_services.rng);
    };
    initialize();
    // The draw may have changed templates, so this is asked only now. Tokens that can't match stay
    // where they are and keep what they were drawn as.
    std::erase_if(m_randomTokenIDs,
                  [&](NumericID id) { return !ruleContainer->NumericIDHasRule(id, GridEntityRuleID::Matchable); });
    // Down is set for the whole board first, then the entities' rules run on top of it.
    // CheckGravity follows last, because it walks along the finished directions.
    gravityModel->ApplyPrevailingGravityDirection(Direction::Down);
    gravityModel->InvokeEntityRulesForGravity(resolver, board);
    CheckGravity(*gravityModel, board, *ruleContainer);
    ruleContainer->ConveyorModel().InvokeEntityRulesForApplyConveyor(resolver, board);
    GridRuleUtils::InvokeEntityRulesForAddingLogicalEntities(resolver, resolver.CurrentModel());
    resolver.SetTokenLayering(std::make_unique<GridLayeringProvider>(*gravityModel, *layout, board, *ruleContainer));

    // A shuffle that worked goes back to the condition, which looks for matches and moves again,
    // so it uses up one of the five attempts too. After the last attempt the board stays as it is.
    for (int attempt = 0; attempt < k_maxTokenReselections && RequiresRandomTokenReshuffle(); ++attempt) {
        if (ShuffleRandomTokens()) continue;
        // Other colours may do; nothing is wrong yet.
        LogUtils::DebugLog(fmt::format("Retrying token shuffle #{}", attempt));
        // The tokens of the failed choice are about to be replaced and must not use up the limits
        // of the set.
        defaultSet.Reset();
        ReselectMatchCategories(board, defaultSet);
        initialize();
        // The new first step has lost what these rules had filed into the old one.
        GridRuleUtils::InvokeEntityRulesForAddingLogicalEntities(resolver, resolver.CurrentModel());
    }
    // Waits until the loop is done, because initialize() would replace the step that it works on.
    ruleContainer->InvokeEntityContainers(resolver, resolver.CurrentModel());
    return m_gridResolver;
}

void GridController::ResolveRandomTokens(GridEntityModel& entityModel,
                                         GridEntityDistributionSetController& distributionSet) {
    // The IDs of the board made before mean nothing on this one.
    m_randomTokenIDs.clear();
    const auto* colours = entityModel.PropertyModel().GetTracker<SharedText>(GridEntityPropertyType::MatchCategory);
    // Collects the IDs first and changes the tokens afterwards, because SetProperty writes to the
    // very entries that are being walked through here.
    for (const auto& [id, colour] : colours->Entries()) {
        if (colour == k_randomCategory) m_randomTokenIDs.push_back(id);
    }
    for (const NumericID id : m_randomTokenIDs) {
        const GridEntityData& token = DrawRandomToken(entityModel, distributionSet);
        if (const auto* colour = token.FindProperty(PropertyName(GridEntityPropertyType::MatchCategory))) {
            entityModel.SetProperty(GridEntityPropertyType::MatchCategory, id, colour->stringValue);
        }
        // The token keeps its ID and its cells; only what it is changes.
        entityModel.ChangeTemplate(id, token.TemplateID());
    }
}

// Draws new categories for the collected tokens but leaves their templates alone, unlike
// ResolveRandomTokens.
void GridController::ReselectMatchCategories(GridEntityModel& entityModel,
                                             GridEntityDistributionSetController& distributionSet) {
    // Their old colours don't count for any limit.
    std::vector<SharedText> before;
    // All tokens are set back before the first draw. Otherwise, with a limit of 4 on the board,
    // four old tokens of one category would bar it although they are about to go.
    for (const NumericID id : m_randomTokenIDs) {
        before.push_back(entityModel.GetProperty<SharedText>(GridEntityPropertyType::MatchCategory, id));
        entityModel.SetProperty(GridEntityPropertyType::MatchCategory, id, SharedText(k_randomCategory));
    }
    for (std::size_t i = 0; i < m_randomTokenIDs.size(); ++i) {
        const GridEntityData& token = DrawRandomToken(entityModel, distributionSet);
        const auto* colour = token.FindProperty(PropertyName(GridEntityPropertyType::MatchCategory));
        // Bottles and the like have none.
        entityModel.SetProperty(GridEntityPropertyType::MatchCategory, m_randomTokenIDs[i],
                                colour ? colour->stringValue : before[i]);
    }
}

// A board can't begin with holes: when every item has reached its limit, the limits give way.
const GridEntityData& GridController::DrawRandomToken(const GridEntityModel& entityModel,
                                                      GridEntityDistributionSetController& distributionSet) {
    distributionSet.StartNewStage();  // each token takes its place before the next is drawn
    auto item = distributionSet.GetRandomItem(entityModel, *m_services.rng);
    // These draws are not counted, so the limits stay as exhausted as they were.
    if (!item) item = distributionSet.GetRandomItemIgnoringLimits(*m_services.rng);
    if (!item) {
        throw engine::DataError(fmt::format(
            "distributionSets \"{}\": expected an item with a \"probability\" above 0 for the random tokens",
            distributionSet.GetModel().ID));
    }
    // Only the first entity of an item is used, and CheckGridData has made sure that there is one.
    // The reference outlives the local pointer because the set's model shares the item.
    return item->entities.front();
}

// Without random tokens there is nothing to move, so the board is accepted even if it has a match
// or no move.
bool GridController::RequiresRandomTokenReshuffle() {
    if (m_randomTokenIDs.empty()) return false;
    return AreAnyMatchesAvailableInCurrentStage() ||
           !GridRuleUtils::AreAnyValidMovesAvailableWithGridResolver(*m_gridResolver);
}

bool GridController::AreAnyMatchesAvailableInCurrentStage() {
    return GridUtils::AreAnyMatchesAvailable(m_gridResolver->CurrentModel(), m_gridResolver->RuleContainer(),
                                             m_gridResolver->Layout());
}

// Asks the solver for a complete plan before a token is moved. Without a plan it returns false,
// and the caller chooses new categories.
bool GridController::ShuffleRandomTokens() {
    GridResolver& resolver = *m_gridResolver;
    GridEntityModel& model = resolver.CurrentModel();
    ShuffleSolver solver(model, resolver, resolver.RuleContainer(), resolver.Layout());
    ShuffleSolver::Plan plan;
    if (!solver.TryGetShuffledRandomTokensWithAtLeastOneMoveUsingTokenIDs(m_randomTokenIDs, plan)) return false;
    // The plan names target cells, while MoveEntity takes an offset: from (2, 3) to (5, 1) it is
    // (3, -2).
    for (const auto& [entity, target] : plan) model.MoveEntity(entity->ID(), target - entity->Origin());
    // Only logged here; the caller's loop finds the matches too and tries again while it has
    // attempts left.
    if (AreAnyMatchesAvailableInCurrentStage())
        LogUtils::WarningLog("After shuffle, we still have matches in the current stage");
    // The tokens have changed cells, so the lists of entities by rule are made anew from the
    // model.
    resolver.RuleContainer().GenerateIndexedEntitiesByRule(resolver, model);
    return true;
}

}  // namespace Velmora::Grid
