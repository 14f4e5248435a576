#pragma once

#include <chrono>
#include <cstdint>
#include <optional>

#include "board/model/direction.h"
#include "board/model/grid_entity.h"
#include "board/model/grid_index.h"

namespace Velmora::Grid {

using InputTime = std::chrono::system_clock::time_point;

// A tap on a cell, as the player's hand made it.
struct GridTapActionData {
    GridIndex gridIndex;
    InputTime Timestamp = std::chrono::system_clock::now();
};

// A drag from a cell towards one of its neighbours.
struct GridDragActionData {
    GridIndex StartIndex;
    GridIndex AdjacentIndex;
    GridIndex TargetIndex;
    Grid::Direction Direction{};
    InputTime Timestamp = std::chrono::system_clock::now();
};

enum class PlayerInputResult : std::int32_t {
    FailureBlocked,
    FailureInvalid,
    FailureNoMatch,
    WaitingMoreInput,
    SuccessRegular,
    SuccessBoost,
};
DESCRIBE_ENUM(PlayerInputResult, FailureBlocked, FailureInvalid, FailureNoMatch, WaitingMoreInput, SuccessRegular,
              SuccessBoost)

// A tap or drag together with the entity that it is meant for; none when nothing there responds.
struct PlayerInputTapActionData {
    GridEntityPtr Entity;
    GridTapActionData tapActionData;

    Grid::GridIndex GridIndex() const { return tapActionData.gridIndex; }
};
struct PlayerInputDragActionData {
    GridEntityPtr StartEntity;
    GridDragActionData dragActionData;

    GridIndex StartIndex() const { return dragActionData.StartIndex; }
    GridIndex AdjacentIndex() const { return dragActionData.AdjacentIndex; }
    Grid::Direction Direction() const { return dragActionData.Direction; }
};

// A move of the player and what became of it. The rules that run for it may change the result.
struct PlayerInputActionData {
    PlayerInputResult result = PlayerInputResult::FailureBlocked;
    std::optional<PlayerInputTapActionData> doubleTapActionData;
    std::optional<PlayerInputDragActionData> dragActionData;
    std::optional<PlayerInputTapActionData> tapActionData;

    bool RegularSucceeded() const { return result == PlayerInputResult::SuccessRegular; }
    bool BoostSucceeded() const { return result == PlayerInputResult::SuccessBoost; }
};

// Input that waits for the board; at most one of these is set.
struct PendingInput {
    std::optional<GridTapActionData> doubleTapActionData;
    std::optional<GridDragActionData> dragActionData;
    std::optional<GridTapActionData> tapActionData;
    bool autoAction = false;

    bool Any() const { return doubleTapActionData || dragActionData || tapActionData || autoAction; }
};

}  // namespace Velmora::Grid
