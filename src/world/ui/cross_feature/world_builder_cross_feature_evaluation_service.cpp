#include "world/ui/cross_feature/world_builder_cross_feature_evaluation_service.h"

#include <algorithm>

#include "core/persistence/settings/cross_feature_panel_settings_model.h"
#include "hidden_object/replay/hog_manager.h"
#include "world/cases/case_data_service.h"
#include "world/story/episode_libraries.h"
#include "world/story/story_progression_manager.h"
#include "world/story/task_manager.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

namespace {

UI::CrossFeaturePanelModel::SpriteLoader Shows(engine::SpriteRef picture) {
    return [picture = std::move(picture)](const std::string&, std::shared_ptr<Content::CASK>&) { return picture; };
}

}  // namespace

// --- what there is to do

bool WorldBuilderCrossFeatureEvaluationService::IsSwitchedOff() const {
    const auto settings = m_settings.GetDataModelCopy<CrossFeaturePanelSettingsModel>();
    return settings && settings->killCrossFeaturePanel;
}

std::string WorldBuilderCrossFeatureEvaluationService::LastLevelToReplay() const {
    std::string last;
    for (const std::string& level : m_levels.GetBrowsableLevels()) {
        if (m_replays.GetHogReplayState(level) == ReplayState::Unlocked) last = level;
    }
    return last;
}

std::optional<int> WorldBuilderCrossFeatureEvaluationService::LowestReplayPrice() const {
    std::optional<int> lowest;
    for (const std::string& level : m_levels.GetBrowsableLevels()) {
        if (m_replays.GetHogReplayState(level) < ReplayState::Unlocked) continue;
        const int price =
            HiddenObject::EnergyIn(m_replays.GetPricesForMasteryLevel(m_replays.GetHogReplayMasteryLevel(level)));
        lowest = std::min(lowest.value_or(price), price);
    }
    return lowest;
}

bool WorldBuilderCrossFeatureEvaluationService::HasEnergyToReplay() const {
    const auto price = LowestReplayPrice();
    return price && (m_energy.IsInfinite() || m_energy.TryGetItemQuantityForResource().value_or(0) >= *price);
}

const UI::CrossFeaturePanelModel* WorldBuilderCrossFeatureEvaluationService::FindPastime(
    const std::string& missingItem) const {
    m_model.reset();
    if (IsSwitchedOff()) return nullptr;
    const bool hasHearts = m_lives.IsInfinite() || m_lives.CanDeductResources();
    if (missingItem == ItemBankTypes::k_energy) {
        if (hasHearts && !HasEnergyToReplay() && m_tasks.GetProgressThroughCurrentTasks() < 1)
            m_model = GetEnergyPopupCrossFeaturePanelModel();
    } else if (!hasHearts && HasEnergyToReplay() && m_ui.IsAllowedToEnterHOGBrowser()) {
        m_model = GetLivesPopupCrossFeature();
    }
    return m_model ? &*m_model : nullptr;
}

// --- what the panels say

std::optional<UI::CrossFeaturePanelModel>
WorldBuilderCrossFeatureEvaluationService::GetEnergyPopupCrossFeaturePanelModel() const {
    const EpisodeDescription* episode = m_episodes.TryGetEpisodeDescription(m_story.CurrentEpisode());
    if (!episode || episode->caseIDList.empty()) return {};
    const AggregatedCaseData* data = m_cases.GetCaseData(episode->caseIDList.front());
    if (!data) return {};
    const std::string& picture = data->Data.ListImageID;
    return UI::CrossFeaturePanelModel{"T[MEANWHILE]", data->Data.Name, "I[MEANWHILE_CASE]", picture,
                                      Shows(engine::PictureLibrary::Find(picture))};
}

std::optional<UI::CrossFeaturePanelModel> WorldBuilderCrossFeatureEvaluationService::GetLivesPopupCrossFeature() const {
    const HiddenObject::HOGLevelDescription* level = m_levels.GetLevelDescription(LastLevelToReplay());
    if (!level || level->filenames.empty() || level->taskIds.empty()) return {};
    const std::string& task = level->taskIds.front();
    return UI::CrossFeaturePanelModel{
        "T[MEANWHILE]",
        m_assetProvider.TryGetResolvedAsset<std::string>(level->filenames.front(), "introTitle").value_or(""),
        "I[MEANWHILE_SCENE]", task,
        Shows(m_assetProvider.TryGetResolvedAsset<engine::SpriteRef>(task, "replayThumbnail").value_or(nullptr))};
}

void WorldBuilderCrossFeatureEvaluationService::GoToPastime(const std::string& missingItem) {
    if (missingItem == ItemBankTypes::k_energy) m_ui.PresentTaskList();
    else m_ui.PresentHOGList(LastLevelToReplay());
}

}  // namespace Velmora
