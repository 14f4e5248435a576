#pragma once

#include <string>
#include <vector>

#include "engine/scene/drawable.h"
#include "match3/flow/next_level_button_controller.h"
#include "story/dialogue/cut_scene_director.h"
#include "world/scene/world_builder_ui.h"

namespace Velmora {

class WorldBuilderSceneController;
class WorldBuilderUIController;

// The parts of the home scene's interface, as its file lays them out, and their way in and out. What they are for is
// decided by WorldBuilderUIController, which exists before them. With its first frame the visit begins.
class WorldBuilderHud : public engine::Component {
public:
    using Callback = std::function<void()>;

    // Brings in what the mode needs. The rest leaves first, and `onDismissed` comes between the two. A newer call takes
    // the place of one that isn't through; its callbacks are dropped.
    void ShowElementsOf(WorldBuilderUIMode mode, bool skipAnimation, Callback onDismissed, Callback onPresented);
    void PresentAll();
    void DismissAll(Callback onDismissed);

    void SetInteractable(bool isInteractable);
    void SetVisible(bool isVisible);
    void AllowToEnterEditMode(bool isAllowed) { SetAllowed(m_redeployMenu, isAllowed); }
    void AllowToEnterHOGBrowser(bool isAllowed) { SetAllowed(m_hogListButton, isAllowed); }

    MatchThree::NextLevelButtonController* NextLevelButton() const { return m_nextLevelButton; }
    DialogueSystem::CutSceneDirector* CutSceneDirector() const { return m_cutSceneDirector; }
    engine::Object* BoostRewardTarget() const { return m_boostRewardTarget; }
    engine::Object* BottomLeftRewardTarget() const { return m_bottomLeftRewardTarget; }

    // --- what the player presses
    void OnTaskListPressed();
    void OnHogListPressed();
    void OnSettingsPressed();
    void OnEnterEditModePressed();
    void OnExitEditModePressed();

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    using Elements = std::vector<UI::UIAnimatedGameComponent*>;

    Elements All() const;
    Elements RequiredBy(WorldBuilderUIMode mode) const;
    void Present(const Elements& elements, bool skipAnimation, int update, const Callback& onPresented);
    static void SetAllowed(engine::CanvasGroup* group, bool isAllowed);

    engine::Ref<engine::CanvasGroup> m_canvasGroup;  // all of it
    engine::Ref<MatchThree::NextLevelButtonController> m_nextLevelButton;
    engine::Ref<UI::UIAnimatedGameComponent> m_taskListButton;
    engine::Ref<UI::UIAnimatedGameComponent> m_redeploySelectionModeEnterButton;
    engine::Ref<UI::UIAnimatedGameComponent> m_hogSelectionButton;
    engine::Ref<UI::UIAnimatedGameComponent> m_redeploySelectionModeExitButton;
    std::vector<engine::Ref<UI::UIAnimatedGameComponent>> m_transientIconPanels;
    engine::Ref<engine::CanvasGroup> m_redeployMenu;
    engine::Ref<engine::CanvasGroup> m_hogListButton;
    engine::Ref<DialogueSystem::CutSceneDirector> m_cutSceneDirector;
    engine::Ref<engine::Object> m_boostRewardTarget;
    engine::Ref<engine::Object> m_bottomLeftRewardTarget;
    engine::Inject<WorldBuilderUIController> m_ui;
    engine::Inject<WorldBuilderSceneController> m_scene;
    int m_update = 0;  // the newest
    DESCRIBE(WorldBuilderHud, (engine::Component), m_canvasGroup, m_nextLevelButton, m_taskListButton,
             m_redeploySelectionModeEnterButton, m_hogSelectionButton, m_redeploySelectionModeExitButton,
             m_transientIconPanels, m_redeployMenu, m_hogListButton, m_cutSceneDirector, m_boostRewardTarget,
             m_bottomLeftRewardTarget, OnTaskListPressed, OnHogListPressed, OnSettingsPressed, OnEnterEditModePressed,
             OnExitEditModePressed)
};

}  // namespace Velmora
