/*
 * Offers the story to a player who has a heart but lacks the energy for a replay. Find takes the
 * episode under way, and the first of its cases gives the panel its name and picture.
 */
#include "world/ui/cross_feature/story_pastime.h"

#include "engine/graphics/picture_library.h"
#include "world/cases/case_data_service.h"
#include "world/story/episode_libraries.h"
#include "world/story/story_progression_data_store.h"
#include "world/ui/cross_feature/replay_pastime.h"

namespace Velmora {

// The one with a chapter that isn't finished. The next chapter begins only at home.
const EpisodeDescription* StoryPastime::EpisodeUnderWay() const {
    const auto& chapters = m_dataStore.GetChapterProgressModel().Chapters;
    for (const std::string& episodeID : m_episodes.Identifiers()) {
        const EpisodeDescription* episode = m_episodes.TryGetEpisodeDescription(episodeID);
        for (const std::string& chapterID : episode->chapterIDList) {
            // Chapter states are kept under both names joined: episode "a" and chapter "b" are
            // looked up as "a-b". A chapter without a state is passed over.
            const ChapterStateModel* chapter = chapters.TryGet(episodeID + "-" + chapterID);
            if (chapter && chapter->State == ChapterState::InProgress) return episode;
        }
    }
    return nullptr;
}

std::optional<UI::CrossFeaturePanelModel> StoryPastime::Find() const {
    // When even the cheapest replay can be paid for, the story isn't offered.
    if (!m_levels.HasHeart() || m_replays.HasEnergyToReplay()) return {};
    const EpisodeDescription* episode = EpisodeUnderWay();
    if (!episode || episode->caseIDList.empty()) return {};
    const AggregatedCaseData* data = m_cases.GetCaseData(episode->caseIDList.front());
    if (!data) return {};
    const std::string& picture = data->Data.ListImageID;
    // The sprite is found now and captured by value, so the callback needs neither the case data
    // nor this object.
    return UI::CrossFeaturePanelModel{"T[MEANWHILE]", data->Data.Name, "I[MEANWHILE_CASE]", picture,
                                      [sprite = engine::PictureLibrary::Find(picture)](
                                          const std::string&, std::shared_ptr<Content::CASK>&) { return sprite; }};
}

}  // namespace Velmora
