/*
 * Builds the services of the story without a home around them, so that tests can start, save and
 * start again within one process. StoryFiles lays a test's own texts over the shipped content. The
 * constructor of StoryGame binds the services, reads the save, starts the container and loads the
 * items; the accessors fetch from that container. Games share nothing but the files on disk and
 * the StoryFiles they are given, so a later game knows only what was written before it. Work on
 * other threads counts as done only after Settle.
 */
#pragma once

#include <map>
#include <memory>

#include "content/content_bindings.h"
#include "core/utils/event_notifier.h"
#include "economy/economy_bindings.h"
#include "economy/player/player.h"
#include "economy/rewards/general_reward_handler.h"
#include "engine/base/frame_time.h"
#include "engine/base/main_thread.h"
#include "engine/base/signal_bus.h"
#include "engine/base/worker_pool.h"
#include "progression/locking_gate_service.h"
#include "progression/progression_bindings.h"
#include "support/game_folders.h"
#include "world/model/world_content.h"
#include "world/scene/world_builder_scene_parameters.h"
#include "world/story/story_progression_data_store.h"
#include "world/story/story_progression_manager.h"
#include "world/story/task_manager.h"
#include "world/world_bindings.h"

namespace Velmora {

// The story's files as they ship, except for those that a test writes anew.
struct StoryFiles : IWorldContent {
    // Keyed by the path below assets/content/, as in "TASK/DATA/E01C01.json"; an entry here goes
    // before the shipped file.
    std::map<std::string, std::string> texts;
    // When false, LoadAllText finds nothing but the entries in texts.
    bool hasShipped = true;

    std::optional<std::string> LoadAllText(const std::string& path) override {
        const auto own = texts.find(path);
        if (own != texts.end()) return own->second;
        return hasShipped ? engine::Files::Read("assets/content/" + path) : std::nullopt;
    }
    std::optional<std::string> LoadAllBytes(const std::string& path) override { return LoadAllText(path); }
    bool Exists(const std::string& path) override {
        return texts.contains(path) || std::filesystem::exists("assets/content/" + path);
    }
};

// One start of the game with the services that the story stands on. A later one finds what this one saved.
struct StoryGame : IRemoteSettingsSource {
    // The files are bound by reference and must outlive the game. They replace the content that
    // BindWorld brought, so the swap has to follow it. The save is read before the container
    // starts, and the loop calls Settle because loading can need work posted to this thread. The
    // last Settle finishes loading the items.
    explicit StoryGame(StoryFiles& files) {
        container.Single<engine::SignalBus>([](engine::Container&) { return std::make_unique<engine::SignalBus>(); });
        container.Single<SerializationService>();
        container.Single<PlayerStateController>();
        container.Single<GameDataModelProvider>();
        container.Single<EventNotifier>();
        container.Single<RemoteSettingsService>(
            [this](engine::Container&) { return std::make_unique<RemoteSettingsService>(this); });
        container.Single<GlobalRemoteSettingsProvider>();
        container.Single<SceneRemoteSettingsDataProvider>().As<ISceneRemoteSettingsDataProvider>();
        Content::BindContent(container);
        BindProgression(container);
        BindEconomy(container);
        BindWorld(container);
        container.Unbind<IWorldContent>();
        container.Instance(files).As<IWorldContent>();
        container.Single<WorldBuilderSceneParamProvider>();
        container.Single<TaskManager>();
        container.Single<StoryProgressionManager>();
        const engine::Task<> loading = player().ReadProgressSaveDataFromExternalSource();
        while (!loading.IsDone()) Settle();
        loading.Result();
        container.Start();
        const auto items = std::make_shared<ItemManager>("");
        items->ReloadData().Forget();
        container.Get<ItemManagerProvider>().SetItemManager(items);
        Settle();
    }
    // The container is emptied by hand while this object is still whole, because
    // RemoteSettingsService was given a pointer to it. Dropping the remaining tasks keeps them
    // from running on into the next game.
    ~StoryGame() override {
        container.Dispose();
        engine::TaskScheduler::DropAll();
    }
    // Workers first, because what they finish may post work to this thread. It is a single round:
    // work that a posted call hands to the workers needs another Settle.
    static void Settle() {
        engine::WorkerPool::WaitUntilIdle();
        engine::MainThread::RunPosted();
    }
    // Returns after the workers are idle, so a game made next can read what was written.
    void Save() {
        container.Get<GameDataModelProvider>().RequestWriteProgressSaveDataToExternal("test", true, true);
        Settle();
    }

    // What the operators set from now on.
    void Set(const char* typeAndVersion, const char* json) {
        auto payload = engine::ParseJson(json, "test");
        payload["Priority"] = m_settings.size() + 1;
        m_settings.push_back({typeAndVersion, std::move(payload)});
        container.Get<RemoteSettingsService>().RefreshSettingsFromContentEngine();
    }

    Player& player() { return container.Get<PlayerProvider>().Player(); }
    TaskManager& tasks() { return container.Get<TaskManager>(); }
    StoryProgressionManager& story() { return container.Get<StoryProgressionManager>(); }
    template <class Model>
    Model& Saved() {
        return container.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<Model>();
    }
    // Gives -1 for an item that the inventory doesn't know, which tells it apart from a quantity
    // of 0.
    int Have(const std::string& item) { return player().Inventory().TryGetItemQuantity(item).value_or(-1); }
    // A negative amount takes away.
    void Give(const std::string& item, int amount) { player().Inventory().AddItemToInventory(item, amount, false); }
    // As the task's last action leaves it.
    void Complete(const std::string& taskID) { tasks().SetTaskState(taskID, TaskState::Complete); }

    engine::Container container{"test"};

private:
    std::optional<std::vector<RemoteSettingsBlock>> UpdateAndGetBlocks() override { return m_settings; }
    std::vector<RemoteSettingsBlock> m_settings;
};

class StoryTest : public GameFoldersTest {
protected:
    // Belongs to the fixture, so that several games in one test see the same texts and changes
    // made between them.
    StoryFiles files;
};

}  // namespace Velmora
