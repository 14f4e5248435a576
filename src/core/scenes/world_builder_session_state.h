#pragma once

#include <optional>

#include "engine/base/math.h"

namespace Velmora {

// Where the player last left home for.
enum class WorldBuilderTransitionOrigin { None, MatchThree, HiddenObjectGame };

// What the home scene is to show when the player comes back to it, and where its camera was. Lives as long as the game
// runs and is never saved. The other scenes write their requests here.
struct WorldBuilderSessionState {
    std::optional<engine::Vec3> LastCameraPosition;
    bool RequestPresentTaskList = false;
    bool RequestPresentHogList = false;
    bool RequestPresentCrossPromo = false;
    bool RequestPresentSeasonPassPopup = false;
    bool RequestSilentPresentSeasonPassPopup = false;
    bool RequestPresentZeVEPopup = false;
    bool RequestPresentTASEPopup = false;
    WorldBuilderTransitionOrigin TransitionOrigin = WorldBuilderTransitionOrigin::None;

    // Somebody who quits a level wants none of what the level was started from. The replay list stays asked for.
    void ResetAnyPendingPopupRequests() {
        OverrideAnyPendingPopupRequestsForSeasonPass();
        RequestPresentSeasonPassPopup = false;
        RequestSilentPresentSeasonPassPopup = false;
    }
    // The season pass's own ceremony comes instead of these.
    void OverrideAnyPendingPopupRequestsForSeasonPass() {
        RequestPresentTaskList = false;
        RequestPresentCrossPromo = false;
        RequestPresentZeVEPopup = false;
        RequestPresentTASEPopup = false;
    }
};

}  // namespace Velmora
