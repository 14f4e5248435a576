/*
 * Declares general test steps that aren't tied to one part of the game: clearing saved data,
 * pinching, pressing a button, taking a screenshot and waiting. A step's settings are public
 * members, set before Invoke reads them. k_properties gives each setting its title and help text,
 * and DESCRIBE lists the same member, so a renamed setting has to be changed in all these places.
 */
#pragma once

#include "autotest/framework/base_test_action.h"

namespace Velmora::Rivet::TestActions::General {

struct Consts {
    static constexpr const char* k_category = "General";
};

// Becomes the sign of the zoom amount: In gives -1 and Out gives +1, applied at the middle of the
// screen.
enum class PinchDirection { In, Out };
DESCRIBE_ENUM(PinchDirection, In, Out)

class ClearSaveDataAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{
        Consts::k_category, "Clear save data", "Clears save data. MUST be called before the game starts loading."};
    // Fails when the player state can already be saved, as the game would write everything again.
    // Otherwise it writes what is due, then empties the persistent folder except for .lock and
    // Crashes, and deletes the preferences and consent records held in memory.
    engine::Task<> Invoke() override;
};

class PinchScreenAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Pinch screen",
                                                     "Simulates a pinch on the screen, either in or out."};
    static constexpr std::array k_properties{
        TestActionPropertyAttribute{"Direction", "Pinch direction", "The direction to pinch in."}};
    PinchDirection Direction = PinchDirection::In;
    engine::Task<> Invoke() override;
    DESCRIBE(PinchScreenAction, (), Direction)
};

// Presses as a player could: it waits until the object is there, usable, on the screen and not
// covered, and on a timeout reports the last hindrance. Buttons inside a scroll view are excused
// from the place and cover checks.
class PressButtonAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Press button",
                                                     "Presses a button as indicated by its ObjectIdentifier key"};
    static constexpr std::array k_properties{TestActionPropertyAttribute{
        "ObjectIdentifierKey", "Object Identifier key", "The Object Identifier key to use to locate the button"}};
    std::string ObjectIdentifierKey;
    engine::Task<> Invoke() override;
    DESCRIBE(PressButtonAction, (), ObjectIdentifierKey)
};

class TakeScreenshotAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Take screenshot",
                                                     "Takes a screen shot, and saves it with the given name."};
    static constexpr std::array k_properties{TestActionPropertyAttribute{
        "ScreenshotPath", "Screenshot path", "The path to save the screenshot in, including the extension."}};
    // Handed to the test runner unchanged, so the extension must be part of it.
    std::string ScreenshotPath;
    engine::Task<> Invoke() override;
    DESCRIBE(TakeScreenshotAction, (), ScreenshotPath)
};

class WaitForSecondsAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Wait for seconds",
                                                     "Waits for the specified seconds before continuing."};
    static constexpr std::array k_properties{
        TestActionPropertyAttribute{"Seconds", "Seconds", "The amount of seconds to wait."}};
    // Stays 0 unless the suite sets it.
    float Seconds = 0;
    engine::Task<> Invoke() override;
    DESCRIBE(WaitForSecondsAction, (), Seconds)
};

}  // namespace Velmora::Rivet::TestActions::General
