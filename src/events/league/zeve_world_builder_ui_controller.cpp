/*
 * Decides when the league's popups open in the world scene and what follows them. On entering the
 * scene, PlanSteps adds a step if the popup was asked for or a finished league is waiting; icons
 * and other popups come in through the Launch methods. The main popup always goes through
 * PassGateAndLaunch, which waits for the content gate first. As IAfterLastLevel, it also supplies
 * a level and a popup for a player who has run out of story levels.
 */
#include "events/league/zeve_world_builder_ui_controller.h"

#include "economy/ui/gifts/gift_award_placeholder_popup.h"
#include "events/league/zeve_popup.h"
#include "events/league/zeve_small_popups.h"
#include "ui/layout/ui_utils.h"

namespace Velmora {

ZeVEWorldBuilderUIController::ZeVEWorldBuilderUIController(EoCLeagueController& leagues, ZeVEEventController& zeve,
                                                           TriggerableEventController& items,
                                                           SceneEntrySequencer& sequencer,
                                                           LevelPopupLauncher& levelPopups,
                                                           WorldBuilderSessionState& session)
    : m_leagues(leagues), m_zeve(zeve), m_items(items), m_levelPopups(levelPopups), m_session(session) {
    sequencer.PlanningEvent.Add(this, &ZeVEWorldBuilderUIController::PlanSteps);
    leagues.OnLeagueChanged.Add(this, [this] { m_levelPopups.RefreshNextLevelButton(); });
    // Who plays one of its levels takes part.
    levelPopups.OnPlayPressedEvent.Add(this, [this](const LevelRequest& level, MatchThreeTransitionOrigin) {
        // NextLevel also offers a level to someone who is eligible but hasn't joined yet, so the
        // joining happens here, when he presses play.
        if (level.kind == LevelKind::ZuvodoReZozovuRazevirure) m_zeve.IsJoinedOrTryJoinCurrentLeague();
    });
    levelPopups.OnGaveUpEvent.Add(this, [this](MatchThreeTransitionOrigin origin) {
        if (origin == MatchThreeTransitionOrigin::ZuvodoreZozovuRazevirure) LaunchMainPopup("");
    });
}

void ZeVEWorldBuilderUIController::PlanSteps(SceneEntryPlan& plan) {
    // Expired items are closed first, before a pending one is activated.
    m_items.CloseExpiredItems(TriggerableType::LeagueOfMastery);
    m_items.TryActivateFirstPendingItem(TriggerableType::LeagueOfMastery);
    // The exchange stands on the left so that the request is used up even when there is nothing to
    // show; otherwise it would open the popup at some later entry.
    const bool isAskedFor = std::exchange(m_session.RequestPresentZeVEPopup, false) && m_zeve.ShouldShowZeVE();
    if (!isAskedFor && !m_leagues.GetPreviousLeague()) return;
    plan.Add({.type = SequenceTaskType::LeagueOfMasteryPopup,
              .body = [this](const auto& task) { engine::RoutineRunner::Start(ShowAtEntry(task), this); },
              .waitsForTransition = true,
              .isPopup = true});
}

// With everything that follows it.
engine::Routine ZeVEWorldBuilderUIController::ShowAtEntry(SceneEntryTask::Pointer task) {
    task->MarkPopupShown();
    const engine::RoutineHandle popup = engine::RoutineRunner::Start(PassGateAndLaunch("world_auto_launch"), this);
    // Both conditions are needed. While the routine still waits at the gate, no popup is active
    // yet, and when it has ended, popups that came after the first, such as a gift, may still be
    // open.
    const auto untilOver =
        engine::Until([this, &popup] { return !popup.IsRunning() && m_popupManager->HasNoActivePopup(); });
    co_await untilOver;
    task->Complete();
}

// --- its popups

void ZeVEWorldBuilderUIController::LaunchMainPopup(const std::string& launchContext) {
    engine::RoutineRunner::Start(PassGateAndLaunch(launchContext), this);
}

// The context is taken by value, because the routine goes on after the caller's string may be
// gone.
engine::Routine ZeVEWorldBuilderUIController::PassGateAndLaunch(std::string launchContext) {
    // A local of the routine, so the stay lasts until the player has closed the popup at the end.
    const Content::GatedStay stay(m_contentGate.Find(), "Zeve_");
    co_await stay.Begin();
    const engine::Ref<ZeVEPopup> popup =
        m_popupManager->Enqueue<ZeVEPopup>([&launchContext](ZeVEPopup& made) { made.SetLaunchContext(launchContext); });
    co_await UI::UIUtils::WaitForUserToClosePopup(popup);
}

void ZeVEWorldBuilderUIController::LaunchInfoPopup() { m_popupManager->Enqueue<ZeVEInfoPopup>(); }

void ZeVEWorldBuilderUIController::LaunchLevelSelectPopup(const LevelRequest& level) {
    m_levelPopups.LaunchPopupOfLevel(level, MatchThreeTransitionOrigin::ZuvodoreZozovuRazevirure,
                                     LevelPopupLauncher::LaunchType::Enqueue);
}

void ZeVEWorldBuilderUIController::ClaimReward(EoCLeagueInstance& league) {
    // The order matters: the claim comes before ShouldShowZeVE is asked, so the answer fits the
    // state after it. The gift is queued before the main popup, so the player sees his prize
    // first. Without rewards there is no gift, but the rest still follows.
    auto rewards = m_leagues.ClaimRewardsForFinishedLeague(league);
    if (!rewards.empty())
        GiftAwardPlaceholderPopup::EnqueueGift(*m_popupManager, {.rewards = std::move(rewards),
                                                                 .textKey = "T[CUP_REWARD]",
                                                                 .type = GiftAwardPopupType::ZuvodoReZozovuRazevirure,
                                                                 .isCredited = true});
    if (m_zeve.ShouldShowZeVE()) LaunchMainPopup("");
    m_items.ForceExpiryChecks();
}

// --- for who has won the story's levels

std::optional<LevelRequest> ZeVEWorldBuilderUIController::NextLevel() {
    // The condition covers both parts of the "or": he takes part, or he could join. Even then
    // there may be no level, if the league has none to play.
    return IsTakingPart() || m_leagues.IsPlayerEligibleToJoinLeague() ? m_zeve.GetCurrentMasteryLevel() : std::nullopt;
}

AbstractPopupController* ZeVEWorldBuilderUIController::MakeNews() {
    if (!m_zeve.ShouldShowZeVE()) return nullptr;
    // Who takes part needs no invitation, and nobody is invited while it is closed.
    if (m_zeve.IsZeVELeagueActive() && !IsTakingPart()) return m_popupManager->Make<ZeVEEndOfMatchContentPopup>();
    // Reached when he takes part, or when no league is on but one is finished or coming soon.
    return m_popupManager->Make<ZeVEPopup>();
}

}  // namespace Velmora
