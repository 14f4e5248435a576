/*
 * Lets a tester jump to a point of the story or change the next match-three level. The story page
 * edits its own copy of the progress, and nothing reaches the save until OnClosed hands that copy
 * to a routine run by the popup manager, which applies it and then goes home. The level page has
 * no such delay: each step changes the progress model, requests a write and tells the listeners at
 * once.
 */
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/popups/popup_manager.h"
#include "debug/framework/debug_menu_items.h"
#include "debug/framework/debug_menu_service.h"
#include "debug/framework/debug_travel.h"
#include "debug/pages/story_jump.h"
#include "match3/levels/match_three_availability_service.h"
#include "world/ui/level_popup_launcher.h"
#include "world/ui/world_builder_hud.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

namespace {

// The whole story as a list to tick. What was changed counts as soon as the tester goes back from the page.
class TaskProgressPage : public DebugPage {
public:
    static constexpr const char* k_scene = "WorldBuilderScene";

    TaskProgressPage(engine::Factory<StoryJump>& jumps, PopupManager& popups, DebugTravel& travel,
                     DebugMenuService& menu)
        : m_jump(jumps.Create()),
          m_popups(popups),
          m_travel(travel),
          m_menu(menu),
          m_story(m_jump->GetProgressItemList()) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        items.AddText("\"Back\" takes the ticks over, and enters home anew.");
        items.AddButton("All", [this, &items] { TickAll(items, true); });
        items.AddButton("None", [this, &items] { TickAll(items, false); });
        // Does the same as leaving the page, so without a change it does nothing.
        items.AddButton("Go there now", [this] { OnClosed(); });
        for (ProgressItem& episode : m_story) {
            AddGroup(items, episode);
            for (ProgressItem& chapter : episode.children) {
                AddGroup(items, chapter);
                for (ProgressItem& task : chapter.children) AddTask(items, task);
            }
        }
    }

    void OnClosed() override {
        // The flag is cleared before the menu is closed, so a second call finds nothing to do and
        // the jump is not started twice.
        if (!std::exchange(m_hasChanged, false)) return;
        m_menu.CloseDebugMenu();
        // The story is copied into the routine, and the shared pointer keeps the jump alive, so
        // both last until it has finished.
        m_popups.StartRoutine(Go(m_jump, m_story, m_travel));
    }

private:
    // It outlives the page.
    static engine::Routine Go(const std::shared_ptr<StoryJump> jump, std::vector<ProgressItem> story,
                              DebugTravel& travel) {
        engine::Routine applying = jump->Apply(std::move(story));
        // Home is entered only when everything has been applied, since it has to show the new
        // state.
        co_await std::move(applying);
        travel.GoHome();
    }

    // A chapter has no label and shows its ID alone; an item T with the label "Title" shows as "T
    // - Title".
    static std::string NameOf(const ProgressItem& item) {
        return item.label.empty() || item.label == item.name ? item.name : item.name + " - " + item.label;
    }

    // The callbacks hold a reference into m_story, so its vectors must not grow, shrink or be
    // replaced while the page's items are in use.
    void AddGroup(DebugMenuItems& items, ProgressItem& group) {
        items.BeginRow();
        items.AddToggle(
            NameOf(group), [&group] { return group.toggled; },
            [this, &group](bool isTicked) {
                m_hasChanged = true;
                group.Tick(isTicked);
            });
    }

    void AddTask(DebugMenuItems& items, ProgressItem& task) {
        items.BeginRow();
        items.AddToggle(
            NameOf(task), [&task] { return task.toggled; },
            [this, &task](bool isTicked) {
                m_hasChanged = true;
                // The chapter and episode above keep their ticks. That does not affect the result,
                // as the jump works theirs out from the tasks.
                task.toggled = isTicked;
            });
        items.AddButton("Play this next", [this, &task] { GoTo(task); });
    }

    void TickAll(DebugMenuItems& items, bool isTicked) {
        m_hasChanged = true;
        for (ProgressItem& episode : m_story) episode.Tick(isTicked);
        // The ticks were changed behind the toggles' backs, so the items are told to show them
        // again.
        items.Refresh();
    }

    // Everything before it is done, and nothing behind.
    void GoTo(const ProgressItem& task) {
        bool isBefore = true;
        for (ProgressItem& episode : m_story) {
            for (ProgressItem& chapter : episode.children) {
                for (ProgressItem& other : chapter.children) {
                    // Compares addresses, so exactly this item is the border. Once false it stays
                    // false: for tasks A, B, C and D, playing C next ticks A and B and clears C
                    // and D.
                    isBefore = isBefore && &other != &task;
                    other.toggled = isBefore;
                }
            }
        }
        // Set even if no tick differs from before, so that the button always takes the player
        // there.
        m_hasChanged = true;
        OnClosed();
    }

    // Has to be declared before m_story, which is filled from it in the constructor; members are
    // initialised in the order of their declaration.
    const std::shared_ptr<StoryJump> m_jump;
    PopupManager& m_popups;
    DebugTravel& m_travel;
    DebugMenuService& m_menu;
    std::vector<ProgressItem> m_story;
    bool m_hasChanged = false;
};
REGISTER_DEBUG_PAGE(TaskProgressPage);

// Which match-three level comes next at home.
class NextLevelPage : public DebugPage {
public:
    NextLevelPage(GameDataModelProvider& models, MatchThree::MatchThreeAvailabilityService& availability,
                  EventNotifier& notifier, LevelPopupLauncher* popups, WorldBuilderUIController* home)
        : m_models(models), m_availability(availability), m_notifier(notifier), m_popups(popups), m_home(home) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        items.AddMultiStepItem(
            "Level", {1, 10},
            [this] { return Progress().EndOfContentReached ? "EoC" : std::to_string(Progress().CurrentLevelIndex); },
            [this](int step) { ChangeMatch3Level(step); });
    }

private:
    // Looked up on each call, so the page follows the current player and keeps no reference of its
    // own.
    MatchThreeLevelsProgressModel& Progress() {
        return m_models.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
    }

    // The end of the content is one place behind the last level.
    void ChangeMatch3Level(int step) {
        MatchThreeLevelsProgressModel& progress = Progress();
        const int last = m_availability.GetLastLevelAvailable();
        // With 100 as the last level, the end counts as place 101, so a step of -1 from there
        // gives level 100. A step of 10 from level 98 gives 108, which is the end.
        const int place = (progress.EndOfContentReached ? last + 1 : progress.CurrentLevelIndex) + step;
        progress.EndOfContentReached = place > last;
        // The index stays on a real level even at the end, so 108 is stored as 100 and -7 as 1.
        // The inner max keeps the upper bound from falling below 1 when no level is available.
        progress.CurrentLevelIndex = std::clamp(place, 1, std::max(last, 1));
        m_models.RequestWriteProgressSaveDataToExternal("Match 3");
        // The button is set up again only if home and its HUD are there; elsewhere the progress is
        // changed all the same.
        if (m_popups && m_home && m_home->Hud()) m_popups->SetupNextLevelButton(m_home->Hud()->NextLevelButton());
        // Listeners are told last, when the progress already has its new values.
        m_notifier.NotifyListeners("OnMatchGameLevelProgressUpdated");
    }

    GameDataModelProvider& m_models;
    MatchThree::MatchThreeAvailabilityService& m_availability;
    EventNotifier& m_notifier;
    LevelPopupLauncher* m_popups;  // both only at home
    WorldBuilderUIController* m_home;
};
REGISTER_DEBUG_PAGE(NextLevelPage);

}  // namespace

}  // namespace Velmora
