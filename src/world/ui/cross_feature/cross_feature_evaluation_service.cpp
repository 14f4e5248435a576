/*
 * Chooses the panel that names another pastime when something runs out, and at home opens that
 * pastime. FindPastime asks the remote switch first, then the story for missing energy or the
 * replays for anything else, and GoToPastime divides the cases the same way. Each of the three
 * installers binds its own subclass as IWaitingPastime.
 */
#include "world/ui/cross_feature/cross_feature_evaluation_service.h"

#include "core/persistence/settings/cross_feature_panel_settings_model.h"
#include "engine/scene/scene.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

namespace {

void BindPastimeAtHome(engine::Container& container) {
    container.Single<WorldBuilderCrossFeatureEvaluationService>().As<IWaitingPastime>();
}
REGISTER_INSTALLER(WorldBuilder, BindPastimeAtHome);

void BindPastimeOfLevels(engine::Container& container) {
    container.Single<Match3CrossFeatureEvaluationService>().As<IWaitingPastime>();
}
REGISTER_INSTALLER(MatchGame, BindPastimeOfLevels);

void BindPastimeOfSearches(engine::Container& container) {
    container.Single<HOGCrossFeatureEvaluationService>().As<IWaitingPastime>();
}
REGISTER_INSTALLER(HiddenObject, BindPastimeOfSearches);

}  // namespace

bool CrossFeatureEvaluationService::IsSwitchedOff() const {
    const auto settings = m_settings.GetDataModelCopy<CrossFeaturePanelSettingsModel>();
    // Without settings the panel counts as switched on.
    return settings && settings->killCrossFeaturePanel;
}

const UI::CrossFeaturePanelModel* CrossFeatureEvaluationService::FindPastime(const std::string& missingItem) const {
    // The pointer returned below leads into m_model, so it holds only until the next call.
    m_model.reset();
    if (!IsSwitchedOff()) m_model = missingItem == ItemBankTypes::k_energy ? m_story.Find() : m_replays.Find();
    return m_model ? &*m_model : nullptr;
}

void WorldBuilderCrossFeatureEvaluationService::GoToPastime(const std::string& missingItem) {
    if (missingItem == ItemBankTypes::k_energy) m_ui.PresentTaskList();
    else m_ui.PresentHOGList(m_replays.LastLevelToReplay());
}

}  // namespace Velmora
