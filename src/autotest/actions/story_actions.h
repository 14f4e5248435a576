/*
 * Declares the story steps, grouped in namespaces by the part of the game they deal with. Each
 * namespace has its own Consts, so that the same Consts::k_category in a class picks the category
 * of its own group. None of these steps has k_properties, so they take nothing from data, and
 * SetProperties throws at any key given to them.
 */
#pragma once

#include "autotest/framework/base_test_action.h"

// Steps at home and through the story.
namespace Velmora::Rivet::TestActions {

namespace WorldBuilder {

struct Consts {
    static constexpr const char* k_category = "World Builder";
};

// Waits for the popup but does not bring it up, so the test must have earned the gift before. With
// no popup the wait fails after the usual 60 seconds.
class AcceptGiftAwardAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{
        Consts::k_category, "Accept gift award",
        "Waits for the gift award popup, taps to open, and taps claim to continue."};
    engine::Task<> Invoke() override;
};

// Ends only after the notice that the menu has settled, so a following step can press what is in
// it.
class OpenTaskListAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Open Task List", "Opens the Task List."};
    engine::Task<> Invoke() override;
};

}  // namespace WorldBuilder

namespace Tutorial {

struct Consts {
    static constexpr const char* k_category = "Tutorial";
};

class DisableTutorialAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Disable tutorials", "Disables tutorials."};
    engine::Task<> Invoke() override;
};

// Makes its call after the default second and then pauses 0.2 seconds more. It does not wait for a
// tutorial to appear; WaitForTutorialStarted does that.
class TapScreenCoveringAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Tap 'Tap to continue' on a tutorial",
                                                     "Dismisses the 'Tap to continue' on a tutorial"};
    engine::Task<> Invoke() override;
};

class WaitForTutorialStarted : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Wait for tutorial to start",
                                                     "Waits for the tutorial to start, plus a short time."};
    engine::Task<> Invoke() override;
};

}  // namespace Tutorial

namespace Transition {

struct Consts {
    static constexpr const char* k_category = "Transition";
};

// Looks for a completed transition whose scene name is exactly WorldBuilderScene. It waits for the
// event and does not ask which scene is open, so it fails if the game got there long before.
class WaitForWorldBuilderAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Wait for World Builder",
                                                     "Waits for the game to enter the World Builder scene"};
    engine::Task<> Invoke() override;
};

class WaitForHiddenObjectAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Wait for Hidden Object",
                                                     "Waits for the game to enter the Hidden Object scene"};
    engine::Task<> Invoke() override;
};

}  // namespace Transition

namespace Dialogue {

// Dialogue steps are listed under General, not under a category of their own.
struct Consts {
    static constexpr const char* k_category = "General";
};

// The half second after the notice lets the dialogue get going before a step such as SkipDialogue
// acts on it.
class WaitForDialogueStarted : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{
        Consts::k_category, "Wait for dialogue to start",
        "Waits for the dialogue to start playing, so you can do things on it."};
    engine::Task<> Invoke() override;
};

class SkipDialogue : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Skip dialogue",
                                                     "Skips the current dialogue."};
    engine::Task<> Invoke() override;
};

}  // namespace Dialogue

namespace Cinematics {

struct Consts {
    static constexpr const char* k_category = "Cinematics";
};

// Calls the player's SkipAll after the default second, without first waiting for a film to start.
class SkipCinematics : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Skip cinematics", "Skips cinematics."};
    engine::Task<> Invoke() override;
};

}  // namespace Cinematics

}  // namespace Velmora::Rivet::TestActions
