/*
 * Runs one match at a time on a level handed to it. LoadLevel ends the former match and sets up
 * the next, Update drives it, and ShutDown lets it go. Whether m_matchGameController is set
 * decides if a match counts as running.
 */
#include "match3/editor/match_three_test_runner.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(MatchThreeTestRunner);

void MatchThreeTestRunner::LoadLevel(const LevelDataDefs::RawLevelData& level) {
    ShutDown();
    m_boards->SetPlace({m_boardArea, m_particles, m_hud});
    auto game = m_games->Create();
    game->LoadLevel(level, "the edited level");
    game->InputEnabled = true;
    game->OnLevelWonEvent.Add(this, [this] { Tell("Won!"); });
    game->OnLevelLostEvent.Add(this, [this](bool) { Tell("Lost."); });
    // Stored only after loading has succeeded, so a level that throws leaves IsRunning false.
    m_matchGameController = std::move(game);
    Tell("");
    m_hud->GetObject().SetActive(true);
    m_hud->SetUpObjectives(m_matchGameController->StateModel()->ObjectiveModel());
    m_matchGameController->OnBoardBecameVisible();
}

void MatchThreeTestRunner::ShutDown() {
    if (!IsRunning()) return;
    m_matchGameController.reset();
    m_hud->GetObject().SetActive(false);
}

void MatchThreeTestRunner::SelectBoost(const std::string& boostID) {
    if (IsRunning()) m_matchGameController->OnBoostSelected(boostID);
}

void MatchThreeTestRunner::Update() {
    if (!IsRunning()) return;
    m_matchGameController->Update();
    const GameStateModel* game = m_matchGameController->StateModel();
    // A MoveCount of zero makes the counter show the constant for endless moves.
    m_hud->SetMoveCounter(game->MoveCount() ? game->MovesRemaining() : Match3UIController::k_numberOfMovesForInfinite);
}

void MatchThreeTestRunner::Tell(const std::string& outcome) {
    if (m_outcome) m_outcome->SetText(outcome);
}

}  // namespace Velmora::MatchThree
