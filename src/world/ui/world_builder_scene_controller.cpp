/*
 * Runs a visit at home from its first frame to the way out. Begin starts the music, brings the
 * counters up to date, hooks the handlers to levels, tasks, events and the back button, and takes
 * up a task that the last transition brought along. From then on those handlers drive it: they
 * change scene through the transition service, play films in place of the world, or open the shop.
 * Leaving for a level also keeps the UI controller from popping its mode.
 */
#include "world/ui/world_builder_scene_controller.h"

#include "core/scenes/task_context.h"
#include "core/utils/log_utils.h"
#include "engine/ui/button.h"
#include "ui/popups/generic_popup.h"
#include "ui/popups/quit_game_popup.h"
#include "world/choices/world_builder_controller.h"
#include "world/scene/held_screen.h"
#include "world/story/world_builder_task_controller.h"
#include "world/ui/scene_entry.h"
#include "world/ui/world_builder_hud.h"
#include "world/ui/world_builder_ui_controller.h"
#include "world/view/world_view.h"

namespace Velmora {

// --- the visit

void WorldBuilderSceneController::Begin() {
    PlayMusic();
    OfferCoins();
    // Nothing flies to the counters yet, so they show at once what a level has brought or cost.
    m_playerProvider->Player().Inventory().SyncAllViewsWithInventory();
    m_levelPopups.SetupNextLevelButton(m_uiController.Hud() ? m_uiController.Hud()->NextLevelButton() : nullptr);
    m_levelPopups.OnPlayPressedEvent.Add(this, &WorldBuilderSceneController::GoToNextLevel);
    m_worldBuilderController->OnDataResetEvent.Add(this, &WorldBuilderSceneController::OnDataReset);
    // The music follows the world's ambience, so it is chosen anew once a task is done.
    m_taskController.OnTaskCompleted.Add(this, [this](const TaskContext&) {
        PlayMusic();
        m_worldBuilderController->RefreshEditModeUI();
    });
    m_eventNotifier.AddListener(this, &WorldBuilderSceneController::OnEventNotified);
    m_sceneEntry.SetupSceneEntrySequence();
    TryResumeTask();
    m_worldBuilderController->RefreshEditModeUI();
    m_inputService.OnBackButtonPressedEvent.Add(this, &WorldBuilderSceneController::OnBackButtonPressed);
}

// After the visit, events and back presses no longer reach this controller.
void WorldBuilderSceneController::End() {
    m_eventNotifier.RemoveListener(this, &WorldBuilderSceneController::OnEventNotified);
    m_inputService.OnBackButtonPressedEvent.RemoveAll(this);
}

void WorldBuilderSceneController::PlayMusic() {
    m_bgmDispatcher.Play(
        BackgroundMusicDefs::GetWorldBuilderBackgroundMusicKeyForAmbience(m_worldBuilderController->GetAmbience()));
}

// The task comes in the parameters of the transition that led here. Without parameters, or without
// a TaskContext among them, the visit simply begins with no task to resume.
void WorldBuilderSceneController::TryResumeTask() {
    const auto& parameters = m_transitionService.SceneParameters;
    if (!parameters) return;
    if (const auto context = parameters->TryGetParameterOfType<TaskContext>(TaskContext::k_sceneParameter))
        m_taskController.TryStartActionsForIncompleteTask(*context);
}

void WorldBuilderSceneController::OnEventNotified(const EventNotifierArgs& args) {
    if (args.EventID == "OnTaskStarted") m_worldBuilderController->OnTaskStarted();
    else if (args.EventID == "OnTaskComplete") m_worldBuilderController->OnTaskComplete();
    else if (args.EventID == "OnEndOfChapterCeremonyEnded") PlayMusic();
}

void WorldBuilderSceneController::OnBackButtonPressed() {
    // Under a lesson that leaves only one thing to touch, the question could not be answered.
    const ScreenMaskingSystem* masking = m_masking.Find();
    // Find may give null; without a mask the press is handled as usual.
    if (masking && masking->CatchesTouches()) return;
    // The question comes only at the top level with no popup active; otherwise this handler leaves
    // the press alone.
    if (m_uiController.CurrentUIModeIsTopLevel() && m_popupManager->HasNoActivePopup())
        QuitGamePopup::Show(*m_popupManager);
}

// --- the ways out

void WorldBuilderSceneController::GoToNextLevel(const LevelRequest& request, MatchThreeTransitionOrigin origin) {
    // Nothing comes back into view while the curtains close.
    if (m_goToMatchThreeUiAction.Execute(request, origin)) m_uiController.PreventUiModePop = true;
}

bool WorldBuilderSceneController::GoToHiddenObjectLevel(const std::string& levelID,
                                                        std::shared_ptr<GenericSceneParameters> parameters) {
    // Leaves before anything is changed, so after false the interface and the parameters are as
    // they were.
    if (m_sceneSettings.hiddenObjectScene.empty()) return false;
    parameters->SetParameterOfType<std::string>("hiddenObjectSceneID", levelID);
    m_uiController.PushUIMode(WorldBuilderUIMode::UIHiddenMode, true);
    // Set after the push, so the hidden mode is already in place when pops are stopped.
    m_uiController.PreventUiModePop = true;
    // Who would rather not wait for the picture finds home as if he came back from somewhere.
    m_transitionService.StartTransition({.targetScene = m_sceneSettings.hiddenObjectScene,
                                         .type = TransitionType::Animated,
                                         .parameters = std::move(parameters),
                                         .onStayed = [this] { OnDataReset(); }});
    return true;
}

// Starts the home scene over by a transition to itself. It serves both a reset of the data and a
// player who stays instead of waiting for the hidden-object scene.
void WorldBuilderSceneController::OnDataReset() {
    m_transitionService.StartTransition({.targetScene = m_sceneSettings.worldBuilderScene});
}

// --- inside the scene

engine::Routine WorldBuilderSceneController::ShowThenHideAnimatedTransition() {
    return m_transitionService.ShowThenHideSubSceneAnimatedTransition();
}

engine::Routine WorldBuilderSceneController::PlayCinematic(std::string name) {
    // A missing factory and an unknown name both end up as null here and are treated alike.
    const engine::Ref<CinematicEngine::CinematicPlayer> player = m_cinematics ? m_cinematics->Create(name) : nullptr;
    if (!player) {
        LogUtils::ErrorLog("There is no cinematic " + name);
        co_return;
    }
    // Taken only after the player was found, so a missing film doesn't make the interface flicker.
    // As a local of the coroutine it holds the screen until the routine ends, when the world is
    // visible again.
    const HeldScreen screen(&m_uiController, WorldBuilderUIMode::UIHiddenMode);
    m_worldBuilderController->SceneWorldView().SetActive(false);
    co_await player->PlaySequencesInRoutine();
    // Tested again because the player may have gone while the routine was waiting.
    if (player) player->GetObject().Destroy();
    m_worldBuilderController->SceneWorldView().SetActive(true);
    if (m_cleanup) m_cleanup->TryScheduleCleanupForReason(Content::ResourceCleanupRequestReason::PostFeature);
}

// --- the shop

// The button beside the coins leads to the shop, where there is one.
void WorldBuilderSceneController::OfferCoins() {
    const UI::CurrencyView* coins = m_topMenu->GetTopMenu().FindView(ItemBankTypes::k_coin);
    engine::Object* more = coins ? coins->GetObject().FindChild("More") : nullptr;
    // Without a shop door the button keeps the state its layout gave it.
    if (!more || !m_shopDoor) return;
    more->SetActive(true);
    auto* button = more->Get<engine::Button>();
    if (!button) return;
    // Keeps it at one handler, however often this runs on the same button.
    button->ClickEvent().RemoveAll(this);
    button->ClickEvent().Add(this, [this] {
        if (m_popupManager->HasNoActivePopup()) ActivateShop(false);
    });
}

void WorldBuilderSceneController::ActivateShop(bool cannotAffordCoinPurchase) {
    if (!m_shopDoor) {
        // Who can't pay for a look learns where coins come from.
        if (cannotAffordCoinPurchase)
            m_popupManager->Push<GenericPopup>(
                [](GenericPopup& popup) { popup.Populate("I[INSUFFICIENT_COINS]", "I[COINS_FROM_LEVELS]", "B[OK]"); });
        // Without a door no shop event is raised and the flag stays untouched.
        return;
    }
    // Sets the flag and tells what it was. The first call gets false and goes on; a second one
    // while the shop is open gets true and returns, so the opening event comes once per opening.
    if (std::exchange(m_isShopOpen, true)) return;
    ShopOpeningEvent.Raise();
    // The shop may close after this controller has gone, so the callback holds a Ref and tests it,
    // not a plain this.
    m_shopDoor->LaunchShop(cannotAffordCoinPurchase, [self = engine::Ref(this)] {
        if (!self) return;
        // Cleared before the events, so a listener may open the shop again at once.
        self->m_isShopOpen = false;
        self->ShopClosingEvent.Raise();
        self->m_shopClosedEvent.Raise();
    });
}

}  // namespace Velmora
