/*
 * Starts the game from its command line and ends it in a fixed order. The options are parsed
 * first, then Play sets up the main loop, the log file and the project container, and Begin
 * installs the services and picks the first scene before the loop runs. Exit code 2 means that the
 * options were refused, and 1 that the game ended with an exception; otherwise the loop's own code
 * is returned.
 */
#include <exception>

#include "app/installers/project_installer.h"
#include "app/startup/initialisation_controller.h"
#include "app/startup/storage_messages.h"
#include "autotest/screens/suite_start.h"
#include "core/utils/log_file.h"
#include "debug/framework/debug_menu_service.h"
#include "engine/app/frame.h"
#include "engine/app/main_loop.h"
#include "engine/base/device/crash_handler.h"
#include "engine/base/log.h"
#include "engine/platform/window.h"
#include "engine/scene/scene.h"
#include "match3/game/auto_play_controller.h"

using namespace engine;

namespace {

void Begin(Container& project, const RunOptions& options) {
    Velmora::InstallProject(project);
    project.Start();
    // The start-up options have to be set before the first scene is loaded at the end of this
    // function.
    auto& startup = project.Get<Velmora::Core::Initialisation::InitialisationController>();
    if (options.level) startup.StartWithLevel(*options.level);
    if (options.tutorials) startup.StartWithTutorials();
    // A run in a window has the title; one off screen has it only when asked for or when it plays
    // a suite.
    startup.SetHasTitle(!options.isOffscreen || options.title || options.suite);
    // They show content that the start-up loads.
    const bool isBehindLauncher =
        options.scene == "HiddenObjectScene" || options.scene == "WorldBuilderScene" || options.scene == "DebugScene";
    if (isBehindLauncher) startup.StartWithScene("Scenes/" + options.scene);
    // Suites use the menu like testers do.
    if (options.debug || options.suite) project.Get<Velmora::DebugMenuService>().OpenForThisRun();
    if (options.autoPlay) project.Get<Velmora::MatchThree::AutoPlayController::Settings>().enabled = true;
    project.Get<Velmora::Rivet::SuiteStart>() = {options.suite.value_or(""), options.isOffscreen};
    // DebugScene, for example, isn't loaded directly: LauncherScene comes first, and the start-up
    // has been told where to go on. A suite replaces either choice, but a scene named in the
    // options that needs no launcher wins even over a suite.
    std::string firstScene = options.level || isBehindLauncher ? "LauncherScene" : "SplashScene";
    if (options.suite) firstScene = "TestSuitesScene";
    Scenes::Load("Scenes/" + (options.scene.empty() || isBehindLauncher ? firstScene : options.scene));
}

int Play(const RunOptions& options) {
    MainLoop loop(options, "Tern Bay", "ternbay");
    Velmora::LogFile::Begin();
    Container project("the project");
    Scenes::SetProject(&project);
    int exitCode = 1;
    std::exception_ptr failure;
    try {
        Begin(project, options);
        exitCode = loop.Run(project);
    } catch (const std::exception& error) {
        // The exception is kept instead of leaving at once, so that the project is disposed of and
        // the frame ended after a failure too. It goes on to main from there.
        CrashHandler::Record(error);
        failure = std::current_exception();
    }
    // Services may save now, and still find everything they know. Scenes stand on them, and end before they do.
    project.Dispose();
    Frame::EndAll();
    if (failure) std::rethrow_exception(failure);
    return exitCode;
}

}  // namespace

int main(int count, char** words) {
    const auto options = RunOptions::Parse(count, words);
    if (!options) return 2;
    if (options->help) return 0;
#ifndef RIVET
    if (options->suite) {
        fmt::print(stderr, "This build can't play test suites. ./play makes one that can.\n");
        return 2;
    }
#endif
    // What is normal stays out of the terminal.
    Log::SetPrintedLevel(LogLevel::Warning);
    try {
        return Play(*options);
    } catch (const FolderInUse&) {
        Velmora::TellThatTheGameIsRunning(options->isOffscreen);
        return 1;
    } catch (const std::exception& error) {
        Log::Exception("The game can't go on", error);
        // Off screen nobody could close a message window, so the log has to do.
        if (!options->isOffscreen) Window::ShowMessage("Tern Bay", error.what());
        return 1;
    }
}
