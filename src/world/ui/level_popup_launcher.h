#pragma once

#include <functional>
#include <optional>

#include "core/popups/popup_manager.h"
#include "match3/flow/next_level_button_controller.h"
#include "match3/levels/level_menu.h"
#include "world/ui/go_to_match_three_ui_action.h"

namespace Velmora {

// What there is to play when the story's levels are won. A feature binds it; without one the player hears that more
// levels are on their way.
class IAfterLastLevel {
public:
    virtual ~IAfterLastLevel() = default;
    // None while the player can't play any.
    virtual std::optional<LevelRequest> NextLevel() = 0;
    // Who doesn't take part yet is invited first.
    virtual bool IsTakingPart() = 0;
    // The popup that tells the player of it; none while there is nothing to tell.
    virtual AbstractPopupController* MakeNews() = 0;
};

// The popups between home and a match-three level: what the level asks for, or why there is nothing to play.
class LevelPopupLauncher : public engine::Tracked {
public:
    using Callback = std::function<void()>;
    using LaunchType = PopupManager::LaunchTypes;

    explicit LevelPopupLauncher(ILevelMenu& levels) : m_levels(levels) {}

    // The player wants to play this level, and has a heart for it.
    engine::Event<const LevelRequest&, MatchThreeTransitionOrigin> OnPlayPressedEvent;
    // He has no heart for a level, and doesn't want to do anything else meanwhile.
    engine::Event<MatchThreeTransitionOrigin> OnGaveUpEvent;

    // The big button shows the next level, or that all are won.
    void SetupNextLevelButton(MatchThree::NextLevelButtonController* button);
    // What comes after the last level has changed.
    void RefreshNextLevelButton() { SetupNextLevelButton(m_nextLevelButton.Get()); }

    // What the next level asks for. Without hearts the player learns that first, and gets here when he has one again.
    // The callback comes when whatever opened has closed.
    void LaunchLevelPopup(MatchThreeTransitionOrigin origin = MatchThreeTransitionOrigin::None,
                          LaunchType launchType = LaunchType::Enqueue, Callback onClosed = {});
    // The same for any level.
    void LaunchPopupOfLevel(const LevelRequest& request, MatchThreeTransitionOrigin origin, LaunchType launchType,
                            Callback onClosed = {});
    // The same for popups that lead here, when perhaps there is no next level.
    void DirectlyLaunchLevelSelectPopupFromPopup(MatchThreeTransitionOrigin origin, LaunchType launchType,
                                                 Callback onClosed);
    void LaunchComingSoonPopup(LaunchType launchType = LaunchType::Enqueue, Callback onClosed = {});
    // Says where stars come from, and leads there. False when there is no level to win one in. The accounts are told
    // the reason.
    bool TryLaunchOutOfStarsPopup(const std::string& reason);
    // How the player comes by more stars: by a level, or by waiting for new ones when he has won all.
    void TellOfMoreStars(const std::string& reason);

private:
    void LaunchOutOfLivesPopup(const LevelRequest& request, MatchThreeTransitionOrigin origin, LaunchType launchType,
                               const Callback& onClosed);
    std::optional<LevelRequest> NextLevel() const;
    void Launch(AbstractPopupController& popup, LaunchType launchType, const Callback& onClosed);

    ILevelMenu& m_levels;
    engine::Ref<MatchThree::NextLevelButtonController> m_nextLevelButton;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<IAfterLastLevel> m_afterLastLevel;
};

}  // namespace Velmora
