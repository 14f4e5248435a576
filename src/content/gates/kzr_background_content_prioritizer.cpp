/*
 * Builds one large request from the story's priority list and hands it to the gates at the
 * eventual level. Four occasions lead to Apply: the catalogue is ready, the story moves on, the
 * root is entered, or the permission is given. It does nothing until both flags are set, in
 * whichever order they come. Each request is built anew from the present progress, splash style
 * and details, so only the flags are kept in between.
 */
#include "content/gates/kzr_background_content_prioritizer.h"

#include <cmath>

#include "engine/base/resources.h"

namespace Velmora::Content {

KZRBackgroundContentPrioritizer::KZRBackgroundContentPrioritizer(PackCatalog& catalog, ContentGatingSystem& gates,
                                                                 StoryProgressProvider& story,
                                                                 const SplashStyleProvider& splashStyles,
                                                                 KZRWorldBuilderLODResolver& details,
                                                                 const KZRStoryDependencyInfoProvider& characters)
    : m_gates(gates), m_story(story), m_splashStyles(splashStyles), m_details(details), m_characters(characters) {
    // Apply ignores a false from Prioritize, which means that the packs aren't known yet; this
    // event repeats the request when they are.
    catalog.OnCatalogReady.Add(this, &KZRBackgroundContentPrioritizer::Apply);
    m_story.OnStoryProgressChanged.Add(this, &KZRBackgroundContentPrioritizer::Apply);
}

void KZRBackgroundContentPrioritizer::OnEnteredContentRoot() {
    m_hasEntered = true;
    Apply();
}

void KZRBackgroundContentPrioritizer::OnPermissionToDownloadGranted() {
    m_isPermitted = true;
    Apply();
}

void KZRBackgroundContentPrioritizer::Apply() {
    if (m_hasEntered && m_isPermitted) m_gates.Prioritize(CreateBackgroundDependency(), PriorityLevels::k_eventual);
}

RequestUtils::TokenValues KZRBackgroundContentPrioritizer::CreateTokens() const {
    RequestUtils::TokenValues tokens{{"SEASONAL_SPLASH", {m_splashStyles.GetSplashStyle()}}};
    for (const int detail : m_details.GetActiveContentLODsAndLOD0())
        tokens["WB_LODS"].push_back(fmt::format("LOD{}", detail));
    m_characters.AddTokens(tokens);
    return tokens;
}

VirtualContentDependency KZRBackgroundContentPrioritizer::CreateBackgroundDependency() const {
    constexpr float k_first = 1, k_last = 0.1f;
    VirtualContentDependency needs("ContentPriorityList");
    if (!engine::Resources::Text(PriorityList::k_path)) {
        needs.AddRequest("**");
        return needs;
    }
    const auto list = engine::Resources::Record<PriorityList>(PriorityList::k_path);
    const int advance = list->AdvanceEpisodesToBackgroundDownload;
    const std::size_t known = list->EpisodeContent.size();
    // In episode 3 with an advance of 2 the lists of the first five episodes are taken, or fewer
    // when there aren't as many. With a negative advance this value goes unused.
    const auto reached = static_cast<std::size_t>(std::max(m_story.GetProgress().EpisodeIndex, 1) + advance);
    const RequestUtils::TokenValues tokens = CreateTokens();
    std::vector<std::string> requests;
    for (std::size_t i = 0; i < (advance < 0 ? known : std::min(reached, known)); ++i) {
        for (const std::string& line : list->EpisodeContent[i])
            for (const std::string& request : RequestUtils::GetAllTokenPermutations(line, tokens))
                requests.push_back(request);
    }
    // Four requests get 1, 0.775, 0.55 and 0.325, so the last stays above 0.1. Without requests
    // the division is never reached.
    for (std::size_t i = 0; i < requests.size(); ++i)
        needs.AddRequest(requests[i], std::lerp(k_first, k_last, float(i) / float(requests.size())));
    return needs;
}

}  // namespace Velmora::Content
