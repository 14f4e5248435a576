// Steps that say what the player may touch, or press a button for him.

#include <boost/algorithm/string/classification.hpp>
#include <boost/algorithm/string/split.hpp>
#include <boost/algorithm/string/trim.hpp>

#include "core/finder/sought_object.h"
#include "core/input/gesture_service.h"
#include "core/popups/screen_covering_service.h"
#include "engine/ui/button.h"
#include "story/tutorials/tutorial_action.h"

namespace Velmora::Tutorial {

namespace {

// Several kinds of gestures: "Tap, Drag", or the sum of their numbers.
struct GestureMask {
    // No gesture at all until a value is read.
    GestureType value = GestureType::None;
};

}  // namespace

}  // namespace Velmora::Tutorial

// A specialisation has to stand in a namespace that encloses the template, so the tutorial
// namespaces are closed before it and opened again after it. It must also come before the step
// that describes a GestureMask.
template <>
struct engine::JsonConverter<Velmora::Tutorial::GestureMask> {
    static void Read(Velmora::Tutorial::GestureMask& mask, const JsonValue& json, JsonReader& reader) {
        using Velmora::GestureType;
        if (json.is_number_integer()) {
            // Bits outside All are dropped: if All were 7, a 9 in the data would become 1.
            mask.value = static_cast<GestureType>(json.get<int>()) & GestureType::All;
            return;
        }
        if (!json.is_string()) return reader.Expected("names of gestures", json);
        std::vector<std::string> names;
        boost::split(names, json.get_ref<const std::string&>(), boost::is_any_of(","));
        // Starts from nothing, so the names replace the former value and don't add to it.
        mask.value = GestureType::None;
        for (std::string& name : names) {
            // "Tap, Drag" is split into "Tap" and " Drag"; without trimming, the second would not
            // match a name.
            boost::trim(name);
            // An unknown name is reported, and the others still count.
            if (const auto type = EnumFromName<GestureType>(name)) mask.value = mask.value | *type;
            else reader.Expected("names of gestures", json);
        }
    }
    static void Write(const Velmora::Tutorial::GestureMask& mask, JsonValue& json, JsonWriter&) {
        // Written as a number, which Read takes back through its first branch.
        json = static_cast<int>(mask.value);
    }
};

namespace Velmora::Tutorial {

namespace {

// Null when the object isn't there yet or has no Button of its own; callers have to test for both
// at once.
engine::Button* ButtonOf(ObjectRequest& request) {
    return request.Available() ? request.SceneObject()->Get<engine::Button>() : nullptr;
}

// As a finger would do it.
engine::Routine Press(engine::Ref<engine::Button> button) {
    constexpr double k_downTime = 0.5;
    // Taken once, before the wait, so that touching down and up happen at the same point even if
    // the button moves. The caller has made sure that there is a button.
    const engine::Vec2 middle = button->GetObject().WorldBounds().Center();
    button->OnTouchDown(middle);
    co_await engine::Seconds(k_downTime);
    // The button may have been destroyed during the half second. The reference is the routine's
    // own copy and can still be tested.
    if (!button) co_return;
    button->OnTouchUp(middle);
    // Tested again, because what happens on touching up may remove the button.
    if (button) button->Click();
}

class TutorialActionPressButton : public TutorialWait<TutorialActionPressButton, TutorialActionType::PressButton> {
public:
    // Waits without a limit of its own until the object appears, and meanwhile Hindrance names the
    // button that is missing. An object without a Button ends the wait as well, but nothing is
    // pressed.
    engine::Routine InvokeAsync() override {
        SoughtObject request(*m_objectFinder, ButtonID);
        request.Seek();
        for (m_isFound = false; !request.Available();) co_await engine::NextFrame();
        m_isFound = true;
        if (engine::Button* button = ButtonOf(request)) co_await Press(button);
        // One more frame passes before the next step, so the press can take effect.
        co_await engine::NextFrame();
    }
    std::string Hindrance() const override { return m_isFound ? "" : "there is no button \"" + ButtonID + "\""; }

private:
    std::string ButtonID;
    bool m_isFound = false;
    engine::Inject<ObjectFinderSystem> m_objectFinder;
    DESCRIBE(TutorialActionPressButton, (), ButtonID)
};
REGISTER_TUTORIAL_ACTION(TutorialActionPressButton);

// Gives up when there is no such button in time.
class TutorialActionTryPressButton
    : public TutorialWait<TutorialActionTryPressButton, TutorialActionType::TryPressButton> {
public:
    engine::Routine InvokeAsync() override {
        SoughtObject request(*m_objectFinder, ButtonID);
        request.Seek();
        // Adds up the time of the frames: with a Timeout of 1 and frames of 0.25 seconds it waits
        // four times. With 0 it doesn't wait, and the button is pressed just if Seek has found it
        // at once.
        for (float time = 0; !request.Available() && time < Timeout; time += engine::Time::Delta())
            co_await engine::NextFrame();
        // After a timeout the request isn't available, so ButtonOf gives null and the step ends
        // quietly.
        if (engine::Button* button = ButtonOf(request)) co_await Press(button);
    }

private:
    std::string ButtonID;
    float Timeout = 0;  // seconds
    engine::Inject<ObjectFinderSystem> m_objectFinder;
    DESCRIBE(TutorialActionTryPressButton, (), ButtonID, Timeout)
};
REGISTER_TUTORIAL_ACTION(TutorialActionTryPressButton);

class TutorialActionSetButtonInteractable
    : public TutorialWait<TutorialActionSetButtonInteractable, TutorialActionType::SetButtonInteractable> {
public:
    engine::Routine InvokeAsync() override {
        SoughtObject request(*m_objectFinder, ButtonID);
        request.Seek();
        // The search gets a single frame. If there is no button by then, the step ends and changes
        // nothing.
        co_await engine::NextFrame();
        const engine::Ref<engine::Button> button = ButtonOf(request);
        if (!button) co_return;
        button->SetInteractable(InteractableState);
        // The id is part of the name, so each button has its own entry: enabling "A" doesn't drop
        // what is held for "B".
        if (InteractableState) Restraints().Forget("Button " + ButtonID);
        else
            Restraints().Hold("Button " + ButtonID, [button] {
                // The button may have gone with its screen before this function runs.
                if (button) button->SetInteractable(true);
            });
    }

private:
    std::string ButtonID;
    bool InteractableState = false;
    engine::Inject<ObjectFinderSystem> m_objectFinder;
    DESCRIBE(TutorialActionSetButtonInteractable, (), ButtonID, InteractableState)
};
REGISTER_TUTORIAL_ACTION(TutorialActionSetButtonInteractable);

class TutorialActionSetAllowedGestures
    : public TutorialAction<TutorialActionSetAllowedGestures, TutorialActionType::SetAllowedGestures> {
public:
    void InvokeSync() override {
        m_gestures->AllowedGesturesMask = AllowedGestures.value;
        // Gives back all gestures and not the former mask. Two of these steps in a row therefore
        // don't bring back the limits of the first.
        Restraints().Hold("Gestures", [gestures = &*m_gestures] { gestures->AllowedGesturesMask = GestureType::All; });
    }

private:
    GestureMask AllowedGestures;
    engine::Inject<GestureService> m_gestures;
    DESCRIBE(TutorialActionSetAllowedGestures, (), AllowedGestures)
};
REGISTER_TUTORIAL_ACTION(TutorialActionSetAllowedGestures);

class TutorialActionEnableInputSystem
    : public TutorialAction<TutorialActionEnableInputSystem, TutorialActionType::SetEnableInputSystem> {
public:
    // One step for both directions. Switching off leaves a function that switches the input on
    // again; switching on drops it, as it has nothing left to do.
    void InvokeSync() override {
        m_input->SetActive(IsEnabled);
        if (IsEnabled) Restraints().Forget("InputSystem");
        else Restraints().Hold("InputSystem", [input = &*m_input] { input->SetActive(true); });
    }

private:
    bool IsEnabled = false;
    engine::Inject<InputService> m_input;
    DESCRIBE(TutorialActionEnableInputSystem, (), IsEnabled)
};
REGISTER_TUTORIAL_ACTION(TutorialActionEnableInputSystem);

class TutorialActionBlockUIInput : public TutorialAction<TutorialActionBlockUIInput, TutorialActionType::BlockUIInput> {
public:
    void InvokeSync() override {
        // Blocks through the ScreenCoveringService and leaves the InputService as it is, so this
        // and the step above have separate entries.
        m_screenCovering->StartBlockingInput();
        Restraints().Hold("BlockUIInput", [service = &*m_screenCovering] { service->StopBlockingInput(); });
    }

private:
    engine::Inject<ScreenCoveringService> m_screenCovering;
    DESCRIBE(TutorialActionBlockUIInput, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionBlockUIInput);

class TutorialActionUnblockUIInput
    : public TutorialAction<TutorialActionUnblockUIInput, TutorialActionType::UnblockUIInput> {
public:
    void InvokeSync() override {
        // Ends the blocking now, then forgets the entry so that StopBlockingInput isn't called a
        // second time for it.
        m_screenCovering->StopBlockingInput();
        Restraints().Forget("BlockUIInput");
    }

private:
    engine::Inject<ScreenCoveringService> m_screenCovering;
    DESCRIBE(TutorialActionUnblockUIInput, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionUnblockUIInput);

}  // namespace

}  // namespace Velmora::Tutorial
