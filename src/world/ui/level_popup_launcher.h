#pragma once

#include <functional>

#include "core/popups/popup_manager.h"
#include "match3/flow/next_level_button_controller.h"
#include "match3/levels/level_menu.h"
#include "world/ui/go_to_match_three_ui_action.h"

namespace Velmora {

// The popups between home and a match-three level: what the level asks for, or why there is nothing to play.
class LevelPopupLauncher : public engine::Tracked {
public:
    using Callback = std::function<void()>;
    using LaunchType = PopupManager::LaunchTypes;

    explicit LevelPopupLauncher(ILevelMenu& levels) : m_levels(levels) {}

    // The player wants to play this level, and has a heart for it.
    engine::Event<int, MatchThreeTransitionOrigin> OnPlayPressedEvent;

    // The big button shows the next level, or that all are won.
    void SetupNextLevelButton(MatchThree::NextLevelButtonController* button);

    // What the next level asks for. Without hearts the player learns that first, and gets here when he has one again.
    // The callback comes when whatever opened has closed.
    void LaunchLevelPopup(MatchThreeTransitionOrigin origin = MatchThreeTransitionOrigin::None,
                          LaunchType launchType = LaunchType::Enqueue, Callback onClosed = {});
    // The same for popups that lead here, when perhaps there is no next level.
    void DirectlyLaunchLevelSelectPopupFromPopup(MatchThreeTransitionOrigin origin, LaunchType launchType,
                                                 Callback onClosed);
    void LaunchComingSoonPopup(LaunchType launchType = LaunchType::Enqueue, Callback onClosed = {});
    // Says where stars come from, and leads there. False when there is no level to win one in.
    bool TryLaunchOutOfStarsPopup(Callback onClosed = {});
    // How the player comes by more stars: by a level, or by waiting for new ones when he has won all.
    void TellOfMoreStars();

private:
    void LaunchOutOfLivesPopup(LaunchType launchType, Callback onClosed);
    void Launch(AbstractPopupController& popup, LaunchType launchType, const Callback& onClosed);

    ILevelMenu& m_levels;
    engine::Inject<PopupManager> m_popupManager;
    MatchThreeTransitionOrigin m_lastM3TransitionOrigin = MatchThreeTransitionOrigin::None;
};

}  // namespace Velmora
