/*
 * Exercises the item manager and its offline provider against real files below m_root. A test
 * typically loads a manager, changes items through it and loads another over the same files to see
 * what was kept, sometimes after damaging, moving or deleting them in between. Tests that damage
 * saved files first run the writes still due, so that a late one cannot cover the damage. The
 * merge tests call the provider directly: they save a local state and hand over a second one as if
 * it came from elsewhere. Game time starts on a fixed day and moves on when a test advances it.
 */
#include "economy/inventory/offline_inventory_provider.h"

#include <gmock/gmock.h>

#include "economy/inventory/item_information.h"
#include "economy/inventory/item_manager.h"
#include "engine/base/frame_time.h"
#include "engine/base/main_thread.h"
#include "support/game_folders.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr const char* k_player = "p1";

class Inventory : public GameFoldersTest {
protected:
    void SetUp() override {
        GameFoldersTest::SetUp();
        engine::Time::Reset();
        engine::Time::FollowGameTimeFrom(std::chrono::sys_days(std::chrono::year(2030) / 5 / 1));
    }
    void TearDown() override {
        // Tasks started with Forget may still be waiting here, so they are dropped before the base
        // class tears down.
        engine::TaskScheduler::DropAll();
        GameFoldersTest::TearDown();
    }
    void UseCatalog(const std::string& definitions) {
        // The same path is written each time, so a later call in a test replaces the rules of the
        // one before.
        engine::Files::Write(m_root / "own/Inventory/catalog.data.json", "{\"DefinitionList\": [" + definitions + "]}");
        engine::Resources::AddRoot(m_root / "own");
    }
    // Each call is like a new start of the game: a new manager that knows only what the files
    // hold. Readiness is checked directly after ReloadData, without a frame in between, so loading
    // has to finish within that call.
    std::unique_ptr<ItemManager> Load() {
        auto manager = std::make_unique<ItemManager>(k_player);
        manager->ReloadData().Forget();
        EXPECT_TRUE(manager->IsReady());
        return manager;
    }
    // The instance is dereferenced unchecked, so the id must be one that the manager has an
    // instance for.
    static int Quantity(ItemManager& manager, const char* id) {
        return manager.FetchInstanceMatchingDefinition(id)->Quantity();
    }
    static void Frame(double seconds) {
        // Time moves first, so that posted work and the tasks woken afterwards already see the new
        // moment.
        engine::Time::Advance(seconds);
        engine::MainThread::RunPosted();
        engine::TaskScheduler::WakeForFrame();
    }
};

TEST_F(Inventory, NewPlayerBeginsWithTheShippedCatalogAndFindsEverythingAgain) {
    EXPECT_EQ(Quantity(*Load(), "Coin"), 500);
    auto manager = Load();
    EXPECT_EQ(Quantity(*manager, "Heart"), 5);
    EXPECT_EQ(Quantity(*manager, "BoostM3PreGameColourBombUnlimited"), 0);
    EXPECT_THAT(manager->TryRemoveItem("Coin", 200), IsEmpty());
    EXPECT_EQ(Quantity(*Load(), "Coin"), 300);
}

TEST_F(Inventory, TransactionsHappenAsAWholeOrNotAtAll) {
    // The rule type may be a name or a number; type 2 acts as a maximum here, as the error about
    // Heart below shows.
    UseCatalog(R"({"ID": "Coin", "InitialAllocation": 10, "Modules": [{"Type": "Min", "Value": 0}]},
                  {"ID": "Heart", "InitialAllocation": 4, "Modules": [{"Type": 2, "Value": 5}]},
                  {"ID": "Free", "InitialAllocation": 3})");
    auto manager = Load();
    std::vector<std::string> changes;
    manager->InventoryChanged.Add(this, [&](const ItemInstance& item, int previous) {
        changes.push_back(fmt::format("{} {}->{}", item.DefinitionID, previous, item.Quantity()));
    });

    // Taking 4 of 10 coins would be possible alone, but Heart would reach 7 of 5 and Sand has no
    // definition. Both errors are reported, and the coins stay too.
    EXPECT_THAT(manager->NewTransaction().Take("Coin", 4).Give("Heart", 3).Give("Sand", 1).TryPerform(),
                ElementsAre("Error changing Heart amount: Player has 4 of this item and adding 3 would exceed maximum "
                            "allowed value of 5",
                            "Item Sand is undefined"));
    EXPECT_THAT(manager->TryRemoveItem("Coin", 11), ElementsAre(HasSubstr("taking 11 would make it fall behind")));
    EXPECT_THAT(changes, IsEmpty());

    auto builder = manager->NewTransaction();
    // Changes to one item are added up before they are checked and announced: 4 - 10 is -6, so
    // listeners hear a single "Coin 10->4". A builder can be performed once.
    builder.Give("Coin", 4).Take("Coin", 10).Give("Heart", 1);
    EXPECT_THAT(builder.TryPerform(), IsEmpty());
    EXPECT_THAT(builder.TryPerform(), ElementsAre("Transaction has already been executed or was created improperly"));
    // Without a lowest value, what is there is taken; nothing falls below zero.
    EXPECT_THAT(manager->TryRemoveItem("Free", 5), IsEmpty());
    // Free is at 0 already, so this succeeds without changing or announcing anything.
    EXPECT_THAT(manager->TryAddItem("Free", -1), IsEmpty());
    // 4 + 2,000,000,000 still fits an int. The second addition would not, and stops at 2147483647
    // instead of wrapping round to a negative amount.
    EXPECT_THAT(manager->TryAddItem("Coin", 2'000'000'000), IsEmpty());
    EXPECT_THAT(manager->TryAddItem("Coin", 2'000'000'000), IsEmpty());
    EXPECT_THAT(changes, ElementsAre("Coin 10->4", "Heart 4->5", "Free 3->0", "Coin 4->2000000004",
                                     "Coin 2000000004->2147483647"));
}

// What is done here is followed by a look at the disk.
void Store(const std::unique_ptr<ItemManager>& manager, const char* item, int change) {
    EXPECT_THAT(change < 0 ? manager->TryRemoveItem(item, -change) : manager->TryAddItem(item, change), IsEmpty());
    // The write is forced now, so that the caller finds the change in the file and can safely
    // alter that file next.
    EXPECT_TRUE(engine::PlayerFiles::WriteDue());
}

TEST_F(Inventory, DamagedFilesAreSetAsideAndTheLastGoodOnesServe) {
    Store(Load(), "Coin", -100);
    const auto file = Persistent("p1/inventory.data");
    // Some of these texts are broken JSON, others are valid JSON without a usable item list. All
    // have to count as damage, even an empty list, or the player would seem to own nothing.
    for (const std::string damage :
         {"", "{\"ItemList\": [{\"quantity\": ", "null and void", "{\"ItemList\": [{\"quantity\": \"many\"}]}", "null",
          "{}", "[]", "{\"ItemList\": []}", "{\"ItemList\": [null]}"}) {
        SCOPED_TRACE(damage);
        // Another save in each round makes sure that the copy of before also holds 400 coins.
        // After the first save alone it could still be the one with 500.
        Store(Load(), "Star", 1);
        engine::Files::Write(file, damage);
        engine::LogCapture log;
        auto manager = Load();
        EXPECT_EQ(Quantity(*manager, "Coin"), 400);
        EXPECT_TRUE(log.Has("inventory.data is damaged"));
        EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged"));
    }
}

TEST_F(Inventory, ThatCanNotBeReadIsNotANewPlayers) {
    Store(Load(), "Coin", -100);
    const auto file = Persistent("p1/inventory.data");
    const auto refuses = [] {
        engine::LogCapture log;
        ItemManager manager(k_player);
        manager.ReloadData().Forget();
        // Refusing means that the manager does not become ready, and so does not hand out the
        // initial 500 coins in place of goods that may still exist.
        return !manager.IsReady();
    };
    std::filesystem::rename(file, m_root / "kept");
    // A folder under the name of the file is there but cannot be read as a file. This must be told
    // apart from a missing file, which would mean a new player.
    std::filesystem::create_directories(file);
    EXPECT_EQ(OfflineInventoryProvider::ExamineInventory(k_player), engine::FileState::Unreadable);
    EXPECT_TRUE(refuses());
    std::filesystem::remove(file);
    std::filesystem::rename(m_root / "kept", file);
    EXPECT_EQ(Quantity(*Load(), "Coin"), 400);

    // Load has just run, and a write still due from it would replace the damage made below.
    ASSERT_TRUE(engine::PlayerFiles::WriteDue());
    engine::Files::Write(file, "x");
    engine::Files::Write(file.string() + ".previous", "x");
    EXPECT_TRUE(refuses());
    // Refusing must leave the damaged file as it is. Only the explicit GiveUpInventory clears the
    // way for a new beginning.
    EXPECT_EQ(engine::Files::Read(file), "x");
    engine::LogCapture log;
    OfflineInventoryProvider::GiveUpInventory(k_player);
    EXPECT_EQ(Quantity(*Load(), "Coin"), 500) << "with every copy gone the player may begin anew";
}

TEST_F(Inventory, ADamagedCatalogGivesWayToTheOneThatShips) {
    Store(Load(), "Coin", -100);
    // The last text parses and has a definition list, but its ID is a number and its module null,
    // so the types of the values have to be checked as well.
    for (const char* damage :
         {"[]", "null", R"({"DefinitionList": [null]})", R"({"DefinitionList": [{"ID": 3.5, "Modules": [null]}]})"}) {
        SCOPED_TRACE(damage);
        engine::Files::Write(Persistent("p1/catalog.data"), damage);
        // Without this the copy of before would serve, and the catalog that ships would not be
        // reached.
        std::filesystem::remove(Persistent("p1/catalog.data.previous"));
        engine::LogCapture log;
        EXPECT_EQ(Quantity(*Load(), "Coin"), 400);
    }
}

TEST_F(Inventory, KillBetweenAnyTwoStepsOfASaveLosesNothing) {
    Store(Load(), "Coin", 1);
    const auto file = Persistent("p1/inventory.data");
    // A new text that was not yet renamed, and the file of before under both names.
    engine::Files::Write(file.string() + ".new-1-1", "{\"ItemL");
    std::filesystem::remove(file.string() + ".previous");
    // The hard link imitates the moment when the old file already has its second name and the new
    // one has not yet taken the first.
    std::filesystem::create_hard_link(file, file.string() + ".previous");
    EXPECT_EQ(Quantity(*Load(), "Coin"), 501);
    // Now only the second name is left, as between two renames, and the 501 coins have to come
    // from there.
    std::filesystem::remove(file);
    EXPECT_EQ(Quantity(*Load(), "Coin"), 501);
}

TEST_F(Inventory, FollowsChangesOfTheCatalog) {
    UseCatalog(R"({"ID": "Heart", "InitialAllocation": 7})");
    Load();
    // Heart has no initial allocation any more, but the player keeps the 7 from before. Shell is
    // new to this player, so its initial 2 are granted.
    UseCatalog(R"({"ID": "Heart"}, {"ID": "Shell", "InitialAllocation": 2})");
    auto manager = Load();
    EXPECT_EQ(Quantity(*manager, "Shell"), 2);
    EXPECT_EQ(Quantity(*manager, "Heart"), 7);

    // An older version of the game has left its own rules here.
    engine::Files::Write(Persistent("p1/catalog.data"), R"({"DefinitionList": [{"ID": "Heart"}]})");
    UseCatalog(R"({"ID": "Heart", "Modules": [{"Type": "Max", "Value": 5}]})");
    manager = Load();
    EXPECT_EQ(Quantity(*manager, "Heart"), 5);
    // The cut from 7 to the new maximum of 5 is booked as a transaction that takes 2, so a later
    // merge can repeat it.
    EXPECT_EQ(manager->GetInventoryState()->Transactions.back().takeTable.at("Heart"), 2);
}

TEST_F(Inventory, CatalogsWithImpossibleRulesAreRefused) {
    // In turn: a type name that is not known, no type at all, a number outside the known ones, and
    // the same type twice in one item.
    for (const char* definition :
         {R"({"ID": "A", "Modules": [{"Type": "Undefined"}]})", R"({"ID": "A", "Modules": [{"Value": 1}]})",
          R"({"ID": "A", "Modules": [{"Type": 7}]})",
          R"({"ID": "A", "Modules": [{"Type": 4, "Rate": 1}, {"Type": 4, "Rate": 2}]})"}) {
        SCOPED_TRACE(definition);
        UseCatalog(definition);
        engine::LogCapture log;
        ItemManager manager(k_player);
        manager.ReloadCatalog().Forget();
        EXPECT_TRUE(manager.UnrecoverableTamperDetected());
        EXPECT_THROW(manager.FetchDefinition("A"), InventoryTamperedException);
    }
}

TEST_F(Inventory, MovesTheFileFromBeforeThePlayerWasKnown) {
    // With an empty player id the inventory lies directly in the persistent folder, not in a
    // folder of the player.
    ItemManager unknown("");
    unknown.ReloadData().Forget();
    unknown.TryAddItem("Coin", 7);
    // The first load for a known player takes over the old file with its 500 + 7 coins and removes
    // it. The second load shows that the move itself was kept.
    EXPECT_EQ(Quantity(*Load(), "Coin"), 507);
    EXPECT_FALSE(std::filesystem::exists(Persistent("inventory.data")));
    EXPECT_EQ(Quantity(*Load(), "Coin"), 507);

    ASSERT_TRUE(engine::PlayerFiles::WriteDue());
    std::filesystem::remove_all(Persistent("p1"));
    // With the player's own folder gone, the old place is examined instead, and giving up has to
    // clear that one as well.
    engine::Files::Write(Persistent("inventory.data"), "{");
    engine::LogCapture log;
    EXPECT_EQ(OfflineInventoryProvider::ExamineInventory(k_player), engine::FileState::Damaged);
    OfflineInventoryProvider::GiveUpInventory(k_player);
    EXPECT_EQ(OfflineInventoryProvider::ExamineInventory(k_player), engine::FileState::Missing);
}

struct MergeCase {
    const char* name;
    int elsewhere;  // below 0: nothing there
    // One transaction for each pair, in this order; 0 means that the transaction lacks that side.
    std::vector<std::pair<int, int>> takesAndGives;
    // When set, the local changes are not repeated and the state from elsewhere stands alone.
    bool prevent;
    int expected;
};
class InventoryMerge : public Inventory, public testing::WithParamInterface<MergeCase> {};

TEST_P(InventoryMerge, RepeatsUnconfirmedChangesExactlyOnce) {
    UseCatalog(R"({"ID": "Coin", "Modules": [{"Type": "Min", "Value": 0}]})");
    const MergeCase& merge = GetParam();
    InventoryState local;
    for (const auto& [take, give] : merge.takesAndGives) {
        InventoryTransaction transaction;
        if (take) transaction.takeTable["Coin"] = take;
        if (give) transaction.giveTable["Coin"] = give;
        local.Transactions.push_back(transaction);
    }
    OfflineInventoryProvider provider(k_player);
    // MergeState is given only the other state, so the local one has to be saved beforehand.
    provider.SaveInventory(local);

    const auto stateFromElsewhere = [&] {
        InventoryState state;
        if (merge.elsewhere >= 0) state.ItemList.emplace_back("Coin", merge.elsewhere);
        return state;
    };
    auto merged = provider.MergeState(stateFromElsewhere(), merge.prevent).Result();
    EXPECT_TRUE(merged.IsSyncNeeded);
    EXPECT_EQ(merged.State.Find("Coin")->Quantity(), merge.expected);

    // Killed before anybody confirmed it: the next merge comes to the same.
    provider.SaveInventory(merged.State);
    // The other side still lacks the changes, so they have to stay in the saved transactions. They
    // must also be applied to the other amount and not to the merged one: 100 - 30 + 50 gives 120
    // again, not 140.
    merged = provider.MergeState(stateFromElsewhere(), merge.prevent).Result();
    EXPECT_EQ(merged.State.Find("Coin")->Quantity(), merge.expected);
}
// Changes are summed before the lower bound applies: 10 - 30 + 50 is 30, whereas stopping at 0 in
// between would give 50. An item unknown elsewhere counts from 0, so -2 + 5 is 3. A sum below
// zero, 10 - 30, ends at 0.
INSTANTIATE_TEST_SUITE_P(, InventoryMerge,
                         testing::Values(MergeCase{"SpentAndWon", 100, {{30, 0}, {0, 50}}, false, 120},
                                         MergeCase{"SpentMoreThanThereWas", 10, {{30, 0}, {0, 50}}, false, 30},
                                         MergeCase{"UnknownElsewhere", -1, {{2, 0}, {0, 5}}, false, 3},
                                         MergeCase{"NobodyOwes", 10, {{30, 0}}, false, 0},
                                         MergeCase{"OnlyTheOtherCounts", 100, {{30, 0}, {0, 50}}, true, 100}),
                         [](const auto& info) { return info.param.name; });

// Half an hour was given here and an hour there, both after a period that ended long ago.
TEST_F(Inventory, OfTwoUnlimitedPeriodsTheLaterEndHolds) {
    constexpr const char* k_item = ItemBankTypes::k_boostM3PreGameAreaBombUnlimited;
    constexpr int k_now = 200'000'000;
    InventoryState local;
    local.ItemList.emplace_back(k_item, k_now + 1800);
    // The quantity of such an item is the second at which it ends. The booked change is therefore
    // the distance from the old end, 1000, to the new one, and adding it to a running period
    // elsewhere would give a date far too late.
    local.Transactions = {{{{k_item, k_now + 1800 - 1000}}, {}}};
    OfflineInventoryProvider provider(k_player);
    provider.SaveInventory(local);
    for (const int theirs : {k_now + 3600, k_now + 600, 1000}) {
        InventoryState elsewhere;
        elsewhere.ItemList.emplace_back(k_item, theirs);
        auto merged = provider.MergeState(elsewhere, false).Result();
        EXPECT_EQ(merged.State.Find(k_item)->Quantity(), std::max(theirs, k_now + 1800));
    }
}

TEST_F(Inventory, UnconfirmedChangesAreDrawnTogether) {
    auto manager = Load();
    {
        // While this object lives, changes stay in memory, so a second manager still finds 500
        // coins. They are saved when the scope ends.
        const ItemManager::JointSave together(manager.get());
        // 250 times +3 and 250 times -1 make +500.
        for (int i = 0; i < 500; ++i) manager->TryAddItem("Coin", i % 2 ? 3 : -1);
        EXPECT_EQ(Quantity(*Load(), "Coin"), 500);
    }
    EXPECT_EQ(Quantity(*Load(), "Coin"), 1000);
    EXPECT_LE(manager->GetInventoryState()->Transactions.size(), 51u);
    OfflineInventoryProvider provider(k_player);
    // The other state is empty, so all 1000 coins must follow from the recorded transactions, the
    // initial 500 included.
    EXPECT_EQ(provider.MergeState({}, false).Result().State.Find("Coin")->Quantity(), 1000);
}

TEST_F(Inventory, ItemsThatGrowKeepTheirProgress) {
    UseCatalog(
        R"({"ID": "Shell", "InitialAllocation": 2, "Modules": [{"Type": "Accumulation", "Rate": 30}, {"Type": "Max", "Value": 6}]})");
    auto manager = Load();
    const auto& growth = *manager->FetchDefinition("Shell")->Accumulation();
    std::vector<int> announced;
    manager->InventoryChanged.Add(this, [&](const ItemInstance& item, int) { announced.push_back(item.Quantity()); });

    // 95 minutes hold three steps of 30, so 2 becomes 5, and the 5 minutes left over leave 25
    // until the next. Taking one away must not reset that progress.
    Frame(95 * 60);
    auto* shell = manager->FetchInstanceMatchingDefinition("Shell");
    EXPECT_EQ(shell->Quantity(), 5);
    EXPECT_EQ(growth.SecondsToNextIncrement(*shell), 25 * 60);
    manager->TryRemoveItem("Shell", 1);
    EXPECT_EQ(shell->Quantity(), 4);
    EXPECT_EQ(growth.SecondsToNextIncrement(*shell), 25 * 60);
    // Three steps within one frame are announced once, with the final amount.
    EXPECT_THAT(announced, ElementsAre(5, 4));

    Frame(10 * 3600);
    EXPECT_EQ(shell->Quantity(), 6);
    // At the maximum nothing is waiting. The long time spent there is not saved up, so the next
    // item taken starts a full half hour.
    EXPECT_EQ(growth.SecondsToNextIncrement(*shell), std::nullopt);
    manager->TryRemoveItem("Shell", 1);
    EXPECT_EQ(growth.SecondsToNextIncrement(*shell), 30 * 60);

    // Growth goes on while the game is closed; a clock that was set back does not stop it for ever.
    engine::Time::FollowGameTimeFrom(std::chrono::sys_days(std::chrono::year(2029) / 5 / 1));
    manager = Load();
    EXPECT_EQ(Quantity(*manager, "Shell"), 5);
    // The saved time now lies a year ahead. Growth has to count from the new clock, or the next
    // shell would come only after that year.
    Frame(31 * 60);
    EXPECT_EQ(Quantity(*manager, "Shell"), 6);
}

}  // namespace
}  // namespace Velmora
