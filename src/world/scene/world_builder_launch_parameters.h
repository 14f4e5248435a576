#pragma once

#include <string>

#include "engine/base/describe.h"

namespace Velmora {

// How much of the world a visit shows: nothing, only its unchanging core, or everything.
enum class WorldBuilderContentMode { Headless, Home, Full };
DESCRIBE_ENUM(WorldBuilderContentMode, Headless, Home, Full)

// The light over the world, and what it sounds like.
struct WorldBuilderTheme {
    std::string Matte;
    std::string Ambience;
    bool operator==(const WorldBuilderTheme&) const = default;
    DESCRIBE(WorldBuilderTheme, (), Matte, Ambience)
};

// In which state the next visit finds the world.
struct WorldBuilderLaunchParameters {
    WorldBuilderContentMode ContentMode = WorldBuilderContentMode::Full;
    WorldBuilderTheme Theme{"", "Day"};
    bool ResetParametersAfterLaunch = false;  // they hold for one visit

    static WorldBuilderLaunchParameters CreateDefaultParameters() { return {}; }
    bool operator==(const WorldBuilderLaunchParameters&) const = default;
};

// Keeps the launch parameters from the scene that chooses them to the world that reads them. Lives as long as the game.
class WorldBuilderLaunchParametersProvider {
public:
    void SetActiveParameters(const WorldBuilderLaunchParameters& parameters) { m_parameters = parameters; }
    // A copy: what a visit changes doesn't concern the next one.
    WorldBuilderLaunchParameters GetActiveParameters() const { return m_parameters; }
    void ResetParameters() { m_parameters = WorldBuilderLaunchParameters::CreateDefaultParameters(); }

private:
    WorldBuilderLaunchParameters m_parameters;
};

}  // namespace Velmora
