/*
 * Listens for the win, the loss and the back key, and leads each to its next step. EndPlay takes
 * input and boosts away and sets m_isOver; PlayOn reverses this when the player goes on after a
 * loss. A win goes straight to the feast, while a loss pauses first and then offers more moves or
 * another try. A wish to quit waits until the board rests, because the level may still be decided
 * meanwhile.
 */
#include "match3/flow/level_ending.h"

#include "match3/flow/another_try.h"
#include "match3/flow/objective_popups.h"
#include "match3/flow/play_on_offer.h"
#include "match3/flow/win_feast.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(LevelEnding);

void LevelEnding::OnStart() {
    m_game->OnLevelWonEvent.Add(this, &LevelEnding::OnLevelWon);
    m_game->OnLevelLostEvent.Add(this, &LevelEnding::OnLevelLost);
    m_inputService->OnBackButtonPressedEvent.Add(this, &LevelEnding::OnQuitPressed);
}

void LevelEnding::OnDestroyed() {
    m_inputService->OnBackButtonPressedEvent.RemoveAll(this);
    if (m_isOver) m_audioDispatcher->FadeInSFX(0);
}

void LevelEnding::EndPlay() {
    m_isOver = true;
    m_game->InputEnabled = false;
    m_hud->SetBoostsInputEnabled(false);
    m_hud->ClearActiveBoosts();
    m_hud->CloseOptions();
}

void LevelEnding::OnLevelWon() {
    EndPlay();
    Get<WinFeast>()->Begin();
}

void LevelEnding::OnLevelLost(bool isPlayOnRequested) {
    EndPlay();
    m_popupManager->DismissCurrentPopup();
    // Sent before the pause and the offer, so the loss is reported even if the player then plays
    // on.
    m_attempt->TriggerAccountEvent(MatchThreeSessionModel::Outcome::Lost);
    StartRoutine(FollowLoss(isPlayOnRequested));
}

engine::Routine LevelEnding::FollowLoss(bool canPlayOn) {
    co_await engine::Seconds(m_pauseAfterEnd);
    m_music->Stop();
    m_audioDispatcher->Play("level_lost");
    if (canPlayOn) Get<PlayOnOffer>()->Make([this] { PlayOn(); }, [this] { GiveUp(); });
    else GiveUp();
}

void LevelEnding::PlayOn() {
    // Cleared so that QuitWhenBoardRests can again tell a running level from an ended one.
    m_isOver = false;
    m_game->InputEnabled = true;
    m_hud->SetBoostsInputEnabled(true);
}

void LevelEnding::GiveUp() {
    // Needed when the player quits from the popup, where play hasn't been ended yet; after a loss
    // it merely repeats what was done.
    EndPlay();
    Get<AnotherTry>()->Offer();
}

void LevelEnding::OnQuitPressed() {
    const ITutorialWatch* tutorials = m_tutorials.Find();
    if (tutorials && tutorials->HasActiveTutorial()) return;
    // Input is off before the first move, after the last one, and while an earlier wish to leave waits.
    if (!m_game->InputEnabled || !m_popupManager->HasNoActivePopup()) return;
    StartRoutine(QuitWhenBoardRests());
}

// What plays out may yet end the level.
engine::Routine LevelEnding::QuitWhenBoardRests() {
    m_game->InputEnabled = false;
    const auto untilDecided = engine::Until([this] { return m_isOver || m_game->IsAtRest(); });
    co_await untilDecided;
    // The win or the loss has its own flow under way by now, so input stays off and the wish to
    // leave is dropped.
    if (m_isOver) co_return;
    m_game->InputEnabled = true;
    if (m_results->DoesLeavingCostHeart()) ConfirmQuit();
    else Get<LevelExit>()->Leave();
}

void LevelEnding::ConfirmQuit() {
    const bool isShown = m_popupManager->Enqueue<QuitLevelPopup>([this](QuitLevelPopup& popup) {
        popup.Setup(*m_game->Resolver()->ObjectiveModel());
        popup.SetQuitButtonAction([this] { GiveUp(); });
    });
    // If the popup can't be queued, the player goes home unasked instead of being stuck in the
    // level.
    if (!isShown) Get<LevelExit>()->Leave();
}

}  // namespace Velmora::MatchThree
