/*
 * Picks a possible move while the board resolves, keeps it as the current hint, and plays it later
 * from a routine handed to the idle animation service. TryAddIdleAnimation drops the old hint and
 * its builder, searches, stores the result and registers the builder again. The hint is the state
 * shared between search and animation, so it is replaced and copied under m_lock. The routine
 * reads it when it runs, so a hint cleared in the meantime plays nothing.
 */
#include "board/solvers/idle_hint_controller.h"

#include <algorithm>

#include <fmt/format.h>
#include <boost/algorithm/string/predicate.hpp>

#include "board/rules/swaps.h"
#include "core/utils/log_utils.h"

namespace Velmora::Grid {

namespace {

constexpr int k_mostSwaps = 10;

}  // namespace

void IdleHintController::SetMatch(IIdleMatch* match) { m_match = match; }

void IdleHintController::SetLocalDisabled(bool disabled) {
    m_localDisabled = disabled;
    if (!disabled) return;
    ClearHintedMove();
    // The builder captures this. The destructor comes through here as well, so the service doesn't
    // keep a callback into a destroyed controller.
    m_boardIdleAnimationService.RemoveIdleAnimationBuilder(this);
}

void IdleHintController::ClearHintedMove() {
    const std::lock_guard lock(m_lock);
    m_hint = {};
}

IdleHintController::Hint IdleHintController::CurrentHint() const {
    const std::lock_guard lock(m_lock);
    return m_hint;
}

void IdleHintController::TryAddIdleAnimation(GridResolver& resolver) {
    if (Disabled() || !ShouldAttemptToAddAnimation(resolver)) return;
    // Cleared before ShouldSearch is asked, so that no outdated hint stays behind when the search
    // is skipped.
    ClearHintedMove();
    m_boardIdleAnimationService.RemoveIdleAnimationBuilder(this);
    if (!ShouldSearch()) return;
    // Searches without holding m_lock, which is then taken just to store the result, so readers of
    // the hint don't wait for the search.
    Hint found = FindValidMove(resolver);
    {
        const std::lock_guard lock(m_lock);
        m_hint = std::move(found);
    }
    // Registered even if nothing was found: PlayHint does nothing with an empty hint, and the next
    // call searches again.
    m_boardIdleAnimationService.AddIdleAnimationBuilder(this, [this] { return IdleAnimation(); });
}

// A hint holds until the board has changed.
bool IdleHintController::ShouldAttemptToAddAnimation(const GridResolver& resolver) const {
    const Hint hint = CurrentHint();
    const GridResolutionStage* previous = resolver.PreviousResolutionStage();
    return resolver.SuccessfulPlayerAction() || (!hint.move && !hint.activatable) ||
           (previous && !previous->PreGameBoostsTransformedEntities().empty());
}

IdleHintController::Hint IdleHintController::FindValidMove(GridResolver& resolver) {
    RandomNumberProvider& random = resolver.CurrentResolutionStage().Random();
    // The list must not be empty, which both uses check first. The remainder keeps the index in
    // range: a draw of 23 among 10 swaps picks number 3.
    const auto pick = [&random](const auto& list) {
        return list[static_cast<std::size_t>(random.Next()) % list.size()];
    };
    const GridRuleUtils::Movements swaps = GridRuleUtils::GetValidSwapActions(resolver, k_mostSwaps);
    if (!swaps.empty()) {
        const auto move = pick(swaps);
        return {move, FindHintedIndices(resolver, move), nullptr};
    }
    const GridEntityList activatables = GridRuleUtils::GetActivatableEntities(resolver);
    if (!activatables.empty()) return {nullptr, {}, pick(activatables)};
    LogUtils::WarningLog("No Valid Activators for Idle Hint - this means that there are no valid moves");
    return {};
}

std::vector<GridIndex> IdleHintController::FindHintedIndices(GridResolver& resolver,
                                                             const std::shared_ptr<EntityMovementData>& move) {
    const GridRuleContainer& container = resolver.RuleContainer();
    const GridEntity& hinted = *move->entity;
    const GridIndex start = hinted.Origin(), target = start + move->offset;
    const GridEntity* partner =
        container.GetGridEntityAtIndexWithRule(resolver.CurrentModel(), target, GridEntityRuleID::Swappable);
    if (!partner) return {};
    const auto isSpecial = [&](const GridEntity& entity) {
        return container.GridEntityHasRule(entity, GridEntityRuleID::Activatable);
    };
    // A swap with a special token needs no match, so just the two swapped cells are hinted.
    if (isSpecial(hinted) || isSpecial(*partner)) return {start, partner->Origin()};

    // The partner moves the opposite way at the same time, so the matches are sought for the
    // complete swap.
    const auto displaced =
        std::make_shared<EntityMovementData>(partner, -move->offset, EntityMovementCause::DisplacedByInput);
    const std::vector<MatchData> matches = GridRuleUtils::GetMatchesCreatedByMoveAction(resolver, {move, displaced});
    const MatchData* match = matches.size() == 1 ? &matches.front() : GetBestMatchFromList(resolver, hinted, matches);
    if (!match) return {};
    std::vector<GridIndex> indices = match->matchedIndices;
    // The match names the cell where the hinted entity would land, but the animation needs the one
    // where it stands. For a move from (2,3) to (3,3), a match of (3,3), (3,4), (3,5) becomes
    // (2,3), (3,4), (3,5).
    std::replace(indices.begin(), indices.end(), target, start);
    return indices;
}

const MatchData* IdleHintController::GetBestMatchFromList(const GridResolver& resolver, const GridEntity& entity,
                                                          const std::vector<MatchData>& matches) {
    const auto colour = GridRuleUtils::TryGetMatchCategoryForEntity(&entity, resolver);
    const MatchData* best = nullptr;
    for (const MatchData& match : matches) {
        // Of matches equal in size the first one stays, and the size is compared before the
        // costlier count of colours.
        if (best && match.matchedIndices.size() <= best->matchedIndices.size()) continue;
        const auto matchColour = TryGetMatchCategoryForMatch(resolver, match);
        if (colour && matchColour && boost::iequals(colour->ToString(), matchColour->ToString())) best = &match;
    }
    return best;
}

std::optional<SharedText> IdleHintController::TryGetMatchCategoryForMatch(const GridResolver& resolver,
                                                                          const MatchData& match) {
    // Counts colours on the board as it is before the swap, where the target cell still holds the
    // partner. With a blue partner there and two reds beside it, red wins by 2 to 1. On a tie the
    // colour met first wins.
    std::vector<std::pair<SharedText, int>> counts;
    for (const GridIndex index : match.matchedIndices) {
        const auto colour =
            GridRuleUtils::TryGetMatchCategoryForEntity(TryGetValidEntity(resolver, index).get(), resolver);
        if (!colour) continue;
        auto count =
            std::find_if(counts.begin(), counts.end(), [&](const auto& known) { return known.first == *colour; });
        if (count == counts.end()) count = counts.insert(counts.end(), {*colour, 0});
        ++count->second;
    }
    const auto most = std::max_element(counts.begin(), counts.end(),
                                       [](const auto& a, const auto& b) { return a.second < b.second; });
    return most == counts.end() ? std::nullopt : std::optional(most->first);
}

GridEntityPtr IdleHintController::TryGetValidEntity(const GridResolver& resolver, GridIndex index) {
    const std::lock_guard lock(resolver.Lock());
    // Matchable is asked for first, so it takes precedence where a cell holds both kinds.
    for (const GridEntityRuleID rule : {GridEntityRuleID::Matchable, GridEntityRuleID::Swappable}) {
        if (const GridEntity* entity =
                resolver.RuleContainer().GetGridEntityAtIndexWithRule(resolver.CurrentModel(), index, rule))
            return entity;
    }
    LogUtils::WarningLog(fmt::format("no matchable or swappable gridEntity at {} for current hint", index.ToString()));
    return nullptr;
}

engine::Routine IdleHintController::IdleAnimation() {
    if (!m_match || !m_match->Resolver() || m_hasActiveTutorial() ||
        m_boardIdleAnimationService.IsPlaybackInProgress() || m_boardIdleAnimationService.IsResolutionInProgress()) {
        co_return;
    }
    // Who aims a boost looks for other things than a swap.
    if (!m_match->Resolver()->RuleContainer().CurrentBoostData().SelectedBoostID.empty()) co_return;
    PlayHint(CurrentHint());
    co_await engine::NextFrame();
}

void IdleHintController::PlayHint(const Hint& hint) {
    if (hint.activatable) m_match->PlayIdleHint(*hint.activatable, {}, false, true);
    if (!hint.move) return;
    const engine::Vec3 ripple(hint.move->offset.ToVector2());
    for (const GridIndex index : hint.indices) {
        const GridEntityPtr entity = TryGetValidEntity(*m_match->Resolver(), index);
        if (!entity) continue;
        const bool isMoved = *entity == *hint.move->entity;
        // In a plain swap both entities are offset, towards each other. In a longer match just the
        // moved one is: with an offset of (1,0) and three cells it gets (1,0) and true, the other
        // two (-1,0) and false.
        const bool shouldOffset = ripple.Length() > 0 && (hint.indices.size() == 2 || isMoved);
        m_match->PlayIdleHint(*entity, isMoved ? ripple : ripple * -1, shouldOffset, shouldOffset);
    }
}

}  // namespace Velmora::Grid
