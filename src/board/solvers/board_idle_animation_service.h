#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <vector>

#include "board/solvers/idle_match.h"
#include "engine/base/describe.h"
#include "engine/base/routine.h"

namespace Velmora::Grid {

struct BoardIdleSettings {
    // Seconds without anything happening: on a new board, on any other, and from one animation to the next while the
    // last one shown is not the first of the list.
    float initialDelayToIdle = 2;
    float delayToIdleAnimation = 5;
    float delayBetweenIdleAnimations = 5;

    DESCRIBE(BoardIdleSettings, (), initialDelayToIdle, delayToIdleAnimation, delayBetweenIdleAnimations)
};

// Brings a board to life that the player leaves alone: shows one of the registered animations every few seconds, and
// stops them as soon as the board plays or resolves again.
class BoardIdleAnimationService {
public:
    using Settings = BoardIdleSettings;
    // Makes the animation anew each time it is shown. Builders may come and go on any thread.
    using IdleAnimationBuilder = std::function<engine::Routine()>;

    explicit BoardIdleAnimationService(Settings settings) : m_settings(settings) {}
    ~BoardIdleAnimationService() { SetMatch(nullptr); }
    BoardIdleAnimationService(const BoardIdleAnimationService&) = delete;
    BoardIdleAnimationService& operator=(const BoardIdleAnimationService&) = delete;

    // An owner may register several; removing takes away its first one, and tells whether there was one.
    void AddIdleAnimationBuilder(const void* owner, IdleAnimationBuilder builder);
    bool RemoveIdleAnimationBuilder(const void* owner);
    void Reset();

    // None between matches.
    void SetMatch(IIdleMatch* match);
    // Once a frame, with the seconds since the last one.
    void Update(float deltaTime);
    void StopAllActiveIdleAnimations();

    bool IdlesActive() const { return m_isBoardVisible; }
    bool IsPlaybackInProgress() const { return m_match && m_match->HasIncompleteActions(); }
    bool IsResolutionInProgress() const { return m_resolutionInProgress; }

private:
    struct Builder {
        const void* owner;
        IdleAnimationBuilder build;
    };

    void OnNewGrid() { m_timer = m_settings.delayToIdleAnimation - m_settings.initialDelayToIdle; }
    void OnBoardBecameVisible() { m_isBoardVisible = true; }
    void OnInputSucceeded() { m_timer = 0; }
    void OnGridResolutionStarted() { m_resolutionInProgress = true; }
    void OnResolutionComplete() { m_resolutionInProgress = false; }
    IdleAnimationBuilder TakeNextBuilder();

    const Settings m_settings;
    IIdleMatch* m_match = nullptr;
    mutable std::mutex m_lock;  // for the builders
    std::vector<Builder> m_idleAnimationBuilders;
    std::vector<engine::RoutineHandle> m_activeIdleEffects;
    std::atomic<bool> m_resolutionInProgress = false;
    bool m_isBoardVisible = false;
    std::size_t m_lastAnimBuilderIndex = 0;
    float m_timer = 0;
};

}  // namespace Velmora::Grid
