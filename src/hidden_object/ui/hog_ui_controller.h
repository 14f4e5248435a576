/*
 * Declares the controller between a level's game logic and its interface. The game calls Setup
 * first, then reports finds, taps and scores through the public methods, and learns by events
 * about pausing, quitting and the end of the level. The private part keeps the list, the chain of
 * popups and the flags that guard the settings.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/audio/audio_dispatcher.h"
#include "core/popups/popup_manager.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "core/scenes/tutorial_watch.h"
#include "core/scenes/world_builder_session_state.h"
#include "economy/ui/gifts/gift_award_utils.h"
#include "hidden_object/game/hidden_object_game_controller.h"
#include "hidden_object/ui/energy_offer.h"
#include "hidden_object/ui/hog_hint_button.h"
#include "hidden_object/ui/hog_item_ui_view.h"
#include "hidden_object/ui/multiplier_view.h"
#include "ui/animated/ui_animated_game_component.h"
#include "ui/currency/top_menu_controller.h"

namespace Velmora::HiddenObject {

// Only pointers and references to it appear here, so the declaration is enough.
class HiddenObjectGameOutroPopup;

// Everything that lies before the picture: the names of the things to find, the hint, the answers to taps, and the
// popups before, during and after the level.
class HOGUIController : public engine::Component, public GiftAwardSettings {
public:
    static constexpr int k_executionOrder = -10;  // services of the scene ask for it
    using WinCeremonyData = HiddenObjectGameController::WinCeremonyData;

    // Raised when the outro is left, when an energy offer ends without a refill or a move
    // elsewhere, and when a popup needed on that way cannot be made.
    engine::Event<> OnGameFinishedEvent;
    // Raised before the waiting transition is accepted, so listeners still run ahead of the change
    // of scene.
    engine::Event<> OnQuitButtonPressed;
    // The same value can come twice in a row: losing focus with the settings open raises true
    // again. Listeners should set a state and not count calls.
    engine::Event<bool /* is paused */> OnPauseStateChanged;
    // Takes the place of OnGameFinishedEvent when the player follows the energy offer elsewhere.
    engine::Event<> OnCrossFeatureActionEvent;

    void Setup(const std::vector<std::string>& itemIds, const HiddenObjectGameSettings& settings,
               const HiddenObjectLevel& level);

    // --- the list
    void ClaimAndReplaceView(const std::string& itemId, const std::string& nextItemId);
    // Where a found thing flies to.
    HiddenObjectItemView::Place GetPlaceOfObjective(const std::string& itemId) const;
    // An id that is not in the list is ignored.
    void SetItemLabelTransparent(const std::string& itemId, bool isTransparent);

    // --- answers, at places in the world
    void ShowClueOverlay(engine::Vec2 position);
    void ShowFailedTapOverlay(engine::Vec2 position);
    // Scores below 1 show nothing.
    void ShowScoreIndicator(engine::Vec2 position, int score);

    // The reference is taken without a test, so the button has to be assigned.
    HOGHintButton& HintButton() const { return *m_hintButton; }
    void SetMultiplierShown(bool isShown);
    void UpdateMultiplier(int multiplier);
    void UpdateComboTimer(float fraction);

    // The last things are still on their way to the list.
    void OnAllFound();

    // --- ceremonies
    void ShowGameIntroductionCeremony(const HiddenObjectGameplayData& gameplayData, std::function<void()> onComplete);
    // The data is copied, so the caller need not keep it.
    void ShowGameFinishedCeremony(const WinCeremonyData& data);

    // Won things without a counter fly off to where the player will find them.
    engine::Object* BottomRightTarget() const override { return m_boostRewardTarget; }
    // Both corners lead to one target, so gifts sent to either side end at the same object.
    engine::Object* BottomLeftTarget() const override { return m_boostRewardTarget; }

    // Affects both the options button and whether a settings popup made during a tutorial allows
    // quitting.
    void SetSettingsButtonEnabledDuringTutorial(bool isEnabled);
    void OpenSettingsPopup();

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    // In seconds.
    static constexpr float k_failedTapLifetime = 1.5f;

    void PresentUI();
    void DismissUI();
    engine::Object& PlaceEffect(const engine::TemplateLink& effect, engine::Vec2 position);
    engine::Routine GameFinishedCeremony();
    // Credits what was won.
    HiddenObjectGameOutroPopup* MakeOutro(bool isAfterRefill);
    void ShowOutro(HiddenObjectGameOutroPopup* popup);
    void OnOutroPopupClosed(const HiddenObjectGameOutroPopup& popup);
    void OfferEnergy();
    // Ignoring tutorials lifts only that one condition; the panel must still be shown, the
    // settings closed and the last find not yet made.
    bool CanOpenSettings(bool ignoresTutorials) const;
    void UpdateSettingsButton();
    void OnBackButtonPressed();
    void OnFocusChanged(bool hasFocus);
    AbstractPopupController* MakeSettingsPopup(const std::function<void()>& accept,
                                               const std::function<void()>& cancel);
    void OnSettingsClosed();

    engine::Ref<UI::UIAnimatedGameComponent> m_panel;  // all of it
    engine::Ref<engine::Object> m_itemListRoot;
    engine::TemplateLink m_itemTemplate;
    engine::Ref<HOGHintButton> m_hintButton;
    engine::Ref<engine::Object> m_optionsButton;
    engine::Ref<MultiplierView> m_multiplierView;
    engine::Ref<engine::Animator> m_clueOverlayAnimator;
    engine::TemplateLink m_failedTapEffectTemplate;
    engine::TemplateLink m_scoreIndicatorTemplate;
    engine::Ref<engine::Object> m_boostRewardTarget;  // where won boosts fly to

    // The views that still wait for an item, by the id they show now. A claim moves a view to its
    // next id or drops it.
    engine::OrderedMap<std::string, engine::Ref<HOGItemUIView>> m_activeViews;
    // Every view made by Setup, kept so that the next Setup can destroy them all.
    std::vector<engine::Ref<HOGItemUIView>> m_views;
    // This and the level are borrowed from the caller of Setup and null before it.
    const HiddenObjectGameSettings* m_settings = nullptr;
    const HiddenObjectLevel* m_level = nullptr;
    // Empty until the winning ceremony starts; MakeOutro must not run before that.
    std::optional<WinCeremonyData> m_winData;
    // True from PresentUI until the panel is dismissed or hidden for an intro.
    bool m_isShown = false;
    // Stays true after a decision to quit, so the settings cannot open again while the scene is
    // being left.
    bool m_settingsAreShowing = false;
    bool m_isAllFound = false;
    bool m_settingsButtonEnabledDuringTutorial = false;
    // Marks a pause made without the settings, which the return of focus has to end.
    bool m_isPausedByFocus = false;

    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<InputService> m_inputService;
    engine::Inject<TransitionService> m_transitionService;
    engine::Inject<SceneSettings> m_sceneSettings;
    engine::Inject<UI::TopMenuController> m_topMenu;
    // May be unbound, so it is looked up with Find and tested; without it no tutorial counts as
    // active.
    engine::Inject<ITutorialWatch> m_tutorials;
    engine::Inject<WorldBuilderSessionState> m_session;
    engine::Inject<IEnergyOffer> m_energyOffer;

    DESCRIBE(HOGUIController, (engine::Component), m_panel, m_itemListRoot, m_itemTemplate, m_hintButton,
             m_optionsButton, m_multiplierView, m_clueOverlayAnimator, m_failedTapEffectTemplate,
             m_scoreIndicatorTemplate, m_boostRewardTarget, OpenSettingsPopup)
};

}  // namespace Velmora::HiddenObject
