#pragma once

#include <string>
#include <vector>

#include "core/animation/animated_game_component.h"
#include "core/scenes/tutorial_watch.h"
#include "engine/scene/template.h"
#include "world/scene/impatience.h"
#include "world/ui/call_to_action/home_button_call_to_action.h"
#include "world/ui/scene_entry_sequencer.h"

namespace Velmora {

class StoryProgressionDataStore;
class WorldBuilderTaskController;

// Flies the card that announces a new task. Its clip reports when it lands on the button, and when it is over.
class TaskNotificationAnimator : public AnimatedGameComponent {
public:
    engine::Event<> ImpactEvent;
    void OnImpact() { ImpactEvent.Raise(); }

private:
    DESCRIBE(TaskNotificationAnimator, (AnimatedGameComponent), OnImpact)
};

// Tells the player what there is to do now, when he comes home or has done something: for each new task a card flies to
// the button that opens the list, and the button jumps. Every task is announced once. A tap hurries the cards.
class WBTaskNotificationsViewController : public engine::Component {
protected:
    void OnCreated() override;

private:
    // Before, tutorials show the way.
    static constexpr int k_firstLevel = 3;

    bool ShouldShowTaskNotifications() const;
    std::vector<std::string> GetTaskIDsToShow() const;
    engine::Routine PresentBehindTask();
    engine::Routine PresentNotifications(SceneEntryTask::Pointer task);
    engine::Routine PresentCard(std::string taskID, const Impatience& impatience);
    void MarkNotificationAsSeen(const std::string& taskID);
    // Keeps arrow, badge and shine away, which would only flash up before a card, for as long as this lives.
    class QuietButton {
    public:
        explicit QuietButton(WBTaskNotificationsViewController& view) : m_view(&view) { view.KeepButtonQuiet(true); }
        ~QuietButton() {
            if (m_view) m_view->KeepButtonQuiet(false);
        }
        QuietButton(const QuietButton&) = delete;
        QuietButton& operator=(const QuietButton&) = delete;

    private:
        engine::Ref<WBTaskNotificationsViewController> m_view;
    };
    void KeepButtonQuiet(bool isQuiet);

    engine::Ref<engine::Animator> m_taskButtonAnimator;
    engine::Ref<WorldBuilderHubCTAController> m_callToAction;
    engine::TemplateLink m_card;
    bool m_cancelled = false;  // the player does something else
    int m_reasonsForQuiet = 0;
    bool m_wasQuietBefore = false;
    engine::Inject<SceneEntrySequencer> m_sequencer;
    engine::Inject<ILevelMenu> m_levels;
    engine::Inject<TaskManager> m_taskManager;
    engine::Inject<StoryProgressionDataStore> m_dataStore;
    engine::Inject<WorldBuilderUIController> m_ui;
    engine::Inject<WorldBuilderTaskController> m_taskController;
    engine::Inject<ITutorialWatch> m_tutorials;
    engine::Inject<InputService> m_input;
    DESCRIBE(WBTaskNotificationsViewController, (engine::Component), m_taskButtonAnimator, m_callToAction, m_card)
};

}  // namespace Velmora
