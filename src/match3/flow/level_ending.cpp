#include "match3/flow/level_ending.h"

#include "economy/ui/refills/lives_popup.h"
#include "engine/scene/scene.h"
#include "match3/flow/level_complete_popup.h"
#include "match3/flow/level_select_popup.h"
#include "match3/flow/objective_popups.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(LevelEnding);

void LevelEnding::OnStart() {
    m_playOnTracker = std::make_unique<PlayOnTracker>(
        m_remoteSettings->GetSettingsData<MatchThreeGameSettingsModel>()->playOnCostTiers);
    m_game->OnLevelWonEvent.Add(this, &LevelEnding::OnLevelWon);
    m_game->OnLevelLostEvent.Add(this, &LevelEnding::OnLevelLost);
    m_inputService->OnBackButtonPressedEvent.Add(this, &LevelEnding::OnBackButtonPressed);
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

// --- won

void LevelEnding::OnLevelWon() {
    EndPlay();
    // The player may just have been asked whether to leave.
    m_popupManager->DismissCurrentPopup();
    auto* popup = m_popupManager->Make<LevelCompletePopup>();
    if (!popup) return Leave();
    popup->OnToastCompleteEvent.Add(this, [this] {
        m_music->Play(BackgroundMusicDefs::k_heroMode);
        const bool hasIntro = m_game->StateModel()->MovesRemaining() == 0;
        m_hud->ShowCoins(m_game->HeroModeBaseCoins() - (hasIntro ? m_heroModeView->BeamCount() : 0));
    });
    if (m_game->StateModel()->MovesRemaining() == 0)
        popup->HeroModeIntro = [this] { return m_heroModeView->PlayHeroModeIntro(); };
    popup->OnHeroModeSkippedEvent.Add(this, [this] { m_heroModeView->SkipHeroModeIntro(); });
    popup->OnHeroModeCompleteEvent.Add(this, [this] { StartRoutine(OnHeroModeComplete()); });
    popup->OnPopupClosingBegins.Add(this, &LevelEnding::Leave);
    popup->Initialise(m_results->Rewards());
    m_popupManager->EnqueuePopup(*popup);
}

// Everything on the board has gone off, and makes room for what the player has won.
engine::Routine LevelEnding::OnHeroModeComplete() {
    m_music->Stop();
    // The promise may be higher than what has gone off.
    m_hud->SetCoins(m_game->HeroModeCoins());
    m_attempt->TriggerAccountEvent(MatchThreeSessionModel::Outcome::Won);
    // What still roars on the board makes room for the rewards.
    m_audioDispatcher->FadeOutSFX(k_silenceSeconds);
    co_await engine::Seconds(m_pauseAfterHeroMode);
    m_audioDispatcher->FadeInSFX(0);
    m_hud->DismissPanels([this] {
        m_boardFader->FadeOut([this] {
            m_game->ShutDown();
            // The rewards are shown for as long as the player likes; he is as good as home.
            m_music->Play(BackgroundMusicDefs::GetWorldBuilderBackgroundMusicKeyForAmbience({}));
        });
    });
}

// --- lost

void LevelEnding::OnLevelLost(bool isPlayOnRequested) {
    EndPlay();
    m_popupManager->DismissCurrentPopup();
    m_attempt->TriggerAccountEvent(MatchThreeSessionModel::Outcome::Lost);
    StartRoutine([](LevelEnding& self, bool canPlayOn) -> engine::Routine {
        co_await engine::Seconds(self.m_pauseAfterEnd);
        self.m_music->Stop();
        self.m_audioDispatcher->Play("level_lost");
        if (canPlayOn) self.OfferToPlayOn();
        else self.TryRestartLevel();
    }(*this, isPlayOnRequested));
}

void LevelEnding::OfferToPlayOn() {
    const bool isShown = m_popupManager->Enqueue<LevelLostPopup>([this](LevelLostPopup& popup) {
        popup.Setup(*m_game->Resolver()->ObjectiveModel(), m_playOnTracker->NextPlayOnCost());
        popup.SetPrimaryButtonAction([this] { ContinueGameWithMoves(); });
        popup.SetSecondaryButtonAction([this] { TryRestartLevel(); });
    });
    if (!isShown) TryRestartLevel();
}

void LevelEnding::ContinueGameWithMoves() {
    PlayerInventory& inventory = m_playerProvider->Player().Inventory();
    if (!inventory.TryExchange({{ItemBankTypes::k_coin, m_playOnTracker->NextPlayOnCost()}}, {}))
        return TryRestartLevel();
    m_playOnTracker->PlayOnPaidAndAccepted();
    m_isOver = false;
    m_music->Resume();
    m_game->ContinueGameWithMoves(k_numberOfMovesOnContinue);
    m_game->InputEnabled = true;
    m_hud->SetBoostsInputEnabled(true);
}

void LevelEnding::TryRestartLevel() {
    EndPlay();
    m_game->OnQuit();
    const auto& loss = m_results->BookedLoss();
    const bool tookHeart = loss && loss->tookHeart;
    if (!tookHeart && !m_levels->HasHeart()) return Leave();
    if (tookHeart) StartRoutine(DeductLifeCeremony(loss->heartsBefore));
    LaunchLevelSelectPopup();
}

void LevelEnding::LaunchLevelSelectPopup() {
    LevelSelectPopup* popup =
        LevelSelectPopup::Create(GetObject().GetScene().GetContainer(), m_levelConfiguration->LevelIndex());
    if (!popup) return Leave();
    if (const auto* resolver = m_game->Resolver(); resolver && resolver->ObjectiveModel()->Any())
        popup->ShowLoss(*resolver->ObjectiveModel(), m_results->BookedLoss() && m_results->BookedLoss()->tookHeart);
    popup->OnPlayAction.Add(this, &LevelEnding::RestartLevel);
    popup->OnCloseWithNoFurtherFlow.Add(this, &LevelEnding::Leave);
    m_popupManager->EnqueuePopup(*popup);
}

// The heart is gone already; now the player sees it go.
engine::Routine LevelEnding::DeductLifeCeremony(int heartsBefore) {
    PlayerInventory& inventory = m_playerProvider->Player().Inventory();
    inventory.OverrideItemInventoryViews(ItemBankTypes::k_lives, heartsBefore);
    m_topMenu->GetTopMenu().SetItemStateUsingAnimation(UI::TopMenuItems::Lives, false);
    co_await engine::Seconds(0.9f);
    m_audioDispatcher->Play("ui_toggle");
    inventory.SyncViewsWithInventory(ItemBankTypes::k_lives);
}

void LevelEnding::RestartLevel() {
    if (!m_levels->HasHeart()) return LaunchOutOfLivesPopup();
    if (std::exchange(m_isLeaving, true)) return;
    m_attempt->TriggerAccountEvent(MatchThreeSessionModel::Outcome::Retried);
    m_levels->Play(m_levelConfiguration->LevelIndex());
}

void LevelEnding::LaunchOutOfLivesPopup() {
    const bool isShown = m_popupManager->Enqueue<LivesPopup>([this](LivesPopup& popup) {
        popup.SetLaunchContext("out_of_lives");
        popup.CloseWhenRefilled();
        popup.OnPopupClosed.Add(this, [this] {
            if (GetObject().IsDestroyed()) return;
            if (m_levels->HasHeart()) LaunchLevelSelectPopup();
            else Leave();
        });
    });
    if (!isShown) Leave();
}

// --- leaving

void LevelEnding::OnQuitPressed() {
    // Input is off before the first move, after the last one, and while an earlier wish to leave waits.
    if (!m_game->InputEnabled || !m_popupManager->HasNoActivePopup()) return;
    StartRoutine(QuitWhenBoardRests());
}

// What plays out may yet end the level.
engine::Routine LevelEnding::QuitWhenBoardRests() {
    m_game->InputEnabled = false;
    const auto untilDecided = engine::Until([this] { return m_isOver || m_game->IsAtRest(); });
    co_await untilDecided;
    if (m_isOver) co_return;
    m_game->InputEnabled = true;
    if (m_results->DoesLeavingCostHeart()) ConfirmQuit();
    else Leave();
}

void LevelEnding::ConfirmQuit() {
    const bool isShown = m_popupManager->Enqueue<QuitLevelPopup>([this](QuitLevelPopup& popup) {
        popup.Setup(*m_game->Resolver()->ObjectiveModel());
        popup.SetQuitButtonAction([this] { TryRestartLevel(); });
    });
    if (!isShown) Leave();
}

void LevelEnding::Leave() {
    // The scene's popups close with it.
    if (GetObject().IsDestroyed() || std::exchange(m_isLeaving, true)) return;
    m_game->InputEnabled = false;
    if (m_game->StateModel()) {
        m_game->OnQuit();
        if (!m_attempt->Session().Passed()) m_attempt->TriggerAccountEvent(MatchThreeSessionModel::Outcome::Quit);
    }
    auto parameters = std::make_shared<GenericSceneParameters>();
    parameters->SetParameterOfType<std::string>("fromScene", "M3");
    m_transitionService->StartTransition({.targetScene = m_sceneSettings->worldBuilderScene,
                                          .type = TransitionType::Animated,
                                          .parameters = std::move(parameters)});
}

}  // namespace Velmora::MatchThree
