#pragma once

#include "content/gates/content_gating_system.h"
#include "content/gates/kzr_story_dependency_info_provider.h"
#include "content/kzr_world_builder_lod_resolver.h"
#include "content/packs/request_utils.h"
#include "services/records/splash_style_provider.h"
#include "world/story/story_progress_provider.h"

namespace Velmora::Content {

// Has the rest of the story fetched while the player plays, in the order in which he will come to it. It waits until he
// has been asked whether that may be.
class KZRBackgroundContentPrioritizer {
public:
    KZRBackgroundContentPrioritizer(PackCatalog& catalog, ContentGatingSystem& gates, StoryProgressProvider& story,
                                    const SplashStyleProvider& splashStyles, KZRWorldBuilderLODResolver& details,
                                    const KZRStoryDependencyInfoProvider& characters);

    // Both have to happen: nothing may keep the player from coming in.
    void OnEnteredContentRoot();
    void OnPermissionToDownloadGranted();

private:
    // "BuildInfo/ContentPriorityList": the requests of each episode, the most urgent first; several in one text are
    // separated by commas. "{SEASONAL_SPLASH}" stands for the picture that the title shows today, and "{WB_LODS}" for
    // each version of the world's pictures that this device uses: "LOD1". KZRStoryDependencyInfoProvider has the
    // others.
    struct PriorityList {
        static constexpr const char* k_path = "BuildInfo/ContentPriorityList";
        std::vector<std::vector<std::string>> EpisodeContent;
        int AdvanceEpisodesToBackgroundDownload = 0;  // how many beyond the player's; below 0 all
        DESCRIBE(PriorityList, (), EpisodeContent, AdvanceEpisodesToBackgroundDownload)
    };

    RequestUtils::TokenValues CreateTokens() const;
    VirtualContentDependency CreateBackgroundDependency() const;
    void Apply();

    ContentGatingSystem& m_gates;
    StoryProgressProvider& m_story;
    const SplashStyleProvider& m_splashStyles;
    KZRWorldBuilderLODResolver& m_details;
    const KZRStoryDependencyInfoProvider& m_characters;
    bool m_hasEntered = false, m_isPermitted = false;
};

}  // namespace Velmora::Content
