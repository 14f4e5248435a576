/*
 * Keeps a stack of UI modes for the home scene and turns each change of the look on top into one
 * update: the HUD shows the elements of the new mode, the bar at the top follows, and events and
 * callbacks tell who waits. PushUIMode and PopUIMode start such an update with StartUpdate, after
 * FinishUpdate has brought the running one to its end, so that its callers aren't left waiting.
 * Begin binds the HUD and End lets go of it; in between and outside, methods check m_hud, and an
 * update without a HUD is over at once. Popups and dialogues take the screen by holding
 * UIHiddenMode.
 */
#include "world/ui/world_builder_ui_controller.h"

#include "autotest/hooks/game_hooks.h"
#include "core/camera/camera_controller.h"
#include "engine/scene/camera.h"
#include "story/dialogue/cut_scene_director.h"
#include "story/dialogue/dialogue_signals.h"
#include "world/scene/held_screen.h"
#include "world/story/story_progression_manager.h"
#include "world/story/world_builder_task_controller.h"
#include "world/ui/choices/horizontal_ui_choice_controller.h"
#include "world/ui/world_builder_hud.h"

namespace Velmora {

using enum WorldBuilderUIMode;
using UI::TopMenuItems;

namespace {

// Callbacks are optional, and an empty one means that nobody waits.
void Run(const IWorldBuilderUI::Callback& callback) {
    if (callback) callback();
}

// Clears the bits of taken: Coins | Energy without Energy leaves Coins. Bits that items doesn't
// have change nothing, so callers needn't check first.
TopMenuItems Without(TopMenuItems items, TopMenuItems taken) {
    return static_cast<TopMenuItems>(static_cast<int>(items) & ~static_cast<int>(taken));
}

// What the bar at the top shows, and whether its counters offer more.
struct TopMenuOfMode {
    TopMenuItems items;
    bool enableContextInteraction;
};

// Modes without a case of their own, such as UIHiddenMode and RedeployMode, get an empty bar.
TopMenuOfMode TopMenuOf(WorldBuilderUIMode mode) {
    using enum TopMenuItems;
    switch (mode) {
        case Default: return {Settings | Lives | Coins | Stars | Energy, true};
        case TaskListMode:
        case HogReplayListMode: return {Lives | Coins | Stars | Energy, false};
        case VaultEventPopup: return {Coins, false};
        case TokenAndShopEventPopup: return {EventCurrency, true};
        default: return {None, true};
    }
}

}  // namespace

// --- the scene

void WorldBuilderUIController::Begin(WorldBuilderHud& hud) {
    LET_TESTS_CALL(this);
    m_hud = &hud;
    // Entries left by an earlier scene, or a PreventUiModePop still set, would otherwise carry
    // over into this one.
    m_hasEnded = false;
    m_uiModeStack.Clear();
    PreventUiModePop = false;
    // Both permissions may have been given before there was a HUD; the members kept them until
    // now.
    hud.AllowToEnterEditMode(m_isEditModeAllowed);
    hud.AllowToEnterHOGBrowser(m_isHogBrowserAllowed);
    m_popupManager->OnPopupLaunchedEvent.Add(this, &WorldBuilderUIController::OnPopupLaunched);
}

void WorldBuilderUIController::End() {
    // From here on GiveBackUIMode does nothing, so holders may let go after the scene.
    m_hasEnded = true;
    m_hud = nullptr;
    // Runs no callbacks. The lambdas handed to the HUD keep their own share of the Update.
    m_update = nullptr;
    if (PopupManager* popups = m_popupManager.Find()) popups->OnPopupLaunchedEvent.RemoveAll(this);
}

// --- the modes

IWorldBuilderUI::Ticket WorldBuilderUIController::PushUIMode(WorldBuilderUIMode mode, bool lockCamera,
                                                             bool skipAnimation, Callback onComplete,
                                                             Callback onViewsDismissed) {
    // A mode that is on top already gets one more entry, but nothing changes on screen: no event,
    // no update, and both callbacks run before the return.
    const bool isNew = !m_uiModeStack.IsOnTop(mode);
    // Comes before the push, so that callbacks of the running update still find the mode they
    // belong to.
    if (isNew) FinishUpdate();
    UpdateCameraState(lockCamera);
    const Ticket ticket = m_uiModeStack.Push(mode, lockCamera);
    if (isNew) {
        // Listeners find the new mode in CurrentUIMode, while the HUD hasn't begun to change yet.
        OnUIModeChanged.Raise();
        StartUpdate(skipAnimation, std::move(onComplete), std::move(onViewsDismissed));
    } else {
        // The same order as in an update: first the old views are gone, then all is in place.
        Run(onViewsDismissed);
        Run(onComplete);
    }
    return ticket;
}

bool WorldBuilderUIController::PopUIMode(WorldBuilderUIMode mode, bool lockCamera, bool skipAnimation,
                                         Callback onComplete, Callback onViewsDismissed) {
    if (m_uiModeStack.IsOnTop(mode) && m_uiModeStack.IsLastOfItsMode()) FinishUpdate();
    // The stack is asked again because FinishUpdate runs callbacks, and these may have pushed or
    // popped modes.
    if (PreventUiModePop || !m_uiModeStack.IsOnTop(mode)) return false;
    UpdateCameraState(lockCamera);
    // Must be read before the pop. While the mode has another entry left, the look stays and no
    // event or update follows.
    const bool isLast = m_uiModeStack.IsLastOfItsMode();
    m_uiModeStack.Pop();
    if (!isLast) return true;
    // At the top level the camera is free, whatever the caller asked for: a pop with lockCamera
    // true that uncovers Default still unlocks it.
    if (CurrentUIModeIsTopLevel()) UpdateCameraState(false);
    OnUIModeChanged.Raise();
    StartUpdate(skipAnimation, std::move(onComplete), std::move(onViewsDismissed));
    return true;
}

// Who still has the screen keeps it.
void WorldBuilderUIController::GiveBackUIMode(Ticket ticket) {
    // All ends with the scene; a dialogue may let go only when nothing of it is left.
    if (m_hasEnded || (m_hud && m_hud->GetObject().IsDestroyed())) return;
    // Whoever waits for the last change may take the screen now.
    if (m_uiModeStack.IsOnTop(ticket) && m_uiModeStack.IsLastOfItsMode()) FinishUpdate();
    // Asked again, since the callbacks just run may have put something else on top. An entry on
    // top is popped with the camera lock of the one below it; an entry further down goes silently,
    // as the screen belongs to another.
    if (m_uiModeStack.IsOnTop(ticket)) PopUIMode(CurrentUIMode(), m_uiModeStack.IsCameraLockedBelow());
    else m_uiModeStack.Remove(ticket);
}

// The Update is shared by m_update and the HUD's lambdas. It becomes current before the HUD is
// called, so that a callback that comes back at once already finds it there.
void WorldBuilderUIController::StartUpdate(bool skipAnimation, Callback onComplete, Callback onViewsDismissed) {
    const auto update =
        std::make_shared<Update>(Update{skipAnimation, std::move(onViewsDismissed), std::move(onComplete)});
    m_update = update;
    const WorldBuilderUIMode mode = CurrentUIMode();
    // There the coins come into view only when everything else is gone.
    if (mode != RedeployMode) ShowTopMenuOf(mode);
    // Nobody would call back without a HUD, so the update ends here.
    if (!m_hud) return FinishUpdate();
    m_hud->ShowElementsOf(
        mode, skipAnimation, [this, update] { OnViewsDismissed(update); }, [this, update] { OnPresented(update); });
}

// What the elements were doing, they do for another mode now; whoever waited for them goes on.
void WorldBuilderUIController::FinishUpdate() {
    // The copy keeps the Update alive and makes both steps work on the same one, even when a
    // callback replaces m_update. A step that has already happened does nothing the second time.
    const UpdatePointer update = m_update;
    if (!update) return;
    OnViewsDismissed(update);
    OnPresented(update);
}

// The callback is taken out before it runs, so a late call from the HUD finds it empty.
void WorldBuilderUIController::OnViewsDismissed(const UpdatePointer& update) {
    Run(std::exchange(update->onViewsDismissed, {}));
    // Checked after the callback, which may have changed the mode. An update that has been
    // replaced must not bring the coins into view.
    if (update == m_update && CurrentUIMode() == RedeployMode) {
        m_topMenu.GetTopMenu().SetItemStateUsingAnimation(TopMenuItems::Coins, false);
    }
}

// isOver is set before anything is called, so neither a late call from the HUD nor one from within
// the callbacks gets further than this line.
void WorldBuilderUIController::OnPresented(const UpdatePointer& update) {
    if (std::exchange(update->isOver, true)) return;
    OnUIModeUpdated.Raise();
    Run(update->onComplete);
    // Cleared last, so UIIsUpdating stays true while listeners and onComplete run. If onComplete
    // pushes another mode, m_update already points to the new update and must stay.
    if (m_update == update) m_update = nullptr;
}

// Used for a new mode and also when the hidden-object browser is allowed or forbidden within the
// same mode. In Default without the browser, Settings, Lives, Coins and Stars remain.
void WorldBuilderUIController::ShowTopMenuOf(WorldBuilderUIMode mode) {
    if (!m_hud) return;
    auto [items, enableContextInteraction] = TopMenuOf(mode);
    // Energy is for playing hidden-object scenes again.
    if (!m_isHogBrowserAllowed) items = Without(items, TopMenuItems::Energy);
    UI::TopMenuView& menu = m_topMenu.GetTopMenu();
    menu.SetItemStateUsingAnimation(items, false);
    if (enableContextInteraction) menu.SetItemOptionalInteractionState(items, true);
}

// A popup that wants the screen for itself takes the interface away, and gives it back when it closes.
void WorldBuilderUIController::OnPopupLaunched() {
    AbstractPopupController* popup = m_popupManager->CurrentPopup();
    // A popup that shares the screen leaves the mode as it is.
    if (!popup || !popup->ShouldPushUIHidden()) return;
    // In the second case the ticket is dropped, so the mode stays until it is popped by name or
    // the next Begin clears the stack.
    if (popup->ShouldPopUIHidden()) HeldScreen::WhileOpen(*popup, *this, UIHiddenMode);
    else PushUIMode(UIHiddenMode, true);  // it leads out of the scene
}

// --- the camera

CameraController* WorldBuilderUIController::Camera() const {
    // Looked up at each use, so no pointer to a scene's camera is kept here.
    const engine::Camera* camera = engine::Camera::Main();
    return camera ? camera->GetObject().Get<CameraController>() : nullptr;
}

void WorldBuilderUIController::UpdateCameraState(bool isLocked) {
    if (CameraController* camera = Camera()) camera->LockCamera = isLocked;
}

// --- all of it

void WorldBuilderUIController::SetUIInteractivty(bool isInteractive) {
    if (m_hud) m_hud->SetInteractable(isInteractive);
}

// Leaves the mode stack alone, so ShowUI brings back whatever the current mode shows.
void WorldBuilderUIController::HideUI() {
    if (m_hud) m_hud->SetVisible(false);
    if (m_choiceUI) m_choiceUI->GetObject().SetActive(false);
}

void WorldBuilderUIController::ShowUI() {
    if (m_hud) m_hud->SetVisible(true);
    if (m_choiceUI) m_choiceUI->GetObject().SetActive(true);
}

// ShowUI comes first because DismissCurrentUI ends with everything hidden.
void WorldBuilderUIController::PresentCurrentUI() {
    ShowUI();
    if (m_hud) m_hud->PresentAll();
}

// Hides only once the HUD reports that its elements are gone, and then runs onComplete, which
// finds all hidden. Without a HUD both happen at once.
void WorldBuilderUIController::DismissCurrentUI(Callback onComplete) {
    const auto hide = [this, onComplete = std::move(onComplete)] {
        HideUI();
        Run(onComplete);
    };
    if (m_hud) m_hud->DismissAll(hide);
    else hide();
}

// Switches the HUD's object only; unlike with HideUI, the strip of looks stays as it is.
void WorldBuilderUIController::SetActive(bool isVisible) {
    if (m_hud) m_hud->GetObject().SetActive(isVisible);
}

// --- edit mode

void WorldBuilderUIController::AllowToEnterEditMode(bool isAllowed) {
    m_isEditModeAllowed = isAllowed;
    if (m_hud) m_hud->AllowToEnterEditMode(isAllowed);
}

void WorldBuilderUIController::AllowToEnterHOGBrowser(bool isAllowed) {
    // The HUD is told each time, but the bar is set again only when the value differs: allowing
    // twice in a row sets it once.
    const bool hasChanged = std::exchange(m_isHogBrowserAllowed, isAllowed) != isAllowed;
    if (!m_hud) return;
    m_hud->AllowToEnterHOGBrowser(isAllowed);
    if (hasChanged) ShowTopMenuOf(CurrentUIMode());
}

// Changes no mode itself; that is left to whoever listens to the event.
void WorldBuilderUIController::OnEnterEditModeButtonPressed() {
    m_audioDispatcher.Play("repair_open");
    OnEnterEditModeButtonEvent.Raise();
}

void WorldBuilderUIController::OnExitEditModeButtonPressed() {
    m_audioDispatcher.Play("repair_close");
    OnExitEditModeButtonEvent.Raise();
}

// Without a handler the answer is false and onDismissed isn't run here.
bool WorldBuilderUIController::TryPresentRestoration(const std::string& plotID, Callback onDismissed) const {
    return OnRequestEditMode && OnRequestEditMode(plotID, std::move(onDismissed));
}

// --- the looks of a place

void WorldBuilderUIController::SetChoiceUIList(const std::vector<ChoiceSetUIData>& choices,
                                               const std::string& selectedChoiceID, ChoiceSelected onChoiceSelected,
                                               ProgressionRequested onProgressionRequested, bool isCancellable) {
    // The former strip goes first, so that there are never two of them.
    if (m_choiceUI) m_choiceUI->GetObject().Destroy();
    m_choiceUI = HorizontalUIChoiceController::Create(m_hud ? &m_hud->GetObject() : nullptr);
    if (!m_choiceUI) return;
    m_choiceUI->SetCancelButtonActive(isCancellable);
    m_choiceUI->Show();
    // Passed on through this controller's own events, so listeners needn't subscribe again when a
    // new strip replaces this one.
    m_choiceUI->OnActionButtonPressedEvent.Add(this, [this] { OnAcceptButtonPressedEvent.Raise(); });
    m_choiceUI->OnCancelButtonPressedEvent.Add(this, [this] { OnCancelButtonPressedEvent.Raise(); });
    for (const ChoiceSetUIData& choice : choices)
        m_choiceUI->AddChoice(choice, onChoiceSelected, onProgressionRequested);
    // Who is taught to choose makes the first choice himself.
    const ITutorialWatch* tutorials = m_tutorials.Find();
    if (!tutorials || !tutorials->HasActiveTutorial()) m_choiceUI->SelectInitialChoiceView(selectedChoiceID);
}

HorizontalUIChoiceController* WorldBuilderUIController::GetChoiceUiList() const { return m_choiceUI; }

// Without a strip the callback runs at once, so the caller can go on either way.
void WorldBuilderUIController::DismissChoiceList(Callback onDismissed) {
    if (m_choiceUI) m_choiceUI->Dismiss(std::move(onDismissed));
    else Run(onDismissed);
}

void WorldBuilderUIController::HideChoiceList() const {
    if (m_choiceUI) m_choiceUI->Hide();
}

// --- dialogues

void WorldBuilderUIController::PresentDialogue(const DialogueSystem::DialogueSceneInfo& dialogue,
                                               bool destroyOnComplete, Callback onComplete) {
    DialogueSystem::CutSceneDirector* director = m_hud ? m_hud->CutSceneDirector() : nullptr;
    // Without a director the dialogue counts as over: onComplete runs, but no signal is fired and
    // the mode stays.
    if (!director) return Run(onComplete);
    const auto screen = std::make_shared<HeldScreen>(this, UIHiddenMode, true, true);
    // Set before the signal, so that its listeners find IsDialogActive true. Without an active
    // task the signal carries an empty key.
    m_isDialogActive = true;
    const TaskContext* task = m_taskController->ActiveTaskContext();
    m_signalBus.Fire(DialogueSystem::DialogueStartedSignal{m_story->CurrentEpisode(), m_story->CurrentChapter(),
                                                           task ? task->Key : std::string()});
    director->StartScene(dialogue, destroyOnComplete, [this, screen, onComplete = std::move(onComplete)](bool skipped) {
        m_isDialogActive = false;
        m_signalBus.Fire(DialogueSystem::DialogueEndedSignal{skipped});
        Run(onComplete);
        // Given back last, so that onComplete can take the screen first: a dialogue it starts
        // finds UIHiddenMode still held, and the buttons don't return in between.
        screen->GiveBack();
    });
}

}  // namespace Velmora
