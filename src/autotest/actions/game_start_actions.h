/*
 * Declares the test steps that bring a run from the launcher into the game. Each class pairs a
 * constant description, grouped under one category, with an Invoke that does the work. None has
 * properties, so a suite names the step and sets nothing.
 */
#pragma once

#include "autotest/framework/base_test_action.h"

namespace Velmora::Rivet::TestActions::GameStart {

struct Consts {
    static constexpr const char* k_category = "Game start";
};

// FreshStartIntoWBAction runs this step itself, so a suite that begins with that one needs no
// separate consent step.
class AcceptGDPRAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Accept GDPR", "Accepts the GDPR popup."};
    engine::Task<> Invoke() override;
};

// Can only be a run's first step. It deletes what earlier runs have left, and leaves out the film and all lessons.
class FreshStartIntoWBAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{
        Consts::k_category, "Fresh start, into WorldBuilder",
        "Clears the save data, launches the game and gets into WorldBuilder. Used at the beginning of tests to get the "
        "game to a standard state."};
    engine::Task<> Invoke() override;
};

// Waits for the launcher's controller before it presses, so it may be started while the launcher
// is still on its way.
class PressPlayButtonOnLauncherAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Press Play button on Launcher",
                                                     "Presses the Play button on the launcher."};
    engine::Task<> Invoke() override;
};

class SkipGameIntroCinematicAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{Consts::k_category, "Skip game intro cinematics",
                                                     "Skips the game intro cinematics."};
    engine::Task<> Invoke() override;
};

}  // namespace Velmora::Rivet::TestActions::GameStart
