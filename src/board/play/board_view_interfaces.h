#pragma once

#include <memory>
#include <vector>

#include "board/resolution/grid_resolver.h"
#include "engine/base/math.h"
#include "engine/base/ref.h"

namespace Velmora::Grid {

// Steps of a board that are ready to be shown, in their order. Nobody changes them any more, so they may be read while
// the board already works on the next ones.
struct StagesToShow {
    using Stages = std::vector<std::shared_ptr<const GridResolutionStage>>;

    Stages stages;
    int firstIndex = 0;        // the first one's number, counted from the last move
    bool isFirst = false;      // the first ones after a move: the playback's clock starts again
    bool isLast = false;       // nothing follows until the next move
    bool followsMove = false;  // the player's hand began this, and not the game by itself
};

// What the player's hand does on the board. Each answers whether it became a move.
class IBoardInput {
public:
    virtual ~IBoardInput() = default;
    virtual bool OnTapped(const GridTapActionData& tap) = 0;
    virtual bool OnDoubleTapped(const GridTapActionData& tap) = 0;
    virtual bool OnDragged(const GridDragActionData& drag) = 0;
};

// One board on the screen, as the game that plays it sees it: it shows what happened, step by step, and tells how far
// it has come. Main thread only.
class IGridViewController {
public:
    virtual ~IGridViewController() = default;

    // Queues the steps behind those that are still being shown. When a new playback begins, what still runs of the last
    // one finishes beside it.
    virtual void Show(const StagesToShow& steps) = 0;

    // Whether anything that was shown still moves or waits for its time.
    virtual bool IsPlaying() const = 0;
    // Whether nothing more will vanish or change, so that the player may go on. What still falls keeps its cells busy.
    virtual bool IsReadyForInput() const = 0;
    // Whether something is, or will be, going on in the cell.
    virtual bool IsBusy(GridIndex index) const = 0;

    // The player has seen enough: pays out what is under way and lets everything else stand still.
    virtual void FinishRewardsAndFreeze() = 0;

    // A board that takes another's place comes in from the right, while the other leaves to the left.
    virtual void SlideIn() = 0;
    virtual void SlideOut() = 0;
    virtual bool IsSliding() const = 0;

    // Ends with the picture of the board. For animations that run on it.
    virtual const engine::Tracked* GridView() const = 0;
    // Lets an entity wobble and glow, moved along the ripple if asked to. Nothing happens for one without a view.
    virtual void PlayIdleHint(const GridEntity& entity, engine::Vec3 ripple, bool shouldOffset,
                              bool shouldPlayAudio) = 0;
};

// Makes the picture of a board as it stands. The input goes to the game until the picture is destroyed.
class IGridViewControllerFactory {
public:
    virtual ~IGridViewControllerFactory() = default;
    virtual std::unique_ptr<IGridViewController> Create(GridResolver& resolver, IBoardInput& input) = 0;
};

}  // namespace Velmora::Grid
