/*
 * Measures how long a pack with 50,000 resources takes to mount, to unmount and to search by path.
 * LargePack writes the description of the pack once into the temporary folder and returns its
 * path; the benchmarks mount it into a Content, which ties together the managers that the calls go
 * through. Building and destroying a Content is kept out of the timed parts.
 */
#include <benchmark/benchmark.h>

#include "content/content_abstraction_system.h"
#include "engine/base/files.h"

namespace Velmora::Content {
namespace {

constexpr int k_folders = 100, k_resourcesInFolder = 500;

// A pack of 50,000 files, written once.
const engine::Path& LargePack() {
    // Runs on the first call only. That call must lie outside the timed code, as it does in the
    // three benchmarks, since it builds and writes the whole tree. Only Info.json is written; the
    // pictures it names aren't created.
    static const engine::Path folder = [] {
        PackInfo info;
        info.Name = "V1_ALL_ANY_UNI_LARGE";
        info.VirtualMap = std::make_unique<VirtualFolderInfo>();
        auto& assets = info.VirtualMap->AddSubFolder("WORLD").AddSubFolder("ASSETS");
        for (int i = 0; i < k_folders; ++i) {
            auto& folder = assets.AddSubFolder(fmt::format("Plot{}", i));
            for (int k = 0; k < k_resourcesInFolder; ++k) {
                VirtualResourceInfo resource;
                resource.Name = fmt::format("Decoration{}.png", k);
                resource.FileSystemPath = fmt::format("WORLD/ASSETS/Plot{}/Decoration{}.png", i, k);
                resource.Pack = info.Name;
                resource.Type = VirtualResourceType::AssetBundleResource;
                resource.AssetBundle = {fmt::format("plot{}", i)};
                folder.AddResource(std::move(resource));
            }
        }
        const engine::Path path = std::filesystem::temp_directory_path() / "large_pack_benchmark";
        engine::Files::Write(path / "Info.json", engine::FormatJson(engine::ToJson(info)));
        return path;
    }();
    return folder;
}

// Members are constructed in the order they are declared: bundles takes packs and loaders, cas
// takes all three, so they must stay below them.
struct Content {
    ContentPackManager packs;
    AssetLoaders loaders;
    AssetBundleManager bundles{packs, loaders};
    ContentAbstractionSystem cas{packs, bundles, loaders};
};

void MountPackOf50000Resources(benchmark::State& state) {
    const engine::Path pack = LargePack();
    for (auto _ : state) {
        state.PauseTiming();
        // On the heap so that reset can destroy it while the clock is paused.
        auto content = std::make_unique<Content>();
        state.ResumeTiming();
        content->packs.AddPackWithPath(pack);
        state.PauseTiming();
        content.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(MountPackOf50000Resources)->Unit(benchmark::kMillisecond);

void UnmountPackOf50000Resources(benchmark::State& state) {
    Content content;
    for (auto _ : state) {
        state.PauseTiming();
        content.packs.AddPackWithPath(LargePack());
        state.ResumeTiming();
        content.packs.RemovePackWithPath(LargePack(), true);
    }
}
BENCHMARK(UnmountPackOf50000Resources)->Unit(benchmark::kMillisecond);

void LookUpAmong50000Resources(benchmark::State& state) {
    Content content;
    content.packs.AddPackWithPath(LargePack());
    std::vector<std::string> paths;
    // The factors share no divisor with the sizes they are taken modulo, so the paths jump between
    // folders: i = 3 gives Plot11 and Decoration303. The numbers stay in range, so every path
    // exists in the pack; after 500 steps the pairs repeat.
    for (int i = 0; i < 1024; ++i) {
        paths.push_back(
            fmt::format("WORLD/ASSETS/Plot{}/Decoration{}.png", i * 37 % k_folders, i * 101 % k_resourcesInFolder));
    }
    std::size_t next = 0;
    for (auto _ : state) benchmark::DoNotOptimize(content.cas.GetVirtualResourceInfo(paths[next++ % paths.size()]));
}
BENCHMARK(LookUpAmong50000Resources);

}  // namespace
}  // namespace Velmora::Content
