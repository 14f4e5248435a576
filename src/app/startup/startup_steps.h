#pragma once

#include <string>
#include <vector>

namespace Velmora::Core::Initialisation {

// A step of the start-up: what must be over before its turn comes. The parts of the game supply its work (StartupWork).
struct StartupStep {
    std::string name;
    std::vector<std::string> prerequisites;
    // Ends when somebody completes it by name. Its first prerequisite is the step that leads there.
    bool isTrigger = false;
    std::string load = {};  // under which name its time is taken; empty when nobody asks for it
};

// From the first frame until the player could play.
const std::vector<StartupStep>& ColdStartSteps();
// What the launcher still does on its way out; the last of them opens the game.
const std::vector<StartupStep>& ExitSteps();
// What is done anew when the player has changed accounts.
const std::vector<StartupStep>& NewUserSteps();

}  // namespace Velmora::Core::Initialisation
