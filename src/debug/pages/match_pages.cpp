/*
 * Starts any level of the match-three game and steers the one being played. The first page writes
 * the choice into the level configuration and then travels to the match, in that order, so that
 * the choice is in place before the match is entered. The second works directly on the controllers
 * of the running match and reads their state through functions, so its toggles and numbers follow
 * the game without a rebuild.
 */
#include <algorithm>

#include "board/solvers/idle_hint_controller.h"
#include "board/view/playback/mapped_time_model.h"
#include "board/view/views/grid_debug_view.h"
#include "debug/framework/debug_menu_items.h"
#include "debug/framework/debug_menu_service.h"
#include "debug/framework/debug_travel.h"
#include "match3/game/match_game_controller.h"
#include "match3/game/match_level_difficulty_breaker_debugger.h"
#include "match3/game/match_level_difficulty_breaker_provider.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "story/tutorials/tutorial_controller.h"

namespace Velmora {

namespace {

// Every match-three level there is, whether the story has come so far or not.
class Match3LevelPage : public DebugPage {
public:
    Match3LevelPage(MatchThree::LevelLibrary& levels, MatchThree::LevelConfigurationDataProvider& configuration,
                    const Content::ContentAbstractionSystem& content, DebugTravel& travel)
        : m_levels(levels), m_configuration(configuration), m_content(content), m_travel(travel) {}

    void Populate(DebugMenuItems& items) override {
        const auto files = m_content.GetResourceNamesAtPath("MATCH/LEVELS", {});
        // Without a listing this text is all there is on the page; the level library isn't
        // touched.
        if (!files) return items.AddText("The levels aren't there before the game has started.");
        items.AddToggle(
            "Help as for who is stuck (the level's card says which)",
            [] { return MatchThree::MatchLevelDifficultyBreakerDebugger::IsForcingTierLevel(); },
            [](bool isForced) {
                MatchThree::MatchLevelDifficultyBreakerDebugger::SetDifficultyBreakerDebugEnabled(isForced);
            });
        items.AddFilter("Name or number");
        items.BeginGrid();
        std::vector<std::string> unlisted;
        // Drops the extension, since the library's descriptions are compared by bare name:
        // "forest.json" becomes "forest". A name without a dot stays whole, because rfind then
        // gives npos.
        for (const std::string& file : *files) unlisted.push_back(file.substr(0, file.rfind('.')));
        // Levels are numbered from 1 up to and including the count, and the same number goes to
        // the library, the label and the configuration.
        for (int i = 1; i <= m_levels.GetLevelCount(); ++i) {
            const std::string& name = m_levels.GetLevelDescription(i)->filename;
            // What the library names is struck off, and the rest gets buttons without a number
            // below. With files a, b and c and levels b and a, only c is left. A file used by two
            // levels has two numbered buttons; the second erase just finds nothing.
            std::erase(unlisted, name);
            items.AddButton(fmt::format("{} {}", i, name), [this, i] {
                m_configuration.SetLevelIndex(i);
                m_travel.EnterMatch();
            });
        }
        // No list names them, but they can be played.
        for (const std::string& name : unlisted) {
            // The name is captured as a copy, because the list it comes from is gone when Populate
            // returns.
            items.AddButton(name, [this, name] {
                m_configuration.SetLevelFileName(name);
                m_travel.EnterMatch();
            });
        }
    }

private:
    MatchThree::LevelLibrary& m_levels;
    MatchThree::LevelConfigurationDataProvider& m_configuration;
    const Content::ContentAbstractionSystem& m_content;
    DebugTravel& m_travel;
};
REGISTER_DEBUG_PAGE(Match3LevelPage);

// The level that is being played.
class Match3Page : public DebugPage {
public:
    static constexpr const char* k_scene = "MatchGameScene";

    Match3Page(MatchThree::MatchGameController& game, Grid::IdleHintController& hints,
               const MatchThree::MatchLevelDifficultyBreakerProvider& help, Grid::GridDebugView& view,
               Tutorial::TutorialController& tutorials, DebugTravel& travel, DebugMenuService& menu)
        : m_game(game),
          m_hints(hints),
          m_help(help),
          m_view(view),
          m_tutorials(tutorials),
          m_travel(travel),
          m_menu(menu) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginGrid();
        // The menu is closed before the end of the level is forced, here and for "Lose", so that
        // it isn't in the way of what follows.
        items.AddButton("Win", [this] {
            m_menu.CloseDebugMenu();
            m_game.ForceLevelWin();
        });
        items.AddButton("Lose", [this] {
            m_menu.CloseDebugMenu();
            m_game.ForceLevelLose();
        });
        items.AddButton("Restart", [this] { m_travel.EnterAgain(); });
        // The label is chosen when the page is built, but the state is read each time. The switch
        // changes only the local setting: while hints are disabled globally, the label says so.
        items.AddToggle(
            m_hints.GlobalDisabled() ? "(Hints Disabled Globally)" : "Disable Hints",
            [this] { return m_hints.LocalDisabled(); }, [this](bool disables) { m_hints.SetLocalDisabled(disables); });
        items.AddToggle(
            "Disable Tutorials", [this] { return m_tutorials.Disabled; },
            [this](bool disables) { m_tutorials.Disabled = disables; });
        items.AddToggle(
            "Draw what matched (F3)", [this] { return m_view.ShowsConnections(); },
            [this](bool isShown) { m_view.SetShowsConnections(isShown); });
        items.AddToggle(
            "Draw where pieces went (F4)", [this] { return m_view.ShowsMovements(); },
            [this](bool isShown) { m_view.SetShowsMovements(isShown); });
        // A static flag, so it holds for every time model at once and needs nothing from this
        // page.
        items.AddToggle(
            "Log what pieces wait for (F5)", [] { return Grid::MappedTimeModel::s_tellsWhy; },
            [](bool tells) { Grid::MappedTimeModel::s_tellsWhy = tells; });
        // A negative tier means that no help is given, so the extra moves are asked for only from
        // tier 0 upwards.
        items.AddText([this] {
            return m_help.TierIndex() < 0
                       ? std::string("No help for this player")
                       : fmt::format("Help: tier {}, {} moves more", m_help.TierIndex(), m_help.ExtraMoves());
        });
        items.BeginRow();
        // Shows 0 as long as the game has no state model.
        items.AddMultiStepItem(
            "Moves", {1, 5, 10}, [this] { return m_game.StateModel() ? m_game.StateModel()->MovesRemaining() : 0; },
            [this](int step) { AddMoves(step); });
    }

private:
    // Does nothing without a state model or move count. A step down is limited so that one move
    // remains: with 4 left the limit is 1 - 4 = -3, so -5 becomes -3, while +5 stays as it is.
    // With 1 left the limit is 0 and a step down changes nothing.
    void AddMoves(int step) {
        auto* moves = m_game.StateModel() ? m_game.StateModel()->MoveCount() : nullptr;
        // With the last one the level is lost, for which there is a button.
        if (moves) moves->AddMoves(std::max(step, 1 - moves->MovesRemaining()));
    }

    MatchThree::MatchGameController& m_game;
    Grid::IdleHintController& m_hints;
    const MatchThree::MatchLevelDifficultyBreakerProvider& m_help;
    Grid::GridDebugView& m_view;
    Tutorial::TutorialController& m_tutorials;
    DebugTravel& m_travel;
    DebugMenuService& m_menu;
};
REGISTER_DEBUG_PAGE(Match3Page);

}  // namespace

}  // namespace Velmora
