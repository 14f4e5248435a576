// Steps that keep the tutorials' own books, and show or hide single buttons.

#include "story/tutorials/button_visibility_service.h"
#include "story/tutorials/tutorial_controller.h"

namespace Velmora::Tutorial {

namespace {

// Another one, which needn't have run.
class TutorialActionSetTutorialComplete
    : public TutorialAction<TutorialActionSetTutorialComplete, TutorialActionType::SetTutorialComplete> {
public:
    // Done at once through the controller, so the step has nothing to wait for.
    void InvokeSync() override { m_controller->ForceNonCurrentTutorialToComplete(TutorialID); }
    MentionedNames Mentions() const override { return {{NamedThing::Tutorial, TutorialID}}; }

private:
    std::string TutorialID;
    engine::Inject<TutorialController> m_controller;
    DESCRIBE(TutorialActionSetTutorialComplete, (), TutorialID)
};
REGISTER_TUTORIAL_ACTION(TutorialActionSetTutorialComplete);

class TutorialActionSetActionComplete
    : public TutorialAction<TutorialActionSetActionComplete, TutorialActionType::SetActionComplete> {
public:
    // ActionID names an action and not a tutorial, which is why this step has no Mentions, unlike
    // the two beside it that take a TutorialID.
    void InvokeSync() override { m_controller->MarkTrackedActiveComplete(ActionID); }

private:
    std::string ActionID;
    engine::Inject<TutorialController> m_controller;
    DESCRIBE(TutorialActionSetActionComplete, (), ActionID)
};
REGISTER_TUTORIAL_ACTION(TutorialActionSetActionComplete);

class TutorialActionExpectLevelWin
    : public TutorialAction<TutorialActionExpectLevelWin, TutorialActionType::ExpectLevelWin> {
public:
    void InvokeSync() override { m_controller->SetTutorialExpectLevelWin(TutorialID); }
    MentionedNames Mentions() const override { return {{NamedThing::Tutorial, TutorialID}}; }

private:
    std::string TutorialID;
    engine::Inject<TutorialController> m_controller;
    DESCRIBE(TutorialActionExpectLevelWin, (), TutorialID)
};
REGISTER_TUTORIAL_ACTION(TutorialActionExpectLevelWin);

// A button that was hidden comes back with the tutorial's end: nobody is left in a popup that can't be closed.
template <class Class, TutorialActionType Type, bool isVisible>
class ButtonAction : public TutorialAction<Class, Type> {
public:
    // Sets the button first and then keeps the book: hiding leaves an undo with the restraints,
    // showing takes that undo away again.
    void InvokeSync() override {
        // Everything is captured by value, since the undo below keeps a copy of this lambda after
        // the call has returned. The service is captured as a plain pointer, so it has to live as
        // long as the restraint does.
        const auto show = [buttons = &*m_buttons, button = ButtonIdentifier, popup = PopupName](bool isShown) {
            if (popup.empty()) buttons->SetButtonVisible(button, isShown);
            else buttons->SetButtonVisible(button, isShown, popup);
        };
        show(isVisible);
        // The key joins button and popup, as in "ClosePopupButton Shop". A show step lifts a hide
        // step's hold just when both name the same button and the same popup; without a popup the
        // key ends in a space.
        const std::string what = fmt::format("{} {}", engine::EnumName(ButtonIdentifier), PopupName);
        if (isVisible) this->Restraints().Forget(what);
        else this->Restraints().Hold(what, [show] { show(true); });
    }

protected:
    // The type is written with its namespace because the member bears the same name and hides it
    // inside the class.
    Tutorial::ButtonIdentifier ButtonIdentifier = Tutorial::ButtonIdentifier::ClosePopupButton;
    std::string PopupName;  // none: the one on top

private:
    engine::Inject<ButtonVisibilityService> m_buttons;
};

class TutorialActionShowButton : public ButtonAction<TutorialActionShowButton, TutorialActionType::ShowButton, true> {
    // PopupName isn't described here and stays empty, so the call goes to the action registered
    // for the button.
    DESCRIBE(TutorialActionShowButton, (), ButtonIdentifier)
};
REGISTER_TUTORIAL_ACTION(TutorialActionShowButton);

class TutorialActionHideButton : public ButtonAction<TutorialActionHideButton, TutorialActionType::HideButton, false> {
    DESCRIBE(TutorialActionHideButton, (), ButtonIdentifier)
};
REGISTER_TUTORIAL_ACTION(TutorialActionHideButton);

class TutorialActionShowButtonOnPopup
    : public ButtonAction<TutorialActionShowButtonOnPopup, TutorialActionType::ShowButtonOnPopup, true> {
    DESCRIBE(TutorialActionShowButtonOnPopup, (), ButtonIdentifier, PopupName)
};
REGISTER_TUTORIAL_ACTION(TutorialActionShowButtonOnPopup);

class TutorialActionHideButtonOnPopup
    : public ButtonAction<TutorialActionHideButtonOnPopup, TutorialActionType::HideButtonOnPopup, false> {
    // With a popup named, the service acts on ClosePopupButton alone; for another button the hold
    // is kept but nothing on the screen changes.
    DESCRIBE(TutorialActionHideButtonOnPopup, (), ButtonIdentifier, PopupName)
};
REGISTER_TUTORIAL_ACTION(TutorialActionHideButtonOnPopup);

}  // namespace

}  // namespace Velmora::Tutorial
