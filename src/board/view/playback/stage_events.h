#pragma once

#include <memory>
#include <optional>

#include "board/resolution/grid_resolution_stage.h"
#include "board/rules/grid_rule_container.h"
#include "board/view/actions/claim_actions.h"

namespace Velmora::Grid {

// Answers what else happens to a piece in a step of the board, so that only one action shows how it goes.
class StageEvents {
public:
    using Stage = std::shared_ptr<const GridResolutionStage>;

    // The first step has none before it, and the last one has no next one.
    StageEvents(const GridRuleContainer& rules, Stage previousStage, Stage stage, Stage nextStage)
        : m_rules(rules),
          m_previousStage(std::move(previousStage)),
          m_stage(std::move(stage)),
          m_nextStage(std::move(nextStage)) {}

    bool WillMoveOn(const GridEntity& entity) const;
    bool IsHidden(const GridEntity& entity) const;
    bool IsRemoved(const GridEntity& entity) const;
    bool IsClaimed(const GridEntity& entity) const;
    bool IsCovered(const GridEntity& entity) const;
    bool IsCombined(const GridEntity& entity) const;
    bool IsDuplicated(const GridEntity& entity) const;
    // By something else that hit it, and not by the player.
    bool WasSetOff(const GridEntity& entity) const;
    // The cell of the special token that it becomes part of.
    std::optional<GridIndex> MergesInto(const GridEntity& entity) const;
    std::optional<GridViewActions::SpecialFormation> FormationOf(const GridEntity& entity) const;

private:
    const GridRuleContainer& m_rules;
    const Stage m_previousStage;
    const Stage m_stage;
    const Stage m_nextStage;
};

}  // namespace Velmora::Grid
