#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/utils/date_time.h"
#include "engine/base/json_mapping.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Rivet {

enum class TestActionFailurePolicy { ThrowFail, IgnoreFail };
DESCRIBE_ENUM(TestActionFailurePolicy, ThrowFail, IgnoreFail)

// Values for a step's properties, by their names.
using TestActionProperties = engine::OrderedMap<std::string, engine::JsonValue>;

// A step of a test: which kind, and what it is told.
struct RawTestAction {
    std::string Name;
    std::optional<TestActionProperties> Properties;
    TestActionFailurePolicy FailurePolicy = TestActionFailurePolicy::ThrowFail;
    DESCRIBE(RawTestAction, (), Name, Properties, FailurePolicy)
};

struct RawTest {
    std::string GUID;
    std::string Name;
    std::string Description;
    DateTime LastChangedDate;
    std::vector<RawTestAction> Actions;
    DESCRIBE(RawTest, (), GUID, Name, Description, LastChangedDate, Actions)
};

// All tests, as a designer writes them. Who leaves out a GUID means the key.
struct TestLibrary {
    engine::OrderedMap<std::string, RawTest> Tests;
    void AfterRead() { NameByKeys(Tests); }
    DESCRIBE(TestLibrary, (), Tests)

    template <class Map>
    static void NameByKeys(Map& entries) {
        for (auto& [key, entry] : entries) {
            if (entry.GUID.empty()) entry.GUID = key;
        }
    }
};

struct RawTestSuiteEntry {
    std::string GUID;
    DESCRIBE(RawTestSuiteEntry, (), GUID)
};

// Tests that are played one after the other.
struct RawTestSuite {
    std::string GUID;
    std::string Name;
    std::string Description;
    DateTime LastChangedDate;
    std::vector<RawTestSuiteEntry> Tests;
    DESCRIBE(RawTestSuite, (), GUID, Name, Description, LastChangedDate, Tests)
};

// All suites, in the order in which testers see them.
struct TestSuiteLibrary {
    engine::OrderedMap<std::string, RawTestSuite> TestSuites;
    void AfterRead() { TestLibrary::NameByKeys(TestSuites); }
    DESCRIBE(TestSuiteLibrary, (), TestSuites)
};

}  // namespace Velmora::Rivet
