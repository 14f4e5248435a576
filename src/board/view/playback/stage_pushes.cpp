/*
 * Makes the short nudges for pieces beside a blast or a match. Both paths go from the affected
 * cells to the entities on them, keep those that fall with gravity and aren't hidden, and wrap
 * each in a PushAction that carries a factory for its effect. Start times are read from the
 * explosions or from the time model, which is const here, so no push books any time. The actions
 * are only returned, and the caller has to add them.
 */
#include "board/view/playback/stage_pushes.h"

#include <algorithm>
#include <unordered_set>

#include "board/view/actions/effect_actions.h"

namespace Velmora::Grid {

using GridViewActions::PushAction;

ViewActionList StagePushes::FromExplosion(const GridDamageData& damage, const GridEntityView& source,
                                          const StageExplosions& explosions) const {
    ViewActionList pushes;
    const auto& models = source.Playback().areaEffects;
    if (models.empty()) return pushes;
    // Explosions beyond the last model reuse it: with two models, numbers 0, 1 and 2 take models
    // 0, 1 and 1. The return above keeps size() - 1 from wrapping round.
    const AreaEffectModel& model = models[std::min(ExplosionNumber(damage), models.size() - 1)];
    const auto isShielded = [&damage](GridIndex index) {
        const auto has = [index](const auto& list) {
            return list && std::find(list->begin(), list->end(), index) != list->end();
        };
        return has(damage.aoeBlockers) || has(damage.aoeOccludedIndices);
    };
    std::unordered_set<GridIndex> visited;
    // Each cell passes once, so the first damaged cell that reaches it sets its start: reached at
    // 0.2 and later in the list at 0.3, it keeps 0.2.
    const auto push = [&](GridIndex index, float start) {
        if (isShielded(index) || !GridLayoutUtils::IsValidCoordinate(m_board.Layout(), index) ||
            !visited.insert(index).second)
            return;
        for (const GridEntity* entity : m_stage.GridEntityModel().EntitiesAt(index)) {
            if (!m_board.rules.GridEntityHasRuleNonCached(*entity, GridEntityRuleID::FallsWithGravity) ||
                m_events.IsHidden(*entity) || m_events.IsClaimed(*entity))
                continue;
            // Measured from the source of the blast, not from the damaged cell beside the piece:
            // from (3, 3), a piece at (5, 3) gets (2, 0).
            const engine::Vec2 way = (entity->Origin() - damage.sourceGridIndex).ToVector2();
            pushes.push_back(std::make_shared<PushAction>(m_board, GridEntityPtr(entity), start, [way, model] {
                return std::make_unique<AreaEffectTransformEffect>(way, model);
            }));
        }
    };
    for (const GridIndex index : damage.damagedIndices) {
        if (isShielded(index)) continue;
        const float start = explosions.TimeAt(index);
        push(index, start);
        for (const GridIndex neighbour : GridLayoutUtils::GetAdjacentGridIndices(m_board.Layout(), index))
            push(neighbour, start);
    }
    return pushes;
}

// How many times its source went off before, in this step.
std::size_t StagePushes::ExplosionNumber(const GridDamageData& damage) const {
    // Blasts of one entity are told apart by their source cell: after one at (2, 2), the one at
    // (4, 2) gets number 1.
    std::size_t number = 0;
    for (const auto& other : m_stage.UnfilteredGridDamage()) {
        if (other->sourceEntityID != damage.sourceEntityID) continue;
        if (other->sourceGridIndex == damage.sourceGridIndex) break;
        ++number;
    }
    return number;
}

// The pieces around a match give way for a moment.
ViewActionList StagePushes::FromMatches() const {
    struct Push {
        engine::Vec2 way;
        float startTime = 0;
    };
    // Gathered over all matches first, so that no match pushes a cell of another one beside it.
    std::unordered_set<GridIndex> matched;
    for (const auto& match : m_stage.MatchedEntities()) {
        for (const GridIndex index : match->entity->GridIndices()) matched.insert(index);
    }
    ViewActionList actions;
    if (matched.empty() || m_board.settings.outwardMovementPosition.IsEmpty()) return actions;
    engine::OrderedMap<GridIndex, Push> pushes;
    for (const auto& match : m_stage.MatchedEntities()) {
        for (const GridIndex index : match->entity->GridIndices()) {
            for (const GridIndex neighbour : GridLayoutUtils::GetAdjacentGridIndices(m_board.Layout(), index)) {
                if (matched.contains(neighbour)) continue;
                Push& push = pushes[neighbour];
                push.way += (neighbour - index).ToVector2();
                // The push waits for the last of the matched cells around it.
                push.startTime = std::max(push.startTime, m_times.LastStartTime(index));
            }
        }
    }
    for (const auto& [index, push] : pushes) {
        for (const GridEntity* entity : m_stage.GridEntityModel().EntitiesAt(index)) {
            if (!m_board.rules.GridEntityHasRuleNonCached(*entity, GridEntityRuleID::FallsWithGravity) ||
                m_events.IsHidden(*entity))
                continue;
            // Only the stronger axis counts, and a tie goes to y: (2, 1) becomes (1, 0), but (1,
            // 1) becomes (0, 1).
            const bool isSideways = std::abs(push.way.x) > std::abs(push.way.y);
            const engine::Vec2 direction = isSideways ? engine::Vec2{push.way.x < 0 ? -1.0f : 1.0f, 0}
                                                      : engine::Vec2{0, push.way.y < 0 ? -1.0f : 1.0f};
            const engine::Curve& position = m_board.settings.outwardMovementPosition;
            actions.push_back(
                std::make_shared<PushAction>(m_board, GridEntityPtr(entity), push.startTime, [direction, &position] {
                    return std::make_unique<OutwardMovementTransformEffect>(direction, position);
                }));
        }
    }
    return actions;
}

}  // namespace Velmora::Grid
