#include "match3/view/match_game_scene_controller.h"

#include "core/utils/bind_record.h"
#include "core/utils/log_utils.h"
#include "engine/scene/scene.h"
#include "match3/game/match3_bindings.h"
#include "match3/view/grid_gravity_overlay.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(MatchGameSceneController);

namespace {

void InstallMatchGame(engine::Container& container) {
    BindRecord<Grid::PlaybackSettings>(container, "Settings/BoardPlayback");
    BindRecord<Grid::GridViewSettings>(container, "Settings/BoardLooks");
    BindRecord<Grid::CascadeAudioPlayer::Settings>(container, "Settings/CascadeAudio");
    container.Single<Grid::CascadeAudioPlayer>();
    container.Single<Grid::GridViewControllerFactory>().As<Grid::IGridViewControllerFactory>();
    BindMatchGame(container);
    BindRecord<GridGravityOverlay::Settings>(container, "Settings/GravityOverlay");
    container.Single<GridGravityOverlay>().AtStart();
}
REGISTER_INSTALLER(MatchGame, InstallMatchGame);

}  // namespace

void MatchGameSceneController::OnStart() {
    m_inputService->OnBackButtonPressedEvent.Add(this, &MatchGameSceneController::OnBackButtonPressed);
    m_resultPanel->LeaveEvent.Add(this, &MatchGameSceneController::Leave);
    m_resultPanel->RetryEvent.Add(this, &MatchGameSceneController::Retry);
    m_boards->SetPlace({m_boardArea, m_particles, m_hud});
    const LevelDataDefs::RawLevelData* level = m_levelConfiguration->Data();
    if (!level) {
        LogUtils::ErrorLog("No level was chosen");
        return Leave();
    }
    try {
        StartLevel(*level);
    } catch (const std::exception& exception) {
        LogUtils::ExceptionLog(exception, "The level can't be played");
        Leave();
    }
}

void MatchGameSceneController::StartLevel(const LevelDataDefs::RawLevelData& level) {
    const int number = m_levelConfiguration->LevelIndex();
    if (m_background && !m_backgrounds.empty())
        m_background->SetSprite(
            m_backgrounds[static_cast<std::size_t>(std::max(number - 1, 0) / 5) % m_backgrounds.size()]);
    m_game->LoadLevel(level, m_levelConfiguration->LevelFileName());
    m_hud->SetLevelIndicator(number);
    m_hud->SetUpObjectives(m_game->StateModel()->ObjectiveModel());
    m_game->OnLevelWonEvent.Add(this, &MatchGameSceneController::OnLevelWon);
    m_game->OnLevelLostEvent.Add(this, [this](bool) { OnLevelLost(); });
    m_game->InputEnabled = true;
    m_game->OnBoardBecameVisible();
}

void MatchGameSceneController::Update() {
    if (const GameStateModel* game = m_game->StateModel()) m_hud->SetMoveCounter(game->MovesRemaining());
}

// The moves that are left turn into special tokens before the result is shown.
void MatchGameSceneController::OnLevelWon() {
    m_isOver = true;
    m_resultPanel->OnStay();  // the player may just have been asked whether to leave
    m_hud->ShowCoins(m_game->HeroModeBaseCoins());
    m_game->RequestHeroMode([this] {
        m_hud->SetCoins(m_game->HeroModeCoins());  // the promise may be higher than what has gone off
        StartRoutine(ShowResult(MatchResultPanel::Face::Won));
    });
}

void MatchGameSceneController::OnLevelLost() {
    m_isOver = true;
    StartRoutine(ShowResult(MatchResultPanel::Face::Lost));
}

engine::Routine MatchGameSceneController::ShowResult(MatchResultPanel::Face face) {
    m_game->InputEnabled = false;
    co_await engine::Seconds(m_pauseAfterEnd);
    m_audioDispatcher->Play(face == MatchResultPanel::Face::Won ? "victory_end" : "level_lost");
    if (face == MatchResultPanel::Face::Won) m_resultPanel->ShowRewards(m_results->Rewards());
    m_resultPanel->Show(face);
}

void MatchGameSceneController::OnLeavePressed() {
    if (m_isOver || m_resultPanel->IsShown()) return;
    if (!m_results->DoesLeavingCostHeart()) return Leave();
    m_resultPanel->Show(MatchResultPanel::Face::Leave);
}

void MatchGameSceneController::Leave() {
    if (std::exchange(m_isLeaving, true)) return;
    if (m_game->StateModel()) m_game->OnQuit();
    m_transitionService->StartTransition(
        {.targetScene = m_sceneSettings->worldBuilderScene, .type = TransitionType::Animated});
}

void MatchGameSceneController::Retry() {
    if (m_isLeaving) return;
    m_game->OnQuit();  // which may take the last heart
    if (!m_levels->HasHeart()) return m_resultPanel->Show(MatchResultPanel::Face::NoHearts);
    m_isLeaving = true;
    m_transitionService->StartTransition(
        {.targetScene = m_sceneSettings->matchGameScene, .type = TransitionType::Animated});
}

void MatchGameSceneController::OnDestroyed() {
    m_inputService->OnBackButtonPressedEvent.RemoveAll(this);
    m_game->ShutDown();
}

}  // namespace Velmora::MatchThree
