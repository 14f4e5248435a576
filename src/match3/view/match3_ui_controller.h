/*
 * Shows the state of a match and serves the board as its surroundings: the board asks it where
 * objectives and counters are, and tells it of moves taken, coins won and goals claimed. The
 * numbers held here are those on display, not the state of the game. Boost calls are passed on to
 * the boost window or go out as signals, while SetMoveCounter and SetCoins are the ways by which
 * the counters change during play.
 */
#pragma once

#include "board/view/playback/playback_context.h"
#include "core/popups/popup_manager.h"
#include "match3/boosts/boost_signals.h"
#include "match3/levels/level_request.h"
#include "match3/view/boost_window_controller.h"
#include "match3/view/match_tutorial_bridge.h"
#include "match3/view/objectives_display.h"
#include "ui/animated/ui_animated_game_component.h"
#include "ui/controls/panels.h"
#include "ui/notifications/toast_view_controller.h"
#include "ui/text/localised_text.h"

namespace Velmora::MatchThree {

// The head-up display of a match: what is asked, how many moves are left, and the place for announcements.
class Match3UIController : public engine::Component, public Grid::IBoardSurroundings {
public:
    // Passed to SetMoveCounter in place of a count; it shows the infinity symbol and hides the
    // number.
    static constexpr int k_numberOfMovesForInfinite = -1;

    void SetUpObjectives(const GameObjectiveModel& objectives);
    // Its goals come flying from where they were shown first.
    void ReceiveObjectives(const ObjectivesDisplay& from);
    void SetMoveCounter(int count);
    // True from 0 to 5. The value for infinite moves and the initial -2 are negative and so never
    // count as few.
    bool HasFewMoves() const { return m_shownMoves >= 0 && m_shownMoves <= k_fewMoves; }
    void SetLevelIndicator(const LevelRequest& request);
    // Coins are counted in the place of the goals from now on.
    void ShowCoins(int count);
    void SetCoins(int count);
    // What tutorials switch off.
    enum class Target { OPTIONS, BOOSTS };
    DESCRIBE_NESTED_ENUM(Target, OPTIONS, BOOSTS)
    void SetInputEnabled(bool isEnabled, Target target);
    void RefreshBoostUI() { m_boostsWindow->RefreshBoostDisplay(); }
    void SetBoostsInputEnabled(bool isEnabled) { m_boostsWindow->SetInputEnabled(isEnabled); }
    // Whatever boost was picked is put away.
    void ClearActiveBoosts() { m_signalBus->Fire(ClearBoostSignal{}); }
    void CloseOptions() { m_options->Close(); }

    void HidePanels();
    void PresentPanels();
    void DismissPanels(const std::function<void()>& onGone);

    std::optional<engine::Vec2> GetLocationOfObjectiveView(NumericID objectiveID) const override;
    void ClaimObjective(NumericID objectiveID) override { m_objectives->ClaimObjective(objectiveID); }
    void UnclaimObjective(NumericID objectiveID) override { m_objectives->UnclaimObjective(objectiveID); }
    void ShowBanner(Banner banner) override;
    // The centre in world coordinates, or the origin if there is no counter.
    engine::Vec2 GetLocationOfMoveCounter() const override {
        return m_moveCounter ? m_moveCounter->GetObject().WorldBounds().Center() : engine::Vec2{};
    }
    // Takes a move off the display alone. The test stops at 0 and leaves -1 for infinite moves
    // untouched.
    void TakeMove() override {
        if (m_shownMoves > 0) SetMoveCounter(m_shownMoves - 1);
    }
    engine::Vec2 GetLocationOfCoinCounter() const override {
        return m_coinCounter ? m_coinCounter->GetObject().WorldBounds().Center() : engine::Vec2{};
    }
    // Adds to the target and not to the number still rolling. With a target of 100 and 60 shown,
    // 10 more make 110, so coins that arrive in between aren't lost.
    void AddCoins(int count) override { SetCoins(m_coins + count); }

protected:
    void OnStart() override;
    void Update() override;
    void OnDestroyed() override;

private:
    // From here on the counter warns.
    static constexpr int k_fewMoves = 5;

    void OnBoostUnavailable(const std::string& boostID, bool isLocked);
    void CloseOptionsOnTouch(engine::Vec2 screenPosition);

    engine::Ref<ObjectivesDisplay> m_objectives;
    engine::Ref<engine::Object> m_flights;  // above the popups
    engine::Ref<engine::Label> m_moveCounter;
    engine::Ref<engine::Object> m_infinitySymbol;
    engine::Ref<UI::LocalisedText> m_levelIndicator;
    engine::Ref<engine::Object> m_goals;
    engine::Ref<engine::Object> m_rewards;
    engine::Ref<engine::Label> m_coinCounter;
    engine::Ref<BoostWindowController> m_boostsWindow;
    engine::Ref<UI::AccordionController> m_options;
    // The order matters for DismissPanels, which gives its callback to the last one.
    std::vector<engine::Ref<UI::UIAnimatedGameComponent>> m_panels;
    engine::Ref<PopupManager> m_popupManager;
    engine::Inject<UI::ToastViewFactory> m_toasts;
    engine::Inject<InputService> m_inputService;
    engine::Inject<engine::SignalBus> m_signalBus;
    engine::Inject<MatchTutorialBridge> m_tutorialBridge;
    // Neither a count nor the value for infinite moves, so the first SetMoveCounter gets past the
    // test for an unchanged count.
    int m_shownMoves = -2;
    int m_coins = 0;
    // Runs after m_coins in Update and equals it when the counter rests.
    int m_shownCoins = 0;
    DESCRIBE(Match3UIController, (engine::Component), m_objectives, m_flights, m_moveCounter, m_infinitySymbol,
             m_levelIndicator, m_goals, m_rewards, m_coinCounter, m_boostsWindow, m_options, m_panels, m_popupManager)
};

}  // namespace Velmora::MatchThree
