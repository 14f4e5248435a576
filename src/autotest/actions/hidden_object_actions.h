/*
 * Declares the steps with which a test plays a hidden-object scene: wait for its start, claim
 * items by name, then tap the outro popup away. Each step ends on a signal from the game or a
 * finished test method, so a suite can list them in that order without pauses of its own.
 */
#pragma once

#include "autotest/framework/base_test_action.h"

// Steps that play hidden-object scenes.
namespace Velmora::Rivet::TestActions::HiddenObject {

struct Consts {
    static constexpr const char* k_category = "Hidden Object";
};

// Claims one item; a suite needs one such step for each item it wants found.
class ClaimHiddenObjectByName : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{
        Consts::k_category, "Claim Hidden Object by name",
        "Claims a Hidden Object by its name. Failed if that object can't be found."};
    static constexpr std::array k_properties{TestActionPropertyAttribute{"Name", "Name", "The Hidden Object's name."}};
    std::string Name;
    engine::Task<> Invoke() override;
    DESCRIBE(ClaimHiddenObjectByName, (), Name)
};

// Waits for the popup's ready event itself, so it can directly follow the last claim.
class TapOutroPopup : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Tap outro popup",
                                                     "Taps the screen on the HOG outro popup."};
    engine::Task<> Invoke() override;
};

class WaitForHiddenObjectStart : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{
        Consts::k_category, "Wait for the HOG game to start.",
        "Waits until the banner is lifted and the player can start tapping items."};
    // Older suites give it.
    static constexpr std::array k_properties{TestActionPropertyAttribute{"Name", "Name", "The Hidden Object's name."}};
    // Has no part in the wait: the OnHiddenObjectStart notice ends it whatever name stands here.
    std::string Name;
    engine::Task<> Invoke() override;
    DESCRIBE(WaitForHiddenObjectStart, (), Name)
};

}  // namespace Velmora::Rivet::TestActions::HiddenObject
