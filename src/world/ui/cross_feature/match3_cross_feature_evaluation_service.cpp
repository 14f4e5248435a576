/*
 * Offers a player in a level something to replay at home, but only when the missing item is lives
 * and he has none left to spend.
 */
#include "world/ui/cross_feature/match3_cross_feature_evaluation_service.h"

#include "core/persistence/settings/cross_feature_panel_settings_model.h"
#include "engine/scene/scene.h"

namespace Velmora {

namespace {

void BindPastimeOfLevels(engine::Container& container) {
    container.Single<Match3CrossFeatureEvaluationService>().As<IWaitingPastime>();
}
REGISTER_INSTALLER(MatchGame, BindPastimeOfLevels);

}  // namespace

const UI::CrossFeaturePanelModel* Match3CrossFeatureEvaluationService::FindPastime(
    const std::string& missingItem) const {
    m_model.reset();
    const auto settings = m_settings.GetDataModelCopy<CrossFeaturePanelSettingsModel>();
    const bool isSwitchedOff = settings && settings->killCrossFeaturePanel;
    // Unlimited lives are asked about separately; either they or a life that can still be deducted
    // leave m_model empty, and the answer is null.
    if (!isSwitchedOff && missingItem == ItemBankTypes::k_lives && !m_lives.IsInfinite() &&
        !m_lives.CanDeductResources())
        m_model = m_replays.Find();
    return m_model ? &*m_model : nullptr;
}

}  // namespace Velmora
