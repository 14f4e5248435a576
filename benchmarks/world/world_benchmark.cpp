/*
 * Measures how long a large world takes to read, to visit again and to check. LargeWorld generates
 * the JSON once and keeps it in memory, so the disk plays no part. The loader and the library
 * provider read it through IWorldContent, just as they would read other content. What a benchmark
 * prepares before its loop decides what it measures: a new loader reads the world each time, a
 * used one shows the price of a later visit.
 */
#include <benchmark/benchmark.h>

#include "engine/base/json_mapping.h"
#include "world/model/world_builder_library_provider.h"
#include "world/model/world_content.h"
#include "world/model/world_data_check.h"
#include "world/model/world_model_loader.h"

namespace Velmora {
namespace {

// A world of 5,000 entities in fifty plots, each entity with three looks to choose from.
class LargeWorld : public IWorldContent {
public:
    static constexpr int k_entities = 5000, k_plots = 50;

    // Builds every text in one pass, so that the ids agree across the libraries. A place's id also
    // names its node, node group and choice set; a look's id, such as PLACE_7_2, names its choice,
    // option, node option and resource.
    LargeWorld() {
        std::string entities, firstDay, resources, nodeOptions, options, choiceSets, groups;
        // Puts the comma before each entry but the first, so the joined list has none at its end,
        // which JSON wouldn't allow.
        const auto add = [](std::string& list, const std::string& entry) {
            (list += list.empty() ? "" : ",\n") += entry;
        };
        add(resources, R"({"dataID": "Location", "resourceID": "Location"})");
        for (int plot = 0, entity = 0; plot < k_plots; ++plot) {
            std::string children;
            // Starts at 1 because the plot itself counts as one of its hundred entities: 50 plots
            // and 50 * 99 = 4,950 places make 5,000. Only the places have looks, 14,850 in all.
            for (int i = 1; i < k_entities / k_plots; ++i) {
                // The number runs on across the plots, which keeps ids unique: plot 2 starts at
                // PLACE_198, and its third place is PLACE_200 at x = 120, y = 60.
                const std::string id = fmt::format("PLACE_{}", entity++);
                add(children,
                    fmt::format(
                        R"({{"id": "{}", "position": {{"x": {}, "y": {}}}, "viewInfo": {{"sortingLayer": "World", "orderInLayer": {}}}}})",
                        id, i * 40, plot * 30, i));
                // Each place begins with look 0, so the suffix must be one that the loop below
                // creates.
                add(firstDay, fmt::format(R"("{0}": "{0}_0")", id));
                add(groups, fmt::format(R"({{"nodeGroupID": "{0}", "nodes": ["{0}"], "choiceSetID": "{0}"}})", id));
                std::string choices;
                for (int look = 0; look < 3; ++look) {
                    const std::string choice = fmt::format("{}_{}", id, look);
                    add(resources, fmt::format(R"({{"dataID": "{0}", "resourceID": "{0}"}})", choice));
                    add(nodeOptions,
                        fmt::format(R"({{"nodeOptionID": "{0}", "worldBuilderResourceDataID": "{0}"}})", choice));
                    add(options, fmt::format(R"({{"optionID": "{0}", "worldBuilderNodeIDList": ["{0}"]}})", choice));
                    add(choices,
                        fmt::format(R"({{"choiceID": "{}", "cost": [{{"currencyID": "Coin", "quantity": 9}}]}})",
                                    choice));
                }
                add(choiceSets, fmt::format(R"({{"choiceSetID": "{}", "choices": [{}]}})", id, choices));
            }
            add(entities, fmt::format(R"({{"id": "PLOT_{}", "children": [{}]}})", plot, children));
        }
        // The texts lie under the very paths that the readers ask for. Libraries that this world
        // doesn't use are given as empty objects, so they are found too.
        m_texts = {
            {"WORLD/World.json", R"({"EntityModels": [)" + entities + "]}"},
            {"WORLD/World_DATA.json", R"({"StartLocationData": {)" + firstDay + "}}"},
            {WorldBuilderLibraryProvider::k_resourceDataLibraryJSONVirtualFile,
             R"({"resourceData": [)" + resources + "]}"},
            {WorldBuilderLibraryProvider::k_nodeOptionLibraryVirtualFile, R"({"optionData": [)" + nodeOptions + "]}"},
            {WorldBuilderLibraryProvider::k_optionLibraryVirtualFile, R"({"Options": [)" + options + "]}"},
            {WorldBuilderLibraryProvider::k_choiceSetLibraryVirtualFileName, R"({"entries": [)" + choiceSets + "]}"},
            {WorldBuilderLibraryProvider::k_nodeGroupLibraryVirtualFileName, R"({"entries": [)" + groups + "]}"},
            {WorldBuilderLibraryProvider::k_choiceCollectionLibraryVirtualFileName, "{}"},
            {WorldBuilderLibraryProvider::k_choicePrerequisuteLibraryVirtualFileName, "{}"},
            {WorldBuilderLibraryProvider::k_choiceSelectionInformationLibraryVirtualFileName, "{}"}};
    }
    std::optional<std::string> LoadAllText(const std::string& path) override {
        const auto found = m_texts.find(path);
        // An unknown path gives nothing rather than an empty text. A known one is copied with each
        // call, and that copy is part of the time wherever reading is measured.
        return found == m_texts.end() ? std::nullopt : std::optional(found->second);
    }
    std::optional<std::string> LoadAllBytes(const std::string& path) override { return LoadAllText(path); }
    // Says yes to every path, even one that LoadAllText has no text for, so the generated
    // resources need no files behind them.
    bool Exists(const std::string&) override { return true; }

private:
    std::map<std::string, std::string> m_texts;
};

// While the game starts, on a worker.
void ReadWorldOf5000Entities(benchmark::State& state) {
    LargeWorld content;
    // A new loader in each round, so that no round can profit from what the one before had read.
    for (auto _ : state) benchmark::DoNotOptimize(WorldModelLoader(content).TryGetWorldModel());
}
BENCHMARK(ReadWorldOf5000Entities)->Unit(benchmark::kMillisecond);

// What each visit waits for.
void VisitWorldOf5000Entities(benchmark::State& state) {
    LargeWorld content;
    WorldModelLoader loader(content);
    // The first call is made off the clock; the loop times only the later ones on the same loader.
    loader.TryGetWorldModel();
    for (auto _ : state) benchmark::DoNotOptimize(loader.TryGetWorldModel());
}
BENCHMARK(VisitWorldOf5000Entities)->Unit(benchmark::kMillisecond);

void ReadChoicesOf5000Entities(benchmark::State& state) {
    LargeWorld content;
    // The provider is built and destroyed in every round, and both are timed. DoNotOptimize keeps
    // the compiler from dropping a result that nobody uses.
    for (auto _ : state) benchmark::DoNotOptimize(WorldBuilderLibraryProvider(content));
}
BENCHMARK(ReadChoicesOf5000Entities)->Unit(benchmark::kMillisecond);

void CheckWorldOf5000Entities(benchmark::State& state) {
    LargeWorld content;
    WorldModelLoader loader(content);
    // Loaded before the loop, because the pristine world and the first day are dereferenced there
    // without a test.
    loader.TryGetWorldModel();
    const WorldBuilderLibraryProvider libraries(content);
    for (auto _ : state) {
        // A new check each round starts with no problems of its own, so those found can't add up
        // over the rounds.
        WorldDataCheck check(libraries, *loader.PristineWorld(), content);
        check.CheckWorld(*loader.FirstDay());
        check.CheckChoices();
        // The generated world is meant to be consistent, so any problem marks the run as failed
        // and shows the first message.
        if (!check.Problems().empty()) state.SkipWithError(check.Problems().front().c_str());
    }
}
BENCHMARK(CheckWorldOf5000Entities)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Velmora
