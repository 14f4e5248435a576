/*
 * Checks that GenericSceneParameters finds values by type and name together: a second string under
 * "level" replaces the first, while the int of that name stays apart.
 */
#include <gtest/gtest.h>

#include "core/scenes/generic_scene_parameters.h"

namespace Velmora {
namespace {

TEST(GenericSceneParameters, KeepsATableForEveryType) {
    GenericSceneParameters parameters;
    parameters.SetParameterOfType<std::string>("level", "12");
    parameters.SetParameterOfType<std::string>("level", "13");
    parameters.SetParameterOfType<int>("level", 7);
    parameters.SetParameterOfType<int*>("context", nullptr);
    EXPECT_EQ(parameters.GetParameterOfType<std::string>("level"), "13");
    EXPECT_EQ(parameters.GetParameterOfType<int>("level"), 7);
    EXPECT_FALSE(parameters.TryGetParameterOfType<bool>("level"));
    // A stored null pointer reads like a value that was never set.
    EXPECT_FALSE(parameters.TryGetParameterOfType<int*>("context"));
}

}  // namespace
}  // namespace Velmora
