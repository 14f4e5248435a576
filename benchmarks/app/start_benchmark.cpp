/*
 * Times the real game's start for a player with saved progress. MakeReturningPlayer first runs the
 * game inside a child, where ReturningPlayer marks the opening as passed and quits.
 * PlayedStatistics then starts the game program itself on the same data folder with scripted
 * touches, and reads the moments it wrote to a statistics file. The folder is made once and shared
 * by the repetitions.
 */
#include <cstdlib>

#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include "app/installers/project_installer.h"
#include "app/startup/initialisation_controller.h"
#include "engine/app/frame.h"
#include "engine/app/main_loop.h"
#include "engine/base/json_mapping.h"
#include "engine/scene/scene.h"
#include "services/consent/gdpr_service.h"
#include "world/tutorials/ftue_utils.h"

namespace Velmora {
namespace {

// Somebody who has the opening behind him: the game leads him home, by day.
class ReturningPlayer : public engine::IUpdatable {
public:
    ReturningPlayer(TutorialProgressDataStore& tutorials, StoryProgressionDataStore& story)
        : m_tutorials(tutorials), m_story(story) {}

    // Counts only frames in which WorldBuilderScene is active. The first one changes the progress,
    // and the 61st quits, which leaves 60 frames for the save.
    void Update() override {
        constexpr int k_framesToSave = 60;
        if (engine::Scenes::Active().Name() != "WorldBuilderScene") return;
        if (m_framesAtHome++ == 0) PassOpening();
        else if (m_framesAtHome > k_framesToSave) engine::MainLoop::Quit();
    }

private:
    void PassOpening() {
        for (const char* id :
             {FTUEUtils::k_introTutorial, FTUEUtils::k_firstDialogueTutorial, FTUEUtils::k_homeTutorial})
            m_tutorials.GetTutorialProgressModel().MarkTutorialComplete(id);
        m_story.GetTaskProgressModel().Tasks.Add(TaskStateModel(FTUEUtils::k_daytimeTask, TaskState::Complete));
        m_tutorials.Save();
    }

    TutorialProgressDataStore& m_tutorials;
    StoryProgressionDataStore& m_story;
    int m_framesAtHome = 0;
};

// Waits for the child but ignores its exit status, so callers judge by the files it leaves. _exit
// matters here: a normal exit would run an inherited handler, such as the one that deletes the
// data folder.
void InChild(const std::function<void()>& work) {
    const pid_t child = fork();
    if (child == 0) {
        work();
        _exit(0);
    }
    waitpid(child, nullptr, 0);
}

void MakeReturningPlayer(const engine::Path& folder) {
    engine::MainLoop loop({.isOffscreen = true, .data = folder, .seed = 3}, "Benchmark", "benchmark");
    engine::Container project("the project");
    engine::Scenes::SetProject(&project);
    InstallProject(project);
    project.Single<ReturningPlayer>().AtStart();
    project.Start();
    project.Get<GdprService>().SetConsent("terms-of-service", ConsentType::Given);
    // Nobody presses Play in this run, so the title is switched off.
    project.Get<Core::Initialisation::InitialisationController>().SetHasTitle(false);
    engine::Scenes::Load("Scenes/LauncherScene");
    loop.Run(project);
    project.Dispose();
    engine::Frame::EndAll();
}

// Plays the game itself for some seconds, with a window where there is a screen for it, and presses Play on the title.
engine::JsonValue PlayedStatistics(const engine::Path& folder) {
    // Expects the game program next to the benchmark's own, whatever the working directory is.
    const engine::Path game = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "game";
    const engine::Path statistics = folder / "statistics.json", touches = folder / "play.touches";
    engine::Files::Write(touches, "3.0 tap 960 234\n");
    InChild([&] {
        if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) setenv("SDL_VIDEODRIVER", "offscreen", 0);
        // Returns only if the program can't be started; then InChild ends the child.
        execl(game.c_str(), "game", "--data", folder.c_str(), "--for", "7", "--stats", statistics.c_str(), "--touches",
              touches.c_str(), nullptr);
    });
    const auto text = engine::Files::Read(statistics);
    return text ? engine::ParseJson(*text, statistics.string()) : engine::JsonValue();
}

// From the program's start until home takes touches, for a player who comes back. The time until he presses Play
// doesn't count.
void StartUntilHomeIsOpen(benchmark::State& state) {
    // Static, so the nine repetitions, each a new call of this function, find the same folder; the
    // process id keeps it apart from other runs.
    static const engine::Path folder = std::filesystem::temp_directory_path() / ("start_" + std::to_string(getpid()));
    if (!std::filesystem::exists(folder)) {
        InChild([] { MakeReturningPlayer(folder); });
        // The first start only leaves behind what the later ones find.
        PlayedStatistics(folder);
        std::atexit([] { std::filesystem::remove_all(folder); });
    }
    for (auto _ : state) {
        const engine::JsonValue statistics = PlayedStatistics(folder);
        std::map<std::string, double> seconds;
        for (const engine::JsonValue& moment : statistics.value("moments", engine::JsonValue::array()))
            seconds.emplace(moment["what"], moment["second"]);
        const double title = seconds["SocialLoginScene is open"];
        state.counters["title_ms"] = title * 1000;
        // With the title at 1.2 s, Play at 3.0 s and home at 4.5 s this is 1.2 + 4.5 - 3.0 = 2.7
        // s. UseManualTime makes the library take this value, not its own clock.
        state.SetIterationTime(title + seconds["WorldBuilderScene is open"] - seconds["Play is pressed"]);
    }
}
BENCHMARK(StartUntilHomeIsOpen)
    ->Iterations(1)
    ->Repetitions(9)
    ->ReportAggregatesOnly()
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Velmora
