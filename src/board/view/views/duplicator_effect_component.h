#pragma once

#include <vector>

#include "board/view/playback/grid_view_action.h"
#include "board/view/playback/token_playback_information.h"
#include "engine/base/event.h"
#include "engine/ui/sprite_renderer.h"

namespace Velmora::Grid {

// Sits on the view of a piece that gives copies away: the clip in which they come out of it, and the small pictures
// within the view that stand for them until they leave.
class DuplicatorEffectComponent : public engine::Component {
public:
    // Whoever still plays the clip gives way to another duplication on the same piece.
    engine::Event<const IGridViewAction&> RequestAnimationInterruptionEvent;

    const ClipRef& DuplicationAnimationClip(bool isShortened) const {
        return isShortened && m_shortenedDuplicationAnimationClip ? m_shortenedDuplicationAnimationClip
                                                                  : m_duplicationAnimationClip;
    }
    // How long after the start the copies leave, and the piece keeps its cells.
    float DelayBeforeStart(bool isShortened) const {
        return isShortened ? m_delayBeforeStartShort : m_delayBeforeStart;
    }
    float BoardWriteTime() const { return m_boardWriteTime; }
    // Copies beyond the last picture begin again with the first; null when there are none.
    engine::SpriteRenderer* InternalSpriteView(std::size_t copy) const;
    void HideInternalSprites() const;

private:
    ClipRef m_duplicationAnimationClip;
    ClipRef m_shortenedDuplicationAnimationClip;  // when what is copied becomes a special token, too
    std::vector<engine::Ref<engine::SpriteRenderer>> m_internalSpriteViews;
    float m_boardWriteTime = 0.2f;
    float m_delayBeforeStart = 0;
    float m_delayBeforeStartShort = 0;

    DESCRIBE(DuplicatorEffectComponent, (engine::Component), m_duplicationAnimationClip,
             m_shortenedDuplicationAnimationClip, m_internalSpriteViews, m_boardWriteTime, m_delayBeforeStart,
             m_delayBeforeStartShort)
};

}  // namespace Velmora::Grid
