/*
 * Works out, once and in the constructor, when each special token of a stage starts to go off and
 * when its blast reaches each cell. Damage and collective transforms are grouped by the entity
 * that causes them, then Plan turns each group into one start time and writes the arrival times
 * into a table shared by all explosions. The queries only read these results, so the time model
 * must already hold whatever comes before the explosions.
 */
#include "board/view/playback/stage_explosions.h"

#include <algorithm>

#include "engine/base/ordered_map.h"

namespace Velmora::Grid {

StageExplosions::StageExplosions(const PlaybackContext& board, const MappedTimeModel& times, const StageEvents& events,
                                 const GridResolutionStage& stage)
    : m_layout(board.Layout()), m_stage(stage), m_reactions(board.Layout()) {
    engine::OrderedMap<NumericID, Blasts> bySource;
    for (const auto& damage : stage.UnfilteredGridDamage()) {
        bySource[damage->sourceEntityID].push_back(
            {damage->sourceEntityID, damage->sourceGridIndex, damage->damagedIndices, damage->orderedIndices});
    }
    for (const auto& collection : stage.TransformedCollectionEntities()) {
        for (const auto& transform : collection->entityTransformDataCollection) {
            Blasts& blasts = bySource[transform->sourceEntityID];
            // A source that only changes pieces has no damage record, so it gets a blast without
            // cells first. Otherwise the changed cells join its last blast and share that one's
            // stagger.
            if (blasts.empty()) blasts.push_back({transform->sourceEntityID, transform->sourceGridIndex, {}, {}});
            const auto cells = transform->entity->GridIndices();
            blasts.back().damagedIndices.insert(blasts.back().damagedIndices.end(), cells.begin(), cells.end());
        }
    }
    for (const auto& [id, blasts] : bySource) {
        const GridEntity* source = stage.GridEntityModel().Get(id);
        const GridEntityView* view = board.gridView.GetPlannedEntityView(id);
        // Plain matches and sources without stagger data drop out here, as does a token that is
        // itself merged into a special. Callers see them as a null from Find.
        if (!source || !view || view->Playback().damageStagger.empty() || events.MergesInto(*source)) continue;
        Plan(*source, view->Playback(), blasts, times, events);
    }
}

void StageExplosions::Plan(const GridEntity& source, const TokenPlaybackInformation& playback, const Blasts& blasts,
                           const MappedTimeModel& times, const StageEvents& events) {
    StaggerValues delays(m_layout);
    for (std::size_t i = 0; i < blasts.size(); ++i)
        CalculateStaggerTime(delays, playback.DamageStagger(i), blasts[i], source.Origin());
    Explosion explosion{times.GetSynchronizedTime(source.GridIndices()),
                        events.WasSetOff(source) ? playback.shortWindUp : playback.windUp};
    // The start is pushed back until no victim is hit before its cell is ready. With a wind-up of
    // 0.2, a delay of 0.1 and a cell that is ready at 1.0, the start is at least 0.7, so the blast
    // arrives at 1.0.
    for (const GridIndex index : FindVictims(source)) {
        explosion.startTime =
            std::max(explosion.startTime, times.AtGridIndex(index) - explosion.windUp - delays.Get(index));
    }
    // This needs the final start, so it can't join the loop above. It covers all cells of the
    // blasts, not just those with victims.
    for (const StaggerDataParameters& blast : blasts) {
        for (const GridIndex index : blast.damagedIndices)
            m_reactions.SetStaggerTimeAtIndex(index, explosion.startTime + explosion.windUp + delays.Get(index));
    }
    m_explosions.emplace(source.ID(), explosion);
}

std::vector<GridIndex> StageExplosions::FindVictims(const GridEntity& source) const {
    std::vector<GridIndex> cells;
    for (const auto& damage : m_stage.FilteredGridDamage()) {
        if (damage->sourceEntityID == source.ID())
            cells.insert(cells.end(), damage->damagedIndices.begin(), damage->damagedIndices.end());
    }
    for (const auto& collection : m_stage.TransformedCollectionEntities()) {
        for (const auto& transform : collection->entityTransformDataCollection) {
            if (transform->sourceEntityID == source.ID()) cells.push_back(transform->entity->Origin());
        }
    }
    return cells;
}

// The pointer goes into the map, which is filled in the constructor and not changed afterwards.
const Explosion* StageExplosions::Find(NumericID source) const {
    const auto found = m_explosions.find(source);
    return found == m_explosions.end() ? nullptr : &found->second;
}

bool StageExplosions::HasSourceAt(GridIndex index) const {
    return std::ranges::any_of(m_stage.GridEntityModel().EntitiesAt(index),
                               [this](const GridEntity* entity) { return m_explosions.contains(entity->ID()); });
}

}  // namespace Velmora::Grid
