/*
 * Puts the services of the home scene behind IWorldBuilderScene, so that callers can ask for
 * levels, films, the shop and offers without knowing who provides them. Begin and End frame the
 * visit, and the private handlers answer the events in between. Offers aren't handled here but
 * passed to functions that others set from outside. Closing the shop is told to subscribers, who
 * are kept by owner.
 */
#pragma once

#include "content/resource_cleanup_service.h"
#include "core/audio/background_music_dispatcher.h"
#include "core/input/input_service.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "economy/player/player.h"
#include "economy/player/shop_door.h"
#include "story/cinematics/cinematic_player.h"
#include "story/tutorials/guidance/screen_masking_system.h"
#include "ui/currency/top_menu_controller.h"
#include "world/scene/world_builder_scene.h"
#include "world/ui/level_popup_launcher.h"

namespace Velmora {

class SceneEntry;
class WorldBuilderController;
class WorldBuilderTaskController;
class WorldBuilderUIController;

// Starts a visit at home when the scene stands: music, the next level, a task that goes on, what there is to see. And
// it knows the ways out: to levels, to hidden-object scenes, into a film and back.
class WorldBuilderSceneController final : public IWorldBuilderScene, public engine::Tracked {
public:
    // The arguments are kept as references, so they must outlive this object. What is injected
    // below isn't passed in here.
    WorldBuilderSceneController(WorldBuilderUIController& uiController, WorldBuilderTaskController& taskController,
                                LevelPopupLauncher& levelPopups, GoToMatchThreeUIAction& goToMatchThree,
                                SceneEntry& sceneEntry, const SceneSettings& sceneSettings,
                                TransitionService& transitionService, BackgroundMusicDispatcher& music,
                                InputService& inputService, EventNotifier& eventNotifier)
        : m_uiController(uiController),
          m_taskController(taskController),
          m_levelPopups(levelPopups),
          m_goToMatchThreeUiAction(goToMatchThree),
          m_sceneEntry(sceneEntry),
          m_sceneSettings(sceneSettings),
          m_transitionService(transitionService),
          m_bgmDispatcher(music),
          m_inputService(inputService),
          m_eventNotifier(eventNotifier) {}

    // --- for the scene
    void Begin();
    void End();

    // The player stays when the level can't be played.
    void GoToNextLevel(const LevelRequest& request, MatchThreeTransitionOrigin origin);
    // Writes the level's ID into the given parameters, so they must not be null. True means that
    // the transition has been requested, not that the player has arrived.
    bool GoToHiddenObjectLevel(const std::string& levelID, std::shared_ptr<GenericSceneParameters> parameters) override;
    engine::Routine ShowThenHideAnimatedTransition() override;
    // Takes the name by value because the routine may run on after the caller's string has gone.
    // It ends without a film when there is none of that name.
    engine::Routine PlayCinematic(std::string name) override;

    // True says that the player came here for want of coins. It is passed on to the shop, and
    // where there is no shop it decides whether an explanation is shown.
    void ActivateShop(bool cannotAffordCoinPurchase) override;
    // The owner is the key for taking the callback off again; the event stores it along with the
    // callback.
    void SubscribeActionToShopClose(const void* owner, Callback callback) override {
        m_shopClosedEvent.Add(owner, std::move(callback));
    }
    // Takes off whatever was added under this owner, not just a single callback.
    void UnSubscribeActionToShopClose(const void* owner) override { m_shopClosedEvent.RemoveAll(owner); }
    // Whoever has offers sets this.
    std::function<bool(const std::string& offerID, const std::string& launchContext, std::function<void(bool)>)>
        OnPresentSpecialOffer;
    bool PresentSpecialOffer(const std::string& offerID, const std::string& launchContext,
                             std::function<void(bool)> onResponse) override {
        // While nobody has set the function the answer is false and onResponse is never called, so
        // a caller must not wait for it then.
        return OnPresentSpecialOffer && OnPresentSpecialOffer(offerID, launchContext, std::move(onResponse));
    }
    // The same for events that sell things for the world.
    std::function<bool(const std::string& instanceID, const std::string& choiceID)> OnPresentTokenAndShopEvent;
    bool PresentTokenAndShopEvent(const std::string& instanceID, const std::string& choiceID) override {
        return OnPresentTokenAndShopEvent && OnPresentTokenAndShopEvent(instanceID, choiceID);
    }
    // The same for seasons.
    std::function<bool(const std::string& instanceID, int tier)> OnPresentSeasonPassEvent;
    bool PresentSeasonPassEvent(const std::string& instanceID, int tier) override {
        // The tier is passed on as given; its range is not checked here.
        return OnPresentSeasonPassEvent && OnPresentSeasonPassEvent(instanceID, tier);
    }

private:
    void PlayMusic();
    void OfferCoins();
    void TryResumeTask();
    void OnEventNotified(const EventNotifierArgs& args);
    void OnBackButtonPressed();
    void OnDataReset();

    // Injected and not a constructor argument, since two objects that know each other can't both
    // be handed over finished.
    engine::Inject<WorldBuilderController> m_worldBuilderController;  // which knows this one from its beginning
    WorldBuilderUIController& m_uiController;
    WorldBuilderTaskController& m_taskController;
    LevelPopupLauncher& m_levelPopups;
    GoToMatchThreeUIAction& m_goToMatchThreeUiAction;
    SceneEntry& m_sceneEntry;
    const SceneSettings& m_sceneSettings;
    TransitionService& m_transitionService;
    BackgroundMusicDispatcher& m_bgmDispatcher;
    InputService& m_inputService;
    EventNotifier& m_eventNotifier;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<UI::TopMenuController> m_topMenu;
    // May be absent; OfferCoins and ActivateShop test it first.
    engine::Inject<IShopDoor> m_shopDoor;
    // Raised after ShopClosingEvent, when m_isShopOpen is already false.
    engine::Event<> m_shopClosedEvent;
    // True from the moment ActivateShop passes its guard until the shop's callback comes; it stops
    // a second launch in between.
    bool m_isShopOpen = false;
    engine::Inject<ScreenMaskingSystem> m_masking;
    // Without it PlayCinematic logs the name and returns, leaving the world in view.
    engine::Inject<CinematicEngine::CinematicPlayer::Factory> m_cinematics;
    // Optional too; without it a film ends with no cleanup scheduled.
    engine::Inject<Content::ResourceCleanupService> m_cleanup;
};

}  // namespace Velmora
