#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "world/cases/aggregated_case_data.h"

namespace Velmora {

class ChapterLibrary;
class EpisodeLibrary;
class StoryProgressionDataStore;
struct EpisodeAndChapterSettings;
namespace Content {
class ContentAbstractionSystem;
}

// All cases of the story, in the order in which it brings them, each as far as the player is. A case opens when its
// episode or chapter has begun.
class CaseDataService {
public:
    static constexpr const char* k_dataFolder = "CASE/DATA";
    static constexpr const char* k_rewardFolder = "CASE/REWARDS";

    CaseDataService(StoryProgressionDataStore& story, const EpisodeLibrary& episodes, const ChapterLibrary& chapters,
                    const EpisodeAndChapterSettings& settings, HiddenObject::HOGManager& hogManager,
                    Content::ContentAbstractionSystem& cas);

    // Reads the files; again when another player's save was loaded.
    void Initialize();
    // Takes in what the player has done since.
    void UpdateCases();

    std::vector<std::string> GetOrderedCaseIDs(bool displayableOnly) const;
    // Some case tells more than when the player looked last.
    bool AnyNewClues();
    // None, with an error in the log, for an id that no file has.
    AggregatedCaseData* GetCaseData(const std::string& caseID) const;

private:
    void LoadCases();
    void ReportMissingCases() const;
    void AddToOrder(const std::vector<std::string>& caseIDs, bool isReached);

    StoryProgressionDataStore& m_story;
    const EpisodeLibrary& m_episodes;
    const ChapterLibrary& m_chapters;
    const EpisodeAndChapterSettings& m_settings;
    HiddenObject::HOGManager& m_hogManager;
    Content::ContentAbstractionSystem& m_cas;
    engine::OrderedMap<std::string, std::unique_ptr<AggregatedCaseData>> m_caseData;
    std::vector<std::string> m_orderedCaseIDs;
};

}  // namespace Velmora
