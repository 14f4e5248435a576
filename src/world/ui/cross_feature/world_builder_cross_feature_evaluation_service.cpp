/*
 * Decides at home which panel goes with a missing item, and opens what that panel promised.
 * FindPastime combines the remote switch, hearts, replay energy and task progress into one answer,
 * kept in m_model. GoToPastime then leads to the task list or the list of hidden-object scenes.
 */
#include "world/ui/cross_feature/world_builder_cross_feature_evaluation_service.h"

#include "core/persistence/settings/cross_feature_panel_settings_model.h"
#include "world/cases/case_data_service.h"
#include "world/story/episode_libraries.h"
#include "world/story/story_progression_manager.h"
#include "world/story/task_manager.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

// --- what there is to do

bool WorldBuilderCrossFeatureEvaluationService::IsSwitchedOff() const {
    const auto settings = m_settings.GetDataModelCopy<CrossFeaturePanelSettingsModel>();
    return settings && settings->killCrossFeaturePanel;
}

const UI::CrossFeaturePanelModel* WorldBuilderCrossFeatureEvaluationService::FindPastime(
    const std::string& missingItem) const {
    // Cleared before any early return, so that an old panel never outlives a new question;
    // pointers from earlier calls end here.
    m_model.reset();
    if (IsSwitchedOff()) return nullptr;
    const bool hasHearts = m_lives.IsInfinite() || m_lives.CanDeductResources();
    if (missingItem == ItemBankTypes::k_energy) {
        // Progress is a share: at 0.5 there are tasks left to go on with, at 1 there are none and
        // no panel appears.
        if (hasHearts && !m_replays.HasEnergyToReplay() && m_tasks.GetProgressThroughCurrentTasks() < 1)
            m_model = GetEnergyPopupCrossFeaturePanelModel();
    } else if (!hasHearts) {
        m_model = m_replays.Find();
    }
    return m_model ? &*m_model : nullptr;
}

// --- what the panels say

std::optional<UI::CrossFeaturePanelModel>
WorldBuilderCrossFeatureEvaluationService::GetEnergyPopupCrossFeaturePanelModel() const {
    const EpisodeDescription* episode = m_episodes.TryGetEpisodeDescription(m_story.CurrentEpisode());
    // An episode without cases has nothing to show, and front() below needs at least one.
    if (!episode || episode->caseIDList.empty()) return {};
    const AggregatedCaseData* data = m_cases.GetCaseData(episode->caseIDList.front());
    if (!data) return {};
    const std::string& picture = data->Data.ListImageID;
    return UI::CrossFeaturePanelModel{"T[MEANWHILE]", data->Data.Name, "I[MEANWHILE_CASE]", picture,
                                      [sprite = engine::PictureLibrary::Find(picture)](
                                          const std::string&, std::shared_ptr<Content::CASK>&) { return sprite; }};
}

// Expects the item that FindPastime was asked about. The scene is looked up again, not taken from
// m_model.
void WorldBuilderCrossFeatureEvaluationService::GoToPastime(const std::string& missingItem) {
    if (missingItem == ItemBankTypes::k_energy) m_ui.PresentTaskList();
    else m_ui.PresentHOGList(m_replays.LastLevelToReplay());
}

}  // namespace Velmora
