/*
 * Starts idle animations from a list of registered builders, one each time a delay has run out,
 * and stops them once the match plays or resolves. The match's events set the flags and the timer
 * that Update reads every frame, so SetMatch has to connect a match before anything can be shown.
 * The lock guards the builder list alone, not the timer or the running effects.
 */
#include "board/solvers/board_idle_animation_service.h"

#include <algorithm>

namespace Velmora::Grid {

void BoardIdleAnimationService::AddIdleAnimationBuilder(const void* owner, IdleAnimationBuilder builder) {
    const std::lock_guard lock(m_lock);
    m_idleAnimationBuilders.push_back({owner, std::move(builder)});
}

bool BoardIdleAnimationService::RemoveIdleAnimationBuilder(const void* owner) {
    const std::lock_guard lock(m_lock);
    const auto found = std::find_if(m_idleAnimationBuilders.begin(), m_idleAnimationBuilders.end(),
                                    [owner](const Builder& builder) { return builder.owner == owner; });
    if (found == m_idleAnimationBuilders.end()) return false;
    // Later builders move down one place while the rotation index stays as it is; the modulo in
    // TakeNextBuilder brings it back into range.
    m_idleAnimationBuilders.erase(found);
    return true;
}

void BoardIdleAnimationService::Reset() {
    const std::lock_guard lock(m_lock);
    m_idleAnimationBuilders.clear();
}

void BoardIdleAnimationService::SetMatch(IIdleMatch* match) {
    if (m_match) {
        m_match->OnNewGridEvent.RemoveAll(this);
        m_match->OnBoardBecameVisibleEvent.RemoveAll(this);
        m_match->OnInputSucceeded.RemoveAll(this);
        m_match->OnResolutionBeganEvent.RemoveAll(this);
        m_match->OnResolutionCompleteEvent.RemoveAll(this);
    }
    StopAllActiveIdleAnimations();
    // The old match can no longer report the end of its resolution, and a flag left set would hold
    // up the idles of the new one.
    m_resolutionInProgress = false;
    m_match = match;
    if (!m_match) return;
    m_match->OnNewGridEvent.Add(this, &BoardIdleAnimationService::OnNewGrid);
    m_match->OnBoardBecameVisibleEvent.Add(this, &BoardIdleAnimationService::OnBoardBecameVisible);
    m_match->OnInputSucceeded.Add(this, &BoardIdleAnimationService::OnInputSucceeded);
    m_match->OnResolutionBeganEvent.Add(this, &BoardIdleAnimationService::OnGridResolutionStarted);
    m_match->OnResolutionCompleteEvent.Add(this, &BoardIdleAnimationService::OnResolutionComplete);
}

void BoardIdleAnimationService::Update(float deltaTime) {
    if (IsPlaybackInProgress() || m_resolutionInProgress) return StopAllActiveIdleAnimations();
    if (!IdlesActive()) return;
    m_timer += deltaTime;
    const bool isFirst = m_lastAnimBuilderIndex == 0;
    // After any builder but the first, the shorter delay decides: with 5 and 3 seconds the next
    // one starts once the timer passes 3, but after the first one it has to pass 5.
    if (m_timer <= m_settings.delayToIdleAnimation && (isFirst || m_timer <= m_settings.delayBetweenIdleAnimations))
        return;
    m_timer = 0;
    const engine::Tracked* view = m_match ? m_match->GridView() : nullptr;
    const IdleAnimationBuilder build = view ? TakeNextBuilder() : nullptr;
    // The builder runs as a copy and after the lock is released, so it may add or remove builders
    // itself without a deadlock.
    if (build) m_activeIdleEffects.push_back(engine::RoutineRunner::Start(build(), view));
}

BoardIdleAnimationService::IdleAnimationBuilder BoardIdleAnimationService::TakeNextBuilder() {
    const std::lock_guard lock(m_lock);
    if (m_idleAnimationBuilders.empty()) return nullptr;
    // Steps on before it reads: starting from index 0 with three builders, the order is 1, 2, 0.
    m_lastAnimBuilderIndex = (m_lastAnimBuilderIndex + 1) % m_idleAnimationBuilders.size();
    return m_idleAnimationBuilders[m_lastAnimBuilderIndex].build;
}

void BoardIdleAnimationService::StopAllActiveIdleAnimations() {
    for (engine::RoutineHandle& effect : m_activeIdleEffects) effect.Stop();
    m_activeIdleEffects.clear();
}

}  // namespace Velmora::Grid
