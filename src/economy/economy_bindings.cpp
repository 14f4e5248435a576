/*
 * Registers the economy's services, adds its prerequisites and attaches the loading of progress
 * and goods to named startup steps. Loading the goods examines the stored inventory, builds an
 * item manager, publishes it and connects it to the player's inventory. If this is the first
 * manager and messages are available, the player is then told when his goods or progress are not
 * what he may expect. The loading functions are coroutines that find their services in the
 * container when they run.
 */
#include "economy/economy_bindings.h"

#include "core/persistence/files/storage_messages.h"
#include "core/persistence/player_state/device_identifier.h"
#include "core/persistence/player_state/player_state_record.h"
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

// The state is asked for only after the reading has finished, as it is the answer that LoadOrAsk
// gets for this file.
engine::Task<FileState> ReadSave(engine::Container& container) {
    const engine::Task<> reading = container.Get<PlayerProvider>().Player().ReadProgressSaveDataFromExternalSource();
    co_await reading;
    co_return container.Get<PlayerStateController>().State();
}

// What the player has may not be what he remembers.
const char* SurpriseInGoods(engine::Container& container, const std::string& playerId, bool wasLost) {
    ItemManager* manager = container.Get<ItemManagerProvider>().ItemManager();
    if (!manager) return nullptr;
    // A fallback is checked first, so it is reported as older goods even where one of the cases
    // below would fit as well.
    if (OfflineInventoryProvider::HasFallenBack(playerId)) return "I[GOODS_OLDER]";
    const bool isAsNew = manager->GetInventoryState()->IsAsNew();
    const PlayerDataObj* save = container.Get<PlayerStateController>().GetSaveData();
    // With no save, goods are worth a message only if there is something in them; an inventory
    // that is as new gives none.
    if (!save) return isAsNew ? nullptr : "I[GOODS_KEPT]";
    // The progress of another device comes without any goods; those are the backend's.
    return wasLost && isAsNew && save->m_deviceID == DeviceIdentifier() ? "I[GOODS_LOST]" : nullptr;
}

// Shows the save's message first and the goods' message second, each awaited before going on. The
// player's id is taken by value, so the coroutine owns it across the waits.
engine::Task<> ExplainSurprises(engine::Container& container, IStorageMessages& messages, std::string playerId,
                                bool wasLost) {
    // Settled before the first message is awaited, so that nothing that happens meanwhile can
    // change what the second one says.
    const char* inGoods = SurpriseInGoods(container, playerId, wasLost);
    if (PlayerStateRecord::HasFallenBack()) {
        // Only goods that have fallen back themselves share a message with the save. If the save
        // is older but the goods were lost, this is false and two messages follow.
        const bool areBothOlder = inGoods && OfflineInventoryProvider::HasFallenBack(playerId);
        const engine::Task<> telling =
            messages.Tell("T[SAVE_CHANGED]", areBothOlder ? "I[SAVE_AND_GOODS_OLDER]" : "I[SAVE_OLDER]");
        co_await telling;
        if (areBothOlder) co_return;
    }
    if (!inGoods) co_return;
    const engine::Task<> telling = messages.Tell("T[GOODS_CHANGED]", inGoods);
    co_await telling;
}

// A bound inventory source takes precedence and builds the manager itself. Otherwise a new manager
// is made for the player and its data is loaded before it is returned.
engine::Task<std::shared_ptr<ItemManager>> BuildItemManager(engine::Container& container, std::string playerId) {
    if (auto* source = container.Find<IInventorySource>()) {
        const auto building = source->BuildInventory(playerId);
        co_return co_await building;
    }
    const auto manager = std::make_shared<ItemManager>(playerId);
    const engine::Task<> loading = manager->ReloadData();
    co_await loading;
    co_return manager;
}

engine::Task<> BuildInventory(engine::Container& container, std::string playerId) {
    const auto building = BuildItemManager(container, playerId);
    const std::shared_ptr<ItemManager> manager = co_await building;
    // Published only after the building was awaited, so that the provider does not hand out a
    // manager that this function is still waiting for.
    container.Get<ItemManagerProvider>().SetItemManager(manager);
    // Later goods come from another device. They are seen, but tell of no change: nobody has won or spent them here.
    PlayerInventory& inventory = container.Get<PlayerProvider>().Player().Inventory();
    // Drops the handlers that the player's inventory has on this event so far, which leaves the
    // sync added next as its only one. In the opposite order the removal would take that one away
    // too.
    manager->InventoryLoaded.RemoveAll(&inventory);
    manager->InventoryLoaded.Add(&inventory, &PlayerInventory::SyncAllViewsWithInventory);
}

engine::Task<> LoadInventory(engine::Container& container) {
    const std::string playerId = container.Get<PlayerProvider>().Player().Identifier();
    auto* messages = container.Find<IStorageMessages>();
    // Has to be read before BuildInventory sets a manager. The first load finds none and may
    // explain surprises; a later load finds one and stays silent.
    const bool isAnotherPlayer = container.Get<ItemManagerProvider>().ItemManager() != nullptr;
    // Both this and the flag below are captured by reference. That holds because this coroutine's
    // frame stays alive while the examination is awaited.
    FileState state = FileState::Missing;
    bool wasGivenUp = false;
    const engine::Task<> examining = LoadOrAsk(
        messages, IStorageMessages::File::Goods,
        [&]() -> engine::Task<FileState> { co_return state = OfflineInventoryProvider::ExamineInventory(playerId); },
        [&] {
            OfflineInventoryProvider::GiveUpInventory(playerId);
            wasGivenUp = true;
        });
    co_await examining;
    const engine::Task<> building = BuildInventory(container, playerId);
    co_await building;
    if (!messages || isAnotherPlayer) co_return;
    // Goods that were given up during this load do not count as lost, even if the state ends as
    // Missing.
    const engine::Task<> explaining =
        ExplainSurprises(container, *messages, playerId, state == FileState::Missing && !wasGivenUp);
    co_await explaining;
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
    // The group is complete before its ownership passes to the provider.
    provider.AddProvider(std::move(group));
}

// The callbacks hold the container by reference, so it must still exist when the steps run. They
// fetch the services they use at that time and not while binding.
void SupplyStartupWork(engine::Container& container) {
    auto& work = container.Get<StartupWork>();
    work.At("LoadPlayerSave", [&container] {
        return LoadOrAsk(
            container.Find<IStorageMessages>(), IStorageMessages::File::Progress,
            [&container] { return ReadSave(container); },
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
    // Unlike the bindings above, this needs a service at once, so the prerequisite provider must
    // already be obtainable. The same goes for StartupWork in the next call.
    AddPrerequisites(container.Get<PrerequisiteProvider>());
    SupplyStartupWork(container);
}

}  // namespace Velmora
