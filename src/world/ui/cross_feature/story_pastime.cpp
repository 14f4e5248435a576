#include "world/ui/cross_feature/story_pastime.h"

#include "engine/graphics/picture_library.h"
#include "world/cases/case_data_service.h"
#include "world/story/episode_libraries.h"
#include "world/story/story_progress_provider.h"
#include "world/story/story_progression_data_store.h"
#include "world/ui/cross_feature/replay_pastime.h"

namespace Velmora {

// The story goes on as long as a chapter is under way; the next one begins only at home.
bool StoryPastime::HasOutstandingTasks() const {
    const StoryProgress& progress = m_progress.GetProgress(true);
    const auto& chapters = m_dataStore.GetChapterProgressModel().Chapters;
    const ChapterStateModel* chapter = chapters.TryGet(progress.EpisodeKey + "-" + progress.ChapterKey);
    return chapter && chapter->State == ChapterState::InProgress;
}

std::optional<UI::CrossFeaturePanelModel> StoryPastime::Find() const {
    const bool hasHearts = m_lives.IsInfinite() || m_lives.CanDeductResources();
    if (!hasHearts || m_replays.HasEnergyToReplay() || !HasOutstandingTasks()) return {};
    const EpisodeDescription* episode = m_episodes.TryGetEpisodeDescription(m_progress.GetProgress().EpisodeKey);
    if (!episode || episode->caseIDList.empty()) return {};
    const AggregatedCaseData* data = m_cases.GetCaseData(episode->caseIDList.front());
    if (!data) return {};
    const std::string& picture = data->Data.ListImageID;
    return UI::CrossFeaturePanelModel{"T[MEANWHILE]", data->Data.Name, "I[MEANWHILE_CASE]", picture,
                                      [sprite = engine::PictureLibrary::Find(picture)](
                                          const std::string&, std::shared_ptr<Content::CASK>&) { return sprite; }};
}

}  // namespace Velmora
