/*
 * Loads the story's cases from their files, keeps them in story order and opens those whose
 * episode or chapter has begun. Loading fills a map by case id, in which each case is joined with
 * its rewards; updating then rebuilds the ordered id list from the episode, chapter and
 * coming-soon settings. The list holds only ids found in the map, so loading has to come before
 * updating, as it does in Initialize.
 */
#include "world/cases/case_data_service.h"

#include <algorithm>

#include "content/content_abstraction_system.h"
#include "core/utils/log_utils.h"
#include "hidden_object/replay/hog_manager.h"
#include "world/story/episode_libraries.h"
#include "world/story/story_progression_data_store.h"

namespace Velmora {

namespace {

// Every file of a folder; one that can't be read is named in the log and left out.
template <class Model>
std::vector<Model> LoadAll(Content::ContentAbstractionSystem& cas, const char* folder) {
    std::vector<Model> models;
    // A folder that yields no names gives an empty result, not an error.
    for (const std::string& name :
         cas.GetResourceNamesAtPath(folder, {.full = true}).value_or(std::vector<std::string>{})) {
        const auto text = cas.LoadAllText(name);
        if (!text || text->empty()) {
            LogUtils::ErrorLog("Failed to load " + name + " via CAS");
            continue;
        }
        // The try block sits inside the loop so that one malformed file costs only its own model
        // and the rest still load.
        try {
            Model model;
            engine::JsonReader(name).Read(model, engine::ParseJson(*text, name)).LogProblems();
            models.push_back(std::move(model));
        } catch (const engine::DataError& error) {
            LogUtils::ErrorLog("Failed to deserialize json " + std::string(error.what()));
        }
    }
    return models;
}

}  // namespace

CaseDataService::CaseDataService(StoryProgressionDataStore& story, const EpisodeLibrary& episodes,
                                 const ChapterLibrary& chapters, const EpisodeAndChapterSettings& settings,
                                 HiddenObject::HOGManager& hogManager, Content::ContentAbstractionSystem& cas)
    : m_story(story),
      m_episodes(episodes),
      m_chapters(chapters),
      m_settings(settings),
      m_hogManager(hogManager),
      m_cas(cas) {}

// The map must be filled before the other two steps search it. Missing cases are reported here
// once, because UpdateCases runs often and skips them silently.
void CaseDataService::Initialize() {
    LoadCases();
    ReportMissingCases();
    UpdateCases();
}

void CaseDataService::LoadCases() {
    m_caseData.clear();
    // Read once, ahead of the cases, so that each case can look up its reward by id; a case
    // without one gets nullopt.
    const auto rewards = LoadAll<CaseRewardDataModel>(m_cas, k_rewardFolder);
    for (CaseDataModel& data : LoadAll<CaseDataModel>(m_cas, k_dataFolder)) {
        const auto reward = std::ranges::find(rewards, data.ID, &CaseRewardDataModel::ID);
        // Copied because data is moved from below, while the id is still needed as the key.
        const std::string id = data.ID;
        if (m_caseData.contains(id)) LogUtils::ErrorLog("Two files describe the case " + id);
        // With two files for one id, the one read later replaces the earlier.
        m_caseData[id] = std::make_unique<AggregatedCaseData>(
            std::move(data), reward == rewards.end() ? std::nullopt : std::optional(*reward), m_story.DataModelProvider,
            m_hogManager);
    }
}

void CaseDataService::ReportMissingCases() const {
    const auto report = [this](const std::vector<std::string>& caseIDs) {
        // The result is dropped on purpose: GetCaseData writes the log entry for an unknown id.
        for (const std::string& id : caseIDs) GetCaseData(id);
    };
    for (const EpisodeDescription& episode : m_settings.episodeDescriptions) report(episode.caseIDList);
    for (const ChapterDescription& chapter : m_settings.chapterDescriptions) report(chapter.caseIDList);
    report(m_settings.comingSoonCaseIDs);
}

// Builds the order afresh: for each episode its own cases, then those of its chapters, and after
// all episodes the coming-soon ones.
void CaseDataService::UpdateCases() {
    m_orderedCaseIDs.clear();
    const auto& episodeStates = m_story.GetEpisodeProgressModel().Episodes;
    const auto& chapterStates = m_story.GetChapterProgressModel().Chapters;
    for (const std::string& episodeID : m_episodes.Identifiers()) {
        const EpisodeDescription* episode = m_episodes.TryGetEpisodeDescription(episodeID);
        const EpisodeStateModel* state = episodeStates.TryGet(episodeID);
        // An episode without a saved state counts as not begun.
        AddToOrder(episode->caseIDList, state && state->State != EpisodeState::ToDo);
        for (const std::string& chapterID : episode->chapterIDList) {
            const ChapterDescription* chapter = m_chapters.TryGetChapterDescription(chapterID);
            // Chapter states are keyed by both ids, so chapter "C2" of episode "E1" is looked up
            // as "E1-C2".
            const ChapterStateModel* chapterState = chapterStates.TryGet(episodeID + "-" + chapterID);
            if (chapter) AddToOrder(chapter->caseIDList, chapterState && chapterState->State != ChapterState::ToDo);
        }
    }
    AddToOrder(m_settings.comingSoonCaseIDs, false);
}

void CaseDataService::AddToOrder(const std::vector<std::string>& caseIDs, bool isReached) {
    for (const std::string& id : caseIDs) {
        // A case without a file was named in the log when the files were read.
        const auto* found = m_caseData.Find(id);
        if (!found) continue;
        AggregatedCaseData* data = found->get();
        // A case named more than once keeps its first place. For the lists A, B and B, C the
        // indexes are A 0, B 1, C 2.
        if (std::ranges::find(m_orderedCaseIDs, id) == m_orderedCaseIDs.end()) {
            data->Index = static_cast<int>(m_orderedCaseIDs.size());
            m_orderedCaseIDs.push_back(id);
            if (data->IsReleased()) data->RefreshPending();
        }
        // Outside the check above, so that a later mention can still open a case whose first
        // mention wasn't reached.
        if (isReached) data->EnsureUnlocked();
    }
}

std::vector<std::string> CaseDataService::GetOrderedCaseIDs(bool displayableOnly) const {
    std::vector<std::string> ids = m_orderedCaseIDs;
    // GetCaseData can't return null here, since AddToOrder lists only ids that have a case.
    if (displayableOnly) std::erase_if(ids, [this](const auto& id) { return !GetCaseData(id)->ShouldDisplay(); });
    return ids;
}

bool CaseDataService::AnyNewClues() {
    // Brings the cases up to date first; otherwise progress made since the last update would go
    // unnoticed.
    UpdateCases();
    return std::ranges::any_of(GetOrderedCaseIDs(true),
                               [this](const auto& id) { return GetCaseData(id)->HasNewClues(); });
}

AggregatedCaseData* CaseDataService::GetCaseData(const std::string& caseID) const {
    if (const auto* found = m_caseData.Find(caseID)) return found->get();
    LogUtils::ErrorLog("Couldn't get CaseData for " + caseID);
    return nullptr;
}

}  // namespace Velmora
