#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "board/resolution/resolution_records.h"
#include "board/solvers/board_idle_animation_service.h"
#include "board/solvers/pattern_matcher.h"

namespace Velmora::Grid {

// Shows a player who hesitates one move that is possible: a swap that makes a match, else a special token to set off.
// The search runs where the board resolves, the animation on the main thread.
class IdleHintController {
public:
    // While the question answers true, as during a tutorial, nothing is hinted.
    IdleHintController(BoardIdleAnimationService& boardIdleAnimationService, std::function<bool()> hasActiveTutorial)
        : m_boardIdleAnimationService(boardIdleAnimationService), m_hasActiveTutorial(std::move(hasActiveTutorial)) {}
    ~IdleHintController() {
        SetLocalDisabled(true);
        SetMatch(nullptr);
    }
    IdleHintController(const IdleHintController&) = delete;
    IdleHintController& operator=(const IdleHintController&) = delete;

    // None between matches.
    void SetMatch(IIdleMatch* match);
    // Looks for a hint once the board has settled. Draws from the board's own random numbers when it finds one.
    void TryAddIdleAnimation(GridResolver& resolver);
    void ClearHintedMove();

    bool LocalDisabled() const { return m_localDisabled; }
    void SetLocalDisabled(bool disabled);
    bool GlobalDisabled() const { return m_match && m_match->IsHintDisabled(); }
    bool Disabled() const { return LocalDisabled() || GlobalDisabled(); }

    // What is hinted: a move with the cells that wobble, or a special token.
    struct Hint {
        std::shared_ptr<EntityMovementData> move;
        std::vector<GridIndex> indices;
        GridEntityPtr activatable;
    };
    Hint CurrentHint() const;

private:
    bool ShouldAttemptToAddAnimation(const GridResolver& resolver) const;
    bool ShouldSearch() const { return !(m_match && m_match->IsHeroModeActive()) && !m_hasActiveTutorial(); }
    static Hint FindValidMove(GridResolver& resolver);
    static std::vector<GridIndex> FindHintedIndices(GridResolver& resolver,
                                                    const std::shared_ptr<EntityMovementData>& move);
    // The largest match of the entity's own colour, or none.
    static const MatchData* GetBestMatchFromList(const GridResolver& resolver, const GridEntity& entity,
                                                 const std::vector<MatchData>& matches);
    static std::optional<SharedText> TryGetMatchCategoryForMatch(const GridResolver& resolver, const MatchData& match);
    // The entity that is meant by a cell.
    static GridEntityPtr TryGetValidEntity(const GridResolver& resolver, GridIndex index);

    engine::Routine IdleAnimation();
    void PlayHint(const Hint& hint);

    BoardIdleAnimationService& m_boardIdleAnimationService;
    std::function<bool()> m_hasActiveTutorial;
    IIdleMatch* m_match = nullptr;
    std::atomic<bool> m_localDisabled = false;
    mutable std::mutex m_lock;  // for the hint
    Hint m_hint;
};

}  // namespace Velmora::Grid
