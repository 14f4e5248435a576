/*
 * Runs the interface of a level from the intro popup to the finished event. Setup builds the list
 * and stores the settings and level, so it has to come before the ceremonies. When the intro
 * closes the panel is presented, finds then reuse the entries of the list, and the outro ends the
 * level directly or by way of an energy offer. Meanwhile a few shared flags decide whether the
 * settings may open, and opening, closing and loss of focus report the pause to listeners.
 */
#include "hidden_object/ui/hog_ui_controller.h"

#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "hidden_object/ui/hidden_object_game_intro_popup.h"
#include "hidden_object/ui/hidden_object_game_outro_popup.h"
#include "hidden_object/ui/hidden_object_settings_popup.h"
#include "ui/items/spending_indicator.h"
#include "ui/popups/generic_popup.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(HOGUIController);

// Through the scene's container others can reach the reward targets as GiftAwardSettings, without
// knowing this class.
void HOGUIController::OnCreated() { GetObject().GetScene().GetContainer().Instance(*this).As<GiftAwardSettings>(); }

void HOGUIController::OnEnabled() {
    m_inputService->OnBackButtonPressedEvent.Add(this, &HOGUIController::OnBackButtonPressed);
    engine::Input::FocusEvent().Add(this, &HOGUIController::OnFocusChanged);
    UpdateSettingsButton();
}

void HOGUIController::OnDisabled() {
    m_inputService->OnBackButtonPressedEvent.RemoveAll(this);
    engine::Input::FocusEvent().RemoveAll(this);
}

void HOGUIController::OnDestroyed() {
    // UpdateSettingsButton makes this subscription and OnDisabled leaves it in place, so it has to
    // end here.
    if (auto* tutorials = m_tutorials.Find()) tutorials->TutorialCompleteEvent.RemoveAll(this);
}

void HOGUIController::Setup(const std::vector<std::string>& itemIds, const HiddenObjectGameSettings& settings,
                            const HiddenObjectLevel& level) {
    // Only the addresses are kept: both objects must outlive their use by the ceremonies and the
    // settings popup.
    m_settings = &settings;
    m_level = &level;
    m_activeViews.clear();
    // All views are destroyed, including those that have already left m_activeViews after their
    // last item.
    for (const auto& view : std::exchange(m_views, {})) view->GetObject().Destroy();
    for (const std::string& itemId : itemIds) {
        auto* view = m_itemTemplate.Instantiate(m_itemListRoot).Get<HOGItemUIView>();
        if (!view) continue;
        view->Setup(itemId, settings.objectOutOfSightLabelAlpha);
        m_views.emplace_back(view);
        // The map holds one view for each id, so the ids in the list should be distinct.
        m_activeViews[itemId] = view;
    }
    m_topMenu->HideViews();
    // Nothing can be bought between two finds.
    m_topMenu->GetTopMenu().SetItemOptionalInteractionState(UI::TopMenuItems::All, false);
    if (m_multiplierView) m_multiplierView->SetAudioDispatcher(*m_audioDispatcher);
}

// --- the list

void HOGUIController::ClaimAndReplaceView(const std::string& itemId, const std::string& nextItemId) {
    const engine::Ref<HOGItemUIView>* found = m_activeViews.Find(itemId);
    if (!found) return;
    // A copy of the reference, because erasing the entry leaves found pointing at nothing.
    const engine::Ref<HOGItemUIView> view = *found;
    m_activeViews.erase(itemId);
    // The view stays and only its id changes: after lamp is claimed with key as the next item, key
    // leads to the same view and lamp to none. With an empty next id the view is no longer
    // reachable by any id.
    if (!nextItemId.empty()) m_activeViews[nextItemId] = view;
    view->PlaySwapAnimation(nextItemId);
}

HiddenObjectItemView::Place HOGUIController::GetPlaceOfObjective(const std::string& itemId) const {
    const engine::Ref<HOGItemUIView>* view = m_activeViews.Find(itemId);
    // An id that is not in the list gives a place with a null object, which callers must expect.
    return {view ? &(*view)->GetObject() : nullptr, {}};
}

void HOGUIController::SetItemLabelTransparent(const std::string& itemId, bool isTransparent) {
    if (const engine::Ref<HOGItemUIView>* view = m_activeViews.Find(itemId)) (*view)->SetTransparent(isTransparent);
}

// --- answers

engine::Object& HOGUIController::PlaceEffect(const engine::TemplateLink& effect, engine::Vec2 position) {
    engine::Object& object = effect.Instantiate(&GetObject());
    // The position sets x and y only; the depth is that of the controller.
    object.SetWorldPosition({position, GetObject().WorldPosition().z});
    return object;
}

void HOGUIController::ShowClueOverlay(engine::Vec2 position) {
    if (!m_clueOverlayAnimator) return;
    engine::Object& overlay = m_clueOverlayAnimator->GetObject();
    // One overlay is moved and played again for each clue, at its own depth, instead of a new
    // object being made.
    overlay.SetWorldPosition({position, overlay.WorldPosition().z});
    m_clueOverlayAnimator->Play("ClueFade");
}

void HOGUIController::ShowFailedTapOverlay(engine::Vec2 position) {
    PlaceEffect(m_failedTapEffectTemplate, position).DestroyAfter(k_failedTapLifetime);
}

void HOGUIController::ShowScoreIndicator(engine::Vec2 position, int score) {
    // A score of zero or less returns before anything is instantiated.
    if (score < 1) return;
    if (auto* indicator = PlaceEffect(m_scoreIndicatorTemplate, position).Get<UI::SpendingIndicator>())
        indicator->Setup(score);
}

void HOGUIController::SetMultiplierShown(bool isShown) {
    if (m_multiplierView) m_multiplierView->GetObject().SetActive(isShown);
}

void HOGUIController::UpdateMultiplier(int multiplier) {
    if (m_multiplierView) m_multiplierView->SetMultiplier(multiplier);
}

void HOGUIController::UpdateComboTimer(float fraction) {
    if (m_multiplierView) m_multiplierView->SetComboTimer(fraction);
}

// --- ceremonies

void HOGUIController::PresentUI() {
    m_isShown = true;
    if (m_panel) m_panel->Present({}, true);
    UpdateSettingsButton();
}

void HOGUIController::DismissUI() {
    m_isShown = false;
    if (m_panel) m_panel->Dismiss();
}

void HOGUIController::ShowGameIntroductionCeremony(const HiddenObjectGameplayData& gameplayData,
                                                   std::function<void()> onComplete) {
    // Keeps the settings closed until PresentUI sets the flag again.
    m_isShown = false;
    if (m_panel) m_panel->Hide();
    const auto begin = [this, onComplete = std::move(onComplete)] {
        // The popup also closes with the scene.
        if (GetObject().IsDestroyed()) return;
        // The callback runs before the panel is presented and before the settings can be opened.
        onComplete();
        PresentUI();
    };
    auto* popup = m_popupManager->Make<HiddenObjectGameIntroPopup>();
    // Without a popup there is no closing to wait for, so the level begins at once.
    if (!popup) return begin();
    popup->Setup(gameplayData.LevelDataPath, gameplayData.IsMasteryLevel(), m_level->description.specialTheme);
    popup->OnPopupClosed.Add(this, begin);
    m_popupManager->EnqueuePopup(*popup);
}

void HOGUIController::ShowGameFinishedCeremony(const WinCeremonyData& data) {
    // MakeOutro reads this data, and reads it again if a second outro follows a refill, so it is
    // stored before the routine starts.
    m_winData.emplace(data);
    OnAllFound();
    StartRoutine(GameFinishedCeremony());
}

engine::Routine HOGUIController::GameFinishedCeremony() {
    // The outro is made and set up before the delay and kept inactive through it, so the wait only
    // puts off its display.
    const engine::Ref<HiddenObjectGameOutroPopup> outro = MakeOutro(false);
    if (outro) outro->GetObject().SetActive(false);
    // The things found last can reach the list in this time, as the panel is dismissed only after
    // it.
    co_await engine::Seconds(m_settings->delayBeforeWinningCeremony);
    ShowOutro(outro);
    DismissUI();
}

HiddenObjectGameOutroPopup* HOGUIController::MakeOutro(bool isAfterRefill) {
    auto* popup = m_popupManager->Make<HiddenObjectGameOutroPopup>();
    if (!popup) return nullptr;
    popup->Setup(*m_winData, isAfterRefill);
    popup->OnPopupClosed.Add(this, [this, popup] { OnOutroPopupClosed(*popup); });
    return popup;
}

void HOGUIController::ShowOutro(HiddenObjectGameOutroPopup* popup) {
    // Without an outro popup nothing would ever close, so the end of the level is reported here.
    if (popup) m_popupManager->EnqueuePopup(*popup);
    else OnGameFinishedEvent();
}

void HOGUIController::OnOutroPopupClosed(const HiddenObjectGameOutroPopup& popup) {
    if (GetObject().IsDestroyed()) return;
    // The request for energy is tested first and puts off the finished event until the offer has
    // its outcome.
    if (popup.IsRequestingMoreEnergy()) OfferEnergy();
    else if (popup.IsExiting()) OnGameFinishedEvent();
}

void HOGUIController::OfferEnergy() {
    if (IEnergyOffer* offer = m_energyOffer.Find()) {
        // A refill leads to a new outro, which can ask for energy again. Going elsewhere raises
        // only the cross feature event, and any other outcome finishes the level.
        return offer->Show(*m_popupManager, [this](IEnergyOffer::Outcome outcome) {
            using enum IEnergyOffer::Outcome;
            if (outcome == WentElsewhere) OnCrossFeatureActionEvent();
            else if (outcome == Refilled) ShowOutro(MakeOutro(true));
            else OnGameFinishedEvent();
        });
    }
    // Where no energy offer is bound, a plain message takes its place, and the level finishes once
    // it is gone.
    auto* popup = m_popupManager->Enqueue<GenericPopup>(
        [](GenericPopup& made) { made.Populate("T[OUT_OF_ENERGY_TITLE]", "I[OUT_OF_ENERGY_TIP]", "B[OK]"); });
    if (!popup) return OnGameFinishedEvent();
    popup->WhenGone(this, [this] { OnGameFinishedEvent(); });
}

// --- the settings

bool HOGUIController::CanOpenSettings(bool ignoresTutorials) const {
    // After the last find nobody may leave before he has what he won.
    if (!m_isShown || m_settingsAreShowing || m_isAllFound) return false;
    const ITutorialWatch* tutorials = m_tutorials.Find();
    // A running tutorial blocks the settings unless the caller ignores tutorials or the button was
    // enabled for them.
    return ignoresTutorials || !tutorials || !tutorials->HasActiveTutorial() || m_settingsButtonEnabledDuringTutorial;
}

void HOGUIController::UpdateSettingsButton() {
    if (ITutorialWatch* tutorials = m_tutorials.Find()) {
        // Removed first, so that repeated calls never leave more than one subscription. When the
        // tutorial completes this method runs again and works out the button anew.
        tutorials->TutorialCompleteEvent.RemoveAll(this);
        if (tutorials->HasActiveTutorial())
            tutorials->TutorialCompleteEvent.Add(this, &HOGUIController::UpdateSettingsButton);
    }
    if (m_optionsButton) m_optionsButton->SetActive(CanOpenSettings(false));
}

void HOGUIController::SetSettingsButtonEnabledDuringTutorial(bool isEnabled) {
    m_settingsButtonEnabledDuringTutorial = isEnabled;
    UpdateSettingsButton();
}

void HOGUIController::OnAllFound() {
    m_isAllFound = true;
    UpdateSettingsButton();
}

void HOGUIController::OnBackButtonPressed() {
    // With a popup open the back button is not taken as a wish for the settings.
    if (CanOpenSettings(false) && m_popupManager->HasNoActivePopup()) OpenSettingsPopup();
}

void HOGUIController::OnFocusChanged(bool hasFocus) {
    // Losing focus asks for the settings even during a tutorial, when the button itself is hidden.
    if (!hasFocus && CanOpenSettings(true)) return OpenSettingsPopup();
    if (!hasFocus) {
        // The settings cannot open here, for instance because they are already open or the intro
        // is showing, so the game pauses without them. The flag makes the return of focus undo
        // only this kind of pause.
        m_isPausedByFocus = true;
        OnPauseStateChanged(true);
    } else if (std::exchange(m_isPausedByFocus, false)) {
        // If the settings are still open the game stays paused: the event then carries true,
        // otherwise false.
        OnPauseStateChanged(m_settingsAreShowing);
    }
}

void HOGUIController::OpenSettingsPopup() {
    if (!CanOpenSettings(true) || !m_transitionService->IsAvailableToStartTransition()) return;
    OnPauseStateChanged(true);
    // Set before the transition starts, because the popup factory may call OnSettingsClosed, which
    // has to be the last to write this flag.
    m_settingsAreShowing = true;
    UpdateSettingsButton();
    m_transitionService->StartTransition(
        {.targetScene = m_sceneSettings->worldBuilderScene,
         .type = TransitionType::Popup,
         .popupFactory = [this](const auto& accept, const auto& cancel) { return MakeSettingsPopup(accept, cancel); }});
}

AbstractPopupController* HOGUIController::MakeSettingsPopup(const std::function<void()>& accept,
                                                            const std::function<void()>& cancel) {
    auto* popup = m_popupManager->Make<HiddenObjectSettingsPopup>();
    if (!popup) {
        // Takes back the pause and the flag set by OpenSettingsPopup, which would otherwise remain
        // with no popup to clear them.
        OnSettingsClosed();
        return nullptr;
    }
    const ITutorialWatch* tutorials = m_tutorials.Find();
    popup->Setup(*m_level->gameplayData);
    // The settings can open by loss of focus during a tutorial; quitting then stays disabled
    // unless the tutorial allows the button.
    popup->EnableQuit(m_settingsButtonEnabledDuringTutorial || !tutorials || !tutorials->HasActiveTutorial());
    // Closing without quitting resumes the level and then cancels the transition that was started
    // along with the popup.
    popup->OnPopupClosingBegins.Add(this, [this, cancel] {
        OnSettingsClosed();
        cancel();
    });
    popup->OnQuitButtonPressed.Add(this, [this, popup, accept] {
        if (auto* session = m_session.Find())
            session->TransitionOrigin = WorldBuilderTransitionOrigin::HiddenObjectGame;
        // After a decision to quit, the closing of the popup must neither resume the game nor
        // cancel the transition that is about to be accepted.
        popup->OnPopupClosingBegins.RemoveAll(this);
        OnQuitButtonPressed();
        accept();
    });
    // While the curtains close nothing can be cancelled.
    popup->SetIsClosableByUser(false);
    // Serves one fade and then removes itself. The popup may be gone by then, so it is held by a
    // reference that is tested before use.
    m_transitionService->FadeInCompleteEvent.Add(
        this, [this, closable = engine::Ref<HiddenObjectSettingsPopup>(popup)](const std::string&) {
            m_transitionService->FadeInCompleteEvent.RemoveAll(this);
            if (closable) closable->SetIsClosableByUser(true);
        });
    return popup;
}

void HOGUIController::OnSettingsClosed() {
    m_settingsAreShowing = false;
    OnPauseStateChanged(false);
    UpdateSettingsButton();
}

}  // namespace Velmora::HiddenObject
