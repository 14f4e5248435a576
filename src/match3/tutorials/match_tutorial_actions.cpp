// What tutorials can do to a match.

#include <limits>

#include "board/rules/swaps.h"
#include "core/scenes/transition_service.h"
#include "match3/game/match_game_controller.h"
#include "match3/levels/level_library.h"
#include "match3/levels/level_menu.h"
#include "match3/view/boost_highlight_manager.h"
#include "match3/view/match3_ui_controller.h"
#include "match3/view/match_tutorial_bridge.h"
#include "story/tutorials/guidance/screen_masking_system.h"
#include "story/tutorials/tutorial_action.h"

namespace Velmora::MatchThree {

namespace {

using namespace Tutorial;

// --- the board

class TutorialActionLockBoard : public TutorialAction<TutorialActionLockBoard, TutorialActionType::LockBoard> {
public:
    void InvokeSync() override {
        m_board->IsLocked = true;
        // The name "Board" is shared with the unlock action, which forgets it, and with the move
        // wait, whose Hindrance looks it up, so the three must agree. The release captures the
        // locking system and not this action, so it doesn't depend on the action living on.
        Restraints().Hold("Board", [board = &*m_board] { board->IsLocked = false; });
    }

private:
    engine::Inject<BoardLockingSystem> m_board;
    DESCRIBE(TutorialActionLockBoard, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionLockBoard);

// Ends the lock of TutorialActionLockBoard before its held release would.
class TutorialActionUnlockBoard : public TutorialAction<TutorialActionUnlockBoard, TutorialActionType::UnlockBoard> {
public:
    void InvokeSync() override {
        m_board->IsLocked = false;
        // The board is open by now, so nothing is left to undo, and the move wait must no longer
        // see the lock as held.
        Restraints().Forget("Board");
    }

private:
    engine::Inject<BoardLockingSystem> m_board;
    DESCRIBE(TutorialActionUnlockBoard, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionUnlockBoard);

// "3,4:3,5" and "Drag,Tap": nothing else can be done until ClearWhitelistTokens.
class TutorialActionWhitelistTokens
    : public TutorialAction<TutorialActionWhitelistTokens, TutorialActionType::WhitelistTokens> {
public:
    void InvokeSync() override {
        m_whitelist->AddToWhitelist(Request, ValidMoveTypes);
        // One name serves however many of these actions run, as the release clears the whole list
        // and not just the entries of this request.
        Restraints().Hold("Whitelist", [whitelist = &*m_whitelist] { whitelist->ClearWhitelist(); });
    }

private:
    std::string Request;
    std::string ValidMoveTypes;
    engine::Inject<TokenWhitelistSystem> m_whitelist;
    DESCRIBE(TutorialActionWhitelistTokens, (), Request, ValidMoveTypes)
};
REGISTER_TUTORIAL_ACTION(TutorialActionWhitelistTokens);

// Lifts the limits of all whitelist actions at once, since they share one list and one held name.
class TutorialActionClearWhitelistTokens
    : public TutorialAction<TutorialActionClearWhitelistTokens, TutorialActionType::ClearWhitelistTokens> {
public:
    void InvokeSync() override {
        m_whitelist->ClearWhitelist();
        Restraints().Forget("Whitelist");
    }

private:
    engine::Inject<TokenWhitelistSystem> m_whitelist;
    DESCRIBE(TutorialActionClearWhitelistTokens, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionClearWhitelistTokens);

// Any move or boost that did something. A dark screen doesn't keep the player from it.
class TutorialActionWaitForMove : public TutorialWait<TutorialActionWaitForMove, TutorialActionType::WaitForMove> {
public:
    engine::Routine InvokeAsync() override {
        // Taken once, so that a match that replaces it later doesn't count as this one. Without
        // any match the loop below just idles, and Break reports that the stage is gone.
        m_match = m_matches->Current();
        m_wasBoostUsed = false;
        if (m_match) {
            m_triesWithoutEffect = 0;
            // The action may be invoked again. Without the removal its handlers would pile up, and
            // each try would count twice.
            m_match->OnInputSucceeded.RemoveAll(this);
            m_match->OnInputSucceeded.Add(this, [this] { ++m_triesWithoutEffect; });
            m_match->OnBoostTriedEvent.RemoveAll(this);
            m_match->OnBoostTriedEvent.Add(this,
                                           [this](const std::string&, bool wasUsed) { m_wasBoostUsed |= wasUsed; });
        }
        // A guard and not two plain calls: if the routine is dropped while it waits, its locals
        // are still destroyed, and the mask takes input again.
        struct SeeThrough {
            explicit SeeThrough(ScreenMaskingSystem& system) : masking(system) {
                masking.ToggleInputConsumption(false);
            }
            ~SeeThrough() { masking.ToggleInputConsumption(true); }
            ScreenMaskingSystem& masking;
        } seeThrough(*m_masking);
        const int movesBefore = MovesLeft();
        m_isMoveImpossible = false;
        // With 12 moves at the start, 12 or more keep the wait going and 11 ends it; a used boost
        // ends it at any count. While no match is being played MovesLeft is 0, which would look
        // like a move, so IsPlaying is asked first.
        for (bool hasLooked = false; !m_wasBoostUsed && (!IsPlaying() || MovesLeft() >= movesBefore);) {
            // Looked at anew whenever the board has come to rest.
            const bool isAtRest = IsPlaying() && m_match->IsAtRest();
            // The search runs once per rest and not in every frame. The exchange is only reached
            // at rest, and the line below resets the flag as soon as the board moves. Until the
            // next rest the last verdict stands.
            if (isAtRest && !std::exchange(hasLooked, true)) m_isMoveImpossible = !IsAnyAllowedMovePossible();
            hasLooked &= isAtRest;
            co_await engine::NextFrame();
        }
        // The guard lives to the end of the routine, so the mask lets input through for this
        // frame, too.
        co_await engine::NextFrame();
    }
    TutorialBreak Break() const override {
        // With a patience of 3, the fourth input that hasn't ended the wait breaks it. Without a
        // whitelist the tries don't matter, as nothing is forbidden.
        const bool isInVain = m_whitelist->IsWhitelistEnabled() && m_triesWithoutEffect > k_patience;
        // Asked before the stage, so a player who is ahead of the tutorial is reported as such
        // even if the match is gone as well.
        if (m_whitelist->HasGivenWay() || isInVain || m_isMoveImpossible) return TutorialBreak::PlayerKnowsBetter;
        return IsPlaying() ? TutorialBreak::None : TutorialBreak::StageIsGone;
    }
    std::string Hindrance() const override {
        // A lock together with a whitelist isn't reported; only a lock on its own is.
        return Restraints().IsHeld("Board") && !Restraints().IsHeld("Whitelist") ? "the board is locked" : "";
    }

private:
    // The order matters: the pointer is compared with the current match before it is followed, so
    // a match that has been replaced is never asked for its state.
    bool IsPlaying() const { return m_match && m_match == m_matches->Current() && m_match->StateModel(); }
    // Boards without a limit count, too: the first move there ends the wait.
    int MovesLeft() const {
        if (!IsPlaying()) return 0;
        const GameStateModel& state = *m_match->StateModel();
        // Without a limit this is 1 before the first move and 0 after it, so the same comparison
        // as for counted moves works.
        return state.MoveCount() ? state.MovesRemaining() : !state.PlayerPerformedMove;
    }

    // The player may have moved before the tutorial began, and the board isn't what it speaks of any more.
    bool IsAnyAllowedMovePossible() const {
        if (!m_whitelist->IsWhitelistEnabled()) return true;
        // Neither the match nor its resolver is checked here, so this may only be called while
        // IsPlaying holds, as the wait does.
        const Grid::GridResolver& resolver = *m_match->Resolver();
        const auto isAllowed = [this](Grid::GridIndex index, MoveType type) {
            return m_whitelist->IsMoveAllowed(index, type);
        };
        const auto specials =
            resolver.RuleContainer().GetEntitiesWithRule(Grid::GridEntityRuleID::Activatable, resolver.CurrentModel());
        // No limit on the number of swaps, because the only allowed one may be the last to be
        // found.
        const auto swaps = Grid::GridRuleUtils::GetValidSwapActions(resolver, std::numeric_limits<int>::max());
        // Special tokens also go off when they are swapped, match or no match.
        return std::ranges::any_of(specials,
                                   [&](const auto* special) {
                                       return isAllowed(special->Origin(), MoveType::DoubleTap) ||
                                              isAllowed(special->Origin(), MoveType::Drag);
                                   }) ||
               std::ranges::any_of(swaps, [&](const auto& swap) {
                   // Both cells must be allowed. If only 3,4 and 3,5 are, a swap between them
                   // counts, but one from 3,4 to 4,4 doesn't.
                   const Grid::GridIndex from = swap->entity->Origin();
                   return isAllowed(from, MoveType::Drag) && isAllowed(from + swap->offset, MoveType::Drag);
               });
    }

    static constexpr int k_patience = 3;
    MatchGameController* m_match = nullptr;
    bool m_wasBoostUsed = false;
    bool m_isMoveImpossible = false;
    int m_triesWithoutEffect = 0;
    engine::Inject<MatchGameControllerProvider> m_matches;
    engine::Inject<TokenWhitelistSystem> m_whitelist;
    engine::Inject<ScreenMaskingSystem> m_masking;
    DESCRIBE(TutorialActionWaitForMove, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionWaitForMove);

// --- boosts and buttons

class TutorialActionSetEnableBoostHighlight
    : public TutorialAction<TutorialActionSetEnableBoostHighlight, TutorialActionType::SetEnableBoostHighlight> {
public:
    void InvokeSync() override {
        // The release keeps its own reference and checks it again, since the highlight may be gone
        // by the time it runs. It turns the highlight on whatever Enabled was, because on is its
        // normal state.
        const engine::Ref<BoostHighlightManager> highlight = m_bridge->BoostHighlight;
        if (!highlight) return;
        highlight->SetIsEnabled(Enabled);
        Restraints().Hold("BoostHighlight", [highlight] {
            if (highlight) highlight->SetIsEnabled(true);
        });
    }

private:
    bool Enabled = false;
    engine::Inject<MatchTutorialBridge> m_bridge;
    DESCRIBE(TutorialActionSetEnableBoostHighlight, (), Enabled)
};
REGISTER_TUTORIAL_ACTION(TutorialActionSetEnableBoostHighlight);

// Permits or forbids input to one part of the match's HUD, and does nothing while no HUD has been
// entered in the bridge.
class TutortialActionSetMatchHUDInputPermitted
    : public TutorialAction<TutortialActionSetMatchHUDInputPermitted, TutorialActionType::SetMatchHUDInputPermitted> {
public:
    void InvokeSync() override {
        const engine::Ref<Match3UIController> hud = m_bridge->Hud;
        if (!hud) return;
        hud->SetInputEnabled(Enabled, TargetUI);
        // The target is part of the name, so each one has its own release, and holding a second
        // doesn't replace the first.
        Restraints().Hold(fmt::format("Hud {}", engine::EnumName(TargetUI)), [hud, target = TargetUI] {
            if (hud) hud->SetInputEnabled(true, target);
        });
    }

private:
    Match3UIController::Target TargetUI = Match3UIController::Target::OPTIONS;
    bool Enabled = false;
    engine::Inject<MatchTutorialBridge> m_bridge;
    DESCRIBE(TutortialActionSetMatchHUDInputPermitted, (), TargetUI, Enabled)
};
REGISTER_TUTORIAL_ACTION(TutortialActionSetMatchHUDInputPermitted);

// Whoever has the boost makes it free: the match for this level, or the choice before a level for once.
class TutorialActionMarkUnlimitedBoosts
    : public TutorialAction<TutorialActionMarkUnlimitedBoosts, TutorialActionType::MarkUnlimitedBoosts> {
public:
    void InvokeSync() override {
        // The identifier is passed on unchecked; what comes of it is up to the listeners.
        m_eventNotifier->NotifyListeners({"markBoostAsUnlimited", {{"BoostID", Identifier}}});
    }

private:
    std::string Identifier;
    engine::Inject<EventNotifier> m_eventNotifier;
    DESCRIBE(TutorialActionMarkUnlimitedBoosts, (), Identifier)
};
REGISTER_TUTORIAL_ACTION(TutorialActionMarkUnlimitedBoosts);

// --- the way there

class TutorialActionLaunchMatchThreeLevel
    : public TutorialWait<TutorialActionLaunchMatchThreeLevel, TutorialActionType::LaunchMatchThreeLevel> {
public:
    engine::Routine InvokeAsync() override {
        // The curtains may still be opening upon the scene that the player leaves.
        while (!m_transitions->IsAvailableToStartTransition()) co_await engine::NextFrame();
        // Reset for a second run, in which the flag would still be set from the first and end the
        // wait at once.
        m_isThere = false;
        m_transitions->TransitionCompleteEvent.RemoveAll(this);
        // Subscribed before the launch, so that the end of the transition can't be missed. The
        // name isn't looked at: the end of any transition counts, which is why a running one is
        // waited out first.
        m_transitions->TransitionCompleteEvent.Add(this, [this](const std::string&) { m_isThere = true; });
        Launch();
        while (!m_isThere) co_await engine::NextFrame();
        m_transitions->TransitionCompleteEvent.RemoveAll(this);
    }
    std::string Hindrance() const override {
        // If a transition could still be started while this waits, none is under way, so the
        // launch has led nowhere.
        return m_transitions->IsAvailableToStartTransition() ? "there is no way to level \"" + LevelID + "\"" : "";
    }
    MentionedNames Mentions() const override { return {{NamedThing::MatchLevel, LevelID}}; }

private:
    void Launch() const {
        // Levels are numbered from 1, and the first number without a description ends the search.
        // The menu wants the number, not the id. For an unknown id nothing is started, and the
        // wait goes on with Hindrance telling why.
        for (int level = 1; const auto* description = m_levels->GetLevelDescription(level); ++level) {
            if (description->id == LevelID) return void(m_menu->Play({.level = level}));
        }
    }

    std::string LevelID;
    bool m_isThere = false;
    engine::Inject<LevelLibrary> m_levels;
    engine::Inject<ILevelMenu> m_menu;
    engine::Inject<TransitionService> m_transitions;
    DESCRIBE(TutorialActionLaunchMatchThreeLevel, (), LevelID)
};
REGISTER_TUTORIAL_ACTION(TutorialActionLaunchMatchThreeLevel);

}  // namespace

}  // namespace Velmora::MatchThree
