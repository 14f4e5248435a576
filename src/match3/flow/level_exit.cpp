/*
 * Ends the stay in a level, either by a transition home or by starting the same request again.
 * Both ways share m_isLeaving, which is never cleared here, so the first call wins and later ones
 * do nothing.
 */
#include "match3/flow/level_exit.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(LevelExit);

void LevelExit::Leave() {
    auto parameters = std::make_shared<GenericSceneParameters>();
    parameters->SetParameterOfType<std::string>("fromScene", "M3");
    parameters->SetParameterOfType<std::string>("LoadingHintID",
                                                std::string(engine::EnumName(m_levelConfiguration->Request().kind)));
    GoHome(std::move(parameters));
}

void LevelExit::LeaveForPastime() {
    auto parameters = std::make_shared<GenericSceneParameters>();
    parameters->SetParameterOfType<bool>("match3FeatureSelected", true);
    GoHome(std::move(parameters));
}

// A destroyed object is turned away before the flag is touched. Otherwise the flag is set in the
// same step as it is read, so a second call during the transition can't report the attempt twice.
void LevelExit::GoHome(std::shared_ptr<GenericSceneParameters> parameters) {
    // The scene's popups close with it.
    if (GetObject().IsDestroyed() || std::exchange(m_isLeaving, true)) return;
    m_game->InputEnabled = false;
    // Without a state model there is no match to report. A session already passed isn't reported
    // as quit, so leaving after a win keeps its outcome.
    if (m_game->StateModel()) {
        m_game->OnQuit();
        if (!m_attempt->Session().Passed()) m_attempt->TriggerAccountEvent(MatchThreeSessionModel::Outcome::Quit);
    }
    m_eventNotifier->NotifyListeners("OnTransitionFromMatchGameToWorldBuilder");
    m_transitionService->StartTransition({.targetScene = m_sceneSettings->worldBuilderScene,
                                          .type = TransitionType::Animated,
                                          .parameters = std::move(parameters)});
}

void LevelExit::PlayAgain() {
    if (std::exchange(m_isLeaving, true)) return;
    m_attempt->TriggerAccountEvent(MatchThreeSessionModel::Outcome::Retried);
    m_levels->Play(m_levelConfiguration->Request());
}

}  // namespace Velmora::MatchThree
