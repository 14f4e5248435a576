/*
 * Looks a piece up in the records of one stage, and in its neighbours where needed, to tell what
 * else happens to it there. Many of the questions scan a single record list through FindRecordOf
 * or Contains, while MergesInto and FormationOf give details of a merge into a special token.
 * Nothing is cached or changed, so the calls can come in any order.
 */
#include "board/view/playback/stage_events.h"

#include <algorithm>

#include "board/rules/damage.h"

namespace Velmora::Grid {

using GridViewActions::SpecialFormation;

namespace {

// Gives a borrowed pointer into the record list, or null when the piece has no record there. If it
// has several, the first in the list wins.
template <class Records>
auto FindRecordOf(const Records& records, const GridEntity& entity) {
    const auto found = std::find_if(records.begin(), records.end(),
                                    [&entity](const auto& record) { return AreSameEntity(record->Entity(), &entity); });
    return found == records.end() ? nullptr : found->get();
}

bool Contains(const std::vector<GridEntityPtr>& entities, const GridEntity& entity) {
    return std::any_of(entities.begin(), entities.end(), [&entity](const auto& other) { return *other == entity; });
}

}  // namespace

bool StageEvents::WillMoveOn(const GridEntity& entity) const {
    // On the last stage there is no next one to look in, so a piece counts as having stopped.
    return m_nextStage && FindRecordOf(m_nextStage->MovedEntities(), entity) != nullptr;
}

bool StageEvents::IsHidden(const GridEntity& entity) const {
    if (m_stage->GridEntityModel()
            .TryGetProperty<bool>(GridEntityPropertyType::HideEntityView, entity.ID())
            .value_or(false))
        return true;
    const ChangeEntityVisibilityData* change = FindRecordOf(m_stage->VisibilityChangedEntities(), entity);
    return change && change->isVisible;
}

bool StageEvents::IsRemoved(const GridEntity& entity) const {
    return FindRecordOf(m_stage->RemovedEntities(), entity) != nullptr;
}

bool StageEvents::IsClaimed(const GridEntity& entity) const {
    return FindRecordOf(m_stage->ClaimedObjectives(), entity) != nullptr;
}

bool StageEvents::IsCovered(const GridEntity& entity) const {
    const auto covers = [this](const GridEntity* other) {
        return m_rules.GridEntityHasRuleNonCached(*other, GridEntityRuleID::Covering);
    };
    const auto cells = entity.GridIndices();
    // A piece that spans several cells counts as covered as soon as one of them holds an entity
    // with the rule.
    return std::any_of(cells.begin(), cells.end(), [&](GridIndex index) {
        const auto& there = m_stage->GridEntityModel().EntitiesAt(index);
        return std::any_of(there.begin(), there.end(), covers);
    });
}

bool StageEvents::IsCombined(const GridEntity& entity) const {
    const auto& combined = m_stage->CombinedEntities();
    return std::any_of(combined.begin(), combined.end(),
                       [&entity](const auto& combine) { return Contains(combine->entities, entity); });
}

bool StageEvents::IsDuplicated(const GridEntity& entity) const {
    const auto& duplicated = m_stage->DuplicatedAndClaimedEntities();
    return std::any_of(duplicated.begin(), duplicated.end(),
                       [&entity](const auto& record) { return Contains(record->entities, entity); });
}

bool StageEvents::WasSetOff(const GridEntity& entity) const {
    return GridRuleUtils::WasDamagedByOther(*m_stage, m_previousStage.get(), entity);
}

std::optional<SpecialFormation> StageEvents::FormationOf(const GridEntity& entity) const {
    const std::optional<GridIndex> special = MergesInto(entity);
    if (!special) return std::nullopt;
    const auto& merges = m_stage->entitySpawnedSpecialInformation;
    // Counts every entry for that cell, also the excluded ones that MergesInto skips. With three
    // entries for cell 12, one of them excluded, a merging piece gets {12, 3}.
    const auto count = std::count_if(merges.begin(), merges.end(),
                                     [&special](const auto& merge) { return merge.specialIndex == *special; });
    return SpecialFormation{*special, static_cast<int>(count)};
}

std::optional<GridIndex> StageEvents::MergesInto(const GridEntity& entity) const {
    for (const EntitySpawnedSpecialData& merge : m_stage->entitySpawnedSpecialInformation) {
        // An excluded piece gets no cell here, so its removal is shown as an ordinary one.
        if (!merge.shouldExcludeFromMerge && *merge.entity == entity) return merge.specialIndex;
    }
    return std::nullopt;
}

}  // namespace Velmora::Grid
