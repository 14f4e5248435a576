#pragma once

#include "core/audio/audio_dispatcher.h"
#include "core/popups/popup_manager.h"
#include "core/scenes/tutorial_watch.h"
#include "engine/base/signal_bus.h"
#include "ui/currency/top_menu_controller.h"
#include "world/ui/ui_mode_stack.h"

namespace Velmora {

class CameraController;
class HorizontalUIChoiceController;
class StoryProgressionManager;
class WorldBuilderHud;
class WorldBuilderTaskController;

// The home scene's interface layer: who has the screen, what is seen of the buttons and counters meanwhile, and whether
// the world may be moved. Popups, dialogues, the strip of looks and edit mode take the screen through it.
// Exists before the scene's objects do, so that the world can be made; what is to be seen follows with the first frame.
class WorldBuilderUIController final : public IWorldBuilderUI, public engine::Tracked {
public:
    WorldBuilderUIController(UI::TopMenuController& topMenu, AudioDispatcher& audio, engine::SignalBus& signalBus)
        : m_topMenu(topMenu), m_audioDispatcher(audio), m_signalBus(signalBus) {}

    // Another mode is on top; what it shows follows.
    engine::Event<> OnUIModeChanged;
    engine::Event<> OnUIModeUpdated;
    // The scene's buttons; whoever knows what they lead to listens.
    engine::Event<> OnTaskListRequested;
    engine::Event<const std::string& /* to look at first */> OnHogListRequested;  // hidden-object scenes to play again
    engine::Event<> OnSettingsRequested;
    // While the scene is being left, nothing comes back.
    bool PreventUiModePop = false;

    // --- for the scene
    void Begin(WorldBuilderHud& hud);
    void End();
    WorldBuilderHud* Hud() const { return m_hud; }

    // --- the modes
    WorldBuilderUIMode CurrentUIMode() const override { return m_uiModeStack.Current(); }
    bool CurrentUIModeIsTopLevel() const { return CurrentUIMode() == WorldBuilderUIMode::Default; }
    bool IsInStack(WorldBuilderUIMode mode) const { return m_uiModeStack.Contains(mode); }
    bool UIIsUpdating() const override { return m_update != nullptr; }
    Ticket PushUIMode(WorldBuilderUIMode mode, bool lockCamera, bool skipAnimation = false, Callback onComplete = {},
                      Callback onViewsDismissed = {}) override;
    // False, and nothing happens, unless the mode is on top.
    bool PopUIMode(WorldBuilderUIMode mode, bool lockCamera, bool skipAnimation = false, Callback onComplete = {},
                   Callback onViewsDismissed = {});
    void GiveBackUIMode(Ticket ticket) override;
    void UpdateCameraState(bool isLocked);

    // --- all of it
    void SetUIInteractivty(bool isInteractive);
    void HideUI();
    void ShowUI();
    void PresentCurrentUI();
    void DismissCurrentUI(Callback onComplete);
    void SetActive(bool isVisible);

    // --- what the player presses
    void PresentTaskList() { OnTaskListRequested.Raise(); }
    void PresentHOGList(const std::string& focusedScene = {}) { OnHogListRequested.Raise(focusedScene); }
    void OnSettingsButtonPressed() { OnSettingsRequested.Raise(); }
    void OnEnterEditModeButtonPressed();
    void OnExitEditModeButtonPressed();

    // --- edit mode
    void AllowToEnterEditMode(bool isAllowed) override;
    void AllowToEnterHOGBrowser(bool isAllowed) override;
    // False when the plot can't be shown now.
    bool TryPresentRestoration(const std::string& plotID, Callback onDismissed) const;

    // --- the looks of a place
    void SetChoiceUIList(const std::vector<ChoiceSetUIData>& choices, const std::string& selectedChoiceID,
                         ChoiceSelected onChoiceSelected, ProgressionRequested onProgressionRequested,
                         bool isCancellable) override;
    HorizontalUIChoiceController* GetChoiceUiList() const;
    void DismissChoiceList(Callback onDismissed = {}) override;
    void HideChoiceList() const;

    // --- dialogues
    bool IsDialogActive() const override { return m_isDialogActive; }
    void PresentDialogue(const DialogueSystem::DialogueSceneInfo& dialogue, bool destroyOnComplete,
                         Callback onComplete) override;

private:
    // The way from one mode to the next. Each of its callbacks comes once, also when another mode comes in between.
    struct Update {
        bool skipAnimation;
        Callback onViewsDismissed;
        Callback onComplete;
        bool isOver = false;
    };
    using UpdatePointer = std::shared_ptr<Update>;

    void StartUpdate(bool skipAnimation, Callback onComplete, Callback onViewsDismissed);
    void FinishUpdate();
    void OnViewsDismissed(const UpdatePointer& update);
    void OnPresented(const UpdatePointer& update);
    void ShowTopMenuOf(WorldBuilderUIMode mode);
    CameraController* Camera() const;
    void OnPopupLaunched();

    UI::TopMenuController& m_topMenu;
    AudioDispatcher& m_audioDispatcher;
    engine::SignalBus& m_signalBus;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<ITutorialWatch> m_tutorials;
    engine::Inject<StoryProgressionManager> m_story;
    engine::Inject<WorldBuilderTaskController> m_taskController;
    engine::Ref<WorldBuilderHud> m_hud;
    engine::Ref<HorizontalUIChoiceController> m_choiceUI;
    UIModeStack m_uiModeStack;
    UpdatePointer m_update;  // none when all is in place
    bool m_isEditModeAllowed = false;
    bool m_isHogBrowserAllowed = false;
    bool m_isDialogActive = false;
    bool m_hasEnded = false;
};

}  // namespace Velmora
