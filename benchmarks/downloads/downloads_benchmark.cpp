/*
 * Measures the download service against a local web server and against files already on disk. A
 * Device is a client with its own folder; PlayUntil drives its service and the frame system at 60
 * frames a second until a condition holds, and collects how long the main thread worked, its
 * longest frame and the growth in memory. The benchmarks load a manifest into the device, play
 * until it is installed or dropped, and report these numbers. Device folders and served files lie
 * under Folder, which is deleted before and after.
 */
#include <fstream>
#include <thread>

#include <benchmark/benchmark.h>
#include <unistd.h>
#include <zip.h>

#include "content/dlc/files/dlc_service.h"
#include "content/packs/hash_utils.h"
#include "engine/app/frame.h"
#include "engine/app/frame_diary.h"
#include "support/offline_client.h"
#include "support/web_server.h"

namespace Velmora {
namespace {

using State = DLCFile::FSMState;
using Clock = std::chrono::steady_clock;

// What this program has in memory, in MB.
double MemoryInUse() {
    std::ifstream file("/proc/self/statm");
    double all = 0, resident = 0;
    file >> all >> resident;
    return resident * static_cast<double>(::sysconf(_SC_PAGESIZE)) / 1e6;
}

// A device with empty folders, or with those that an earlier one left.
struct Device : OfflineClient {
    explicit Device(const engine::Path& home) : OfflineClient(home) {
        files.SetDownloadSlots(10);
        // Counts changes into Installed, which PlayUntilInstalled compares with its target, and
        // gives a file a priority as soon as it is ready to download.
        files.OnDLCFileStateChange.Add(this, [this](const DLCFile& file) {
            installed += file.State() == State::Installed;
            if (file.State() == State::ReadyToDownload) files.SetDLCFileDownloadPriority(file.Id(), 1);
        });
    }
    // Runs before files and project are destroyed, so frame work that may still refer to them ends
    // first.
    ~Device() { engine::Frame::EndAll(); }

    // Plays frames at the game's pace; says how long the main thread worked altogether.
    double PlayUntilInstalled(std::size_t count) {
        return PlayUntil([this, count] { return installed >= count; });
    }
    // Starts the longest frame and the memory baseline afresh, but frames goes on counting over
    // several calls.
    double PlayUntil(const std::function<bool()>& isDone) {
        double worked = 0;
        const double memory = MemoryInUse();
        longestFrame = mostMemory = 0;
        while (!isDone()) {
            const auto start = Clock::now();
            const double before = engine::FrameDiary::SecondsWorked();
            files.Update();
            engine::Frame::Step(1.0 / 60, project);
            const double frame = engine::FrameDiary::SecondsWorked() - before;
            longestFrame = std::max(longestFrame, frame);
            mostMemory = std::max(mostMemory, MemoryInUse() - memory);
            worked += frame;
            ++frames;
            // Measured from the frame's start: after 5 ms of work it sleeps about 11.7 ms, and
            // after more than 16.667 ms not at all.
            std::this_thread::sleep_until(start + std::chrono::microseconds(16'667));
        }
        return worked;
    }
    // Fits a device that has played once, since worked belongs to one call and frames to all of
    // them: 0.6 s over 300 frames are 2 ms.
    void Report(benchmark::State& state, double worked) const {
        state.counters["ms_a_frame"] = worked * 1000 / static_cast<double>(frames);
        state.counters["longest_ms"] = longestFrame * 1000;
        state.counters["more_mb"] = mostMemory;
    }

    engine::Container project{"the game"};
    DLCService files{root, offers, true};
    std::size_t installed = 0, frames = 0;
    double longestFrame = 0;
    double mostMemory = 0;  // more than before, in MB
};

const engine::Path& Folder() {
    static const engine::Path folder = std::filesystem::temp_directory_path() / "downloads_benchmark";
    return folder;
}

// Event files are taken without a checksum, as the game takes all.
DLCManifest Manifest(std::size_t count, const std::function<std::string(std::string)>& url) {
    DLCManifest manifest{ManifestType::EventContent, {}};
    for (std::size_t i = 0; i < count; ++i) {
        const std::string name = fmt::format("file{}.bin", i);
        manifest.files.push_back({name, url(name), "0", 500'000, DLCFileManifest::Type::Asset});
    }
    return manifest;
}

// 500 MB in 1,000 files over ten connections of 1 MB a second each, and the same by curl.
void ThousandFiles(benchmark::State& state) {
    constexpr std::size_t k_count = 1000;
    std::filesystem::remove_all(Folder());
    const engine::Path web = Folder() / "web";
    for (std::size_t i = 0; i < k_count; ++i) {
        std::filesystem::create_directories(web);
        std::ofstream(web / fmt::format("file{}.bin", i)) << std::string(500'000, 'x');
    }
    // The high request limit lets ten connections carry the 1,000 files without being closed in
    // between. At 1 MB a second each, 500 MB take about 50 seconds at best.
    const WebServer server(web, "limit_rate 1m; keepalive_requests 100000;");
    for (auto _ : state) {
        std::filesystem::remove_all(Folder() / "device");
        Device device(Folder() / "device");
        auto start = Clock::now();
        device.files.LoadDLCManifest(Manifest(k_count, [&server](const auto& name) { return server.Url(name); }))
            .Forget();
        const double worked = device.PlayUntilInstalled(k_count);
        const double own = std::chrono::duration<double>(Clock::now() - start).count();
        start = Clock::now();
        // The quotes keep the shell from reading the brackets, which curl itself expands to
        // file0.bin up to file999.bin. Ten parallel transfers match the device's ten slots.
        const std::string command =
            fmt::format("curl -s -Z --parallel-max 10 --create-dirs --output-dir {} --remote-name-all '{}'",
                        (Folder() / "curl").string(), server.Url(fmt::format("file[0-{}].bin", k_count - 1)));
        if (std::system(command.c_str()) != 0) state.SkipWithError("curl failed");
        state.counters["seconds"] = own;
        state.counters["by_curl"] = std::chrono::duration<double>(Clock::now() - start).count();
        device.Report(state, worked);
    }
    engine::Web::Stop();
    std::filesystem::remove_all(Folder());
}
BENCHMARK(ThousandFiles)->Iterations(1)->Unit(benchmark::kSecond);

// An archive of 500 MB is fetched, checked and unpacked.
void OneLargeArchive(benchmark::State& state) {
    std::filesystem::remove_all(Folder());
    const engine::Path web = Folder() / "web", content = Folder() / "content.bin", packed = web / "large.zip";
    std::filesystem::create_directories(web);
    std::ofstream(content).close();
    // Grows the empty file to its full size without writing 500 MB of data; it reads as zeros.
    std::filesystem::resize_file(content, 500'000'000);
    zip_t* archive = zip_open(packed.c_str(), ZIP_CREATE, nullptr);
    zip_file_add(archive, "content.bin", zip_source_file(archive, content.c_str(), 0, -1), 0);
    // Stored without compression, because zeros would shrink to almost nothing and the download
    // would be no large one.
    zip_set_file_compression(archive, 0, ZIP_CM_STORE, 0);
    // libzip reads the source and writes the archive only here, so content.bin must exist until
    // now and the checksum can be taken only afterwards.
    zip_close(archive);
    const std::string sum = Content::HashUtils::GetMD5HashStringForFileAtPath(packed);
    const WebServer server(web);
    for (auto _ : state) {
        std::filesystem::remove_all(Folder() / "device");
        Device device(Folder() / "device");
        device.files
            .LoadDLCManifest({ManifestType::GameContent,
                              {{"large.zip", server.Url("large.zip"), sum, 500'000'000, DLCFileManifest::Type::Zip}}})
            .Forget();
        const double worked = device.PlayUntilInstalled(1);
        device.Report(state, worked);
    }
    engine::Web::Stop();
    std::filesystem::remove_all(Folder());
}
BENCHMARK(OneLargeArchive)->Iterations(1)->Unit(benchmark::kSecond);

// A device that has 5,000 files already.
DLCManifest Install5000Files() {
    std::filesystem::remove_all(Folder());
    // The addresses point to a local port for which no server is started; the files are placed
    // straight into the device's folder instead, one byte each.
    DLCManifest manifest = Manifest(5000, [](const auto& name) { return "http://127.0.0.1:1/" + name; });
    std::filesystem::create_directories(Folder() / "device/Events");
    for (const auto& file : manifest.files) std::ofstream(Folder() / "device/Events" / file.asset_id) << "x";
    return manifest;
}

// What a start costs the main thread.
void UnchangedManifestOf5000Files(benchmark::State& state) {
    const DLCManifest manifest = Install5000Files();
    for (auto _ : state) {
        Device device(Folder() / "device");
        const double before = engine::FrameDiary::SecondsWorked();
        device.files.LoadDLCManifest(manifest).Forget();
        const double worked =
            engine::FrameDiary::SecondsWorked() - before + device.PlayUntilInstalled(manifest.files.size());
        state.counters["main_thread_ms"] = worked * 1000;
        state.counters["longest_ms"] = device.longestFrame * 1000;
        // PlayUntil sleeps between frames, so the clock would mostly show waiting; the work of the
        // main thread is reported as the time.
        state.SetIterationTime(worked);
    }
    std::filesystem::remove_all(Folder());
}
BENCHMARK(UnchangedManifestOf5000Files)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

// What it costs while somebody plays that none of them is needed any more.
void DroppedManifestOf5000Files(benchmark::State& state) {
    const DLCManifest manifest = Install5000Files();
    for (auto _ : state) {
        Device device(Folder() / "device");
        device.files.LoadDLCManifest(manifest).Forget();
        // First the files are taken as installed; only then does the empty manifest drop them. The
        // result of this call is left out, and the next PlayUntil resets longestFrame, so both
        // counters show the dropping alone.
        device.PlayUntilInstalled(manifest.files.size());
        device.files.LoadDLCManifest({ManifestType::EventContent, {}}).Forget();
        const double worked = device.PlayUntil([&device] { return device.files.GetDLCFiles().empty(); });
        state.counters["main_thread_ms"] = worked * 1000;
        state.counters["longest_ms"] = device.longestFrame * 1000;
        state.SetIterationTime(worked);
    }
    std::filesystem::remove_all(Folder());
}
BENCHMARK(DroppedManifestOf5000Files)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Velmora
