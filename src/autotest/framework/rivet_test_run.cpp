/*
 * Answers questions about a run from its stored data: how long it took, which suite or test an
 * index means, and how many steps there are or lie behind the present place. Suites name tests by
 * GUID, so counting goes from the chosen GUIDs through both libraries, and a missing entry throws.
 */
#include "autotest/framework/rivet_test_run.h"

#include "autotest/hooks/rivet_exceptions.h"
#include "engine/base/frame_time.h"

namespace Velmora::Rivet {

TimeSpan RivetTestRun::Elapsed() const {
    // Before `::` the name TestState means the enum, elsewhere the member. NOT_STARTED counts as
    // over too, which gives 0 - 0 seconds in a fresh run.
    const bool isOver = TestState != TestState::IN_PROGRESS && TestState != TestState::ABORTING;
    return FromSeconds((isOver ? EndedAt : engine::Time::RealNow()) - StartedAt);
}

const RawTestSuite& RivetTestRun::SuiteAt(int index) const {
    // A bad index throws std::out_of_range from at(); RivetException means the index was fine but
    // the library lacks that GUID.
    const std::string& guid = ChosenTestSuiteGUIDs.at(static_cast<std::size_t>(index));
    const RawTestSuite* suite = TestSuites.Find(guid);
    if (!suite) throw RivetException("There is no test suite " + guid);
    return *suite;
}

const RawTest& RivetTestRun::TestOf(const RawTestSuite& suite, int index) const {
    const std::string& guid = suite.Tests.at(static_cast<std::size_t>(index)).GUID;
    const RawTest* test = Tests.Find(guid);
    if (!test) throw RivetException(fmt::format("There is no test {}, which the suite {} names", guid, suite.GUID));
    return *test;
}

int RivetTestRun::CountActions(const RawTestSuite& suite, int tests) const {
    int count = 0;
    for (int i = 0; i < tests; ++i) count += static_cast<int>(TestOf(suite, i).Actions.size());
    return count;
}

int RivetTestRun::GetTotalTestActionCount() const {
    int count = 0;
    for (int i = 0; i < std::ssize(ChosenTestSuiteGUIDs); ++i)
        count += CountActions(SuiteAt(i), static_cast<int>(SuiteAt(i).Tests.size()));
    return count;
}

// With suites of 2+3 and 4+6 steps and the place at suite 1, test 1, step 2, this gives 2 + 5 + 4
// = 11 of 15.
int RivetTestRun::GetCurrentTestActionCount() const {
    int count = Progress.TestActionIndex;
    for (int i = 0; i < Progress.TestSuiteIndex; ++i)
        count += CountActions(SuiteAt(i), static_cast<int>(SuiteAt(i).Tests.size()));
    // After the last suite the index equals the number of suites, and SuiteAt would throw for it.
    const bool isInSuite = Progress.TestSuiteIndex < std::ssize(ChosenTestSuiteGUIDs);
    return isInSuite ? count + CountActions(SuiteAt(Progress.TestSuiteIndex), Progress.TestIndex) : count;
}

}  // namespace Velmora::Rivet
