/*
 * Measures what saving and converting a full player's progress costs. The fixture fills four
 * models, hands them to the provider under one player name and loads the controller before timing
 * starts. Three benchmarks then give the models to the controller and request a save, with the
 * background work finished while the clock is paused or, in the synchronous one, measured along.
 * The fourth only converts serialised entries back into models.
 */
#include <benchmark/benchmark.h>

#include "core/persistence/json/json.h"
#include "core/persistence/player_state/player_state_controller.h"
#include "core/persistence/serialization/serialization_service.h"
#include "economy/inventory/offline_inventory_provider.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/storage/joint_write.h"
#include "hidden_object/hidden_object_progress_models.h"
#include "match3/levels/level_stats_models.h"
#include "world/model/world_progress_models.h"
#include "world/story/story_progress_models.h"

namespace Velmora {
namespace {

// The progress of somebody who has played everything: 5,000 entries.
class LongPlayer : public benchmark::Fixture, public IPlayer, public IPlayerProvider {
public:
    // The library calls this before each run of a benchmark, outside the timed loop. Each of the
    // 1,250 rounds adds one entry to each of the four models, which gives the 5,000; world notes
    // its entry in two maps under the same id.
    void SetUp(const benchmark::State&) override {
        engine::Log::SetPrintedLevel(engine::LogLevel::Warning);
        const auto folder = std::filesystem::temp_directory_path() / "save_benchmark";
        engine::Folders::Set("assets", folder, folder);
        auto tasks = std::make_shared<TaskProgressModel>();
        auto stats = std::make_shared<Match3LevelStatsDataModel>();
        auto hidden = std::make_shared<HiddenObjectLevelsProgressModel>();
        auto world = std::make_shared<WorldBuilderProgressModel>();
        for (int i = 0; i < 1250; ++i) {
            const std::string id = "entry_" + std::to_string(i);
            tasks->Tasks.Add(TaskStateModel(id));
            stats->Map["Classic"][id] = {i % 5, DateTime::UtcNow(), {{1, 2}}};
            HiddenObjectLevelProgressModel level;
            level.LevelID = id;
            level.UsedItems = {"cup", "lamp", "shell"};
            hidden->Models.Add(level);
            world->CurrentSelected[id] = {id, "group", "choice"};
            world->PurchasedChoices[id] = {"choice", "other"};
        }
        m_models = std::make_unique<GameDataModelProvider>(*this);
        for (std::shared_ptr<IDataModel> model :
             std::initializer_list<std::shared_ptr<IDataModel>>{tasks, stats, hidden, world}) {
            m_models->SetDataModel(m_identifier, model);
        }
        m_controller = std::make_unique<PlayerStateController>(m_serialization);
        // Load finishes in the background, so SetUp drives both sides until it reports done;
        // saving starts from a loaded controller.
        const auto load = m_controller->Load();
        while (!load.IsDone()) FinishWork();
    }
    void TearDown(const benchmark::State&) override {
        std::filesystem::remove_all(engine::Folders::Persistent());
        m_controller = nullptr;
    }
    // Waits for the workers first and then runs what was posted to the main thread, so that
    // results the workers posted are handled in the same call.
    static void FinishWork() {
        engine::WorkerPool::WaitUntilIdle();
        engine::MainThread::RunPosted();
    }
    const std::string& Identifier() const override { return m_identifier; }
    void RequestWriteProgressSaveDataToExternal(std::string_view, bool, bool, bool) override {}
    IPlayer& Player() override { return *this; }

    const std::string m_identifier = "Player1";
    SerializationService m_serialization;
    std::unique_ptr<GameDataModelProvider> m_models;
    std::unique_ptr<PlayerStateController> m_controller;
};

// What the main thread pays for a save; the text, the encryption and the disk are a worker's.
BENCHMARK_F(LongPlayer, SaveOnMainThread)(benchmark::State& state) {
    for (auto _ : state) {
        m_controller->SetSaveData(m_identifier, m_models->DataModels(), m_models->UnknownDataModels());
        m_controller->RequestSave("benchmark", true);
        // The worker's share is finished off the clock; otherwise it would run into the next
        // iteration and disturb its time.
        state.PauseTiming();
        FinishWork();
        state.ResumeTiming();
    }
}

// What a win costs the frame in which it happens: progress and goods that belong together.
BENCHMARK_F(LongPlayer, WinOnMainThread)(benchmark::State& state) {
    InventoryState goods;
    for (int i = 0; i < 60; ++i) goods.ItemList.emplace_back("item_" + std::to_string(i), i);
    for (auto _ : state) {
        {
            // Lives only in this block, so its end still falls into the timed part, before the
            // pause.
            const engine::JointWrite together;
            OfflineInventoryProvider::SaveInventoryUninitialised(goods, m_identifier);
            m_controller->SetSaveData(m_identifier, m_models->DataModels(), m_models->UnknownDataModels());
            m_controller->RequestSave("benchmark", true);
        }
        state.PauseTiming();
        FinishWork();
        state.ResumeTiming();
    }
}

// The whole way to the disk, as when the game is closed.
BENCHMARK_F(LongPlayer, SaveSynchronously)(benchmark::State& state) {
    for (auto _ : state) {
        m_controller->SetSaveData(m_identifier, m_models->DataModels(), m_models->UnknownDataModels());
        // The extra true asks for a synchronous save; nothing is left to FinishWork, and the disk
        // counts in the time.
        m_controller->RequestSave("benchmark", true, true);
    }
}

BENCHMARK_F(LongPlayer, ConvertLoadedModels)(benchmark::State& state) {
    // Done once before the loop, so that only the way back from the serialised form is timed.
    // DoNotOptimize keeps the compiler from dropping the unused result.
    const auto entries = m_serialization.ConvertToSerializableFormat(m_models->DataModels(), {});
    for (auto _ : state) benchmark::DoNotOptimize(m_serialization.ConvertFromSerializedFormat(entries));
}

}  // namespace
}  // namespace Velmora
