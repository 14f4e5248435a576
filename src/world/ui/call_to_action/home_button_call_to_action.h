#pragma once

#include "core/popups/popup_manager.h"
#include "core/scenes/tutorial_watch.h"
#include "core/scenes/transition_service.h"
#include "match3/levels/level_menu.h"
#include "world/cases/case_data_service.h"
#include "world/story/story_progression_manager.h"
#include "world/story/task_manager.h"
#include "world/ui/call_to_action/abstract_call_to_action_controller.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

// What the home scene's large buttons have in common: they look again whenever the story, the player's tasks or the
// screen have changed.
class HomeButtonCallToAction : public AbstractCallToActionController {
protected:
    void SubscribeToEvents() override;
    void Update() override;
    bool HasTaskToDo() const { return !m_taskManager->GetPurchasedAndAffordableTasks().empty(); }
    // The player looks at the buttons, and nothing else is going on: no popup, no gift, no curtain, no lesson.
    bool IsSceneIdle() const;

    engine::Inject<StoryProgressionManager> m_storyProgressionManager;
    engine::Inject<TaskManager> m_taskManager;
    engine::Inject<WorldBuilderUIController> m_worldBuilderUIController;
    engine::Inject<TransitionService> m_transitionService;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<ITutorialWatch> m_tutorials;

private:
    bool IsPlayerTaught() const { return m_tutorials && m_tutorials->HasActiveTutorial(); }

    bool m_wasPlayerTaught = false;
    DESCRIBE(HomeButtonCallToAction, (AbstractCallToActionController))
};

// The button that opens the hub: it asks for attention while a task can be bought or played, and wears a badge while
// there are tasks or clues that the player has not seen.
class WorldBuilderHubCTAController : public HomeButtonCallToAction {
protected:
    bool ArrowEnabled() const override { return IsSceneIdle() && HasTaskToDo(); }
    bool NewIconEnabled() const override {
        return m_newIconOverrideState && (m_taskManager->AnyUnseenNewTasks() || m_caseDataService->AnyNewClues());
    }
    bool ShineEnabled() const override { return m_storyProgressionManager->HasUnseenTaskProgress() || HasTaskToDo(); }

private:
    engine::Inject<CaseDataService> m_caseDataService;
    DESCRIBE(WorldBuilderHubCTAController, (HomeButtonCallToAction))
};

// The button that leads to the next level: its turn comes when there is nothing to do at home.
class PlayMatchThreeButtonCallToActionController : public HomeButtonCallToAction {
protected:
    bool ArrowEnabled() const override;
    bool ShineEnabled() const override;

private:
    engine::Inject<ILevelMenu> m_levels;
    engine::Inject<PlayerProvider> m_playerProvider;
    DESCRIBE(PlayMatchThreeButtonCallToActionController, (HomeButtonCallToAction))
};

}  // namespace Velmora
