#pragma once

#include <string>
#include <vector>

#include "autotest/framework/test_libraries.h"

namespace Velmora::Rivet {

enum class TestState { NOT_STARTED, IN_PROGRESS, PASSED, FAILED, ABORTING, ABORTED };
DESCRIBE_ENUM(TestState, NOT_STARTED, IN_PROGRESS, PASSED, FAILED, ABORTING, ABORTED)

// Where a run stands: the place in the chosen suites, and how many steps there are and were passed.
struct RivetTestSuiteProgress {
    int TestSuiteIndex = 0, TestIndex = 0, TestActionIndex = 0;
    int TotalTestActionCount = 0, CurrentTotalTestActionCount = 0;
};

// What is known of a run. It outlives the runner, so that the result can be looked at.
struct RivetTestRun {
    engine::OrderedMap<std::string, RawTest> Tests;
    engine::OrderedMap<std::string, RawTestSuite> TestSuites;
    std::vector<std::string> ChosenTestSuiteGUIDs;  // in the order in which they are played

    Rivet::TestState TestState = TestState::NOT_STARTED;
    RivetTestSuiteProgress Progress;
    const RawTestSuite* CurrentTestSuite = nullptr;
    const RawTest* CurrentTest = nullptr;
    const RawTestAction* CurrentTestAction = nullptr;
    double StartedAt = 0, EndedAt = 0;  // on the real clock

    TimeSpan Elapsed() const;

    // Each throws, naming it, when there is none of that name.
    const RawTestSuite& SuiteAt(int index) const;
    const RawTest& TestOf(const RawTestSuite& suite, int index) const;
    int GetTotalTestActionCount() const;
    // The steps before the present place.
    int GetCurrentTestActionCount() const;

private:
    int CountActions(const RawTestSuite& suite, int tests) const;
};

}  // namespace Velmora::Rivet
