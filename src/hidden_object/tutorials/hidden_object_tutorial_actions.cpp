// What tutorials can do in a hidden-object scene. Elsewhere these steps do nothing.

#include "core/finder/sought_object.h"
#include "core/scenes/scene_context_resolver.h"
#include "engine/scene/scene.h"
#include "hidden_object/game/hidden_object_camera_input_controller.h"
#include "hidden_object/game/hog_hint_controller.h"
#include "hidden_object/ui/hog_ui_controller.h"
#include "hidden_object/view/hidden_object_item_view.h"
#include "story/tutorials/button_visibility_service.h"
#include "story/tutorials/tutorial_action.h"

namespace Velmora::HiddenObject {

namespace {

using namespace Tutorial;
using Core::Utils::SceneContextResolver;

// Sets the hint button to isEnabled and leaves a callback with Restraints that turns it on. The
// callback does so for the enabling step too, so both variants end in the same state.
template <class Class, TutorialActionType Type, bool isEnabled>
class HintAction : public TutorialAction<Class, Type> {
public:
    void InvokeSync() override {
        const engine::Ref<HOGHintController> hints = m_scene->TryResolve<HOGHintController>();
        if (!hints) return;
        hints->HintButtonEnabled = isEnabled;
        // The controller may be gone by the time this runs, so the captured Ref is tested again.
        this->Restraints().Hold("HOGHint", [hints] {
            if (hints) hints->HintButtonEnabled = true;
        });
    }

private:
    engine::Inject<SceneContextResolver> m_scene;
};

// The constant exists for its initialiser, which registers the action while the program loads. No
// HUD needs to exist then, so the lambda looks for one in the active scene at each call.
[[maybe_unused]] const bool k_optionsButton =
    ButtonVisibilityService::SetAction(ButtonIdentifier::HOGOptionButton, [](bool isVisible) {
        if (auto* hud = engine::Scenes::Active().GetContainer().Find<HOGUIController>())
            hud->SetSettingsButtonEnabledDuringTutorial(isVisible);
    });

// The last template argument makes the difference between this step and its counterpart; the
// behaviour is in HintAction.
class TutorialActionEnableHOGHint
    : public HintAction<TutorialActionEnableHOGHint, TutorialActionType::EnableHOGHint, true> {
    DESCRIBE(TutorialActionEnableHOGHint, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionEnableHOGHint);

class TutorialActionDisableHOGHint
    : public HintAction<TutorialActionDisableHOGHint, TutorialActionType::DisableHOGHint, false> {
    DESCRIBE(TutorialActionDisableHOGHint, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionDisableHOGHint);

// Panning and zooming go together.
template <class Class, TutorialActionType Type, bool isEnabled>
class PinchAction : public TutorialAction<Class, Type> {
public:
    void InvokeSync() override {
        SetEnabled(*m_scene, isEnabled);
        // Captures the resolver instead of the action or the camera. The camera is looked up anew
        // when the callback runs, so one that has gone meanwhile is not touched, but the resolver
        // has to live until then.
        this->Restraints().Hold("HOGPinch", [scene = &*m_scene] { SetEnabled(*scene, true); });
    }

private:
    // Static, so that the callback can use it without holding on to the action.
    static void SetEnabled(SceneContextResolver& scene, bool enabled) {
        if (auto* camera = scene.TryResolve<HiddenObjectCameraInputController>()) camera->SetUserZoomEnabled(enabled);
    }
    engine::Inject<SceneContextResolver> m_scene;
};

// As with the hints, only the flag differs; PinchAction does the work.
class TutorialActionEnableHOGPinch
    : public PinchAction<TutorialActionEnableHOGPinch, TutorialActionType::EnableHOGPinch, true> {
    DESCRIBE(TutorialActionEnableHOGPinch, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionEnableHOGPinch);

class TutorialActionDisableHOGPinch
    : public PinchAction<TutorialActionDisableHOGPinch, TutorialActionType::DisableHOGPinch, false> {
    DESCRIBE(TutorialActionDisableHOGPinch, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionDisableHOGPinch);

// Lets one of the hidden things flash, as soon as it is there.
class TutorialActionHighlightHOGItem
    : public TutorialAction<TutorialActionHighlightHOGItem, TutorialActionType::HighlightHOGItem>,
      public IObjectRequestListener {
public:
    void InvokeSync() override {
        // Running the step again replaces the former request. This object is the listener, so it
        // has to stay alive as long as the request can report to it.
        m_request = std::make_unique<SoughtObject>(*m_objectFinder, Request, this);
        // Cleared before Seek, so that a thing reported from within that call can flash.
        m_hasFlashed = false;
        m_request->Seek();
    }
    void OnObjectBecomesAvailable(ObjectRequest& request) override {
        // One flash for each run of the step: a thing that goes away and comes back stays dark. A
        // found object without an item view uses up the chance as well.
        if (std::exchange(m_hasFlashed, true)) return;
        if (auto* item = request.SceneObject()->Get<HiddenObjectItemView>()) item->ShowHiddenFlash();
    }
    // Nothing to undo, as the flash is started once and not held.
    void OnObjectBecomesUnavailable(ObjectRequest&) override {}

private:
    // Tells the finder what to look for; it is a described field, so it comes with the step's
    // data.
    std::string Request;
    bool m_hasFlashed = false;
    std::unique_ptr<SoughtObject> m_request;
    engine::Inject<ObjectFinderSystem> m_objectFinder;
    DESCRIBE(TutorialActionHighlightHOGItem, (), Request)
};
REGISTER_TUTORIAL_ACTION(TutorialActionHighlightHOGItem);

}  // namespace

}  // namespace Velmora::HiddenObject
