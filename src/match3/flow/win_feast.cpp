#include "match3/flow/win_feast.h"

#include "match3/flow/level_complete_popup.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(WinFeast);

void WinFeast::Begin() {
    // The player may just have been asked whether to leave.
    m_popupManager->DismissCurrentPopup();
    auto* popup = m_popupManager->Make<LevelCompletePopup>();
    if (!popup) return Get<LevelExit>()->Leave();
    popup->OnToastCompleteEvent.Add(this, [this] {
        m_music->Play(BackgroundMusicDefs::k_heroMode);
        const bool hasIntro = m_game->StateModel()->MovesRemaining() == 0;
        m_hud->ShowCoins(m_game->HeroModeBaseCoins() - (hasIntro ? m_heroModeView->BeamCount() : 0));
    });
    if (m_game->StateModel()->MovesRemaining() == 0)
        popup->HeroModeIntro = [this] { return m_heroModeView->PlayHeroModeIntro(); };
    popup->OnHeroModeSkippedEvent.Add(this, [this] { m_heroModeView->SkipHeroModeIntro(); });
    popup->OnHeroModeCompleteEvent.Add(this, [this] { StartRoutine(OnHeroModeComplete()); });
    popup->OnPopupClosingBegins.Add(this, [this] { Get<LevelExit>()->Leave(); });
    popup->Initialise(*m_rewards);
    m_popupManager->EnqueuePopup(*popup);
}

// Everything on the board has gone off, and makes room for what the player has won.
engine::Routine WinFeast::OnHeroModeComplete() {
    m_music->Stop();
    // The promise may be higher than what has gone off.
    m_hud->SetCoins(m_game->HeroModeCoins());
    m_attempt->TriggerAccountEvent(MatchThreeSessionModel::Outcome::Won);
    // What still roars on the board makes room for the rewards.
    m_audioDispatcher->FadeOutSFX(k_silenceSeconds);
    if (m_haptics) m_haptics->StopAllLoopedEvents();
    co_await engine::Seconds(m_pauseAfterHeroMode);
    m_audioDispatcher->FadeInSFX(0);
    m_hud->DismissPanels([this] {
        m_boardFader->FadeOut([this] {
            m_game->ShutDown();
            // The rewards are shown for as long as the player likes; he is as good as home.
            const auto* home = m_ambience.Find();
            m_music->Play(BackgroundMusicDefs::GetWorldBuilderBackgroundMusicKeyForAmbience(
                home ? home->ActiveAmbience() : std::string()));
        });
    });
}

}  // namespace Velmora::MatchThree
