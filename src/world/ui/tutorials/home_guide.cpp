/*
 * Gives tutorials their hold on the home scene: they open and watch the list of tasks, hide the
 * interface and switch single buttons of it. The guide acts through the UI controller, or through
 * the hub popup while that is the current one. The button handlers are registered while statics
 * are initialised, when there is no scene to ask, so they look the guide up when they are called
 * and do nothing where there is none. A tutorial action at the end prepares the background of the
 * next level.
 */
#include "world/ui/tutorials/home_guide.h"

#include "core/scenes/task_context.h"
#include "engine/scene/scene.h"
#include "match3/levels/match_three_transition_defs.h"
#include "story/tutorials/button_visibility_service.h"
#include "story/tutorials/tutorial_action.h"
#include "world/ui/background_manager.h"
#include "world/ui/call_to_action/home_button_call_to_action.h"
#include "world/ui/choices/horizontal_ui_choice_controller.h"
#include "world/ui/hub/world_builder_hub_popup.h"
#include "world/ui/world_builder_hud.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

// The cast is the test: a current popup of another type gives null just as no popup does, and
// IsTaskListOpen rests on that.
WorldBuilderHubPopup* HomeGuide::Hub() const {
    return dynamic_cast<WorldBuilderHubPopup*>(m_popupManager->CurrentPopup());
}
void HomeGuide::SetInterfaceVisible(bool isVisible) { m_ui.SetActive(isVisible); }
bool HomeGuide::IsTaskListOpen() const { return Hub() != nullptr; }
void HomeGuide::PresentTaskList() { m_ui.PresentTaskList(); }
void HomeGuide::SetNewTaskBadgeAllowed(bool isAllowed) {
    WorldBuilderHud* hud = m_ui.Hud();
    // The HUD or its button may be missing; then the call changes nothing and isn't kept for
    // later.
    auto* button = hud ? hud->GetObject().GetInChildren<WorldBuilderHubCTAController>(true) : nullptr;
    if (button) button->OverrideNewIconState(isAllowed);
}
void HomeGuide::SetBackKeyClosesTaskList(bool closes) {
    // Set on the popup itself, so it reaches only a hub that is open now; before the list opens,
    // the call has no effect.
    if (WorldBuilderHubPopup* hub = Hub()) hub->IsBackButtonEnabled = closes;
}

namespace {

void BindHomeGuide(engine::Container& container) { container.Single<HomeGuide>().As<IHomeGuide>(); }
REGISTER_INSTALLER(WorldBuilder, BindHomeGuide);

using namespace Tutorial;

HomeGuide* Guide() { return engine::Scenes::Active().GetContainer().Find<HomeGuide>(); }

template <class Action>
bool OnHub(ButtonIdentifier button, Action action) {
    // The handler captures the action but no hub, since hubs come and go between calls. The
    // returned bool gives the constants below something to be initialised with, which is what
    // makes the registration run.
    return ButtonVisibilityService::SetAction(button, [action](bool isVisible) {
        const HomeGuide* guide = Guide();
        if (WorldBuilderHubPopup* hub = guide ? guide->Hub() : nullptr) action(*hub, isVisible);
    });
}

[[maybe_unused]] const bool k_hubBackButton =
    OnHub(ButtonIdentifier::WBHubBackButton, [](WorldBuilderHubPopup& hub, bool isVisible) {
        if (isVisible) hub.ShowCloseButton();
        else hub.HideCloseButton();
    });
[[maybe_unused]] const bool k_hubTabSwitches =
    OnHub(ButtonIdentifier::WBHubTabSwitches,
          [](WorldBuilderHubPopup& hub, bool isVisible) { hub.SetTabSwitchesVisible(isVisible); });
[[maybe_unused]] const bool k_acceptButton =
    ButtonVisibilityService::SetAction(ButtonIdentifier::WBChoicesAcceptButton, [](bool isVisible) {
        const HomeGuide* guide = Guide();
        if (auto* choices = guide ? guide->Interface().GetChoiceUiList() : nullptr)
            choices->SetActionButtonActive(isVisible);
    });

// The next level looks as if this task had been played.
class TutorialActionSimulateMatchGameBackgroundChangeForTask
    : public TutorialAction<TutorialActionSimulateMatchGameBackgroundChangeForTask,
                            TutorialActionType::SimulateMatchGameBackgroundChangeForTask> {
public:
    void InvokeSync() override {
        m_backgrounds->OnBackgroundSet(TaskSource, TaskID, TaskChapter);
        if (!SetTaskSourceTypeLatch) return;
        namespace Defs = MatchThree::MatchThreeTransitionDefs;
        // Any source other than Main is latched as SeasonPass.
        m_backgrounds->SetTaskSourceTypeLatch(TaskSource == TaskSourceType::Main ? Defs::Standard : Defs::SeasonPass);
    }

private:
    TaskSourceType TaskSource = TaskSourceType::Main;
    std::string TaskID;
    std::string TaskChapter;
    // When false, only the background is set and the latch stays as it was.
    bool SetTaskSourceTypeLatch = false;
    engine::Inject<BackgroundManager> m_backgrounds;
    DESCRIBE(TutorialActionSimulateMatchGameBackgroundChangeForTask, (), TaskSource, TaskID, TaskChapter,
             SetTaskSourceTypeLatch)
};
REGISTER_TUTORIAL_ACTION(TutorialActionSimulateMatchGameBackgroundChangeForTask);

}  // namespace

}  // namespace Velmora
