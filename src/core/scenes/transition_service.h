#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "core/audio/audio_dispatcher.h"
#include "core/popups/popup_manager.h"
#include "core/scenes/animated_transition_loading_controller.h"
#include "core/scenes/generic_scene_parameters.h"
#include "core/scenes/scene_loading_service.h"
#include "core/scenes/transition_view.h"
#include "core/utils/event_notifier.h"
#include "engine/base/container.h"
#include "engine/scene/camera.h"

namespace Velmora {

// What covers the screen while scenes change: curtains with a picture, a white or a black sheet, or curtains that wait
// until the player has agreed.
enum class TransitionType { Animated, Static, Black, Popup };
DESCRIBE_ENUM(TransitionType, Animated, Static, Black, Popup)

// Chooses and loads the pictures that the curtains show.
class ILoadingHintProvider {
public:
    virtual ~ILoadingHintProvider() = default;
    // Scenes by their paths; none when no picture fits.
    virtual engine::SpriteRef RequestHint(const std::string& currentScene, const std::string& targetScene,
                                          const std::string& eventOverrideID) = 0;
    virtual void ReleaseHint(const engine::SpriteRef& sprite) = 0;
};

// Lets a change of scenes wait in full view of the old one, for instance until the next one's content is there.
class ISceneGate {
public:
    virtual ~ISceneGate() = default;
    // False when the player would rather stay, which he may when `canStay`.
    virtual engine::Task<bool> Pass(std::string targetScene, std::shared_ptr<GenericSceneParameters> parameters,
                                    bool canStay) = 0;
};

// Changes scenes behind a cover, so that nobody sees a scene that is half there. Lives on an object that survives scene
// loads, with a camera and a popup layer of its own. A transition that is asked for while another runs follows it.
class TransitionService : public engine::Component {
public:
    using Callback = std::function<void()>;
    using CreatePopup = std::function<AbstractPopupController*(Callback accepted, Callback cancelled)>;

    struct Transition {
        std::string targetScene;  // the scene's path
        float duration = 0.25f;   // of each half of a fade, in seconds
        TransitionType type = TransitionType::Static;
        std::shared_ptr<GenericSceneParameters> parameters = nullptr;
        Callback onNextSceneLoaded = {};
        Callback onStayed = {};         // the next scene wasn't there yet, and the player would rather not wait for it
        CreatePopup popupFactory = {};  // for the type Popup
        bool waitAfterSceneLoadCompletes = true;
    };

    // With the short names of scenes, "MatchGameScene", in the order of a transition.
    engine::Event<const std::string& /* the target's path */> FadeInCompleteEvent;
    engine::Event<const std::string&> TransitionRevealBeginning;
    engine::Event<const std::string&> TransitionCompleteEvent;
    // The old scene is covered and about to go: the moment to let go of content that nobody uses.
    engine::Event<> OldSceneCoveredEvent;

    // What the new scene is to know. It may be read until the next transition, and added to.
    std::shared_ptr<GenericSceneParameters> SceneParameters;

    // Made from "Prefabs/TransitionService".
    static TransitionService& Create();

    // service.StartTransition({.targetScene = "Scenes/MatchGameScene", .type = TransitionType::Animated});
    void StartTransition(Transition transition);
    bool IsAvailableToStartTransition() const { return !m_isTransitioning && m_current.targetScene.empty(); }
    bool IsTransitioning() const { return m_isTransitioning; }

    // Empty before the first transition.
    const std::string& CurrentSceneName() const { return m_currentSceneName; }
    const std::string& CurrentSceneFullName() const { return m_currentSceneFullName; }

    // Closes and opens the curtains around a change inside a scene.
    engine::Routine ShowSubSceneAnimatedTransition();
    void HideSubSceneAnimatedTransition();
    engine::Routine ShowThenHideSubSceneAnimatedTransition();
    // There is nothing to close the curtains over, so the next transition begins with closed ones.
    void SetIsScreenEmpty(bool isEmpty) { m_isScreenEmpty = isEmpty; }
    // Nothing of the service's covers the change that goes on: the scenes see to that themselves.
    bool IsInFullView() const { return !m_usingAnimatedSceneTransition && m_current.duration <= 0; }
    bool IsBehindCurtains() const { return m_curtains && m_curtains->AreCurtainsClosed(); }

    void SetCameraEnabled(bool isEnabled);

protected:
    void OnCreated() override { SetCameraEnabled(false); }

private:
    void Begin();
    engine::Routine PassGate(engine::Task<bool> passing);
    void Cover();
    bool HasCurtains() const { return m_curtains && m_curtains->CanMove(); }
    void StartFade(bool isBlack);
    void StartCurtains(bool pause);
    void StartPopupTransition();
    void OnPopupAccepted();
    void OnPopupCancelled();
    void LoadTarget();
    void OnSceneCovered();
    void OnSceneLoaded();
    engine::Routine RevealOnceDrawn();
    void Reveal();
    void OnCurtainsOpened();
    void End();
    engine::Routine WaitForCurtainsToOpen();

    // Parts of the template.
    engine::Ref<engine::Camera> m_transitionCamera;
    engine::Ref<TransitionView> m_transitionView;
    engine::Ref<AnimatedTransitionLoadingController> m_curtains;
    engine::Ref<PopupManager> m_popupManager;
    engine::Ref<engine::Object> m_labelWrapper;

    engine::Inject<SceneLoadingService> m_sceneLoadingService;
    engine::Inject<EventNotifier> m_eventNotifier;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<ILoadingHintProvider> m_loadingHintProvider;
    engine::Inject<ISceneGate> m_gate;  // may be absent

    bool m_isTransitioning = false;
    Transition m_current;  // without a target when there is none
    std::deque<Transition> m_waiting;
    bool m_usingAnimatedSceneTransition = false;
    bool m_popupChoiceMade = false;
    bool m_isScreenEmpty = false;
    std::string m_currentSceneName;
    std::string m_currentSceneFullName;
    std::string m_previousSceneName;

    DESCRIBE(TransitionService, (engine::Component), m_transitionCamera, m_transitionView, m_curtains, m_popupManager,
             m_labelWrapper)
};

// Finds the service for code that no container supplies.
class TransitionServiceProvider {
public:
    TransitionService* GetTransitionService() const;
};

}  // namespace Velmora
