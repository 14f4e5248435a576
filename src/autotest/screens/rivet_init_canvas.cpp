/*
 * Lets a tester pick suites and hands the choice to the runner, or plays the one suite that the
 * command line names. A tap on either list changes only the chosen GUIDs; ShowChoice then brings
 * marks, right list, header and buttons in line with them. Both ways of starting go through
 * LaunchRivet, which copies the GUIDs into the settings. If the run is to end the game,
 * EndGameWith waits for it, prints the outcome and quits with the exit code.
 */
#include "autotest/screens/rivet_init_canvas.h"

#include <algorithm>
#include <cstdio>
#include <map>

#include "engine/app/main_loop.h"

namespace Velmora::Rivet::UI {

REGISTER_COMPONENT(RivetInitCanvas);

namespace {

void BindSuiteStart(engine::Container& container) { container.Single<SuiteStart>(); }
REGISTER_INSTALLER(Project, BindSuiteStart);

// What there is to play, and what suites can be made of.
void PrintHelp(const RivetTestRun& run) {
    fmt::print("Suites:\n");
    for (const auto& [guid, suite] : run.TestSuites) fmt::print("  {:18} {}\n", guid, suite.Name);
    // The map sorts the categories by name; within one, the steps keep the order in which they
    // were added.
    std::map<std::string, std::string> steps;  // by category
    for (const TestModule::Action& action : TestModule::Default().Actions()) {
        const RawTestActionMeta& step = action.description;
        std::string properties;
        for (const RawTestActionProperty& property : step.Properties) properties += " " + property.Name;
        // Only what follows the last dot is printed. Without a dot rfind gives npos, and npos + 1
        // wraps to 0, so the whole name stays.
        steps[action.category] +=
            fmt::format("  {}{}\n      {}\n", step.Name.substr(step.Name.rfind('.') + 1), properties, step.Description);
    }
    for (const auto& [category, text] : steps) fmt::print("{}:\n{}", category, text);
}

// For who has started the suite from a terminal, and for other programs.
engine::Task<> EndGameWith(engine::Task<> running, std::shared_ptr<RivetTestRun> run) {
    // Task and run come by value, because this coroutine goes on after StartWithRivet has
    // returned.
    std::string failure;
    try {
        co_await running;
    } catch (const std::exception& error) { failure = error.what(); }
    const bool hasPassed = failure.empty() && run->TestState == TestState::PASSED;
    if (!failure.empty()) {
        PrintHelp(*run);
        fmt::print("{}\n", failure);
    } else {
        const engine::Path log = RivetTestRunner::GetLogFilePath();
        if (!hasPassed) fmt::print("{}\n", engine::Files::Read(log).value_or(""));
        fmt::print("{} after {} of {} steps. See {} and {}\n", engine::EnumName(run->TestState),
                   run->Progress.CurrentTotalTestActionCount, run->Progress.TotalTestActionCount, log.string(),
                   RivetTestRunner::GetScreenshotFolder().string());
    }
    // Buffered text has to be out before the quit, however the process then ends.
    std::fflush(stdout);
    engine::MainLoop::Quit(hasPassed ? 0 : 1);
}

}  // namespace

void RivetInitCanvas::OnStart() {
    m_testRunner = RivetTestRunner::Instance();
    if (!m_testRunner || !m_testRunner->IsInitialized()) {
        ShowInitialization(m_testRunner ? m_testRunner->Failure() : "There is nobody to play tests.");
        // Who started a suite from a terminal would wait for ever. The log has told him why.
        if (m_start->endsGame && !m_start->suite.empty()) engine::MainLoop::Quit(1);
        // Everything below needs a runner that is ready, so the lists stay empty and deaf to taps.
        return;
    }
    m_initializationScreen->SetActive(false);
    m_leftList->EntryTappedEvent.Add(this, &RivetInitCanvas::OnLeftListTap);
    m_rightList->EntryTappedEvent.Add(this, &RivetInitCanvas::OnRightListTap);
    std::vector<const RawTestSuite*> all;
    // The pointers need to last only for Setup, since each row copies its suite.
    for (const auto& [guid, suite] : m_testRunner->CurrentRun()->TestSuites) all.push_back(&suite);
    m_leftList->Setup(all);
    ShowChoice();
    if (!m_start->suite.empty()) StartUnattended();
}

// --- choosing

void RivetInitCanvas::OnLeftListTap(TestSuiteEntry& row) {
    // The row still carries its mark from before the tap; ShowChoice renews it from the GUIDs.
    if (row.Selected()) std::erase(m_selectedTestSuiteGUIDs, row.RawTestSuite().GUID);
    else m_selectedTestSuiteGUIDs.push_back(row.RawTestSuite().GUID);
    ShowChoice();
}

void RivetInitCanvas::OnRightListTap(TestSuiteEntry& row) {
    // Read the GUID first: ShowChoice clears the right list and with it destroys this very row.
    std::erase(m_selectedTestSuiteGUIDs, row.RawTestSuite().GUID);
    ShowChoice();
}

void RivetInitCanvas::ShowChoice() {
    UpdateLeftMarks();
    RebuildRightList();
}

void RivetInitCanvas::UpdateLeftMarks() {
    for (const auto& row : m_leftList->Entries())
        row->SetSelected(std::ranges::count(m_selectedTestSuiteGUIDs, row->RawTestSuite().GUID) > 0);
}

void RivetInitCanvas::RebuildRightList() {
    m_rightList->Clear();
    std::vector<const RawTestSuite*> chosen;
    std::size_t tests = 0;
    for (const std::string& guid : m_selectedTestSuiteGUIDs) {
        // Each chosen GUID must be known to the run, as the result is used unchecked. Taps take
        // theirs from rows made of these same suites.
        chosen.push_back(m_testRunner->CurrentRun()->TestSuites.Find(guid));
        tests += chosen.back()->Tests.size();
    }
    m_rightList->Setup(chosen);
    // Two suites with three tests and one test give "Chosen 2 suites, 4 tests".
    m_chosenSuitesHeader->SetText(
        fmt::format("Chosen {}, {}", CountOf(chosen.size(), "suite"), CountOf(tests, "test")));
    m_chosenSuitesHeader->GetObject().SetActive(!chosen.empty());
    m_noSuitesSelected->SetActive(chosen.empty());
    // Just one of the two start buttons shows: with Rivet once something is chosen, without it
    // otherwise.
    m_startWithRivetButton->SetActive(!chosen.empty());
    m_startWithoutRivetButton->SetActive(chosen.empty());
}

// --- starting

void RivetInitCanvas::ShowInitialization(const std::string& message) {
    m_initializationText->SetText(message);
    m_initializationScreen->SetActive(true);
}

engine::Task<> RivetInitCanvas::LaunchRivet(bool isEnabled) {
    RivetLaunchSettings settings{isEnabled, m_selectedTestSuiteGUIDs, {}};
    return m_testRunner->Launch(std::move(settings));
}

void RivetInitCanvas::StartWithRivet() {
    ShowInitialization("Launching game with Rivet...");
    m_testCanvas->GetObject().SetActive(true);
    // The canvas does nothing until it has its run, so it gets it before the launch.
    m_testCanvas->Initialize(*m_testRunner);
    const engine::Task<> running = LaunchRivet(true);
    if (m_start->endsGame) EndGameWith(running, m_testRunner->CurrentRun()).Forget();
}

void RivetInitCanvas::StartWithoutRivet() {
    ShowInitialization("Launching game without Rivet...");
    LaunchRivet(false).Forget();
}

void RivetInitCanvas::StartUnattended() {
    m_selectedTestSuiteGUIDs = {m_start->suite};
    StartWithRivet();
}

}  // namespace Velmora::Rivet::UI
