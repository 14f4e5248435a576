// Steps that put guidance on the screen and take it away: hand, arrows, darkness, words, and the camera's eye.

#include "core/popups/screen_covering_service.h"
#include "story/tutorials/guidance/screen_masking_system.h"
#include "story/tutorials/guidance/tutorial_arrow_controller.h"
#include "story/tutorials/guidance/tutorial_camera_controller.h"
#include "story/tutorials/guidance/tutorial_dialogue_controller.h"
#include "story/tutorials/guidance/tutorial_pointer_controller.h"
#include "story/tutorials/guidance/tutorial_screen_text.h"
#include "story/tutorials/tutorial_action.h"
#include "story/tutorials/tutorial_events.h"

namespace Velmora::Tutorial {

namespace {

// --- the hand and the arrows

template <class Class, TutorialActionType Type>
class PointerAction : public TutorialAction<Class, Type> {
protected:
    // The controller is private, so subclasses get it through here, and each gesture request
    // thereby comes with its dismissal. All four gestures share the name "Pointer", which is why
    // one DismissAnnotated step can end whichever was shown.
    TutorialPointerController& Pointer() const {
        TutorialPointerController& pointer = *m_pointer;
        // The function captures the controller and not this step, so it doesn't depend on the
        // step's lifetime. "this->" is needed because the base class depends on template
        // parameters.
        this->Restraints().Hold("Pointer", [&pointer] { pointer.DismissPointer(); });
        return pointer;
    }

private:
    engine::Inject<TutorialPointerController> m_pointer;
};

// Asks for the tapping hand and is done at once; it doesn't wait until the player has tapped. A
// tutorial that needs the tap has to wait for it in another step.
class TutorialActionAnnotatedTap : public PointerAction<TutorialActionAnnotatedTap, TutorialActionType::AnnotatedTap> {
public:
    void InvokeSync() override { Pointer().AddPointerTapObjectRequest(Request, Delay); }

private:
    std::string Request;
    float Delay = 0;
    DESCRIBE(TutorialActionAnnotatedTap, (), Request, Delay)
};
REGISTER_TUTORIAL_ACTION(TutorialActionAnnotatedTap);

// Differs from the single tap just in the request it makes. Its dismissal is held under the same
// name.
class TutorialActionAnnotatedDoubleTap
    : public PointerAction<TutorialActionAnnotatedDoubleTap, TutorialActionType::AnnotatedDoubleTap> {
public:
    void InvokeSync() override { Pointer().AddPointerDoubleTapRequest(Request, Delay); }

private:
    std::string Request;
    float Delay = 0;
    DESCRIBE(TutorialActionAnnotatedDoubleTap, (), Request, Delay)
};
REGISTER_TUTORIAL_ACTION(TutorialActionAnnotatedDoubleTap);

// Shows the pinch at one object, with a direction to tell the two ways of pinching apart.
class TutorialActionAnnotatedPinch
    : public PointerAction<TutorialActionAnnotatedPinch, TutorialActionType::AnnotatedPinch> {
public:
    void InvokeSync() override { Pointer().AddPointerPinchRequest(Request, Direction, Delay); }

private:
    std::string Request;
    // Inwards, unless the step's data says otherwise.
    TutorialPinchDirection Direction = TutorialPinchDirection::In;
    float Delay = 0;
    DESCRIBE(TutorialActionAnnotatedPinch, (), Request, Direction, Delay)
};
REGISTER_TUTORIAL_ACTION(TutorialActionAnnotatedPinch);

// Needs two objects, since the hand moves between them; the other gestures make do with one.
class TutorialActionAnnotatedSwipe
    : public PointerAction<TutorialActionAnnotatedSwipe, TutorialActionType::AnnotatedSwipe> {
public:
    void InvokeSync() override { Pointer().AddPointerSwipeBetweenObjectsRequest(RequestA, RequestB, Delay); }

private:
    std::string RequestA;
    std::string RequestB;
    float Delay = 0;
    DESCRIBE(TutorialActionAnnotatedSwipe, (), RequestA, RequestB, Delay)
};
REGISTER_TUTORIAL_ACTION(TutorialActionAnnotatedSwipe);

// Arrows have a controller and a name of their own, so they can be on the screen together with the
// hand, and holding one doesn't replace the dismissal of the other.
class TutorialActionAnnotatedArrow
    : public TutorialAction<TutorialActionAnnotatedArrow, TutorialActionType::AnnotatedArrow> {
public:
    void InvokeSync() override {
        // The two offsets are single numbers in the data and become one vector here.
        m_arrows->AddArrowRequest(Request, {OffsetX, OffsetY}, ArrowDirection, Delay);
        // DismissArrows takes no request, so one entry is enough for several arrow steps. "&*"
        // gets a plain pointer to the controller out of the injected member, and the function
        // needs nothing of this step.
        Restraints().Hold("Arrows", [arrows = &*m_arrows] { arrows->DismissArrows(); });
    }

private:
    std::string Request;
    TutorialArrowDirection ArrowDirection = TutorialArrowDirection::Up;
    float OffsetX = 0;
    float OffsetY = 0;
    float Delay = 0;
    engine::Inject<TutorialArrowController> m_arrows;
    DESCRIBE(TutorialActionAnnotatedArrow, (), Request, ArrowDirection, OffsetX, OffsetY, Delay)
};
REGISTER_TUTORIAL_ACTION(TutorialActionAnnotatedArrow);

class TutorialActionDismissAnnotated
    : public TutorialAction<TutorialActionDismissAnnotated, TutorialActionType::DismissAnnotated> {
public:
    // Takes away the hand and the arrows together, whichever of them is there. Both names are
    // forgotten as well, because their dismissals have just been carried out and must not stay
    // behind for guidance that is gone.
    void InvokeSync() override {
        m_pointer->DismissPointer();
        m_arrows->DismissArrows();
        Restraints().Forget("Pointer");
        Restraints().Forget("Arrows");
    }

private:
    engine::Inject<TutorialPointerController> m_pointer;
    engine::Inject<TutorialArrowController> m_arrows;
    DESCRIBE(TutorialActionDismissAnnotated, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionDismissAnnotated);

class TutorialActionEnableAutoArrow
    : public TutorialAction<TutorialActionEnableAutoArrow, TutorialActionType::EnableAutoArrow> {
public:
    void InvokeSync() override {
        // Mind the sense: the setter speaks of disabling, so false turns the preset arrows on.
        // After that there is nothing left to undo, and the entry goes.
        m_arrows->SetPresetArrowsDisabled(false);
        Restraints().Forget("AutoArrow");
    }

private:
    engine::Inject<TutorialArrowController> m_arrows;
    DESCRIBE(TutorialActionEnableAutoArrow, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionEnableAutoArrow);

// Turns the preset arrows off and leaves a function that turns them on again. If they are off
// already, it leaves none, so that this step doesn't later switch on what somebody else switched
// off. An entry from an earlier step of this kind stays as it is.
class TutorialActionDisableAutoArrow
    : public TutorialAction<TutorialActionDisableAutoArrow, TutorialActionType::DisableAutoArrow> {
public:
    void InvokeSync() override {
        if (m_arrows->ArePresetArrowsDisabled()) return;  // nothing to give back
        m_arrows->SetPresetArrowsDisabled(true);
        Restraints().Hold("AutoArrow", [arrows = &*m_arrows] { arrows->SetPresetArrowsDisabled(false); });
    }

private:
    engine::Inject<TutorialArrowController> m_arrows;
    DESCRIBE(TutorialActionDisableAutoArrow, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionDisableAutoArrow);

// --- the darkness

class TutorialActionHighlightObject
    : public TutorialAction<TutorialActionHighlightObject, TutorialActionType::HighlightObject> {
public:
    void InvokeSync() override {
        // Requests add up: two such steps leave two objects unmasked. The function held below
        // clears them all together, so one entry covers any number of them.
        m_masking->AddUnmaskedObjectRequest(Request);
        // The alpha belongs to the mask and not to the object, so the latest step sets it for all
        // that are highlighted.
        m_masking->SetAlpha(Alpha);
        Restraints().Hold(TutorialRestraints::k_highlights, [masking = &*m_masking] { masking->ClearUnmaskedObjectRequests(); });
    }

private:
    std::string Request;
    float Alpha = 0.5f;
    engine::Inject<ScreenMaskingSystem> m_masking;
    DESCRIBE(TutorialActionHighlightObject, (), Request, Alpha)
};
REGISTER_TUTORIAL_ACTION(TutorialActionHighlightObject);

class TutorialActionUnHighlightObject
    : public TutorialAction<TutorialActionUnHighlightObject, TutorialActionType::UnHighlightObject> {
public:
    // Takes back one object and leaves the entry for highlights in place, since others may remain.
    // After highlighting A and B, removing A still leaves B to be cleared later.
    void InvokeSync() override { m_masking->RemoveUnmaskedObjectRequest(Request); }

private:
    std::string Request;
    engine::Inject<ScreenMaskingSystem> m_masking;
    DESCRIBE(TutorialActionUnHighlightObject, (), Request)
};
REGISTER_TUTORIAL_ACTION(TutorialActionUnHighlightObject);

class TutorialActionRemoveAllHighlights
    : public TutorialAction<TutorialActionRemoveAllHighlights, TutorialActionType::RemoveAllHighlights> {
public:
    void InvokeSync() override {
        // Does what the held function would do, so the entry can be forgotten right after.
        m_masking->ClearUnmaskedObjectRequests();
        Restraints().Forget(TutorialRestraints::k_highlights);
    }

private:
    engine::Inject<ScreenMaskingSystem> m_masking;
    DESCRIBE(TutorialActionRemoveAllHighlights, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionRemoveAllHighlights);

class TutorialActionDimScreen : public TutorialAction<TutorialActionDimScreen, TutorialActionType::DimScreen> {
public:
    void InvokeSync() override {
        // Dimming goes through the ScreenCoveringService and highlights through the
        // ScreenMaskingSystem. Each has its own entry, so ending one leaves the other alone.
        m_screenCovering->DimScreen(Alpha);
        Restraints().Hold(TutorialRestraints::k_dimScreen, [service = &*m_screenCovering] { service->UnDimScreen(); });
    }

private:
    float Alpha = 0.5f;
    engine::Inject<ScreenCoveringService> m_screenCovering;
    DESCRIBE(TutorialActionDimScreen, (), Alpha)
};
REGISTER_TUTORIAL_ACTION(TutorialActionDimScreen);

class TutorialActionUnDimScreen : public TutorialAction<TutorialActionUnDimScreen, TutorialActionType::UnDimScreen> {
public:
    void InvokeSync() override {
        // The counterpart of DimScreen: the dimming ends here, and the entry that would have ended
        // it later is dropped.
        m_screenCovering->UnDimScreen();
        Restraints().Forget(TutorialRestraints::k_dimScreen);
    }

private:
    engine::Inject<ScreenCoveringService> m_screenCovering;
    DESCRIBE(TutorialActionUnDimScreen, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionUnDimScreen);

// --- the words

template <class Class, TutorialActionType Type>
class PromptAction : public TutorialAction<Class, Type> {
public:
    // Common course of the steps that show a prompt: the subclass loads the words, then the
    // controller shows them. Load must come first, because Show gets nothing but the choice about
    // the animation.
    void InvokeSync() override {
        TutorialDialogueController& prompts = *m_prompts;
        // Load isn't virtual. The cast is valid because each subclass passes itself as Class, and
        // so it must have a Load that can be called from here.
        static_cast<Class*>(this)->Load(prompts);
        prompts.Show(skipAnimation);
        // The false is the same argument that HidePrompt fills with skipAnimation, so a prompt
        // taken away this way leaves with its animation.
        this->Restraints().Hold("Prompt", [&prompts] { prompts.Dismiss(false); });
    }

protected:
    // Protected, because the subclasses use these fields in Load and list them in their own
    // DESCRIBE. A new field here has to be added to both lists.
    std::string CharacterID;
    std::string TextID;
    std::string Position;
    bool skipAnimation = false;

private:
    engine::Inject<TutorialDialogueController> m_prompts;
};

// Passes on the id of the text and leaves it to the controller to find the words.
class TutorialActionShowPrompt : public PromptAction<TutorialActionShowPrompt, TutorialActionType::ShowPrompt> {
public:
    void Load(TutorialDialogueController& prompts) const {
        prompts.LoadTutorialCharacterDialogue(CharacterID, TextID, Position);
    }
    DESCRIBE(TutorialActionShowPrompt, (), CharacterID, TextID, Position, skipAnimation)
};
REGISTER_TUTORIAL_ACTION(TutorialActionShowPrompt);

// The event brings its own words along.
class TutorialActionShowPromptUsingTASELocalisation
    : public PromptAction<TutorialActionShowPromptUsingTASELocalisation,
                          TutorialActionType::ShowTokenAndShopEventLocalisedPrompt> {
public:
    void Load(TutorialDialogueController& prompts) const {
        // There may be no event service. The prompt is then still loaded and shown, with the
        // character but with empty text.
        const ITutorialEvents* events = m_events.Find();
        prompts.LoadTutorialCharacterDialogueWithPrelocalisedString(
            CharacterID, events ? events->GetTokenAndShopText(TextID) : "", Position);
    }

private:
    engine::Inject<ITutorialEvents> m_events;
    DESCRIBE(TutorialActionShowPromptUsingTASELocalisation, (), CharacterID, TextID, Position, skipAnimation)
};
REGISTER_TUTORIAL_ACTION(TutorialActionShowPromptUsingTASELocalisation);

class TutorialActionHidePrompt : public TutorialAction<TutorialActionHidePrompt, TutorialActionType::HidePrompt> {
public:
    // Ends a prompt of either kind, as both are held under "Prompt". Unless the data sets
    // skipAnimation, it leaves with its animation.
    void InvokeSync() override {
        m_prompts->Dismiss(skipAnimation);
        Restraints().Forget("Prompt");
    }

private:
    bool skipAnimation = false;
    engine::Inject<TutorialDialogueController> m_prompts;
    DESCRIBE(TutorialActionHidePrompt, (), skipAnimation)
};
REGISTER_TUTORIAL_ACTION(TutorialActionHidePrompt);

class TutorialActionShowText : public TutorialAction<TutorialActionShowText, TutorialActionType::ShowText> {
public:
    void InvokeSync() override {
        // Plain text without a character, shown by a service of its own. Its entry "Text" is apart
        // from "Prompt", so a text and a prompt can be held side by side and hidden one by one.
        m_screenText->ShowText(TextID, Position);
        Restraints().Hold("Text", [service = &*m_screenText] { service->HideText(); });
    }

private:
    std::string TextID;
    // A value of the enum, whereas the prompts take their position as a string.
    UI::WidgetPosition Position = UI::WidgetPosition::TopLeft;
    engine::Inject<TutorialScreenTextService> m_screenText;
    DESCRIBE(TutorialActionShowText, (), TextID, Position)
};
REGISTER_TUTORIAL_ACTION(TutorialActionShowText);

class TutorialActionHideText : public TutorialAction<TutorialActionHideText, TutorialActionType::HideText> {
public:
    void InvokeSync() override {
        // Hides the text now and then drops the function that ShowText left for it.
        m_screenText->HideText();
        Restraints().Forget("Text");
    }

private:
    engine::Inject<TutorialScreenTextService> m_screenText;
    DESCRIBE(TutorialActionHideText, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionHideText);

// --- the camera

class TutorialActionZoomTo
    : public TutorialAction<TutorialActionZoomTo, TutorialActionType::ZoomTo, TutorialInvocationMethod::ASYNC> {
public:
    // Starts the flight of the camera and keeps the tutorial at this step until the controller
    // reports its end. The callback sets a flag, and the routine looks at it once a frame. Should
    // the callback come during the call itself, the loop is skipped and no frame is lost.
    engine::Routine InvokeAsync() override {
        // Reset for each run, or the flag of an earlier run would end the wait at once.
        m_isThere = false;
        // The camera may arrive when this step is already gone. The weak "self" is tested for
        // that, where a bare "this" would be written through.
        m_camera->AnimateZoomTo(Request, Factor, [self = engine::Ref<TutorialActionZoomTo>(this)] {
            if (self) self->m_isThere = true;
        });
        while (!m_isThere) co_await engine::NextFrame();
    }
    // No flight takes as long as the patience that a tutorial has.
    std::string Hindrance() const override { return "the camera doesn't get to \"" + Request + "\""; }

private:
    std::string Request;
    float Factor = 0;
    bool m_isThere = false;
    engine::Inject<TutorialCameraController> m_camera;
    DESCRIBE(TutorialActionZoomTo, (), Request, Factor)
};
REGISTER_TUTORIAL_ACTION(TutorialActionZoomTo);

}  // namespace

}  // namespace Velmora::Tutorial
