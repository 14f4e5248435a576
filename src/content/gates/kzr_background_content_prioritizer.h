#pragma once

#include "content/gates/content_gating_system.h"
#include "world/story/story_progress_provider.h"

namespace Velmora::Content {

// Has the rest of the story fetched while the player plays, in the order in which he will come to it. It waits until he
// has been asked whether that may be.
class KZRBackgroundContentPrioritizer {
public:
    KZRBackgroundContentPrioritizer(ContentGatingSystem& gates, StoryProgressProvider& story);

    void OnPermissionToDownloadGranted();

private:
    // "BuildInfo/ContentPriorityList": the requests of each episode, the most urgent first; several in one text are
    // separated by commas.
    struct PriorityList {
        static constexpr const char* k_path = "BuildInfo/ContentPriorityList";
        std::vector<std::vector<std::string>> EpisodeContent;
        int AdvanceEpisodesToBackgroundDownload = 0;  // how many beyond the player's; below 0 all
        DESCRIBE(PriorityList, (), EpisodeContent, AdvanceEpisodesToBackgroundDownload)
    };

    VirtualContentDependency CreateBackgroundDependency() const;
    void Apply();

    ContentGatingSystem& m_gates;
    StoryProgressProvider& m_story;
    bool m_isPermitted = false;
};

}  // namespace Velmora::Content
