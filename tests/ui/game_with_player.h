/*
 * Binds the services of the game into the project container on top of the plain interface fixture,
 * then loads the items and hands them to their provider. Tests that need items or an inventory
 * derive from it and find everything ready when their body starts.
 */
#pragma once

#include "analytics/signals/declare_signals.h"
#include "content/content_bindings.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/utils/event_notifier.h"
#include "economy/economy_bindings.h"
#include "economy/player/player.h"
#include "progression/progression_bindings.h"
#include "ui/ui_bindings.h"
#include "ui/ui_fixture.h"

namespace Velmora {

// The interface with a player behind it, who has what every new player gets.
struct GameWithPlayer : UIFixture {
    GameWithPlayer() {
        project.Single<SerializationService>();
        project.Single<PlayerStateController>();
        project.Single<GameDataModelProvider>();
        project.Single<EventNotifier>();
        project.Single<engine::SignalBus>([](engine::Container&) { return std::make_unique<engine::SignalBus>(); });
        // Needs the bus from the container, so it has to follow the registration just above.
        DeclareAnalyticsSignals(project.Get<engine::SignalBus>());
        project.Single<RemoteSettingsService>(
            [](engine::Container&) { return std::make_unique<RemoteSettingsService>(); });
        project.Single<GlobalRemoteSettingsProvider>();
        Content::BindContent(project);
        BindProgression(project);
        BindEconomy(project);
        UI::BindUI(project);
        const auto items = std::make_shared<ItemManager>("");
        // Loading goes on over several frames, so frames are played until it is done. The manager
        // is handed on after that, and nobody gets a half-filled one from the provider.
        const engine::Task<> loading = items->ReloadData();
        while (!loading.IsDone()) Play(k_frame);
        project.Get<ItemManagerProvider>().SetItemManager(items);
    }
    PlayerInventory& Inventory() { return project.Get<PlayerProvider>().Player().Inventory(); }
};

}  // namespace Velmora
