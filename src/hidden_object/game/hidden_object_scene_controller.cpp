/*
 * Connects one hidden-object play with the scenes around it. At the start it completes the scene
 * parameters, subscribes to the game's events and only then runs the level. The ways out, whether
 * completion, a cross-feature action, the back button or a level that fails to run, meet in Leave,
 * which goes to the world-builder scene; they differ in the parameters they hand over.
 */
#include "hidden_object/game/hidden_object_scene_controller.h"

#include "core/scenes/task_context.h"
#include "core/utils/log_utils.h"
#include "ui/popups/generic_popup.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(HiddenObjectSceneController);

void HiddenObjectSceneController::OnStart() {
    // Has to come first: the code below, the failure path included, reads the scene parameters
    // without checking that they exist.
    SupplyTryOut();
    // Behind the curtains the old scene's music goes on.
    m_transitionService->TransitionRevealBeginning.Add(this, [this](const std::string&) {
        // Takes itself off at the first reveal, so later ones don't start the music again.
        m_transitionService->TransitionRevealBeginning.RemoveAll(this);
        m_music->Play("HiddenObject");
    });
    m_game->OnGameComplete.Add(this, [this](const auto&) { ExitLevel(); });
    m_game->OnQuitButtonPressed.Add(this, &HiddenObjectSceneController::OnQuitButtonPressed);
    m_game->OnCrossFeatureActionEvent.Add(this, &HiddenObjectSceneController::OnCrossFeatureActionEvent);
    // Created before the level runs, so it is there for whatever the run sets off. OnDestroyed
    // also takes its presence as the sign that the game's events were subscribed.
    m_progressListener =
        std::make_unique<HOGProgressListener>(*m_game, *m_replays, *m_dataModels, *m_transitionService);
    try {
        m_game->RunLevel(*m_sceneViewContainer);
    } catch (const std::exception& exception) {
        const auto id = m_transitionService->SceneParameters->GetParameterOfType<std::string>(
            HiddenObjectGameplayDataLoader::k_sceneID);
        LogUtils::ExceptionLog(exception, fmt::format("The hidden-object level {} can't be played", id));
        GiveUp();
    }
}

void HiddenObjectSceneController::GiveUp() {
    using Loader = HiddenObjectGameplayDataLoader;
    const auto play = m_transitionService->SceneParameters->GetParameterOfType<std::string>(Loader::k_gameplayType);
    // Only a mastery play gets a replay refunded; other types just go on to the popup.
    if (play == Loader::k_mastery) m_replays->RefundReplay();
    auto* popup = m_popupManager->Enqueue<GenericPopup>(
        [](GenericPopup& made) { made.Populate("T[HOG_CANT_OPEN]", "I[HOG_CANT_OPEN]", "B[OK]"); });
    // Without a popup there is no closing to wait for, so the player leaves at once.
    if (!popup) return OnBackButtonClicked();
    popup->WhenGone(this, [this] { OnBackButtonClicked(); });
}

void HiddenObjectSceneController::OnDestroyed() {
    m_transitionService->TransitionRevealBeginning.RemoveAll(this);
    // Who closes the game while the scene loads ends it before it has begun.
    if (!m_progressListener) return;
    m_progressListener.reset();
    m_game->OnGameComplete.RemoveAll(this);
    m_game->OnQuitButtonPressed.RemoveAll(this);
    m_game->OnCrossFeatureActionEvent.RemoveAll(this);
}

void HiddenObjectSceneController::SupplyTryOut() {
    using Loader = HiddenObjectGameplayDataLoader;
    auto& parameters = m_transitionService->SceneParameters;
    if (!parameters) parameters = std::make_shared<GenericSceneParameters>();
    // A scene ID already present means a real entry, and nothing is overwritten.
    if (parameters->TryGetParameterOfType<std::string>(Loader::k_sceneID)) return;
    const auto& tryOut = m_settings->tryOut;
    parameters->SetParameterOfType<std::string>(Loader::k_sceneID, tryOut.level);
    // A try-out level of -1 gives a task play with mastery level 0; 2 gives a mastery play with
    // level 2.
    parameters->SetParameterOfType<std::string>(Loader::k_gameplayType,
                                                tryOut.masteryLevel < 0 ? Loader::k_task : Loader::k_mastery);
    parameters->SetParameterOfType<int>(Loader::k_masteryLevel, std::max(tryOut.masteryLevel, 0));
}

void HiddenObjectSceneController::ExitLevel() {
    auto parameters = std::make_shared<GenericSceneParameters>();
    const auto task =
        m_transitionService->SceneParameters->TryGetParameterOfType<TaskContext>(TaskContext::k_sceneParameter);
    // The task context takes precedence. The origin is noted only when there is neither a task nor
    // an earlier cross-feature choice.
    if (task) parameters->SetParameterOfType<TaskContext>(TaskContext::k_sceneParameter, *task);
    else if (!m_isCrossFeatureSelected) parameters->SetParameterOfType<std::string>(k_fromScene, "HOG");
    Leave(std::move(parameters));
}

void HiddenObjectSceneController::OnQuitButtonPressed() { m_game->QuitLevel(); }

void HiddenObjectSceneController::OnCrossFeatureActionEvent() {
    if (auto* session = m_session.Find()) session->RequestPresentHogList = false;
    auto parameters = std::make_shared<GenericSceneParameters>();
    parameters->SetParameterOfType<bool>(k_crossFeatureSelected, true);
    // Remembered so that an ExitLevel arriving after this doesn't name "HOG" as the origin.
    m_isCrossFeatureSelected = true;
    Leave(std::move(parameters));
}

void HiddenObjectSceneController::OnBackButtonClicked() { Leave(nullptr); }

// A transition that runs already is finished first: the scene may just be coming into view.
void HiddenObjectSceneController::Leave(std::shared_ptr<GenericSceneParameters> parameters) {
    m_transitionService->StartTransition({.targetScene = m_sceneSettings->worldBuilderScene,
                                          .type = TransitionType::Animated,
                                          .parameters = std::move(parameters)});
}

}  // namespace Velmora::HiddenObject
