#include "economy/economy_bindings.h"

#include "core/persistence/files/storage_messages.h"
#include "core/utils/startup_work.h"
#include "economy/inventory/inventory_source.h"
#include "economy/inventory/item_manager.h"
#include "economy/inventory/item_manager_provider.h"
#include "economy/inventory/offline_inventory_provider.h"
#include "economy/player/advance_payments.h"
#include "economy/player/player.h"
#include "economy/player/player_behaviour_listener.h"
#include "economy/player/unlimited_inventory_items_processor.h"
#include "economy/prerequisites/offer_prerequisites.h"
#include "economy/prerequisites/player_prerequisites.h"
#include "economy/prerequisites/purchase_prerequisites.h"
#include "economy/prerequisites/unlockable_prerequisites.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "economy/rewards/daily_reward_system.h"
#include "economy/rewards/general_reward_handler.h"
#include "economy/unlockables/unlockable_service.h"

namespace Velmora {

using engine::FileState;

namespace {

engine::Task<FileState> ReadSave(engine::Container& container) {
    const engine::Task<> reading = container.Get<PlayerProvider>().Player().ReadProgressSaveDataFromExternalSource();
    co_await reading;
    co_return container.Get<PlayerStateController>().State();
}

engine::Task<FileState> ExamineInventory(std::string playerId) {
    co_return OfflineInventoryProvider::ExamineInventory(playerId);
}

engine::Task<> LoadInventory(engine::Container& container) {
    const std::string playerId = container.Get<PlayerProvider>().Player().Identifier();
    const engine::Task<> examining = LoadOrAsk(
        container.Find<IStorageMessages>(), [playerId] { return ExamineInventory(playerId); },
        [playerId] { OfflineInventoryProvider::GiveUpInventory(playerId); });
    co_await examining;
    if (auto* source = container.Find<IInventorySource>()) {
        const auto building = source->BuildInventory(playerId);
        container.Get<ItemManagerProvider>().SetItemManager(co_await building);
        co_return;
    }
    const auto manager = std::make_shared<ItemManager>(playerId);
    const engine::Task<> loading = manager->ReloadData();
    co_await loading;
    container.Get<ItemManagerProvider>().SetItemManager(manager);
}

void AddPrerequisites(PrerequisiteProvider& provider) {
    auto group = std::make_unique<PrerequisiteGroup>();
    group->AddCopyable<UnlockableIsAchievablePrerequisite>()
        .AddCopyable<UnlockableIsObtainedPrerequisite>()
        .AddCopyable<UnlockableIsNotObtainedPrerequisite>()
        .Add<TokenAndShopEventPurchasePrerequisite>()
        .Add<SpecialOfferIsPurchasedPrerequisite>()
        .Add<SeasonPassTierRewardCollectedPrerequisite>()
        .Add<PurchaserPrerequisite>()
        .Add<IndividualInstancePurchaseCountPrerequisite>()
        .Add<DaysSinceLastPurchasePrerequisite>()
        .Add<RealWorldCurrencyInDaysPrerequisite>()
        .Add<TotalIAPSpendPrerequisite>()
        .Add<AverageIAPSpendPrerequisite>()
        .Add<ItemTypeInInventoryCountPrerequisite>()
        .Add<TotalBoostInInventoryCountPrerequisite>()
        .Add<BoostUsedInDaysPrerequisite>()
        .Add<CoinsSpentInDaysPrerequisite>();
    provider.AddProvider(std::move(group));
}

void SupplyStartupWork(engine::Container& container) {
    auto& work = container.Get<StartupWork>();
    work.At("LoadPlayerSave", [&container] {
        return LoadOrAsk(
            container.Find<IStorageMessages>(), [&container] { return ReadSave(container); },
            [&container] { container.Get<PlayerStateController>().GiveUp(); });
    });
    // Also for a player who takes over later.
    for (const char* step : {"InitSystemsPostPlayerSaveLoadedPreSocial", "InitSystemsPostPlayerSaveLoaded"})
        work.CallAt(step, [&container] { container.Get<UnlockableDataManager>().Initialize(); });
    work.At("InventoryInit", [&container] { return LoadInventory(container); });
    work.CallAt("InventoryInit", [&container] { container.Get<AdvancePayments>().RefundAll(); });
}

}  // namespace

void BindEconomy(engine::Container& container) {
    container.Single<ServerSyncedTimeService>();
    // Before everybody who may ask for the frame's time.
    container.Single<ServerSyncedTimeServiceTracker>().AtStart().Order(-10);
    container.Single<ItemManagerProvider>();
    container.Single<UnlimitedInventoryPauseTracker>();
    container.Single<UnlimitedInventoryItemsProcessor>();
    container.Single<UnlockableLibraryLoader>();
    container.Single<UnlockableDataManager>();
    container.Single<UnlockableService>();
    container.Single<UnlockableAchievabilityService>();
    container.Single<GeneralRewardHandler>();
    container.Single<PlayerProvider>().As<IPlayerProvider>();
    container.Single<AdvancePayments>();
    container.Single<PlayerLivesController>().AtStart();
    container.Single<EnergyController>().AtStart();
    container.Single<PlayerBehaviourListener>().AtStart();
    container.Single<DailyRewardSystem>();
    AddPrerequisites(container.Get<PrerequisiteProvider>());
    SupplyStartupWork(container);
}

}  // namespace Velmora
