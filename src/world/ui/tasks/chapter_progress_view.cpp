/*
 * Shows a chapter's progress as a bar with a percentage. Show sets the bar at once and fills it
 * with the rewards still to come, and CountTo then animates from that state to a new value. The
 * text follows the bar through OnProgressShown, so neither method writes the number itself.
 */
#include "world/ui/tasks/chapter_progress_view.h"

#include <cmath>

#include "ui/text/localisation_utils.h"
#include "world/story/story_progression_manager.h"

namespace Velmora {

REGISTER_COMPONENT(ChapterProgressView);

void ChapterProgressView::OnCreated() {
    if (!m_bar || !m_percent) return;
    // The bar reports a fraction: 0.426 is shown as 43.
    m_bar->OnProgressShown.Add(this, [this](float progress) {
        const std::string number = LocalisationUtils::GetLocalisedDouble(std::round(progress * 100));
        m_percent->SetText(LocalisationUtils::GetLocalisedTextFromKey(
            LocalisationUtils::CommonLocalisationKey(CommonKey::Percent), {number}));
    });
}

void ChapterProgressView::Show(float progress) {
    if (!m_bar) return;
    m_bar->ForceUpdateBarVisuals(progress);
    std::vector<ProgressReward> rewards;
    for (const ProgressRewardModel& reward : m_story->GetRewardsToCome())
        rewards.push_back({reward.CompletionPercentage, reward.Thumbnail, reward.StandardRewards()});
    m_bar->PopulateRewards(std::move(rewards));
}

engine::Routine ChapterProgressView::CountTo(float progress) {
    m_eventNotifier->NotifyListeners("OnTaskMenuProgressCountStarted");
    // A difference under 0.001, a tenth of a percentage point, isn't worth an animation.
    if (!m_bar || std::abs(progress - m_bar->GetCurrentProgress()) < 0.001f) co_return;
    co_await m_bar->CountProgressRoutine(progress);
    m_eventNotifier->NotifyListeners("OnTaskMenuProgressCountEnded");
}

std::optional<engine::Vec3> ChapterProgressView::PlaceOfReachedReward() const {
    return m_bar ? m_bar->LastConsumedPlace() : std::nullopt;
}

}  // namespace Velmora
