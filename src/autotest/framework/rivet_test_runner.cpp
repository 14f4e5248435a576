/*
 * Carries a test run from the first scene to the final log. OnCreated starts loading the next
 * scene and sets up registrar, events, executioner and libraries; Launch then lets the game go on
 * and plays the chosen suites. Run, RunTests, RunTest and RunTestAction are nested coroutines that
 * share the place in m_run->Progress, so a run can begin in the middle. An exception from a step
 * unwinds to Run, NoteFailure turns it into a state, and Finish writes pictures and log before the
 * object is destroyed.
 */
#include "autotest/framework/rivet_test_runner.h"

#include "autotest/framework/game_methods.h"
#include "autotest/framework/test_library_loader.h"
#include "autotest/hooks/rivet_exceptions.h"
#include "autotest/hooks/rivet_utils.h"
#include "debug/diagnostics/screenshots.h"
#include "engine/base/frame_time.h"
#include "engine/base/resources.h"
#include "engine/scene/camera.h"

namespace Velmora::Rivet {

REGISTER_COMPONENT(RivetTestRunner);

namespace {

// Lists regular files only, without going into subfolders. A folder that can't be opened gives an
// empty text, because the error code takes the place of an exception.
std::string FilesIn(const engine::Path& folder) {
    std::string names;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
        if (entry.is_regular_file(error)) names += (names.empty() ? "" : ", ") + entry.path().string();
    }
    return names;
}

}  // namespace

// Remembers the runner it found and searches again only while there is none. Loaded scenes come
// first, then the kept one, since Launch may have moved the runner out of its scene. May return
// null.
RivetTestRunner* RivetTestRunner::Instance() {
    static engine::Ref<RivetTestRunner> s_last;
    const auto findIn = [](const engine::Scene& scene) {
        for (const engine::Object* root : scene.Roots()) {
            if (!s_last) s_last = root->GetInChildren<RivetTestRunner>(true);
        }
    };
    for (const auto& scene : engine::Scenes::Loaded()) findIn(*scene);
    findIn(engine::Scenes::Kept());
    return s_last;
}

// --- its life

void RivetTestRunner::OnCreated() {
    m_settings = engine::Resources::Record<RivetProjectSettings>(RivetProjectSettings::k_path);
    // Has to come before SetupRivetIfEnabled, which without RIVET moves on to this scene at once.
    // With RIVET the load stays held until Launch.
    m_nextSceneLoad = engine::Scenes::Load(m_settings->SceneAfterInitialization);
    m_nextSceneLoad->Hold();
    SetupRivetIfEnabled();
}

void RivetTestRunner::SetupRivetIfEnabled() {
#ifdef RIVET
    // The text is kept in m_failure and the exception still goes on, so GameMethods::Connect is
    // not reached after a failed setup.
    try {
        Initialize();
    } catch (const std::exception& error) {
        m_failure = error.what();
        throw;
    }
    GameMethods::Connect(GetObject().GetScene().GetContainer(), *this);
#else
    MoveToNextScene();
#endif
}

void RivetTestRunner::Initialize() {
    if (!m_settings)
        throw RivetException("RivetProjectSettings is null! Did you assign it to the RivetTestRunner object?");
    // Set before the scan and the loading, so that the verbose setting already holds for what they
    // log.
    RivetUtils::Verbose = m_settings->VerboseLogging;
    const RivetCacheModel cache = TestModule::Default().Scan();
    m_registrar.Initialize(&cache);
    // One object is shared by three sides: RivetEvents gets it for what the game posts, the
    // executioner subscribes to it, and the runner keeps it.
    m_events = std::make_shared<RivetEvents>();
    RivetEvents::Initialize(m_events);
    m_executioner.Initialize(m_registrar, this, m_events);
    m_run->Tests = TestLibraryLoader::LoadLibraryFromJSON<TestLibrary>(m_settings->TestFile).Tests;
    m_run->TestSuites = TestLibraryLoader::LoadLibraryFromJSON<TestSuiteLibrary>(m_settings->TestSuiteFile).TestSuites;
    RivetUtils::Log("Rivet initialized!");
    // Comes last, so a library that fails to load leaves the flag unset.
    m_isInitialized = true;
}

void RivetTestRunner::OnDestroyed() {
    m_registrar.Dispose();
    m_executioner.Dispose();
}

// With Rivet disabled this only moves on to the next scene. Otherwise the task ends when the whole
// run has ended.
engine::Task<> RivetTestRunner::Launch(RivetLaunchSettings settings) {
    // Must come before MoveToNextScene, or the runner would go away together with its scene.
    if (settings.rivetIsEnabled) GetObject().KeepAcrossScenes();
    MoveToNextScene();
    if (!settings.rivetIsEnabled) co_return;
    m_run->ChosenTestSuiteGUIDs = std::move(settings.testSuiteGUIDs);
    // Without a given progress the run begins at suite 0, test 0, step 0.
    m_run->Progress = settings.progress.value_or(RivetTestSuiteProgress());
    const engine::Task<> running = Run();
    co_await running;
}

// Only asks for the end: RunTest looks at the state after each step, so the step in progress
// finishes first. Outside a run nothing happens, and a finished result keeps its state.
void RivetTestRunner::Abort() {
    if (m_run->TestState == TestState::IN_PROGRESS) m_run->TestState = TestState::ABORTING;
}

// --- a run

engine::Task<> RivetTestRunner::Run() {
    m_logger.Clear();
    // Counting visits each chosen suite and its tests, so an unknown GUID shows up here, before
    // the state or the time scale is changed.
    m_run->Progress.TotalTestActionCount = m_run->GetTotalTestActionCount();
    m_run->Progress.CurrentTotalTestActionCount = m_run->GetCurrentTestActionCount();
    m_run->StartedAt = engine::Time::RealNow();
    m_run->TestState = TestState::IN_PROGRESS;
    RivetUtils::Log(fmt::format("Running Rivet with {} Test Suites", m_run->ChosenTestSuiteGUIDs.size()));
    // Kept so that Finish can put back the scale that the game had before the tests.
    const float timeScale = engine::Time::Scale();
    engine::Time::SetScale(m_settings->TestingTimeScale);
    m_logger.Log("Starting Rivet tests...");
    // Whatever a step throws is held here, so Finish runs after success and failure alike.
    std::exception_ptr error;
    try {
        const engine::Task<> running = RunTests();
        co_await running;
    } catch (...) { error = std::current_exception(); }
    if (error) NoteFailure(error);
    Finish(timeScale);
}

engine::Task<> RivetTestRunner::RunTests() {
    RivetTestSuiteProgress& at = m_run->Progress;
    // The loops don't reset their indices at the start, because Progress may point into the
    // middle. From suite 1, test 2, step 3 the run plays that test from step 3, then test 3 from
    // step 0, and then suite 2 from test 0.
    for (; at.TestSuiteIndex < std::ssize(m_run->ChosenTestSuiteGUIDs); ++at.TestSuiteIndex) {
        m_run->CurrentTestSuite = &m_run->SuiteAt(at.TestSuiteIndex);
        m_logger.Log(m_run->CurrentTestSuite->Name + " ---");
        m_logger.Indent();
        for (; at.TestIndex < std::ssize(m_run->CurrentTestSuite->Tests); ++at.TestIndex) {
            const engine::Task<> running = RunTest();
            co_await running;
            at.TestActionIndex = 0;
            // Takes back the indent that RunTest made for its steps.
            m_logger.Unindent();
        }
        at.TestIndex = 0;
        m_logger.Unindent();
    }
}

// Plays the current test from TestActionIndex on. It leaves the log indented and the index past
// the last step; RunTests resets both.
engine::Task<> RivetTestRunner::RunTest() {
    RivetTestSuiteProgress& at = m_run->Progress;
    m_run->CurrentTest = &m_run->TestOf(*m_run->CurrentTestSuite, at.TestIndex);
    m_logger.Log(m_run->CurrentTest->Name + " ---");
    m_logger.Indent();
    const std::vector<RawTestAction>& actions = m_run->CurrentTest->Actions;
    for (; at.TestActionIndex < std::ssize(actions); ++at.TestActionIndex) {
        const RawTestAction& step = actions[static_cast<std::size_t>(at.TestActionIndex)];
        m_run->CurrentTestAction = &step;
        RivetUtils::Log("Running " + PlaceOf(step));
        const engine::Task<> running = RunTestAction(step);
        co_await running;
        m_logger.Log(step.Name + ": PASSED");
        m_logger.Save(GetLogFilePath());  // the next one may end the game
        RivetUtils::Log("TestAction " + step.Name + " done, moving on...");
        // Checked after the step was logged and saved, so an aborted run still shows its last step
        // as passed. The exception leaves all loops at once and tells NoteFailure that this is no
        // failure.
        if (m_run->TestState == TestState::ABORTING) throw RivetTestAbortedException();
        ++at.CurrentTotalTestActionCount;
    }
}

// The places count from 0 and the totals from 1: the first of three steps reads (0/3), the last
// (2/3).
std::string RivetTestRunner::PlaceOf(const RawTestAction& step) const {
    const RivetTestSuiteProgress& at = m_run->Progress;
    return fmt::format("{} ({}/{}) in {} ({}/{}) in {} ({}/{})", step.Name, at.TestActionIndex,
                       m_run->CurrentTest->Actions.size(), m_run->CurrentTest->Name, at.TestIndex,
                       m_run->CurrentTestSuite->Tests.size(), m_run->CurrentTestSuite->Name, at.TestSuiteIndex,
                       m_run->ChosenTestSuiteGUIDs.size());
}

// Finds the action by the step's name and sets its time scale before the executioner starts it.
engine::Task<> RivetTestRunner::RunTestAction(const RawTestAction& step) {
    const std::shared_ptr<BaseTestAction> action = m_registrar.GetTestAction(step.Name).Create();
    action->BaseTimeScale = BaseTimeScale;
    const auto running = m_executioner.InvokeTestAction(action, step.Properties);
    co_await running;
}

// Rethrows the exception to sort it by type. The handler for aborts must stand before the general
// one, which would otherwise catch them as failures.
void RivetTestRunner::NoteFailure(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const RivetTestAbortedException&) {
        m_run->TestState = TestState::ABORTED;
        m_logger.Chunk("Rivet tests aborted by user!");
    } catch (...) {
        m_run->TestState = TestState::FAILED;
        // No step is current when the run fails before its first one.
        const std::string step = m_run->CurrentTestAction ? m_run->CurrentTestAction->Name : "the start";
        m_logger.Chunk("FAILED at: " + step + "\n" + RivetUtils::TextOf(error));
        RivetUtils::LogException(error);
    }
}

void RivetTestRunner::Finish(float timeScale) {
    // A picture that fails is only logged, so it can't change the result or keep the log from
    // being written. TakeScreenshot goes first because it also creates the folder that the second
    // picture needs.
    try {
        TakeScreenshot(k_finalScreenshot);
        if (!Screenshots::TakeNow().SavePng(GetScreenshotFolder() / k_wholeScreen))
            RivetUtils::LogError(std::string(k_wholeScreen) + " can't be written");
    } catch (...) { RivetUtils::LogException(std::current_exception()); }
    const engine::Path& folder = engine::Folders::Persistent();
    RivetUtils::Log("FINAL PERSISTENT DATA PATH: " + folder.string() + ", " + FilesIn(folder));
    engine::Time::SetScale(timeScale);
    // Must be set before Elapsed is asked below, which uses EndedAt once the state is no longer in
    // progress.
    m_run->EndedAt = engine::Time::RealNow();
    RivetUtils::Log("Rivet has finished!");
    // Still in progress means that nothing was thrown. FAILED and ABORTED, set by NoteFailure,
    // stay as they are.
    if (m_run->TestState == TestState::IN_PROGRESS) m_run->TestState = TestState::PASSED;
    m_logger.Log(fmt::format("Rivet has finished running tests with a status of {} in {}",
                             engine::EnumName(m_run->TestState),
                             RivetUtils::ElapsedFromTimeSpanShort(m_run->Elapsed())));
    // Saved once more so that the file also holds the final status, and before the object is
    // destroyed.
    m_logger.Save(GetLogFilePath());
    GetObject().Destroy();
}

// --- what it leaves behind

engine::Path RivetTestRunner::GetLogFilePath() { return engine::Folders::Persistent() / k_logFileName; }
engine::Path RivetTestRunner::GetScreenshotFolder() { return engine::Folders::Persistent() / k_screenshotFolderName; }

// Takes what the main camera sees, while Finish takes the whole screen without a camera. A missing
// camera or a file that can't be written throws, which fails the step if one asked for the
// picture.
void RivetTestRunner::TakeScreenshot(const std::string& relativePath) {
    std::filesystem::create_directories(GetScreenshotFolder());
    engine::Camera* camera = engine::Camera::Main();
    if (!camera) throw RivetException("There is no main camera that could take " + relativePath);
    const engine::Path file = GetScreenshotFolder() / relativePath;
    if (!Screenshots::TakeNow(camera).SavePng(file)) throw RivetException(file.string() + " can't be written");
}

}  // namespace Velmora::Rivet
