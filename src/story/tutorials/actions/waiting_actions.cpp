// Steps that wait: for time, for the player's fingers, for the game, or for another tutorial.

#include <algorithm>

#include <boost/algorithm/string/classification.hpp>
#include <boost/algorithm/string/split.hpp>

#include "core/finder/sought_object.h"
#include "core/input/gesture_service.h"
#include "core/input/pinch_gesture.h"
#include "core/input/tap_gesture.h"
#include "core/popups/screen_covering_service.h"
#include "core/utils/request_utils.h"
#include "engine/scene/scene.h"
#include "engine/ui/button.h"
#include "story/tutorials/guidance/screen_masking_system.h"
#include "story/tutorials/guidance/tutorial_dialogue_controller.h"
#include "story/tutorials/tutorial_controller.h"

namespace Velmora::Tutorial {

namespace {

// Why the player can't end a wait; empty when he can.
std::string WhyNoTapCounts(const TutorialRestraints& restraints) {
    // Either hold is enough. The two names must be spelled as they are where the restraints are
    // held, or the hindrance goes unreported.
    return restraints.IsHeld("BlockUIInput") || restraints.IsHeld("InputSystem") ? "all input is switched off" : "";
}
// The mask is asked first, so darkness is the reason given when input is switched off as well.
std::string WhyNothingCanBeTouched(const TutorialRestraints& restraints, const ScreenMaskingSystem& masking) {
    return masking.IsEverythingCovered() ? "the whole screen is dark" : WhyNoTapCounts(restraints);
}

// Ends by the clock and needs nothing from the player, so it reports no hindrance.
class TutorialActionWaitForSeconds
    : public TutorialAction<TutorialActionWaitForSeconds, TutorialActionType::WaitForSeconds,
                            TutorialInvocationMethod::ASYNC> {
public:
    engine::Routine InvokeAsync() override { co_await engine::Seconds(SecondsToWait); }

private:
    float SecondsToWait = 0;
    DESCRIBE(TutorialActionWaitForSeconds, (), SecondsToWait)
};
REGISTER_TUTORIAL_ACTION(TutorialActionWaitForSeconds);

// Anywhere in the game's world. The gesture leaves the service with the routine.
class TutorialActionWaitForTap : public TutorialWait<TutorialActionWaitForTap, TutorialActionType::WaitForTap> {
public:
    engine::Routine InvokeAsync() override {
        TapGesture gesture;
        bool wasTapped = false;
        // The handler keeps a reference to wasTapped, which lives in the same coroutine frame as
        // the gesture. Both must stay locals of this routine, or the handler could write to a flag
        // that is gone.
        gesture.OnTappedEvent.Add(this, [&wasTapped](TapGesture&, engine::Vec2) { wasTapped = true; });
        m_gestures->AddGesture(gesture);
        // Begun at 100 with a LongestWait of 5, the wait ends at the first frame at or after 105,
        // and whoever runs the step can't tell this from a tap. With 0 or less the clock is not
        // consulted.
        const double end = engine::Time::Now() + LongestWait;
        while (!wasTapped && (LongestWait <= 0 || engine::Time::Now() < end)) co_await engine::NextFrame();
    }
    std::string Hindrance() const override {
        // The service's own permission comes before the general reasons, as it is the narrower
        // answer.
        if (!m_gestures->IsGestureAllowed(GestureType::Tap)) return "taps are not allowed";
        return WhyNothingCanBeTouched(Restraints(), *m_masking);
    }

private:
    engine::Inject<GestureService> m_gestures;
    engine::Inject<ScreenMaskingSystem> m_masking;
    float LongestWait = 0;  // seconds, for what may also go unanswered; 0: for ever
    DESCRIBE(TutorialActionWaitForTap, (), LongestWait)
};
REGISTER_TUTORIAL_ACTION(TutorialActionWaitForTap);

class TutorialActionWaitForPinch : public TutorialWait<TutorialActionWaitForPinch, TutorialActionType::WaitForPinch> {
public:
    enum class PinchDirection { In, Out, Either };
    DESCRIBE_NESTED_ENUM(PinchDirection, In, Out, Either)

    engine::Routine InvokeAsync() override {
        PinchGesture gesture;
        bool wasPinched = false;
        // Called for each movement of the pinch. The flag is only ever raised, so a later movement
        // the other way doesn't undo one that counted.
        gesture.OnPinchMovedEvent.Add(this, [&](PinchGesture&, const PinchGesture::PinchInfo& pinch) {
            // A scale of 1.2 is outwards and satisfies Out, 0.8 satisfies In. Exactly 1 counts as
            // outwards, so it completes Out and Either but not In.
            const bool isOutwards = pinch.scale >= 1;
            wasPinched |= Direction == PinchDirection::Either || isOutwards == (Direction == PinchDirection::Out);
        });
        // Added after the handler is in place, so that no movement goes unheard. There is no time
        // limit here, unlike in the wait for a tap.
        m_gestures->AddGesture(gesture);
        while (!wasPinched) co_await engine::NextFrame();
    }
    std::string Hindrance() const override {
        if (!m_gestures->IsGestureAllowed(GestureType::Pinch)) return "pinches are not allowed";
        return WhyNothingCanBeTouched(Restraints(), *m_masking);
    }

private:
    PinchDirection Direction = PinchDirection::In;
    engine::Inject<GestureService> m_gestures;
    engine::Inject<ScreenMaskingSystem> m_masking;
    DESCRIBE(TutorialActionWaitForPinch, (), Direction)
};
REGISTER_TUTORIAL_ACTION(TutorialActionWaitForPinch);

// Nothing else can be touched meanwhile.
class TutorialActionWaitForTapAnywhere
    : public TutorialWait<TutorialActionWaitForTapAnywhere, TutorialActionType::WaitForTapAnywhere> {
    static constexpr double k_gracePeriod = 0.8;

public:
    engine::Routine InvokeAsync() override {
        // The cover goes with the wait, whatever ends it.
        struct Cover {
            Cover(ScreenCoveringService& coveringService, TutorialDialogueController& dialogue)
                : service(coveringService), prompts(dialogue) {
                // The members' initialisers have run before this body, so countsFrom is already
                // set when the first callback can come, and the number that Ask stores is not
                // overwritten by the 0.
                Ask();
                prompts.AskForTap(true);
            }
            // Runs on a counted tap, on the early co_return and when the routine is destroyed
            // halfway, so neither the callback nor the prompt to tap stays behind. The callback
            // holds this object's address and must not outlive it.
            ~Cover() {
                service.UnregisterCallback(number);
                prompts.AskForTap(false);
            }
            void Ask() {
                number = service.RegisterCallbackOnce([this] {
                    // A registration serves for one tap, so a tap that comes too early has to
                    // register anew. In a wait begun at 10, a tap at 10.5 is swallowed and asks
                    // again, while one at 10.8 or later ends the wait. The new number replaces the
                    // old one, and the destructor thus withdraws the latest.
                    if (engine::Time::Now() < countsFrom) Ask();
                    else wasTapped = true;
                });
            }
            ScreenCoveringService& service;
            TutorialDialogueController& prompts;
            // Who tapped through a dialogue shall not miss the words that follow it.
            const double countsFrom = engine::Time::Now() + k_gracePeriod;
            int number = 0;
            bool wasTapped = false;
        } cover(*m_screenCovering, *m_prompts);
        // Held as a Ref so that the loop can test each frame whether the scene is still there; a
        // plain reference could not tell.
        const engine::Ref<engine::Scene> scene = &engine::Scenes::Active();
        while (!cover.wasTapped) {
            // The cover ends with its scene.
            if (!scene) co_return;
            co_await engine::NextFrame();
        }
    }
    // The mask isn't asked, unlike in the waits above: the tap goes to the covering service and
    // needs no hole in the darkness.
    std::string Hindrance() const override { return WhyNoTapCounts(Restraints()); }

private:
    engine::Inject<ScreenCoveringService> m_screenCovering;
    engine::Inject<TutorialDialogueController> m_prompts;
    DESCRIBE(TutorialActionWaitForTapAnywhere, ())
};
REGISTER_TUTORIAL_ACTION(TutorialActionWaitForTapAnywhere);

// One of several buttons, whose names are separated by commas.
class TutorialActionWaitForButtonPress
    : public TutorialAction<TutorialActionWaitForButtonPress, TutorialActionType::WaitForButtonPress,
                            TutorialInvocationMethod::ASYNC> {
public:
    // Seeks all the names at once, then looks each frame for buttons that have turned up and
    // listens to each new one. The first click on any of them ends the wait.
    engine::Routine InvokeAsync() override {
        // A member rather than a local because Hindrance reads it while the routine waits; what an
        // earlier run left is dropped first.
        m_buttons.clear();
        std::vector<std::string> names;
        // "Yes,No" gives two names. "Yes,,No" gives an empty one between them, which is skipped
        // below. Blanks are not trimmed, so "Yes, No" seeks " No" with its blank.
        boost::split(names, ButtonID, boost::is_any_of(","));
        std::vector<std::unique_ptr<SoughtObject>> wanted;
        for (const std::string& name : names) {
            if (name.empty()) continue;
            wanted.push_back(std::make_unique<SoughtObject>(*m_objectFinder, name));
            wanted.back()->Seek();
        }
        // Shared with the click handlers: if the routine is destroyed before it reaches the
        // removal below, a button may still call its handler, and the flag must then exist. Its
        // address also serves as the listener's identity, so that removal touches this run's
        // handlers alone.
        const auto wasPressed = std::make_shared<bool>(false);
        while (!*wasPressed) {
            for (const auto& request : wanted) {
                auto* button = request->Available() ? request->SceneObject()->Get<engine::Button>() : nullptr;
                // The same place may have another button later.
                const auto isButton = [button](const auto& known) { return known.Get() == button; };
                // A button already known is passed over, or it would get another handler each
                // frame.
                if (!button || std::ranges::any_of(m_buttons, isButton)) continue;
                m_buttons.emplace_back(button);
                button->ClickEvent().Add(wasPressed.get(), [wasPressed] { *wasPressed = true; });
            }
            co_await engine::NextFrame();
        }
        // Buttons that were destroyed meanwhile have an empty Ref and are skipped.
        for (const auto& button : m_buttons) {
            if (button) button->ClickEvent().RemoveAll(wasPressed.get());
        }
    }
    std::string Hindrance() const override {
        // One usable button among the names is enough. Before the routine has found any the list
        // is empty, and the hindrance is reported; the text quotes the whole ButtonID, commas
        // included.
        const bool canPress = std::ranges::any_of(m_buttons, [](const engine::Ref<engine::Button>& button) {
            return button && button->IsWorking() && button->IsInteractable();
        });
        return canPress ? "" : "there is no button \"" + ButtonID + "\" to press";
    }

private:
    std::string ButtonID;
    std::vector<engine::Ref<engine::Button>> m_buttons;
    engine::Inject<ObjectFinderSystem> m_objectFinder;
    DESCRIBE(TutorialActionWaitForButtonPress, (), ButtonID)
};
REGISTER_TUTORIAL_ACTION(TutorialActionWaitForButtonPress);

// All of the named events, in any order: "OnLevelWon;OnItemFound?Item=key".
class TutorialActionWaitForGameEvent
    : public TutorialAction<TutorialActionWaitForGameEvent, TutorialActionType::WaitForGameEvent,
                            TutorialInvocationMethod::ASYNC> {
public:
    engine::Routine InvokeAsync() override {
        m_wanted = RequestUtils::ParseAllRequestInfoFromString(EventID);
        // Without a single event to wait for, the step is over at once, before any listener is
        // added.
        if (m_wanted.empty()) co_return;
        // A run that was cut short never reached the removal at the end, so its listener is taken
        // off before a new one is added. Events sent before this point don't count.
        m_eventNotifier->RemoveListener(this, &TutorialActionWaitForGameEvent::OnEvent);
        m_eventNotifier->AddListener(this, &TutorialActionWaitForGameEvent::OnEvent);
        while (!m_wanted.empty()) co_await engine::NextFrame();
        m_eventNotifier->RemoveListener(this, &TutorialActionWaitForGameEvent::OnEvent);
    }
    std::string Hindrance() const override { return WhyNothingCanBeTouched(Restraints(), *m_masking); }

private:
    void OnEvent(const EventNotifierArgs& args) {
        // Strikes off each entry that the event satisfies, and the routine ends when none is left.
        // An entry written twice is thus satisfied by one event.
        std::erase_if(m_wanted, [&args](const RequestInfo& wanted) {
            if (wanted.Key != args.EventID) return false;
            // The key alone decides when either side has no parameters: "OnItemFound?Item=key" is
            // also met by an OnItemFound that brings none. Otherwise the parameters are compared.
            if (!wanted.Parameters || wanted.Parameters->empty() || args.Parameters.empty()) return true;
            return RequestUtils::CompareStringDictionaryToObjectDictionary(&*wanted.Parameters, &args.Parameters);
        });
    }

    std::string EventID;
    std::vector<RequestInfo> m_wanted;
    engine::Inject<EventNotifier> m_eventNotifier;
    engine::Inject<ScreenMaskingSystem> m_masking;
    DESCRIBE(TutorialActionWaitForGameEvent, (), EventID)
};
REGISTER_TUTORIAL_ACTION(TutorialActionWaitForGameEvent);

class TutorialActionWaitForTutorialComplete
    : public TutorialWait<TutorialActionWaitForTutorialComplete, TutorialActionType::WaitForTutorialComplete> {
public:
    engine::Routine InvokeAsync() override {
        // Asked once, at the start. With SkipIfNotActive a tutorial that isn't active counts as
        // complete; one that ceases to be active later does not end the wait by that.
        m_isComplete = m_controller->IsTutorialComplete(TutorialID) ||
                       (SkipIfNotActive && !m_controller->IsTutorialActive(TutorialID));
        m_controller->OnTutorialComplete.RemoveAll(this);
        // The flag is or-ed, so the end of some other tutorial can't reset it.
        m_controller->OnTutorialComplete.Add(
            this, [this](const std::string& tutorialID) { m_isComplete |= tutorialID == TutorialID; });
        // Those that wait for a level to be won are complete without another word.
        while (!m_isComplete && !m_controller->IsTutorialComplete(TutorialID)) co_await engine::NextFrame();
        m_controller->OnTutorialComplete.RemoveAll(this);
        // Leaves one frame between the completion and the end of this step, even when the tutorial
        // was complete from the start.
        co_await engine::NextFrame();
    }
    // Another one can't begin while this one runs, unless it is persistent.
    std::string Hindrance() const override {
        return m_isComplete || m_controller->IsTutorialUnderWay(TutorialID) ? "" : TutorialID + " does not run";
    }
    MentionedNames Mentions() const override { return {{NamedThing::Tutorial, TutorialID}}; }

private:
    std::string TutorialID;
    bool SkipIfNotActive = false;
    // Set by the routine and by the event handler, and read by Hindrance, so that a wait about to
    // end isn't reported as stuck.
    bool m_isComplete = false;
    engine::Inject<TutorialController> m_controller;
    DESCRIBE(TutorialActionWaitForTutorialComplete, (), TutorialID, SkipIfNotActive)
};
REGISTER_TUTORIAL_ACTION(TutorialActionWaitForTutorialComplete);

}  // namespace

}  // namespace Velmora::Tutorial
