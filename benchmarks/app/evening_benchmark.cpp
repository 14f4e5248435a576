/*
 * Plays the whole game in a child process, leads it through a list of places and reports memory,
 * drawing rate, processor use or long frames as counters. PlayApart forks, and in the child Play
 * runs the main loop, which updates Evening until its list is empty and it quits. A Measured comes
 * back as raw bytes through a pipe, the frame statistics through a file in the temporary folder.
 * Lists are worked off from the back: the last entry is visited first, and the game ends at the
 * first.
 */
#include <algorithm>
#include <array>
#include <ctime>
#include <fstream>
#include <random>

#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include "app/installers/project_installer.h"
#include "app/startup/initialisation_controller.h"
#include "core/scenes/transition_service.h"
#include "engine/app/frame.h"
#include "engine/app/main_loop.h"
#include "engine/base/frame_time.h"
#include "engine/base/json_mapping.h"
#include "engine/scene/scene.h"
#include "hidden_object/levels/hidden_object_gameplay_data.h"
#include "match3/game/auto_play_controller.h"
#include "match3/levels/level_menu.h"
#include "story/dialogue/cut_scene_director.h"
#include "world/ui/home_tasks.h"

namespace Velmora {
namespace {

using Places = std::vector<std::string>;

// A level's number, a hidden-object picture, a dialogue, home, or the hub that opens over it.
const Places k_places{"home",
                      "1",
                      "8",
                      "14",
                      "20",
                      "ATTIC",
                      "HARBOUR_MARKET",
                      "BOAT_SHED",
                      "DialogueFiles/E01C01T03",
                      "DialogueFiles/E02C01T05"};
// The stay counts from the request to go there, so loading a place is part of the eight seconds;
// the watch runs from about second 5 (8 - 3) on.
constexpr double k_secondsAtEach = 8;
constexpr double k_secondsWatched = 3;  // before the next place

// What the frames did can be read here afterwards.
engine::Path StatisticsFile() { return std::filesystem::temp_directory_path() / "evening.json"; }

// The second number in statm is the resident size in pages: 25,600 pages of 4,096 bytes give 100.
// An unreadable file gives 0.
double MegabytesInUse() {
    std::ifstream file("/proc/self/statm");
    double size = 0, resident = 0;
    file >> size >> resident;
    return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

// Must stay trivially copyable, without strings or pointers, because PlayApart sends its bytes
// from one process to another.
struct Measured {
    double mostMegabytes = 0;  // that the game had in use when it was about to leave a place
    // Of the last place, while nobody touched it.
    double framesDrawnPerSecond = 0;
    double cores = 0;
};

// Goes from place to place and measures them.
class Evening : public engine::IUpdatable {
public:
    Evening(engine::Container& project, Places places) : m_project(project), m_places(std::move(places)) {}

    // Before the first departure it waits for WorldBuilderScene; after that m_hasBegun replaces
    // this test, since later places may be other scenes. A place is left after eight seconds and
    // only when a transition can start, so a stay may last longer, and the watch with it.
    void Update() override {
        m_secondsHere += engine::Time::UnscaledDelta();
        const bool isAtHome = m_hasBegun || engine::Scenes::Active().Name() == "WorldBuilderScene";
        if (m_secondsHere < k_secondsAtEach - k_secondsWatched) m_watch = {};
        else m_watch.Begin();
        if (!isAtHome || m_secondsHere < k_secondsAtEach || !Transitions().IsAvailableToStartTransition()) return;
        if (m_hasBegun) m_measured.mostMegabytes = std::max(m_measured.mostMegabytes, MegabytesInUse());
        // Comes before the test for an empty list: the last place is measured too, and its rates
        // replace those of the earlier ones.
        m_watch.End(m_measured);
        m_hasBegun = true;
        if (m_places.empty()) return engine::MainLoop::Quit();
        // GoTo gets a reference into the list, so the entry can be removed only after the call.
        GoTo(m_places.back());
        m_places.pop_back();
        m_secondsHere = 0;
    }
    const Measured& Result() const { return m_measured; }

private:
    // What happens from its beginning to its end.
    struct Watch {
        double begin = 0;
        std::clock_t clock = 0;
        long frames = 0;

        // Called in every frame of the watched time; a begin of 0 means not yet started, so only
        // the first call takes the readings.
        void Begin() {
            if (begin == 0) *this = {engine::Time::RealNow(), std::clock(), engine::MainLoop::FramesDrawn()};
        }
        // Divides what has grown since Begin by the real time that passed: 180 more frames in 3
        // seconds are 60 a second, and 1.5 processor seconds in the same time are 0.5 cores.
        void End(Measured& measured) const {
            const double seconds = engine::Time::RealNow() - begin;
            measured.framesDrawnPerSecond = static_cast<double>(engine::MainLoop::FramesDrawn() - frames) / seconds;
            measured.cores = static_cast<double>(std::clock() - clock) / CLOCKS_PER_SEC / seconds;
        }
    };

    TransitionService& Transitions() { return m_project.Get<TransitionService>(); }
    // Tells the kinds apart by spelling, so the order of the tests matters: the two names, a
    // leading digit ("14" plays level 14), a slash for a dialogue, and what is left, such as
    // "BOAT_SHED", is a hidden-object scene. The hub doesn't change the scene, so home has to be
    // visited just before it.
    void GoTo(const std::string& place) {
        if (place == "home") return Open("WorldBuilderScene");
        if (place == "hub") return engine::Scenes::Active().GetContainer().Get<HomeTasks>().PresentTaskList();
        if (std::isdigit(static_cast<unsigned char>(place[0]))) {
            m_project.Get<ILevelMenu>().Play({.level = std::stoi(place)});
        } else if (place.find('/') != std::string::npos) {
            // The dialogue is started once its scene is loaded; by then Update may have removed
            // the entry that place refers to, so the lambda holds a copy.
            Open("DialogueTestScene", nullptr, [place] {
                for (const engine::Object* root : engine::Scenes::Active().Roots()) {
                    if (auto* director = root->GetInChildren<DialogueSystem::CutSceneDirector>(true))
                        director->StartScene({place}, true, [](bool) {});
                }
            });
        } else {
            auto parameters = std::make_shared<GenericSceneParameters>();
            using Loader = HiddenObject::HiddenObjectGameplayDataLoader;
            parameters->SetParameterOfType<std::string>(Loader::k_sceneID, place);
            parameters->SetParameterOfType<std::string>(Loader::k_gameplayType, Loader::k_task);
            Open("HiddenObjectScene", std::move(parameters));
        }
    }
    void Open(const std::string& scene, std::shared_ptr<GenericSceneParameters> parameters = nullptr,
              std::function<void()> then = {}) {
        Transitions().StartTransition({.targetScene = "Scenes/" + scene,
                                       .type = TransitionType::Animated,
                                       .parameters = std::move(parameters),
                                       .onNextSceneLoaded = std::move(then)});
    }

    engine::Container& m_project;
    Places m_places;
    double m_secondsHere = 0;
    Measured m_measured;
    Watch m_watch;
    bool m_hasBegun = false;
};

// With the pace of a real evening, or as fast as the machine goes; or somebody only looks at the last place.
enum class Pace { Real, Fast, Still };

// Builds the game in a data folder named after the process id, so that runs don't share progress,
// and returns what Evening measured. The inner block ends the loop and the project before the
// folder beneath them is deleted.
Measured Play(const Places& places, Pace pace) {
    const engine::Path folder = std::filesystem::temp_directory_path() / ("evening_" + std::to_string(getpid()));
    Measured measured;
    {
        engine::RunOptions options{.isOffscreen = pace == Pace::Fast, .data = folder, .seed = 3};
        if (pace != Pace::Still) {
            // Small, but every frame is drawn: pictures take their memory then.
            options.stats = StatisticsFile();
            options.width = 640;
            options.height = 360;
        }
        engine::MainLoop loop(options, "Benchmark", "benchmark");
        engine::Container project("the project");
        engine::Scenes::SetProject(&project);
        InstallProject(project);
        project.Single<Evening>([places](engine::Container& own) { return std::make_unique<Evening>(own, places); })
            .AtStart();
        project.Start();
        project.Get<Core::Initialisation::InitialisationController>().StartWithScene("Scenes/WorldBuilderScene");
        project.Get<MatchThree::AutoPlayController::Settings>().enabled = pace != Pace::Still;
        engine::Scenes::Load("Scenes/LauncherScene");
        loop.Run(project);
        measured = project.Get<Evening>().Result();
        project.Dispose();
        engine::Frame::EndAll();
    }
    std::filesystem::remove_all(folder);
    return measured;
}

// In a process of its own: nothing that was played before counts.
Measured PlayApart(const Places& places, Pace pace = Pace::Fast) {
    // ends[0] is the reading end, ends[1] the writing end. A child that fails to tell its numbers
    // leads to a Measured of zeros, not to an error.
    int ends[2];
    if (pipe(ends) != 0) return {};
    const pid_t child = fork();
    if (child == 0) {
        // Without a graphics chip all cores would draw, and others may want theirs.
        setenv("LP_NUM_THREADS", "2", 0);
        if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) setenv("SDL_VIDEODRIVER", "offscreen", 0);
        const Measured measured = Play(places, pace);
        const bool isTold = write(ends[1], &measured, sizeof measured) == sizeof measured;
        // _exit skips the exit handlers and the output buffers that the child inherited from the
        // benchmark program.
        _exit(isTold ? 0 : 1);
    }
    // Without this the parent itself would hold the pipe open, and read would wait forever for a
    // child that ended without writing.
    close(ends[1]);
    Measured measured;
    if (read(ends[0], &measured, sizeof measured) != sizeof measured) measured = {};
    close(ends[0]);
    waitpid(child, nullptr, 0);
    return measured;
}

void MemoryOfOnePlace(benchmark::State& state) {
    const std::string& place = k_places[static_cast<std::size_t>(state.range(0))];
    for (auto _ : state) state.counters["MB"] = PlayApart({place}).mostMegabytes;
    state.SetLabel(place);
}
// k_places is defined above in the same file, so it is already filled when this registration asks
// for its size: ten places, arguments 0 to 9.
BENCHMARK(MemoryOfOnePlace)
    ->DenseRange(0, static_cast<int>(k_places.size()) - 1)
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

// Everything three times, in any order.
void MemoryOfAnEvening(benchmark::State& state) {
    Places places;
    for (int i = 0; i < 3; ++i) places.insert(places.end(), k_places.begin(), k_places.end());
    std::shuffle(places.begin(), places.end(), std::mt19937(7));
    for (auto _ : state) state.counters["MB"] = PlayApart(places).mostMegabytes;
}
BENCHMARK(MemoryOfAnEvening)->Iterations(1)->Unit(benchmark::kSecond);

// What the main thread works in a frame while the player goes from place to place. The longest frames and what they did
// stand in the statistics file.
void LongFrames(benchmark::State& state) {
    const Places places{"home", "DialogueFiles/E02C01T05", "ATTIC", "home", "DialogueFiles/E01C01T03", "8"};
    for (auto _ : state) {
        PlayApart(places, Pace::Real);
        const auto text = engine::Files::Read(StatisticsFile());
        if (!text) return state.SkipWithError("The game left no statistics");
        const engine::JsonValue statistics = engine::ParseJson(*text, StatisticsFile().string());
        int overOneFrame = 0;
        double most = 0;
        for (const engine::JsonValue& frame : statistics["longestFrames"]) {
            const double milliseconds =
                frame["workMilliseconds"].get<double>() + frame["drawMilliseconds"].get<double>();
            most = std::max(most, milliseconds);
            if (milliseconds > 16) ++overOneFrame;
        }
        state.counters["over16ms"] = overOneFrame;
        state.counters["most_ms"] = most;
    }
    state.SetLabel(StatisticsFile().string());
}
BENCHMARK(LongFrames)->Iterations(1)->Unit(benchmark::kSecond);

// What a screen costs that nobody touches.
void StillScreen(benchmark::State& state) {
    // The rates are those of the first entry, since it is visited last; {"hub", "home"} goes home
    // and then opens the hub. DenseRange below must match the number of lists.
    const std::array<Places, 5> ways{Places{"home"}, {"hub", "home"}, {"8"}, {"DialogueFiles/E02C01T05"}, {"ATTIC"}};
    const Places& way = ways[static_cast<std::size_t>(state.range(0))];
    for (auto _ : state) {
        const Measured measured = PlayApart(way, Pace::Still);
        state.counters["frames/s"] = measured.framesDrawnPerSecond;
        state.counters["cores"] = measured.cores;
    }
    state.SetLabel(way.front());
}
BENCHMARK(StillScreen)->DenseRange(0, 4)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace Velmora
