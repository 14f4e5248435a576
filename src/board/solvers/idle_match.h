#pragma once

#include "board/resolution/grid_resolver.h"
#include "engine/base/event.h"
#include "engine/base/math.h"
#include "engine/base/ref.h"

namespace Velmora::Grid {

// What idle animations need to know of the match that is being played, and what they ask of its view.
// Everything is called on the main thread, except that the two resolution events may come from the worker.
class IIdleMatch {
public:
    virtual ~IIdleMatch() = default;

    // None before the first board.
    virtual GridResolver* Resolver() const = 0;
    // The view on which idle animations run; they end with it. None while there is no board to see.
    virtual const engine::Tracked* GridView() const = 0;
    // Whether the view still has something to show.
    virtual bool HasIncompleteActions() const = 0;
    virtual bool IsHeroModeActive() const = 0;
    // A switch for whoever looks for faults.
    virtual bool IsHintDisabled() const = 0;

    // Lets an entity wobble and glow, moved along the ripple if asked to. Nothing happens for one without a view.
    virtual void PlayIdleHint(const GridEntity& entity, engine::Vec3 ripple, bool shouldOffset,
                              bool shouldPlayAudio) = 0;

    engine::Event<> OnNewGridEvent;
    engine::Event<> OnBoardBecameVisibleEvent;
    engine::Event<> OnInputSucceeded;
    engine::Event<> OnResolutionBeganEvent;
    engine::Event<> OnResolutionCompleteEvent;
};

}  // namespace Velmora::Grid
