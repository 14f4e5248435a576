/*
 * Runs small test suites, built in memory from pauses, through the in-game test runner and checks
 * its state, its step counters and its log file. The fixture empties the libraries of the runner's
 * current run, each test adds suites and launches them, and game time is then played until the
 * returned task is done. The run is held apart from the runner, because results are read after the
 * runner itself has gone. Further tests save and reload a library, check the shipped suites
 * against the registered actions, and compare the generated method constants with the methods
 * found by a scan.
 */
#include "app/played_game.h"
#include "autotest/framework/rivet_const_generator.h"
#include "autotest/framework/rivet_test_runner.h"
#include "autotest/framework/test_library_loader.h"
#include "autotest/hooks/rivet_exceptions.h"
#include "engine/base/log.h"

namespace Velmora::Rivet {
namespace {

using testing::HasSubstr;

// Plays tests of its own in a game that has not begun.
struct TestRunnerTest : PlayedGame {
    TestRunnerTest() {
        runner = &engine::Object::Create("Runner").Add<RivetTestRunner>();
        if (!runner->IsInitialized()) runner->Initialize();
        run = runner->CurrentRun();
        // Without this the run would keep whatever the initialised runner had put there, and the
        // counts below would no longer follow from the suites that a test adds.
        run->Tests.clear();
        run->TestSuites.clear();
    }
    static RawTestAction Pause(float seconds) {
        return {"WaitForSecondsAction", TestActionProperties{{"Seconds", seconds}}};
    }
    void AddSuite(const std::string& name, std::vector<RawTestAction> steps) {
        run->Tests[name] = {name, name + " test", "", {}, std::move(steps)};
        // The suite names the same test twice, so its steps run twice: three pauses make six
        // actions.
        run->TestSuites[name] = {name, name + " suite", "", {}, {{name}, {name}}};
    }
    engine::Task<> Launch(std::vector<std::string> suites) { return runner->Launch({true, std::move(suites), {}}); }
    // A missing log file and an empty one both read as an empty string.
    static std::string Log() { return engine::Files::Read(RivetTestRunner::GetLogFilePath()).value_or(""); }

    engine::Ref<RivetTestRunner> runner;
    // Shared, so that state and progress can still be read once the runner has been destroyed.
    std::shared_ptr<RivetTestRun> run;
};

TEST_F(TestRunnerTest, PlaysAllTestsOfAllSuites) {
    AddSuite("Morning", {Pause(0.1f), Pause(0.1f), Pause(0.1f)});
    AddSuite("Evening", {Pause(0.1f), Pause(0.1f), Pause(0.1f)});
    const auto running = Launch({"Evening", "Morning"});
    // Two suites, each naming its test twice, with three pauses per test: 2 * 2 * 3 = 12. The
    // total is there as soon as Launch returns, before a frame has been played.
    EXPECT_EQ(run->Progress.TotalTestActionCount, 12);
    ASSERT_TRUE(PlayUntil([&] { return running.IsDone(); }, 5));
    EXPECT_EQ(run->TestState, TestState::PASSED);
    EXPECT_EQ(run->Progress.CurrentTotalTestActionCount, 12);
    EXPECT_FALSE(runner) << "each run takes a new one";
    EXPECT_THAT(Log(), HasSubstr("] Evening suite ---\n"));
    EXPECT_THAT(Log(), HasSubstr("]         WaitForSecondsAction: PASSED\n"));
    // Twelve pauses of 0.1 s last about 1.2 s, which the log gives as whole seconds.
    EXPECT_THAT(Log(), HasSubstr("with a status of PASSED in 0m 1s"));
    EXPECT_TRUE(std::filesystem::exists(RivetTestRunner::GetScreenshotFolder() / RivetTestRunner::k_wholeScreen));
}

TEST_F(TestRunnerTest, EndsWithTheFirstStepThatFails) {
    const engine::LogCapture log;
    // No action is registered under the second name. The first pause therefore is the one step
    // that counts as done, and the third step is not reached.
    AddSuite("Storm", {Pause(0.1f), {"SailAround"}, Pause(0.1f)});
    const auto running = Launch({"Storm"});
    // Changed after the launch, to see that the end of a failed run sets the scale back to 1.
    engine::Time::SetScale(3);
    ASSERT_TRUE(PlayUntil([&] { return running.IsDone(); }, 5));
    EXPECT_EQ(run->TestState, TestState::FAILED);
    EXPECT_EQ(run->Progress.CurrentTotalTestActionCount, 1);
    EXPECT_THAT(Log(), HasSubstr("FAILED at: SailAround"));
    EXPECT_EQ(engine::Time::Scale(), 1);
    EXPECT_TRUE(log.Has("There is no test action SailAround"));
}

TEST_F(TestRunnerTest, StopsAfterTheStepInWhichTheTesterAsks) {
    AddSuite("Long", {Pause(0.2f), Pause(0.2f), Pause(9)});
    const auto running = Launch({"Long"});
    // The condition never holds, so this simply plays 0.3 s: the first pause is over at 0.2 s and
    // the second would last until 0.4 s.
    PlayUntil([] { return false; }, 0.3);
    runner->Abort();
    // The last pause alone takes 9 s, so being done within one second shows that it was not
    // played.
    ASSERT_TRUE(PlayUntil([&] { return running.IsDone(); }, 1));
    EXPECT_EQ(run->TestState, TestState::ABORTED);
    // The step that was running when the abort came is not counted.
    EXPECT_EQ(run->Progress.CurrentTotalTestActionCount, 1);
    EXPECT_THAT(Log(), HasSubstr("Rivet tests aborted by user!"));
}

TEST_F(TestRunnerTest, DoesNotBeginWithASuiteThatIsNotThere) {
    const auto running = Launch({"Nowhere"});
    // Launch itself does not throw here; the exception is kept in the task and comes out when its
    // result is asked for.
    EXPECT_THROW(running.Result(), RivetException);
    EXPECT_EQ(run->TestState, TestState::NOT_STARTED);
    EXPECT_EQ(Log(), "");
}

TEST(TestLibrary, ComesBackAsItWasSaved) {
    const engine::Path folder = engine::Path(testing::TempDir()) / "test_library";
    const engine::Path content = engine::Folders::Content();
    // Saving and loading resolve names against the content folder, so it points to a temporary one
    // meanwhile. The persistent and cache folders are passed on as they were.
    engine::Folders::Set(folder, engine::Folders::Persistent(), engine::Folders::Cache());
    // An integer, a boolean and a fraction, because each must keep its type on the way through
    // JSON.
    RawTestAction step{"Walk", TestActionProperties{{"Steps", 3}, {"Fast", true}, {"Way", 0.5}},
                       TestActionFailurePolicy::IgnoreFail};
    TestLibrary library;
    library.Tests["b"] = {"b", "Second", "", {}, {step}};
    library.Tests["a"] = {"a", "First", "", {}, {}};
    TestLibraryLoader::SaveLibraryToJSON(library, "Tests/Saved");
    const std::string file = (folder / "resources/Tests/Saved.json").string();
    // The failure policy is stored by its name rather than as a number.
    EXPECT_THAT(engine::Files::Read(file).value_or(""), HasSubstr("\"IgnoreFail\""));
    const auto loaded = TestLibraryLoader::LoadLibraryFromJSON<TestLibrary>(file);
    EXPECT_EQ(engine::ToJson(loaded).dump(), engine::ToJson(library).dump());
    EXPECT_THROW(TestLibraryLoader::LoadLibraryFromJSON<TestLibrary>(std::string("Tests/Missing")), RivetException);
    // Set back before the folder is deleted, since later tests in this process load shipped files
    // from the content folder. The checks above are EXPECTs, so a failed one still gets here.
    engine::Folders::Set(content, engine::Folders::Persistent(), engine::Folders::Cache());
    std::filesystem::remove_all(folder);
}

// What a suite names is there, and each step takes what it is given.
TEST_F(TestRunnerTest, ShippedSuitesMakeSense) {
    const auto suites = TestLibraryLoader::LoadLibraryFromJSON<TestSuiteLibrary>(std::string("Tests/TestSuiteLibrary"));
    const auto tests = TestLibraryLoader::LoadLibraryFromJSON<TestLibrary>(std::string("Tests/TestLibrary"));
    for (const auto& [guid, suite] : suites.TestSuites) {
        for (const RawTestSuiteEntry& entry : suite.Tests)
            EXPECT_TRUE(tests.Tests.contains(entry.GUID)) << guid << " names " << entry.GUID;
    }
    const RivetRegistrar* registrar = RivetRegistrar::TryGetRegistrar("the test");
    for (const auto& [guid, test] : tests.Tests) {
        for (const RawTestAction& step : test.Actions) {
            // Lookup, creation and setting of properties all stand inside the check, so an
            // exception from any of them is reported with its test and step. A step without
            // properties is given an empty set.
            EXPECT_NO_THROW(registrar->GetTestAction(step.Name).Create()->SetProperties(
                step.Properties.value_or(TestActionProperties())))
                << guid << ", " << step.Name;
        }
    }
}

TEST(TestMethods, AreThoseOfTheConstants) {
    const auto methods = TestModule::Default().Scan().TestMethods;
    const engine::Path file = "src/autotest/framework/rivet_method_consts.h";
    // Any value of the variable, even 0, writes the file instead of checking it. Otherwise a
    // checksum over the scanned methods tells whether the constants must be generated again.
    if (std::getenv("WRITE_METHOD_NAMES")) RivetConstGenerator::Generate(methods, file);
    else
        EXPECT_FALSE(RivetConstGenerator::DoesNeedGenerated(RivetConstGenerator::ChecksumOf(methods)))
            << "WRITE_METHOD_NAMES=1 build/play/test_autotest writes " << file;
}

}  // namespace
}  // namespace Velmora::Rivet
