/*
 * Turns the raw distribution sets of a level into shared, read-only items and draws from them by
 * weight. The controller keeps three counts for each item: since the last reset, in the current
 * resolution, and drawn but not yet on the board. GetRandomItem first drops the items that
 * IsValidForSpawn rejects, then draws and raises all three counts. Callers must announce each new
 * resolution and stage, or old counts go on holding items back.
 */
#include "board/creation/distribution_set.h"

#include <algorithm>
#include <iterator>

#include "board/model/grid_entity_model.h"

namespace Velmora::Grid {

GridEntityDistributionItemModel::GridEntityDistributionItemModel(
    const GridLoader::RawGridEntityDistributionItemModel& rawItem)
    : probability(rawItem.probability * 100),
      maximumTokensOnBoard(rawItem.maximumTokensOnBoard),
      maximumTokensForDistribution(rawItem.maximumTokensForDistribution),
      maximumPerResolution(rawItem.maximumPerResolution) {
    std::transform(rawItem.entities.begin(), rawItem.entities.end(), std::back_inserter(entities),
                   GridLoader::CreateEntityDataFromRawData);
}

GridEntityDistributionSetModel::GridEntityDistributionSetModel(
    const GridLoader::RawGridEntityDistributionSetModel& rawSet)
    : ID(rawSet.id) {
    for (const auto& rawItem : rawSet.items)
        items.push_back(std::make_shared<GridEntityDistributionItemModel>(rawItem));
}

GridEntityDistributionSetController::GridEntityDistributionSetController(GridEntityDistributionSetModel model,
                                                                         IDifficultyBreaker* difficultyBreaker)
    : m_model(std::move(model)), m_difficultyBreaker(difficultyBreaker) {
    Reset();
}

// Also sizes the list, so the constructor needs it before CountsOf can be used.
void GridEntityDistributionSetController::Reset() { m_spawnCounts.assign(m_model.items.size(), Counts{}); }

void GridEntityDistributionSetController::StartNewResolution() {
    for (Counts& counts : m_spawnCounts) counts.inResolution = 0;
}

// From now on IsValidForSpawn finds these tokens on the board itself; keeping the count would
// count them twice.
void GridEntityDistributionSetController::StartNewStage() {
    for (Counts& counts : m_spawnCounts) counts.onTheWay = 0;
}

GridEntityDistributionSetController::Item GridEntityDistributionSetController::GetRandomItem(
    const GridEntityModel& entityModel, RandomNumberProvider& randomNumberProvider) {
    GridEntityDistributionSetModel::Items allowed;
    std::copy_if(m_model.items.begin(), m_model.items.end(), std::back_inserter(allowed),
                 [&](const Item& item) { return IsValidForSpawn(entityModel, item); });

    IDifficultyBreaker::Provider provider;
    if (!m_difficultyBreaker || !m_difficultyBreaker->TryApplyDifficultyBreakers(allowed, provider)) {
        // A breaker that returns false may have put some items in already, and these would be
        // weighted twice.
        provider = {};
        for (const Item& item : allowed) provider.AddItem(item, item->probability);
    }
    const Item drawn = provider.GetRandomItem(randomNumberProvider);
    if (drawn) {
        // Counted at once, so that the next draw in the same stage already sees this one.
        ++CountsOf(drawn).total;
        ++CountsOf(drawn).onTheWay;
        IncrementSpawnCountForResolutionStage(drawn);
    }
    return drawn;
}

// Draws from the whole set and leaves the counts alone, so these tokens use up no limit.
GridEntityDistributionSetController::Item GridEntityDistributionSetController::GetRandomItemIgnoringLimits(
    RandomNumberProvider& randomNumberProvider) const {
    IDifficultyBreaker::Provider provider;
    for (const Item& item : m_model.items) provider.AddItem(item, item->probability);
    return provider.GetRandomItem(randomNumberProvider);
}

void GridEntityDistributionSetController::IncrementSpawnCountForResolutionStage(const Item& item) {
    ++CountsOf(item).inResolution;
}

bool GridEntityDistributionSetController::IsValidForSpawn(const GridEntityModel& entityModel, const Item& item) const {
    const Counts& counts = CountsOf(item);
    // With a maximum of 2, the item passes at counts 0 and 1 and is refused at 2. The two cheap
    // limits come before the walk over the board.
    if (item->maximumPerResolution > 0 && counts.inResolution >= item->maximumPerResolution) return false;
    if (item->maximumTokensForDistribution > 0 && counts.total >= item->maximumTokensForDistribution) return false;
    if (item->maximumTokensOnBoard <= 0) return true;

    // With a maximum of 3, one token on the way and one matching cell give 2, and the item may be
    // drawn; a second matching cell gives 3 and bars it.
    std::int32_t onBoard = counts.onTheWay;
    entityModel.ForEachCell([&](GridIndex, const CellEntities& entities) {
        const auto stands = [&](const GridEntityData& description) {
            return std::any_of(entities.begin(), entities.end(), [&](const GridEntity* entity) {
                return AreTokenTypesIdentical(*entity, entityModel.PropertyModel(), description);
            });
        };
        // A cell counts once when it holds a match for each entity of the item. An empty list
        // would match any cell, but CheckGridData refuses such items.
        if (std::all_of(item->entities.begin(), item->entities.end(), stands)) ++onBoard;
    });
    return onBoard < item->maximumTokensOnBoard;
}

bool GridEntityDistributionSetController::AreTokenTypesIdentical(const GridEntity& entity,
                                                                 const GridEntityPropertyModel& propertyModel,
                                                                 const GridEntityData& entityData) {
    using enum GridEntityPropertyType;
    if (entity.GridEntityTemplateID() != entityData.TemplateID()) return false;
    const GridEntityPropertyData* wanted = entityData.FindProperty(PropertyName(MatchCategory));
    const auto category = propertyModel.TryGet<SharedText>(MatchCategory, entity.ID());
    // Without a category on both sides, the same template is enough.
    if (!wanted || !category) return true;
    if (*category != wanted->stringValue) return false;
    const GridEntityPropertyData* mark = entityData.FindProperty(PropertyName(Marked));
    // The mark matters only if the description names one; then an entity without it is no match.
    return !mark || propertyModel.TryGet<SharedText>(Marked, entity.ID()) == mark->stringValue;
}

GridEntityDistributionSetController::Counts& GridEntityDistributionSetController::CountsOf(const Item& item) {
    // Compares pointers, not contents: the item must come from this set or a copy of it. For
    // another item the index equals the size, and at() throws.
    const auto found = std::find(m_model.items.begin(), m_model.items.end(), item);
    return m_spawnCounts.at(static_cast<std::size_t>(found - m_model.items.begin()));
}

const GridEntityDistributionSetController::Counts& GridEntityDistributionSetController::CountsOf(
    const Item& item) const {
    return const_cast<GridEntityDistributionSetController*>(this)->CountsOf(item);
}

}  // namespace Velmora::Grid
