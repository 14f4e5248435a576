#pragma once

#include <string>

#include "autotest/hooks/rivet_cache_model.h"

namespace Velmora::Rivet {

// Where the tests lie, and how they are run.
struct RivetProjectSettings {
    static constexpr const char* k_path = "Settings/TestSuites";

    std::string SceneAfterInitialization;  // the game begins there
    std::string TestFile, TestSuiteFile;   // the two libraries
    bool VerboseLogging = false;
    float TestingTimeScale = 1;  // of the game's own time, while tests run
    DESCRIBE(RivetProjectSettings, (), SceneAfterInitialization, TestFile, TestSuiteFile, VerboseLogging,
             TestingTimeScale)
};

}  // namespace Velmora::Rivet
