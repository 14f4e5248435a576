/*
 * Decides which popup the player gets on the way to a level, and reports his decision through
 * events instead of starting the level itself. Requests for a level pass the check for hearts in
 * LaunchPopupOfLevel, which opens either the level's popup or the one for lives. When the story's
 * levels are used up, the optional IAfterLastLevel supplies a level or news, with a plain popup as
 * the last resort. Launch finally hands each popup to the manager.
 */
#include "world/ui/level_popup_launcher.h"

#include "core/utils/log_utils.h"
#include "economy/ui/refills/lives_popup.h"
#include "economy/ui/stars/out_of_stars_popup.h"
#include "engine/scene/scene.h"
#include "match3/flow/level_select_popup.h"
#include "world/ui/tasks/story_popups.h"

namespace Velmora {

// The button is remembered even when it is null, so that RefreshNextLevelButton can repeat the
// choice later for whatever button is current.
void LevelPopupLauncher::SetupNextLevelButton(MatchThree::NextLevelButtonController* button) {
    m_nextLevelButton = button;
    if (!button) return;
    // Two quick taps open one popup.
    const auto ifFree = [this](auto launch) {
        // The check runs at the press, not at the setup, since popups come and go while the button
        // stays.
        return [this, launch] {
            if (m_popupManager->HasNoActivePopup()) launch();
        };
    };
    if (!m_levels.IsEndOfContent())
        return button->SetCommonState(m_levels.CurrentLevel(), ifFree([this] { LaunchLevelPopup(); }));
    // A player who doesn't take part yet gets the end-of-content state even if a level exists, so
    // that his press leads to the news first.
    const auto level = m_afterLastLevel && m_afterLastLevel->IsTakingPart() ? NextLevel() : std::nullopt;
    if (!level) return button->SetEOCState(ifFree([this] { LaunchComingSoonPopup(); }));
    // It may be over when he presses.
    button->SetOtherLevelState(*level, ifFree([this] {
        // This asks for the next level again, and falls back to the coming-soon popup if there is
        // none by now.
        DirectlyLaunchLevelSelectPopupFromPopup(MatchThreeTransitionOrigin::None, LaunchType::Enqueue, {});
    }));
}

// None when all are won.
std::optional<LevelRequest> LevelPopupLauncher::NextLevel() const {
    if (!m_levels.IsEndOfContent()) return LevelRequest{.level = m_levels.CurrentLevel()};
    return m_afterLastLevel ? m_afterLastLevel->NextLevel() : std::nullopt;
}

void LevelPopupLauncher::LaunchLevelPopup(MatchThreeTransitionOrigin origin, LaunchType launchType, Callback onClosed) {
    // With nothing left to play, the request falls back to the current level of the menu. Callers
    // who want the coming-soon popup in that case use DirectlyLaunchLevelSelectPopupFromPopup.
    LaunchPopupOfLevel(NextLevel().value_or(LevelRequest{.level = m_levels.CurrentLevel()}), origin, launchType,
                       std::move(onClosed));
}

void LevelPopupLauncher::LaunchPopupOfLevel(const LevelRequest& request, MatchThreeTransitionOrigin origin,
                                            LaunchType launchType, Callback onClosed) {
    if (!m_levels.HasHeart()) return LaunchOutOfLivesPopup(request, origin, launchType, onClosed);
    using MatchThree::LevelSelectPopup;
    LevelSelectPopup* popup = LevelSelectPopup::Create(engine::Scenes::Active().GetContainer(), request);
    if (!popup) return;
    // The request is captured by value, because the caller's reference may be gone when the player
    // presses.
    popup->OnPlayAction.Add(this, [this, request, origin] { OnPlayPressedEvent.Raise(request, origin); });
    Launch(*popup, launchType, onClosed);
}

void LevelPopupLauncher::LaunchOutOfLivesPopup(const LevelRequest& request, MatchThreeTransitionOrigin origin,
                                               LaunchType launchType, const Callback& onClosed) {
    auto* popup = m_popupManager->Make<LivesPopup>();
    if (!popup) return;
    popup->SetLaunchContext("out_of_lives");
    popup->CloseWhenRefilled();
    // What follows is decided once the popup has gone. With a heart the player gets the level he
    // asked for, always enqueued; without one he has given up, unless he is on his way to another
    // feature. The level's popup gets no onClosed, as that belongs to the popup for lives.
    popup->WhenGone(this, [this, popup, request, origin] {
        if (m_levels.HasHeart()) LaunchPopupOfLevel(request, origin, LaunchType::Enqueue);
        else if (!popup->GoingToCrossFeature()) OnGaveUpEvent.Raise(origin);
    });
    Launch(*popup, launchType, onClosed);
}

void LevelPopupLauncher::DirectlyLaunchLevelSelectPopupFromPopup(MatchThreeTransitionOrigin origin,
                                                                 LaunchType launchType, Callback onClosed) {
    if (NextLevel()) LaunchLevelPopup(origin, launchType, std::move(onClosed));
    else LaunchComingSoonPopup(launchType, std::move(onClosed));
}

void LevelPopupLauncher::LaunchComingSoonPopup(LaunchType launchType, Callback onClosed) {
    // The feature's news comes first; the plain popup stands in when no feature is bound or it has
    // nothing to tell.
    AbstractPopupController* popup = m_afterLastLevel ? m_afterLastLevel->MakeNews() : nullptr;
    if (!popup) popup = m_popupManager->Make<OutOfContentPopup>();
    if (popup) Launch(*popup, launchType, onClosed);
}

bool LevelPopupLauncher::TryLaunchOutOfStarsPopup(const std::string& reason) {
    if (m_levels.IsEndOfContent()) {
        LogUtils::ErrorLog(
            "We tried to launch the OutOfStars popup, but there is not a M3 level available because OutOfContent");
        return false;
    }
    auto* popup = m_popupManager->Make<OutOfStarsPopup>();
    if (!popup) return false;
    popup->SetLaunchContext(reason);
    // The button only records the wish, and the level's popup follows when this one has gone. The
    // flag is shared because both callbacks outlive this method.
    const auto wantsToPlay = std::make_shared<bool>(false);
    popup->SetPrimaryButtonAction([wantsToPlay] { *wantsToPlay = true; });
    popup->WhenGone(this, [this, wantsToPlay] {
        if (*wantsToPlay) LaunchLevelPopup(MatchThreeTransitionOrigin::TaskMenu);
    });
    Launch(*popup, LaunchType::Enqueue, {});
    return true;
}

void LevelPopupLauncher::TellOfMoreStars(const std::string& reason) {
    if (m_levels.IsEndOfContent()) LaunchComingSoonPopup();
    else TryLaunchOutOfStarsPopup(reason);
}

void LevelPopupLauncher::Launch(AbstractPopupController& popup, LaunchType launchType, const Callback& onClosed) {
    // The callback is attached before the popup reaches the manager, so that no closing can be
    // missed.
    if (onClosed) popup.OnPopupClosed.Add(this, onClosed);
    switch (launchType) {
        case LaunchType::Enqueue: return m_popupManager->EnqueuePopup(popup);
        case LaunchType::Push: return m_popupManager->PushPopup(popup);
        case LaunchType::Swap: return m_popupManager->SwapCurrentPopup(popup);
    }
}

}  // namespace Velmora
