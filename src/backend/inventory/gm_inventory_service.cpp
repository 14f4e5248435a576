/*
 * Exchanges a player's goods with the backend by numbered versions and records on the device which
 * version was agreed last. A send finds the addresses, asks for the backend's version, repeats
 * pending changes on its copy if the numbers differ, and patches the next number. Before a patch
 * leaves, its content is put in the outbox, so that a lost answer can be settled later by
 * comparing goods. When an exchange is settled, goods, version and outbox are stored together,
 * since each explains the others. The player, the connection or the service itself may change
 * during a wait, so the sending path checks them again afterwards.
 */
#include "backend/inventory/gm_inventory_service.h"

#include <algorithm>
#include <limits>

#include "backend/client/game_manager_service.h"
#include "backend/inventory/gm_inventory_provider.h"
#include "backend/models/session_models.h"
#include "backend/services/progress/gm_player_state_service.h"
#include "backend/transport/backend_log.h"
#include "backend/transport/gm_exceptions.h"
#include "core/utils/date_time.h"
#include "engine/base/frame_time.h"
#include "engine/base/storage/joint_write.h"

namespace Velmora {

namespace {

constexpr int k_mostConflicts = 3;          // in a row, before the next change tries again
constexpr double k_catalogTimeout = 10800;  // seconds; until then the rules hold as they were told

// How each item changes.
using Changes = engine::OrderedMap<std::string, std::int64_t>;

// With sign -1 the transaction is taken back out of the sum. Giving 5 and taking 3 of one item
// adds up to +2. The amounts are widened first, so that many int amounts can be summed without
// overflow.
void Add(Changes& changes, const InventoryTransaction& transaction, int sign = 1) {
    for (const auto& [itemId, amount] : transaction.giveTable) changes[itemId] += sign * std::int64_t{amount};
    for (const auto& [itemId, amount] : transaction.takeTable) changes[itemId] -= sign * std::int64_t{amount};
}

// Each item ends up on one side: +4 is given, -7 is taken as 7, and a change of 0 drops out.
InventoryTransaction ToTransaction(const Changes& changes) {
    InventoryTransaction transaction;
    for (const auto& [itemId, change] : changes) {
        // The sums have 64 bits but the tables hold int, so a larger amount is cut to the greatest
        // int instead of wrapping around.
        const auto amount = static_cast<int>(std::min<std::int64_t>(std::abs(change), std::numeric_limits<int>::max()));
        if (change > 0) transaction.giveTable[itemId] = amount;
        if (change < 0) transaction.takeTable[itemId] = amount;
    }
    return transaction;
}

// Replaces the whole list with at most one netted transaction. If everything cancels out the list
// stays empty, which the senders read as nothing pending.
void SetPending(InventoryState& state, const Changes& changes) {
    InventoryTransaction transaction = ToTransaction(changes);
    state.Transactions.clear();
    if (!transaction.giveTable.empty() || !transaction.takeTable.empty())
        state.Transactions.push_back(std::move(transaction));
}

// The result has no transactions: what comes from the backend has nothing pending.
InventoryState StateOf(const InventoryModel& model) {
    InventoryState state;
    for (const InventoryModel::Item& item : model.items) {
        ItemInstance instance(item.itemId, item.quantity);
        if (item.accumulationTimerStart)
            instance.modulesMeta.push_back({ModuleMetaDataType::Accumulation, *item.accumulationTimerStart});
        state.ItemList.push_back(std::move(instance));
    }
    return state;
}

// Compares quantities; a different accumulation timer alone doesn't count as a difference.
bool Differ(const InventoryState& a, const InventoryState& b) {
    if (a.ItemList.size() != b.ItemList.size()) return true;
    return std::ranges::any_of(a.ItemList, [&b](const ItemInstance& item) {
        const auto other = std::ranges::find(b.ItemList, item.DefinitionID, &ItemInstance::DefinitionID);
        return other != b.ItemList.end() && other->quantity != item.quantity;
    });
}

RemoteInventory Unwrap(const InventoryModel& model) { return {model.version, StateOf(model)}; }

ItemDefinitionPointer ToDefinition(const InventoryDefinitionModel::Definition& definition) {
    return std::make_shared<ItemDefinition>(definition.itemId, definition.initial,
                                            GMInventoryService::GetModulesForDefinition(definition));
}

GMAPIException Failure(const BaseResponse& response) {
    const std::string& message = response.ErrorMessage;
    return GMAPIException(message.empty() ? "the backend doesn't tell the inventory" : message, nullptr, "", "",
                          response.StatusCode);
}

// Gives a reference rather than a copy, so callers keep the response in a local for as long as
// they use the address.
const std::string& ExpectLink(const ResponseLinks& response, const char* rel) {
    const std::string* address = FindLink(response.links, rel);
    if (response.WasError || !address) throw Failure(response);
    return *address;
}

// Of somebody else. Nothing of it may stay in the response cache, which is the player's own.
struct OthersInventory : BaseResponse {
    // The same content type as the player's own inventory: the answer has the same form, and just
    // the type it is read into differs.
    static constexpr std::string_view k_contentType = InventoryModel::k_contentType;
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    int version = 0;
    std::vector<InventoryModel::Item> items;
    DESCRIBE(OthersInventory, (BaseResponse), version, items)
};

}  // namespace

GMInventoryService::GMInventoryService(GameManagerService* gameManagerService, TimeService* timeService,
                                       RouteDispatcher* routeDispatcher, DataStore* dataStore)
    : SessionService(gameManagerService, timeService, routeDispatcher, dataStore) {
    // Both stores have to be registered before anything reads the version or the outbox through
    // m_stores.
    m_stores.RegisterDeviceStorage<InventoryData>();
    m_stores.RegisterDeviceStorage<InventoryOutbox>();
}

GMInventoryService::~GMInventoryService() = default;

engine::Task<std::shared_ptr<ItemManager>> GMInventoryService::BuildInventory(std::string playerId) {
    // A later call keeps the manager, ignores the player id it is given, and just loads the data
    // again.
    if (!m_itemManager) {
        auto provider = std::make_unique<GMInventoryProvider>(std::move(playerId), *this);
        // Noted before the move below hands the provider to the manager, which owns it from then
        // on.
        m_provider = provider.get();
        m_itemManager = std::make_shared<Velmora::ItemManager>(std::move(provider));
    }
    // This copy keeps the manager alive while the load is awaited.
    const auto manager = m_itemManager;
    const auto loading = manager->ReloadData();
    co_await loading;
    co_return manager;
}

// --- single requests

bool GMInventoryService::CanSend() const {
    return performMerge && IsOnline() && m_gameManagerService->PlayerStateService->IsInStep();
}

bool GMInventoryService::HasBeenCompared() const {
    // Without a backend there is nothing to compare with, so the answer is yes. Otherwise it needs
    // a stored version, or an answer that the backend has nothing newer, since ForgetBackend last
    // cleared the flag.
    return !Routes::HasBackend() || (m_isCompared && m_gameManagerService->PlayerStateService->IsInStep());
}

bool GMInventoryService::ShouldRefreshCatalog() const {
    // Another player's addresses are stale at once, whatever their age. For the same player, a
    // catalog from second 1000 is asked for again after second 11800.
    return m_routesBelongTo != PlayerId() || engine::Time::RealNow() > m_lastCatalogRefresh + k_catalogTimeout;
}

engine::Task<> GMInventoryService::FindGoods() {
    if (m_routesBelongTo == PlayerId()) co_return;
    const auto refreshing = RefreshCatalog();
    co_await refreshing;
    // RefreshCatalog returns quietly when offline, so the owner is checked once more and the
    // failure becomes an exception. An old catalog doesn't matter here, as long as the addresses
    // are this player's.
    if (m_routesBelongTo != PlayerId()) throw Failure(BaseResponse());
}

engine::Task<> GMInventoryService::RefreshCatalog() {
    if (!IsOnline() || !ShouldRefreshCatalog()) co_return;
    // Taken before the wait: if the player changes meanwhile, the addresses are still marked with
    // the one they were asked for.
    const std::string playerId = PlayerId();
    const auto fetching = PerformManagedRoute(RouteKeys::GetInventoryDefinitions);
    const ResponseLinks response = co_await fetching;
    // Both links are looked up before a route is touched. If one is missing, the exception leaves
    // the former routes and their owner as they were.
    const std::string& items = ExpectLink(response, "items");
    const std::string& version = ExpectLink(response, "version");
    const std::vector<std::string> accepted{std::string(InventoryModel::k_contentType)};
    Routes& routes = m_routeDispatcher->RouteList;
    routes.AddFromUrl(RouteKeys::GetInventoryVersion, MethodType::GET, version, AuthType::SessionAuth,
                      {std::string(InventoryVersionModel::k_contentType)});
    routes.AddFromUrl(RouteKeys::GetInventory, MethodType::GET, items, AuthType::SessionAuth, accepted);
    routes.AddFromUrl(RouteKeys::PatchInventory, MethodType::PATCH, items, AuthType::SessionAuth, accepted);
    // Set after the three routes are in place, because FindGoods takes this mark as proof that
    // they can be used. It holds even if the answer brings no readable definitions.
    m_routesBelongTo = playerId;
    m_lastCatalogRefresh = engine::Time::RealNow();

    const auto definitions = response.Model<InventoryDefinitionModel>();
    if (!definitions || !m_provider) co_return;
    // Who names none leaves the rules to the game.
    if (definitions->items.empty()) co_return m_provider->DeleteCatalog();
    CatalogState catalog;
    for (const auto& definition : definitions->items) {
        // One entry without an id is logged and left out; the others are still saved.
        if (definition.itemId.empty()) BackendLog().Error("The backend's catalog: expected an item-id, found none");
        else catalog.DefinitionList.push_back(ToDefinition(definition));
    }
    m_provider->SaveCatalog(catalog);
}

std::vector<ModulePointer> GMInventoryService::GetModulesForDefinition(
    const InventoryDefinitionModel::Definition& definition) {
    // A rule that the backend leaves out gets no module, rather than one with a default value.
    std::vector<ModulePointer> modules;
    if (definition.minValue) modules.push_back(std::make_shared<MinValueModule>(*definition.minValue));
    if (definition.maxValue) modules.push_back(std::make_shared<MaxValueModule>(*definition.maxValue));
    if (!definition.componentView.is_null())
        modules.push_back(std::make_shared<ComponentViewModule>(definition.componentView));
    if (definition.accumulation) modules.push_back(std::make_shared<AccumulationModule>(definition.accumulation->rate));
    return modules;
}

engine::Task<std::optional<std::int64_t>> GMInventoryService::GetRemoteInventoryVersion() {
    // The route has to be known already, so callers go through FindGoods first.
    const auto fetching = PerformManagedRoute(RouteKeys::GetInventoryVersion);
    const ResponseLinks response = co_await fetching;
    const auto model = response.Model<InventoryVersionModel>();
    // An answer that can't be read is no version rather than an exception; callers then carry on
    // with the version they hold.
    co_return model ? std::optional<std::int64_t>(model->version) : std::nullopt;
}

engine::Task<bool> GMInventoryService::IsLocalVersionOutdated() {
    // A device that never fetched has no number worth comparing, so it counts as outdated without
    // a request.
    if (!HasBeenFetched()) co_return true;
    const auto asking = GetRemoteInventoryVersion();
    const std::optional<std::int64_t> version = co_await asking;
    // Holding 7, an answer of 9 means outdated, while 7 or less doesn't. No answer means not
    // outdated either, but then the next line doesn't count the goods as compared.
    const bool isOutdated = version && Data().InventoryVersion < *version;
    m_isCompared |= version && !isOutdated;
    co_return isOutdated;
}

engine::Task<RemoteInventory> GMInventoryService::GetRemoteInventory() {
    const auto finding = FindGoods();
    co_await finding;
    const auto fetching = PerformManagedRoute(RouteKeys::GetInventory);
    const ResponseLinks response = co_await fetching;
    const auto model = response.Model<InventoryModel>();
    if (!model) throw Failure(response);
    co_return Unwrap(*model);
}

engine::Task<RemoteInventory> GMInventoryService::GetRemoteInventory(OtherPlayer other) {
    // Follows the links from player to inventory to items, with one request signed on the other
    // player's behalf. The addresses are passed to each call and not entered in the route list,
    // where they would replace those of this player.
    RouteRequest request;
    request.signedBy = std::move(other.signedBy);
    const auto askingPlayer =
        Call<ResponseLinks>(RouteTo(RouteKeys::GetPlayer, MethodType::GET, AuthData::UrlOf(other.PlayerID),
                                    {std::string(PlayerModel::k_contentType)}),
                            request);
    const ResponseLinks player = co_await askingPlayer;
    const auto askingInventory = Call<ResponseLinks>(
        RouteTo(RouteKeys::GetInventoryDefinitions, MethodType::GET, ExpectLink(player, "inventory"),
                {std::string(InventoryDefinitionModel::k_contentType)}),
        request);
    const ResponseLinks inventory = co_await askingInventory;
    const auto fetching = Call<OthersInventory>(
        RouteTo(RouteKeys::GetInventory, MethodType::GET, ExpectLink(inventory, "items")), request);
    const OthersInventory answer = co_await fetching;
    if (answer.WasError) throw Failure(answer);
    co_return Unwrap({answer.version, answer.items});
}

InventoryModel GMInventoryService::GetInventoryModelForState(const InventoryState& state) const {
    InventoryModel model;
    // One above the version last agreed: holding 4, the model says 5. Patch puts the number of its
    // own attempt in its place.
    model.version = static_cast<int>(m_stores.Get<InventoryData>().InventoryVersion) + 1;
    for (const ItemInstance& item : state.ItemList) {
        // An item that the catalog doesn't define is left out, and since Pack builds on this
        // model, it isn't sent either.
        if (!item.Definition()) continue;
        const AccumulationMetaData* meta = item.AccumulationMeta();
        model.items.push_back(
            {item.DefinitionID, item.quantity, meta ? std::optional(meta->TimerStartTimestamp) : std::nullopt});
    }
    return model;
}

// --- what this device knows of the backend

void GMInventoryService::StoreVersion(std::int64_t version) {
    // Also marks the goods as fetched and compared, so HasBeenFetched and HasBeenCompared change
    // along with the number.
    InventoryData& data = Data();
    data.InventoryVersion = version;
    data.LastSyncTime = DateTime::UtcNow();
    data.HasBeenFetched = true;
    m_isCompared = true;
    m_stores.Commit<InventoryData>();
}

void GMInventoryService::SetSent(std::optional<SentInventory> sent) {
    // With nothing noted and nothing to note, the commit is spared.
    if (!sent && !Sent()) return;
    Sent() = std::move(sent);
    m_stores.Commit<InventoryOutbox>();
}

void GMInventoryService::ForgetBackend() {
    // The goods and their pending changes stay; what goes is the knowledge of which backend
    // version they continue, and any open attempt. With the fetched mark gone, the next exchange
    // loads the backend's copy whatever its number.
    Data().InventoryVersion = 0;
    Data().HasBeenFetched = false;
    m_isCompared = m_hasLetGo = false;
    m_stores.Commit<InventoryData>();
    SetSent(std::nullopt);
}

// Also closes the open attempt, so callers that still need it work from a copy of their own, as
// Patch and Rebase do.
void GMInventoryService::Keep(InventoryState& state, std::int64_t version) {
    // Goods without the version that they continue would undo another device's changes, or repeat this one's.
    const engine::JointWrite together;
    m_provider->SaveLocalInventory(state);
    StoreVersion(version);
    SetSent(std::nullopt);
}

// Takes the state by value, so that it lives in the coroutine while the caller may already be
// gone.
engine::Task<> GMInventoryService::Adopt(InventoryState state, std::int64_t version) {
    // The backend has nothing yet for somebody who is new there.
    const auto fixing = m_provider->ValidateAndFixState(state);
    co_await fixing;
    // Stored before the next line, which moves the state away.
    Keep(state, version);
    m_itemManager->SetInventoryState(std::move(state));
}

void GMInventoryService::SendPending() {
    // The next start wouldn't know it any more.
    const std::string& takenOver = m_gameManagerService->PlayerStateService->TakenOverSave();
    // Concerns an attempt left over from an earlier run. If another device's save was taken over
    // since, equal goods at the backend may be that device's, and Rebase must not take them for an
    // answer.
    if (Sent() && !m_hasPacked && RaisesDoubt(takenOver)) {
        Sent()->IsDoubtful = true;
        Sent()->OthersSave = takenOver;
        m_stores.Commit<InventoryOutbox>();
    }
    if (!m_itemManager || !m_itemManager->IsReady()) return;
    InventoryState& state = *m_itemManager->GetInventoryState();
    // Who was never met there may have more than what has changed.
    if (!state.Transactions.empty() || !HasBeenFetched()) m_provider->SaveInventory(state);
}

engine::Task<bool> GMInventoryService::FinishPending() {
    const auto manager = m_itemManager;
    // Without a loaded manager there is nothing to wait for, which counts as finished.
    if (!manager || !manager->IsReady()) co_return true;
    SendPending();
    const auto sending = manager->WaitForPendingTransactionsCompleteAsync();
    co_await sending;
    // Read again after the wait, as a failed send leaves its changes in the list. After the wait
    // just the local manager is used, no member of this service.
    co_return manager->GetInventoryState()->Transactions.empty();
}

bool GMInventoryService::HasTaken(const SentInventory& sent, const RemoteInventory& remote) const {
    // The number alone isn't enough, since another device may have written the same one. Having
    // sent version 8 with 120 coins, a remote version 8 with 120 coins matches, and one with 110
    // leaves a difference of 10 and doesn't. An item listed on one side with quantity 0 makes no
    // difference.
    if (sent.Version != remote.version) return false;
    Changes difference;
    for (const auto& [itemId, quantity] : sent.Items) difference[itemId] = quantity;
    for (const ItemInstance& item : remote.state.ItemList) difference[item.DefinitionID] -= item.quantity;
    return std::ranges::all_of(difference, [](const auto& entry) { return entry.second == 0; });
}

// --- sending

engine::Task<> GMInventoryService::UpdateInventory() {
    const engine::LifeWatch life(this);
    // What was asked for one player must not become the goods of the next.
    const std::string player = PlayerId();
    // Asked again after each wait below. Whether the service is alive comes first, because the
    // other conditions read its members.
    const auto canSend = [&] {
        return life.IsAlive() && PlayerId() == player && CanSend() && m_itemManager && m_itemManager->IsReady();
    };
    // Refusals by conflict are counted; a confirmed round that has more to send goes on without
    // using up an attempt.
    for (int conflicts = 0; conflicts < k_mostConflicts && canSend();) {
        const auto finding = FindGoods();
        co_await finding;
        if (!canSend()) co_return;
        const auto asking = GetRemoteInventoryVersion();
        const std::optional<std::int64_t> told = co_await asking;
        if (!canSend()) co_return;
        // The version that the patch will follow. Holding 7 and told 7, or told nothing, it sends
        // 8; told 9, it first rebases on the fetched goods and then follows their version.
        std::int64_t version = Data().InventoryVersion;
        // After a refusal only the goods themselves tell which version they are.
        if (conflicts > 0 || !HasBeenFetched() || told.value_or(version) != version) {
            const auto fetching = GetRemoteInventory();
            RemoteInventory remote = co_await fetching;
            if (!canSend()) co_return;
            // Read before the goods are moved into Rebase.
            version = remote.version;
            const auto rebasing = Rebase(std::move(remote));
            co_await rebasing;
            if (!canSend()) co_return;
        }
        // Asked before Patch, which fills the outbox itself and clears it on success.
        const bool isSentAgain = IsInDoubt();
        const auto sending = Patch(version);
        const SendResult result = co_await sending;
        if (result == SendResult::Failed) co_return;
        if (result == SendResult::Conflict) {
            ++conflicts;
            continue;
        }
        // What has changed since the first attempt follows.
        const bool isMoreDue = isSentAgain && !m_itemManager->GetInventoryState()->Transactions.empty();
        // If more is due, IsUnseen isn't called, so its single yes is kept for the round after the
        // next confirmation.
        if (!isMoreDue && !IsUnseen()) co_return;
    }
}

bool GMInventoryService::IsUnseen() {
    const std::string& takenOver = m_gameManagerService->PlayerStateService->TakenOverSave();
    // The exchange remembers the save, so the same one answers yes once: with nothing remembered
    // and save A taken over, the first call gives true and the second false. Without older changes
    // brought along, nothing is remembered.
    return m_bringsAlong && std::exchange(m_seenAfter, takenOver) != takenOver;
}

// The version is the new one, not the one it follows. Items gets the full quantities, by which
// HasTaken recognises the attempt; Changes gets the netted pending part, which Confirm later
// subtracts. Pending +10 and -4 on a total of 56 gives quantity 56 and a change of +6.
SentInventory GMInventoryService::Pack(std::int64_t version) const {
    const InventoryState& state = *m_itemManager->GetInventoryState();
    Changes changes;
    for (const InventoryTransaction& transaction : state.Transactions) Add(changes, transaction);
    SentInventory sent{version, {}, ToTransaction(changes)};
    for (const InventoryModel::Item& item : GetInventoryModelForState(state).items)
        sent.Items[item.itemId] = item.quantity;
    return sent;
}

engine::Task<GMInventoryService::SendResult> GMInventoryService::Patch(std::int64_t version) {
    const engine::LifeWatch life(this);
    // The first attempt may still arrive. So the next one says the same, and whichever is taken, it is known what.
    const std::optional<SentInventory> unanswered = Sent();
    // An open attempt goes out with its own number and quantities, and the version passed in is
    // then not used.
    const SentInventory sent = unanswered ? *unanswered : Pack(version + 1);
    m_hasPacked |= !unanswered;
    InventoryModel model = GetInventoryModelForState(*m_itemManager->GetInventoryState());
    model.version = static_cast<int>(sent.Version);
    // Brings the present goods back to what the attempt says. If 100 coins were sent and 20 were
    // won since, the model says 100 and the 20 stay pending; an item that the attempt didn't have
    // is dropped from this request.
    std::erase_if(model.items, [&sent](InventoryModel::Item& item) {
        const int* quantity = sent.Items.Find(item.itemId);
        if (quantity) item.quantity = *quantity;
        return !quantity;
    });
    // Noted, and awaited on disk, before the request leaves. If the game ended in between without
    // this note, the next start would pack the same changes anew, though the backend might already
    // have them.
    SetSent(sent);
    const auto storing = engine::PlayerFiles::WhenStored();
    const bool isStored = co_await storing;
    // Meanwhile the game may have gone on as another player.
    if (!life.IsAlive() || !Sent()) co_return SendResult::Failed;
    if (!isStored) {
        // Nothing has left the device, so the outbox goes back to what it was: the earlier open
        // attempt, or none.
        SetSent(unanswered);
        co_return SendResult::Failed;
    }

    // Sent once only: when a repetition is refused, nobody can tell whether the first attempt was carried out.
    RouteRequest request = WithModel(InventoryModel::k_contentType, model);
    request.expectedErrors = {0, 408, 429};
    request.expectsServerErrors = true;
    const auto sending = PerformManagedRoute(RouteKeys::PatchInventory, std::move(request));
    const ResponseLinks response = co_await sending;
    if (!life.IsAlive() || !Sent()) co_return SendResult::Failed;
    if (response.WasError) {
        // A 4xx is taken as a refusal, except 408, after which the request may still have been
        // carried out. After a 408 or a 503 the outbox stays as it is, and the next send repeats
        // the attempt. After a 409 or 429 it goes back to what was open before. A 400 clears it if
        // this was the first attempt.
        const bool isRefused = response.StatusCode >= 400 && response.StatusCode < 500 && response.StatusCode != 408;
        // What is refused as it stands must not be said again.
        const bool isForThisMoment = response.StatusCode == 409 || response.StatusCode == 429;
        // It may still be the first attempt that has arrived.
        if (isRefused && unanswered && !isForThisMoment) ForgetSpending(sent);
        else if (isRefused) SetSent(isForThisMoment ? unanswered : std::nullopt);
        // Just 409 is reported as a conflict, which makes UpdateInventory fetch the goods and try
        // again; other errors end the send.
        co_return response.StatusCode == 409 ? SendResult::Conflict : SendResult::Failed;
    }
    const auto answer = response.Model<InventoryModel>();
    // For an attempt with version 8, an answer with 8 or more confirms it. An answer with 7, or
    // one that can't be read, leads to the look at the goods below.
    if (answer && answer->version >= sent.Version) {
        Confirm(sent, answer->version);
        co_return SendResult::Confirmed;
    }
    // Anybody in between can say yes; the goods themselves tell whether it is true.
    const auto looking = GetRemoteInventory();
    const RemoteInventory remote = co_await looking;
    // Without a match the attempt stays in the outbox, still in doubt, for a later send.
    if (!life.IsAlive() || !Sent() || !HasTaken(sent, remote)) co_return SendResult::Failed;
    Confirm(sent, remote.version);
    co_return SendResult::Confirmed;
}

void GMInventoryService::Confirm(const SentInventory& sent, std::int64_t version) {
    InventoryState& state = *m_itemManager->GetInventoryState();
    // Takes out what was sent and leaves what came since: pending +10 and +5 with +10 sent leaves
    // +5.
    Changes left;
    for (const InventoryTransaction& transaction : state.Transactions) Add(left, transaction);
    Add(left, sent.Changes, -1);
    // Before Keep, which stores the state together with its pending changes.
    SetPending(state, left);
    Keep(state, version);
}

void GMInventoryService::ForgetSpending(const SentInventory& sent) {
    InventoryState& state = *m_itemManager->GetInventoryState();
    Changes left;
    for (const InventoryTransaction& transaction : state.Transactions) Add(left, transaction);
    // Adds the spending back, so that it cancels out in the pending list while gains remain to be
    // repeated. If the attempt took 30 coins and gave 5 gems, the coins go from -30 to 0 and the
    // gems stay at +5.
    for (const auto& [itemId, amount] : sent.Changes.takeTable) left[itemId] += amount;
    SetPending(state, left);
    // Were the goods stored and the outbox not, the next start would add the same spending back
    // again and turn it into a gain.
    const engine::JointWrite together;
    m_provider->SaveLocalInventory(state);
    SetSent(std::nullopt);
}

void GMInventoryService::LetGo() {
    const engine::JointWrite together;
    m_provider->ForgetPendingChanges();
    ForgetBackend();
    // Has to follow ForgetBackend, which clears this flag.
    m_hasLetGo = true;
}

engine::Task<> GMInventoryService::KeepLargerAmounts(RemoteInventory remote) {
    // Works on a copy; the goods in the running game change when Adopt hands over the result.
    InventoryState state = *m_itemManager->GetInventoryState();
    for (ItemInstance& theirs : remote.state.ItemList) {
        ItemInstance* mine = state.Find(theirs.DefinitionID);
        // With 40 here and 70 there the result is 70; with 90 here it stays 90. Items that just
        // the backend has are added.
        if (!mine) state.ItemList.push_back(std::move(theirs));
        else if (theirs.quantity > mine->quantity) mine->SetQuantity(theirs.quantity);
    }
    // Until the backend has them, the version that it has lost tells that it must not be believed.
    return Adopt(std::move(state), Data().InventoryVersion);
}

engine::Task<> GMInventoryService::Rebase(RemoteInventory remote) {
    // The open attempt is settled first, because that decides which changes are still pending when
    // they are repeated on the backend's goods below.
    if (const std::optional<SentInventory> sent = Sent()) {
        const engine::LifeWatch life(this);
        // With version 8 sent, a remote 10 has gone past it, and nobody can say whether 8 was this
        // device's. A remote 7, or an 8 with other goods, shows that the attempt wasn't taken, so
        // its changes are repeated in full.
        bool isDoubtful = remote.version > sent->Version;
        if (HasTaken(*sent, remote)) {
            // Another device that has won the same has the same goods.
            std::string othersSave = sent->OthersSave;
            isDoubtful = sent->IsDoubtful;
            if (!isDoubtful) {
                const auto asking = m_gameManagerService->PlayerStateService->FindSaveOfAnotherDevice();
                othersSave = co_await asking;
                // The wait may have seen a switch to another player, which empties the outbox; the
                // fetched goods then no longer concern this one.
                if (!life.IsAlive() || !Sent()) co_return;
                isDoubtful = RaisesDoubt(othersSave);
            }
            // The backend has just what was sent, so there is nothing to merge and later changes
            // stay pending.
            if (!isDoubtful) co_return Confirm(*sent, remote.version);
            // Stored along with what is repeated now.
            m_stores.Get<InventoryOutbox>().HeededSave = othersSave;
        }
        // In doubt, gains are repeated and spending isn't; otherwise just the outbox is cleared
        // and the pending list stays whole.
        if (isDoubtful) ForgetSpending(*sent);
        else SetSent(std::nullopt);
    }
    if (remote.state.ItemList.empty()) {
        // The player is new there, or the backend has lost what it knew.
        Keep(*m_itemManager->GetInventoryState(), remote.version);
        co_return;
    }
    // Holding version 7 and finding 4, the backend has lost something, so its copy can't replace
    // the goods here.
    if (remote.version < Data().InventoryVersion) {
        const auto keeping = KeepLargerAmounts(std::move(remote));
        co_return co_await keeping;
    }
    const auto merging = m_provider->MergeState(std::move(remote.state), false);
    OfflineInventoryProvider::MergedState merged = co_await merging;
    const auto adopting = Adopt(std::move(merged.State), remote.version);
    co_await adopting;
}

// --- loading

engine::Task<> GMInventoryService::TakeOverNewerInventory() {
    const engine::LifeWatch life(this);
    // The flag keeps this to one time, so that changes made after letting go aren't thrown away by
    // a later load.
    if (m_gameManagerService->PlayerStateService->HasGivenUpProgress() && !m_hasLetGo) LetGo();
    // Asked after letting go, so that changes of the given-up progress don't count as brought
    // along.
    m_bringsAlong = m_provider->HasPendingChanges();
    if (!CanSend()) co_return;
    const auto finding = FindGoods();
    co_await finding;
    if (!life.IsAlive()) co_return;
    const auto comparing = IsLocalVersionOutdated();
    const bool isOutdated = co_await comparing;
    if (!life.IsAlive() || !isOutdated) co_return;
    // What was won here, and the backend hasn't heard of yet, is repeated on the newer goods by the next exchange.
    if (m_provider->HasPendingChanges()) co_return;
    const auto fetching = GetRemoteInventory();
    RemoteInventory remote = co_await fetching;
    if (!life.IsAlive() || !CanSend()) co_return;
    // For a player who is new there the next change brings along what he has.
    if (remote.state.ItemList.empty()) co_return;
    const auto merging = m_provider->MergeState(std::move(remote.state), true);
    OfflineInventoryProvider::MergedState merged = co_await merging;
    const auto fixing = m_provider->ValidateAndFixState(merged.State);
    co_await fixing;
    // Just stored, unlike in Adopt: the manager's load comes after this and reads the result.
    Keep(merged.State, remote.version);
}

// --- conflicts

engine::Task<GMInventoryService::MergeConflictData> GMInventoryService::MergeConflictDetected() {
    MergeConflictData data;
    if (!m_itemManager || !m_itemManager->IsReady()) co_return data;
    // Changes under way are finished first, so that both copies are taken after them.
    const auto waiting = m_itemManager->WaitForPendingTransactionsCompleteAsync();
    co_await waiting;
    const auto fetching = GetRemoteInventory();
    // Kept for UseInventory, which measures the player's decision against this copy and continues
    // its version.
    m_compared = co_await fetching;
    data.local = *m_itemManager->GetInventoryState();
    data.remote = m_compared.state;
    // An empty copy at the backend is no conflict, as there is nothing to choose from.
    data.conflictDetected = !data.remote.ItemList.empty() && Differ(data.local, data.remote);
    co_return data;
}

engine::Task<> GMInventoryService::UseInventory(InventoryState state, std::function<void()> storeMore) {
    // Kept as a change of the copy that the player was shown, his decision stands even if the connection is lost now.
    Changes decision;
    // The decision is the chosen amount less the backend's: choosing 80 where it has 100 leaves
    // -20 pending, and an item that wasn't chosen is taken away in full.
    for (const ItemInstance& item : state.ItemList) decision[item.DefinitionID] += item.quantity;
    for (const ItemInstance& item : m_compared.state.ItemList) decision[item.DefinitionID] -= item.quantity;
    SetPending(state, decision);
    // Otherwise the next load might take the decision for changes of given-up progress and drop
    // it.
    m_hasLetGo = true;
    const auto fixing = m_provider->ValidateAndFixState(state);
    co_await fixing;
    {
        // The braces end the joint write before the manager is told and sending begins.
        const engine::JointWrite together;
        Keep(state, m_compared.version);
        if (storeMore) storeMore();
    }
    m_itemManager->SetInventoryState(std::move(state));
    SendPending();
}

// --- another player

engine::Task<> GMInventoryService::SwitchPlayer() {
    ForgetBackend();
    if (!m_itemManager || !m_itemManager->IsReady()) co_return;
    // The fallback stands after the handler, because co_await isn't allowed inside one; success
    // leaves through the co_return.
    try {
        const auto fetching = GetRemoteInventory();
        SwitchPlayerWithRemoteState(co_await fetching);
        co_return;
    } catch (const std::exception& error) { BackendLog().Warn("Could not load the other player's inventory", &error); }
    // His goods come before the next change is sent; until then he has what everybody begins with.
    const auto beginning = Adopt({}, 0);
    co_await beginning;
    // Adopt has just marked version 0 as fetched and compared. Without undoing that, the device
    // would seem to know the player's goods already.
    ForgetBackend();
    InventoryState& state = *m_itemManager->GetInventoryState();
    // Pending changes would be repeated on the goods this player has at the backend, once they are
    // fetched.
    state.Transactions.clear();
    m_provider->SaveLocalInventory(state);
}

void GMInventoryService::SwitchPlayerWithRemoteState(RemoteInventory remote) {
    // First, so that neither the former player's version nor his open attempt is applied to these
    // goods.
    ForgetBackend();
    if (!m_itemManager) return;
    Adopt(std::move(remote.state), remote.version).Forget();
    SendPending();
}

void GMInventoryService::Reset() {
    ForgetBackend();
    // Started without waiting for it; the backend is forgotten even when there is no manager yet.
    if (m_itemManager) m_itemManager->ResetInventoryToDefault().Forget();
}

// --- pending changes of one item

int GMInventoryService::GetPendingItemTransaction(const ItemInstance& item, const InventoryState& state) {
    // Nets all pending transactions: +5 and -2 of the item give 3, and an item without an entry
    // gives 0.
    Changes changes;
    for (const InventoryTransaction& transaction : state.Transactions) Add(changes, transaction);
    const std::int64_t* change = changes.Find(item.DefinitionID);
    return change ? static_cast<int>(*change) : 0;
}

int GMInventoryService::AdjustTransactionForLimits(const ItemInstance& item, int value) {
    // Without a definition there are no known limits, and the change passes as it is.
    if (!item.Definition()) return value;
    const std::optional<int> least = item.Definition()->MinValue(), most = item.Definition()->MaxValue();
    if (least) value = std::max(value, *least - item.Quantity());
    // The upper limit is applied last and wins if the two contradict each other. With 8 held and
    // at most 10, +5 becomes +2; with 3 held and at least 0, -5 becomes -3. Holding 12 with at
    // most 10 turns 0 into -2, so the sign can change.
    if (most) value = std::min(value, *most - item.Quantity());
    return value;
}

}  // namespace Velmora
