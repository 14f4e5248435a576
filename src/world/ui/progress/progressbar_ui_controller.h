#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "analytics/signals/event_signals.h"
#include "core/audio/audio_dispatcher.h"
#include "core/popups/popup_manager.h"
#include "economy/player/player.h"
#include "engine/animation/easing.h"
#include "ui/controls/slider_controller.h"
#include "world/ui/progress/progress_reward_info_panel.h"
#include "world/ui/progress/progressbar_marker.h"

namespace Velmora {

class WorldObjectRewardCeremony;
struct ChapterTaskRewardsSettings;

// A progress bar with rewards along the way. It counts up to where the player is now, and gives him every reward that
// it passes, unless others do that. A touch tells what a reward holds. Everything counts from 0 to 1.
class ProgressbarUIController : public engine::Component {
public:
    // How the bar goes to a new progress.
    struct Steps {
        bool shouldAnimate = true;  // counts, and consumes what it passes
        // Without an animation:
        bool shouldConsumeMarkers = false;
        bool shouldMarkMarkersAsComplete = false;
        // All gifts at the end instead of each at its marker.
        bool ShouldCollectRewardsSimultaneously = false;
    };

    engine::Event<float> OnProgressShown;
    engine::Event<int> OnMarkerConsumed;
    engine::Event<> OnGiftAwardBegins;
    // Not after the last gift of a count: the count itself ends then.
    engine::Event<> OnGiftAwardEnds;
    engine::Event<const std::vector<ItemInformation>&> OnGiftAwarded;
    const char* GiftOccasion = ItemReceivedSignal::k_midChapter;  // for the records

    // In place of those before. What lies behind the bar already is left out.
    void PopulateRewards(std::vector<ProgressReward> rewards);
    void UpdateProgress(float progress, const Steps& steps, std::function<void()> onComplete = {});
    engine::Routine CountProgressRoutine(float progress, bool collectsTogether = false);
    // The bar alone.
    void ForceUpdateBarVisuals(float progress);
    // The player has had them elsewhere. The last one always stays to be reached.
    void MarkIgnoreAnyRewardsBelowProgress(float progress);
    float GetCurrentProgress() const { return m_progress; }
    // Of the marker that was reached last, in the world; for ceremonies that begin there.
    std::optional<engine::Vec3> LastConsumedPlace() const { return m_lastConsumedPlace; }

protected:
    void OnCreated() override;

private:
    using Marker = engine::Ref<ProgressbarMarkerMono>;

    void CreateRewardBox(ProgressReward reward, int index);
    std::vector<Marker> TakeTargetsUpTo(float progress);
    void CreditRewardsUpTo(float progress);
    engine::Routine ConsumeRewardBox(Marker marker, bool showsGift);
    engine::Routine LaunchGiftPopup(std::vector<ItemInformation> rewards, GiftAwardPopupType type,
                                    engine::Vec3 startPosition, bool isLast);
    void OnButtonPressed(ProgressbarMarkerMono& marker);
    void ShowSizzleEffect(bool isVisible) const;

    engine::Ref<UI::SliderController> m_sliderController;
    engine::Ref<ProgressRewardInfoPanel> m_rewardInfoPanel;
    engine::Ref<engine::Object> m_barSizzleEffect;
    bool m_awardsGifts = true;   // otherwise somebody else does when they are reached
    bool m_creditsGifts = true;  // otherwise they are the player's already, and only shown
    std::string m_countSound = "heroMode/hero_mode_beam";
    float m_progressAnimationDuration = 0.8f;
    engine::Ease m_progressionMotionCurve = engine::Ease::EaseInOutSine;
    float m_rewardBoxOffset = 0;  // of the markers, upwards
    engine::Vec2 m_infoOffset{0, 60};

    std::vector<Marker> m_markers;
    std::deque<Marker> m_rewardTargets;  // still to be reached
    Marker m_focusedReward;              // the panel tells of it
    float m_progress = 0;
    float m_countEnd = 0;
    std::optional<engine::Vec3> m_lastConsumedPlace;
    engine::Inject<ChapterTaskRewardsSettings> m_taskRewardsSettings;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<WorldObjectRewardCeremony> m_worldObjects;
    DESCRIBE(ProgressbarUIController, (engine::Component), m_sliderController, m_rewardInfoPanel, m_barSizzleEffect,
             m_awardsGifts, m_creditsGifts, m_countSound, m_progressAnimationDuration, m_progressionMotionCurve,
             m_rewardBoxOffset, m_infoOffset)
};

}  // namespace Velmora
