/*
 * Binds the persistence, content, progression and economy services in one container, so that a
 * test can start the game, step it and drop it again. Start reads the save before the services
 * start, and from then on Frame runs workers, posted calls, tasks and updates in that order.
 */
#pragma once

#include "content/content_bindings.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/utils/event_notifier.h"
#include "economy/economy_bindings.h"
#include "economy/player/player.h"
#include "engine/base/frame_time.h"
#include "engine/base/main_thread.h"
#include "engine/base/worker_pool.h"
#include "progression/progression_bindings.h"

namespace Velmora {

// One start of the game, with the player's real services and files. Tests bind what else they need before Start.
struct StartedGame {
    StartedGame() {
        container.Single<SerializationService>();
        container.Single<PlayerStateController>();
        container.Single<GameDataModelProvider>();
        container.Single<EventNotifier>();
        container.Single<RemoteSettingsService>(
            [](engine::Container&) { return std::make_unique<RemoteSettingsService>(); });
        container.Single<GlobalRemoteSettingsProvider>();
        Content::BindContent(container);
        BindProgression(container);
        BindEconomy(container);
    }
    ~StartedGame() {
        container.Dispose();
        // The scheduler is static, so tasks left in it would run on into the next game.
        engine::TaskScheduler::DropAll();
    }
    void Start() {
        Wait(player().ReadProgressSaveDataFromExternalSource());
        container.Start();
    }
    void LoadInventory() {
        const auto items = std::make_shared<ItemManager>("");
        items->ReloadData().Forget();
        container.Get<ItemManagerProvider>().SetItemManager(items);
        Frame();
    }
    static void Wait(const engine::Task<>& task) {
        // A worker may post to the main thread and a posted call may start new work, so both run
        // in turns until the task is done. Frames aren't run here, so a task that waits for one
        // would never end.
        while (!task.IsDone()) {
            engine::WorkerPool::WaitUntilIdle();
            engine::MainThread::RunPosted();
        }
        task.Result();
    }
    void Frame(double seconds = 0.02) {
        engine::Time::Advance(seconds);
        engine::WorkerPool::WaitUntilIdle();
        engine::MainThread::RunPosted();
        engine::TaskScheduler::WakeForFrame();
        container.Update();
    }
    Player& player() { return container.Get<PlayerProvider>().Player(); }
    // An item that isn't found gives -1, which tells it from one the player has 0 of.
    int Have(const std::string& itemId) { return player().Inventory().TryGetItemQuantity(itemId).value_or(-1); }

    engine::Container container{"test"};
};

}  // namespace Velmora
