/*
 * Moves a slider to a new progress and consumes the reward markers it reaches. PopulateRewards
 * puts each marker both in m_markers, used to destroy or mark them, and in the queue
 * m_rewardTargets, which a marker leaves when it is reached. TakeTargetsUpTo looks only at the
 * front of that queue, so rewards have to come in rising order of threshold. UpdateProgress either
 * counts in a routine or jumps. A count credits gifts first, if that is its task, and the popups
 * on the way only show them.
 */
#include "world/ui/progress/progressbar_ui_controller.h"

#include <algorithm>

#include "analytics/signals/event_signals.h"
#include "economy/ui/gifts/gift_award_utils.h"
#include "engine/scene/template.h"
#include "world/story/chapter_settings.h"
#include "world/ui/gifts/world_object_reward_ceremony.h"

namespace Velmora {

REGISTER_COMPONENT(ProgressbarUIController);

void ProgressbarUIController::OnCreated() {
    ForceUpdateBarVisuals(0);
    ShowSizzleEffect(false);
}

void ProgressbarUIController::ShowSizzleEffect(bool isVisible) const {
    if (m_barSizzleEffect) m_barSizzleEffect->SetActive(isVisible);
}

void ProgressbarUIController::ForceUpdateBarVisuals(float progress) {
    m_progress = engine::Clamp01(progress);
    if (m_sliderController) m_sliderController->SetValue(m_progress);
    OnProgressShown.Raise(m_progress);
}

// --- the markers

void ProgressbarUIController::PopulateRewards(std::vector<ProgressReward> rewards) {
    for (const Marker& marker : std::exchange(m_markers, {})) {
        if (marker) marker->GetObject().Destroy();
    }
    m_rewardTargets.clear();
    m_lastConsumedPlace.reset();
    if (m_rewardInfoPanel) m_rewardInfoPanel->Hide();
    for (std::size_t i = 0; i < rewards.size(); ++i) CreateRewardBox(std::move(rewards[i]), static_cast<int>(i));
}

void ProgressbarUIController::CreateRewardBox(ProgressReward reward, int index) {
    const std::string* thumbnail = m_taskRewardsSettings->ProgressRewardThumbnails.Find(reward.thumbnail);
    // The bar has to be set before the rewards are populated, since they are measured against
    // m_progress. At 0.4, rewards at 0.2, 0.4 and 0.8 leave markers with the indexes 1 and 2. A
    // reward without a marker is no target either, so a count neither credits nor shows it.
    if (reward.threshold < m_progress || !thumbnail || !m_sliderController) return;
    auto* marker = engine::Instantiate<ProgressbarMarkerMono>(*thumbnail, &m_sliderController->GetObject());
    if (!marker) return;
    m_sliderController->AttachObject(reward.threshold, marker->GetObject(), m_rewardBoxOffset);
    marker->Setup(std::move(reward), index);
    marker->Pressed.Add(this, &ProgressbarUIController::OnButtonPressed);
    m_markers.emplace_back(marker);
    m_rewardTargets.emplace_back(marker);
}

std::vector<ProgressbarUIController::Marker> ProgressbarUIController::TakeTargetsUpTo(float progress) {
    std::vector<Marker> reached;
    // With targets at 0.25, 0.5 and 0.75, a progress of 0.5 takes the first two. They leave the
    // queue before they are consumed, so a later call does not find them again.
    while (!m_rewardTargets.empty() && m_rewardTargets.front()->Reward().threshold <= progress) {
        reached.push_back(m_rewardTargets.front());
        m_rewardTargets.pop_front();
    }
    return reached;
}

void ProgressbarUIController::MarkIgnoreAnyRewardsBelowProgress(float progress) {
    constexpr float k_tolerance = 0.001f;
    // The tolerance catches a threshold that is ahead by a rounding error: at 0.5995, a target at
    // 0.6 is dropped too. Dropped markers stay in m_markers, but later counts neither credit nor
    // consume them.
    while (m_rewardTargets.size() > 1 && m_rewardTargets.front()->Reward().threshold <= progress + k_tolerance)
        m_rewardTargets.pop_front();
}

void ProgressbarUIController::OnButtonPressed(ProgressbarMarkerMono& marker) {
    if (!m_rewardInfoPanel || !marker.IsGift()) return;
    // Has to be read before Hide. A second press on the same marker closes the panel, a press on
    // another moves it there.
    const bool isAlreadyShown = m_rewardInfoPanel->IsShown() && m_focusedReward.Get() == &marker;
    m_rewardInfoPanel->Hide();
    if (isAlreadyShown) return;
    m_focusedReward = &marker;
    m_rewardInfoPanel->UpdateUI(marker.Reward().rewards);
    m_rewardInfoPanel->Show(marker.GetObject().LocalToWorld(m_infoOffset));
}

// --- a new progress

void ProgressbarUIController::UpdateProgress(float progress, const Steps& steps, std::function<void()> onComplete) {
    if (steps.shouldAnimate) {
        // The lambda captures nothing: a coroutine keeps its parameters in its own frame, while
        // captures would be gone with the lambda at the end of this statement.
        StartRoutine([](ProgressbarUIController& self, float progress, bool together,
                        std::function<void()> onComplete) -> engine::Routine {
            co_await self.CountProgressRoutine(progress, together);
            if (onComplete) onComplete();
        }(*this, progress, steps.ShouldCollectRewardsSimultaneously, std::move(onComplete)));
        return;
    }
    if (steps.shouldConsumeMarkers) {
        // Nobody waits for these routines, so onComplete can run before the markers are done. They
        // open no gift.
        for (const Marker& marker : TakeTargetsUpTo(progress)) StartRoutine(ConsumeRewardBox(marker, false));
    } else if (steps.shouldMarkMarkersAsComplete) {
        for (const Marker& marker : m_markers) {
            if (marker->Reward().threshold <= progress) marker->MarkComplete();
        }
    }
    ForceUpdateBarVisuals(progress);
    if (onComplete) onComplete();
}

engine::Routine ProgressbarUIController::CountProgressRoutine(float progress, bool collectsTogether) {
    const float start = m_progress, end = engine::Clamp01(progress);
    if (end <= start) {
        ForceUpdateBarVisuals(end);
        co_return;
    }
    m_countEnd = end;
    // Has to come before the loop, which takes the markers out of the queue that the credit is
    // read from.
    if (m_awardsGifts && m_creditsGifts) CreditRewardsUpTo(end);
    if (!m_countSound.empty()) m_audioDispatcher->Play(m_countSound);
    ShowSizzleEffect(true);
    std::vector<Marker> waiting;
    // Each pass adds the time of one frame, however long it waited for a marker and its popup. The
    // count stands still meanwhile and goes on from the same place.
    for (float time = 0; m_progress < end; time += engine::Time::Delta()) {
        const float part = engine::Clamp01(time / std::max(m_progressAnimationDuration, 0.001f));
        // The last step sets end itself, since an eased value a little below it would keep the
        // loop going.
        ForceUpdateBarVisuals(part < 1 ? engine::Eased(m_progressionMotionCurve, start, end, part) : end);
        for (const Marker& marker : TakeTargetsUpTo(m_progress)) {
            if (collectsTogether) waiting.push_back(marker);
            co_await ConsumeRewardBox(marker, !collectsTogether);
        }
        co_await engine::NextFrame();
    }
    if (m_awardsGifts && !waiting.empty()) {
        std::vector<ItemInformation> all;
        for (const Marker& marker : waiting)
            all.insert(all.end(), marker->Reward().rewards.begin(), marker->Reward().rewards.end());
        const ProgressbarMarkerMono& last = *waiting.back();
        if (!all.empty()) co_await LaunchGiftPopup(std::move(all), last.Reward().popupType, *m_lastConsumedPlace, true);
    }
    ShowSizzleEffect(false);
}

// All of it is the player's before the first gift opens.
void ProgressbarUIController::CreditRewardsUpTo(float progress) {
    for (const Marker& marker : m_rewardTargets) {
        if (marker->Reward().threshold > progress || !marker->IsGift()) continue;
        m_playerProvider->Player().AddRewards(marker->Reward().rewards, false);
        if (m_worldObjects) m_worldObjects->Save(marker->Reward().rewards);
        OnGiftAwarded.Raise(marker->Reward().rewards);
    }
}

engine::Routine ProgressbarUIController::ConsumeRewardBox(Marker marker, bool showsGift) {
    m_lastConsumedPlace = marker->GetObject().WorldPosition();
    if (m_rewardInfoPanel && m_focusedReward.Get() == marker.Get()) m_rewardInfoPanel->Hide();
    const ProgressReward reward = marker->Reward();
    const int index = marker->MarkerIndex();
    co_await marker->Consume();
    if (showsGift && m_awardsGifts && !reward.rewards.empty()) {
        // Judged by what is left in the queue: in a count to 0.6, a next target at 0.75 makes this
        // gift the last, one at 0.5 does not.
        const bool isLast = m_rewardTargets.empty() || m_rewardTargets.front()->Reward().threshold > m_countEnd;
        co_await LaunchGiftPopup(reward.rewards, reward.popupType, *m_lastConsumedPlace, isLast);
    }
    OnMarkerConsumed.Raise(index);
}

engine::Routine ProgressbarUIController::LaunchGiftPopup(std::vector<ItemInformation> rewards, GiftAwardPopupType type,
                                                         engine::Vec3 startPosition, bool isLast) {
    OnGiftAwardBegins.Raise();
    // The award gets a copy, because the ceremonies after the popup need the list as well. It is
    // marked as credited since that was done before the count went on, or elsewhere.
    GiftAward gift{.rewards = rewards, .textKey = "T[PROGRESS_GIFT]", .type = type, .isCredited = true};
    gift.startPosition = startPosition;
    gift.occasion = GiftOccasion;
    co_await engine::UntilDone([&](auto done) { GiftAwardUtils::Award(std::move(gift), done); });
    if (m_worldObjects) co_await m_worldObjects->PerformCeremonies(std::move(rewards));
    if (!isLast) OnGiftAwardEnds.Raise();
}

}  // namespace Velmora
