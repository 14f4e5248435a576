/*
 * Shows the league in one of five states and lets the player play, claim or read about it. Refresh
 * is the heart: ChooseState picks the state and sets m_leagueInstance, Refresh switches the common
 * parts on or off, and one Show method fills in the rest. It runs at launch, on a change of
 * connection and a second after the timer expires, so each run must set up the whole popup from
 * whatever state came before. The buttons hand over to the UI controller and then dismiss the
 * popup.
 */
#include "events/league/zeve_popup.h"

#include <algorithm>

#include "backend/transport/routes.h"
#include "events/league/random_bot_name_provider.h"
#include "events/league/zeve_world_builder_ui_controller.h"
#include "ui/text/localisation_utils.h"
#include "ui/text/player_profile.h"

namespace Velmora {

REGISTER_COMPONENT(ZeVEPopup);

void ZeVEPopup::Launch() {
    AbstractPopupController::Launch();
    m_timer->TimerExpiredEvent.Add(this, [this] { StartRoutine(RefreshAfterTurn()); });
    m_connectivity->OnConnectionStatusChanged.Add(this, [this](bool) { Refresh(); });
    Refresh();
}

// --- what it shows

// The timer tells it a little before the time.
engine::Routine ZeVEPopup::RefreshAfterTurn() {
    co_await engine::Seconds(1);
    Refresh();
}

// The order decides: a finished league that still waits to be claimed hides a running one, and a
// running one hides one that is coming soon. As a side effect, this may join the player to the
// current league.
auto ZeVEPopup::ChooseState() -> PopupState {
    m_leagueInstance = m_leagues->GetPreviousLeague();
    if (m_leagueInstance) return PopupState::ClaimReward;
    const bool hasJoined = m_zeve->IsJoinedOrTryJoinCurrentLeague();
    m_leagueInstance = m_leagues->GetCurrentLeague();
    // The instance is kept for HypeLeague too when a league is on without him; in the later cases
    // it is null, and ShowHype tells the two apart by that.
    if (m_leagueInstance) return hasJoined ? PopupState::ActiveLeague : PopupState::HypeLeague;
    if (m_leagues->GetComingSoonLeague()) return PopupState::ComingSoon;
    return m_leagues->IsPlayerEligibleForHype() ? PopupState::HypeLeague : PopupState::NoEvent;
}

void ZeVEPopup::Refresh() {
    // The connection or the delayed routine can call this while the popup is already on its way
    // out.
    if (IsDismissing()) return;
    m_currentState = ChooseState();
    const bool hasBoard = m_currentState == PopupState::ActiveLeague || m_currentState == PopupState::ClaimReward;
    // Claiming needs a connection. Without one, the claim button is hidden and the popup can be
    // closed, so the player isn't locked in.
    const bool mustClaim = m_currentState == PopupState::ClaimReward && HasInternet();
    m_leaderboardView->GetObject().SetActive(hasBoard);
    m_captionText->GetObject().SetActive(hasBoard);
    m_news->SetActive(!hasBoard);
    // ShowHype may have hidden the timer in an earlier run. The play button goes the other way: it
    // is off here, and ShowActiveLeague turns it on if there is a level.
    m_timer->GetObject().SetActive(true);
    m_playButton->SetActive(false);
    m_claimButton->SetActive(mustClaim);
    m_continueButton->SetActive(!hasBoard);
    m_infoButton->SetActive(!mustClaim);
    m_connectionView->SetActive(hasBoard && !HasInternet());
    SetIsClosableByUser(!mustClaim);
    if (mustClaim) HideCloseButton();
    else ShowCloseButton();

    switch (m_currentState) {
        case PopupState::ActiveLeague: return ShowActiveLeague();
        case PopupState::ClaimReward: return ShowReward();
        case PopupState::ComingSoon: return ShowComingSoon();
        case PopupState::HypeLeague: return ShowHype();
        case PopupState::NoEvent:
            engine::Log::Error("Attempting to open the zeve popup when there is no valid event");
            return Dismiss();
    }
}

void ZeVEPopup::ShowActiveLeague() {
    const auto level = m_zeve->GetCurrentMasteryLevel();
    m_playButton->SetActive(level.has_value());
    if (level) m_playText->Populate(level->titleKey, {{{"LEVEL", std::to_string(level->Number())}}});
    const int place = m_leagues->GetPlace(*m_leagueInstance);
    // Storing the new place at once means that a climb is told a single time; the next refresh
    // finds both places equal. A fall is stored as well, but not told.
    const auto last = std::exchange(m_leagueInstance->LastSeenPlace, place);
    // A lower number is a better place, so going from 8 to 5 is a climb. An empty optional
    // compares less than any number, so a first look is no climb and last isn't read below.
    const bool hasClimbed = last > place;
    if (hasClimbed)
        m_captionText->Populate("I[CUP_CLIMBED]",
                                {{{"FROM", std::to_string(*last)}, {"PLACE", std::to_string(place)}}});
    else m_captionText->Populate("I[CUP_ACTIVE]");
    FillLeaderboard(hasClimbed ? last : std::nullopt);
    m_timer->Setup(m_leagueInstance->Leaderboard().EndDate(), "L[ENDED]", "L[CUP_ENDS_IN]");
}

void ZeVEPopup::ShowReward() {
    const auto count = m_leagues->GetEntries(*m_leagueInstance).size();
    const bool hasWon = !m_leagues->GetRewardsForCurrentPosition(*m_leagueInstance).empty();
    m_claimText->SetKey(hasWon ? "B[CUP_CLAIM]" : "B[OK]");
    m_captionText->Populate(
        hasWon ? "I[CUP_RESULT]" : "I[CUP_NO_PRIZE]",
        {{{"PLACE", std::to_string(m_leagues->GetPlace(*m_leagueInstance))}, {"COUNT", std::to_string(count)}}});
    FillLeaderboard();
    m_timer->ForceTimerLocalisedText("L[ENDED]");
}

void ZeVEPopup::ShowComingSoon() {
    m_newsText->Populate("I[CUP_COMING_SOON]");
    m_timer->Setup(m_leagues->GetComingSoonLeague()->StartDate, "", "L[CUP_STARTS_IN]");
}

// What the player has to do to take part.
void ZeVEPopup::ShowHype() {
    m_newsText->Populate("I[CUP_HYPE]", {{{"LEVEL", std::to_string(m_leagues->M3LevelForJoin())}}});
    // A league that is on without him counts down to its end; otherwise the timer leads to the
    // next start, and is hidden if none is known.
    const auto next = m_leagues->GetStartDateOfNextEvent();
    if (m_leagueInstance) m_timer->Setup(m_leagueInstance->Leaderboard().EndDate(), "L[ENDED]", "L[CUP_ENDS_IN]");
    else if (next) m_timer->Setup(*next, "", "L[CUP_STARTS_IN]");
    else m_timer->GetObject().SetActive(false);
}

// With 100 entries, 10 top places and 5 on each side, the window has 11 places. Player 12 is near
// the top, so 0 to 20 show without a gap. Player 30 gives 0 to 9 and 25 to 35. Player 97 would
// start at 92, but is held at 89, so that the window stays full down to 99. The max keeps the
// window from reaching into the top places on a short board.
std::vector<int> ZeVEPopup::PlacesToShow(int count, int player, int topPlaces, int aboveAndBelow) {
    const int window = 2 * aboveAndBelow + 1;
    int start = topPlaces;
    if (player > topPlaces + aboveAndBelow)
        start = std::max(topPlaces, std::min(player - aboveAndBelow, count - window));
    std::vector<int> places;
    for (int place = 0; place < count; ++place) {
        if (place < topPlaces || (place >= start && place < start + window)) places.push_back(place);
    }
    return places;
}

// Without a connection the player sees only himself.
void ZeVEPopup::FillLeaderboard(std::optional<int> lastPlace) {
    const auto entries = m_leagues->GetEntries(*m_leagueInstance);
    // GetPlace counts from 1, the entries from 0.
    const int player = m_leagues->GetPlace(*m_leagueInstance) - 1;
    const bool isOnline = HasInternet();
    m_leaderboardView->Clear();
    m_leaderboardView->SetScrollable(isOnline);
    int last = -1;
    for (const int place :
         PlacesToShow(static_cast<int>(entries.size()), player, m_topPlacesToShow, m_aboveAndBelowPlayer)) {
        if (!isOnline && place != player) continue;
        // A jump in the places gets a divider, as from 9 to 25. Since last begins at -1, place 0
        // gets none.
        if (isOnline && place != last + 1) m_leaderboardView->AddDivider();
        last = place;
        const LeaderboardEntry& entry = entries[static_cast<std::size_t>(place)];
        // Once the league is over, an entry without a score shows no prize, whatever its place
        // would bring; while it runs, the prize is still shown.
        const bool hasLostPrize = m_currentState == PopupState::ClaimReward && entry.Score == 0;
        m_leaderboardView->AddEntry(
            {.Position = place + 1,
             .Name = NameOf(entry),
             .Score = entry.Score,
             .IsCurrentPlayer = entry.IsCurrentPlayer,
             .Prizes = hasLostPrize ? std::vector<ItemInformation>()
                                    : m_leagues->GetRewardsForPosition(*m_leagueInstance, place)},
            place == 0 || entry.IsCurrentPlayer);
    }
    m_leaderboardView->CentreViewOnPosition(player + 1, lastPlace);
}

std::string ZeVEPopup::NameOf(const LeaderboardEntry& entry) const {
    // Everyone but the player gets his name from the bot name provider.
    if (!entry.IsCurrentPlayer) return RandomBotNameProvider::Localised(entry.Name);
    const PlayerProfile profile(*m_models);
    return profile.IsDefaultName() ? LocalisationUtils::GetLocalisedTextFromKey("L[YOU]") : profile.Name();
}

// A game without a backend has nobody to ask, and all that it needs.
bool ZeVEPopup::HasInternet() const {
    return !DebugNoInternet && (!Routes::HasBackend() || m_connectivity->ConnectionStatus());
}

// --- what the player presses

void ZeVEPopup::OnPlayZeVELevelPressed() {
    // Asked again, because the level may have changed or gone since the button was shown.
    const auto level = m_zeve->GetCurrentMasteryLevel();
    if (IsDismissing() || !level) return;
    SetConsumeContext("play_zeve_level");
    m_ui->LaunchLevelSelectPopup(*level);
    Dismiss();
}

void ZeVEPopup::OnShowInfoPanelButtonPressed() {
    if (IsDismissing()) return;
    m_ui->LaunchInfoPopup();
    Dismiss();
}

void ZeVEPopup::OnClaimRewardButtonPressed() {
    // The dismissing check stops a second press from claiming twice.
    if (IsDismissing() || !m_leagueInstance || m_currentState != PopupState::ClaimReward) return;
    m_ui->ClaimReward(*m_leagueInstance);
    Dismiss();
}

void ZeVEPopup::OnBackButtonPressed() {
    // The popup can't simply be closed while a prize is to be claimed, so going back claims it.
    if (m_currentState == PopupState::ClaimReward && HasInternet()) OnClaimRewardButtonPressed();
    else AbstractPopupController::OnBackButtonPressed();
}

}  // namespace Velmora
