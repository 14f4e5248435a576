/*
 * Chooses what the league's icon shows, afresh at the start, when the league changes, when the
 * timer runs out and when a running league ends.
 */
#include "events/league/league_of_mastery_transient_icon.h"

#include "events/league/zeve_world_builder_ui_controller.h"

namespace Velmora {

REGISTER_COMPONENT(LeagueOfMasteryTransientIcon);

void LeagueOfMasteryTransientIcon::OnStart() {
    m_icon->OnElementSelectedEvent.Add(this, [this] { m_ui->LaunchMainPopup("transient_icon"); });
    m_icon->TimeIsUpEvent().Add(this, [this] { StartRoutine(RefreshAfterTurn()); });
    m_leagues->OnLeagueChanged.Add(this, &LeagueOfMasteryTransientIcon::Refresh);
    Refresh();
}

void LeagueOfMasteryTransientIcon::Update() {
    const bool isOn = m_league && m_leagues->GetCurrentState(*m_league) == EoCLeagueState::Running;
    // Update looks for the one turn that is polled, from on to off. Refresh sets m_isLeagueOn
    // again, so this doesn't repeat in each frame once there is no current league.
    if (m_isLeagueOn && !isOn) Refresh();
}

// The timer tells it a little before the time.
engine::Routine LeagueOfMasteryTransientIcon::RefreshAfterTurn() {
    co_await engine::Seconds(1);
    Refresh();
}

void LeagueOfMasteryTransientIcon::Refresh() {
    EoCLeagueInstance* league = m_leagues->GetCurrentLeague();
    m_league = league;
    m_isLeagueOn = league != nullptr;
    const bool isPrizeWaiting = m_leagues->GetPreviousLeague() != nullptr;
    const bool canJoin = league && !league->IsPlayerPresent() && m_leagues->IsPlayerEligibleToJoinLeague();
    m_icon->ShowCallToAction(isPrizeWaiting || canJoin);
    // The order of these lines is the order of importance: a waiting prize hides even a new league
    // that could be joined, and the score appears only for a player who takes part.
    if (isPrizeWaiting) return m_icon->ShowText("L[ENDED]");
    if (canJoin) return m_icon->ShowText("L[JOIN_NOW]");
    if (league && !league->IsPlayerPresent()) return m_icon->ShowText("L[COMING_SOON]");
    if (league) return m_icon->ShowNumber(league->Leaderboard().PlayerScore());
    if (const ScheduledEvent* next = m_leagues->GetComingSoonLeague()) m_icon->ShowTimeUntil(next->StartDate, "");
}

}  // namespace Velmora
