/*
 * Checks that the goods on a device and in the backend agree again after requests were lost,
 * refused, delayed or overtaken. A Device wins or pays coins, Play lets time pass so that the
 * pending change travels as a PATCH, and Coins and CoinsAt then compare both sides. Entries in
 * faults spoil requests by method, and ChangeElsewhere alters the backend's goods as another
 * device would. Destroying a Device and starting it again under the same name is a restart from
 * its local files. Players begin with 500 coins, from which the expected sums are counted.
 */
#include "backend/inventory/gm_inventory_service.h"

#include "device_test.h"
#include "economy/inventory/offline_inventory_provider.h"

namespace Velmora {
namespace {

class GMInventoryServiceTest : public DeviceTest {};

TEST_F(GMInventoryServiceTest, WithoutABackendTheGoodsStayHereAndNothingIsAsked) {
    Routes::SetBaseEnvironment("");
    engine::Folders::Set("assets", folder / "a", folder / "a/cache");
    Device device(folder / "a");
    device.connectivity.ConnectivityOverrideState = ConnectivityOverrideStates::OverrideToUnconnected;
    EXPECT_EQ(Finish(device.root.Connect()), ResponseType::Offline);
    Finish(device.inventory->BuildInventory("local"));
    device.Pay(100);
    Play(5);
    EXPECT_EQ(device.Coins(), 400);
    EXPECT_TRUE(backend->requests.empty());
    // Building the inventory again reads back what was stored: 500 - 100 = 400 must return, not
    // the 500 of a new player.
    Finish(device.inventory->BuildInventory("local"));
    EXPECT_EQ(device.Coins(), 400);
}

TEST_F(GMInventoryServiceTest, WhatHappensTogetherTravelsTogether) {
    const auto device = Start("a");
    const std::string me = device->root.Id();
    EXPECT_EQ(CoinsAt(me), 500);
    const int before = Count("PATCH");
    // Three changes within a tenth of a second become one PATCH: 500 + 10 + 20 - 5 = 525. The list
    // of transactions has to be empty afterwards, since what stays in it still counts as pending.
    device->Win(10);
    Play(0.1);
    device->Win(20);
    device->Pay(5);
    Play(2);
    EXPECT_EQ(CoinsAt(me), 525);
    EXPECT_EQ(Count("PATCH"), before + 1);
    EXPECT_TRUE(device->inventory->ItemManager()->GetInventoryState()->Transactions.empty());

    device->Win(10);
    // FinishPending sends at once instead of waiting to gather more. The two seconds after it
    // cover the moment at which the gathered change would have been sent, and the count must not
    // rise again.
    EXPECT_TRUE(Finish(device->inventory->FinishPending()));
    EXPECT_EQ(CoinsAt(me), 535);
    Play(2);
    EXPECT_EQ(Count("PATCH"), before + 2) << "who waits for it doesn't send it once more";
}

// Whatever becomes of one request, the next brings both sides together, and each change counts once.
TEST_F(GMInventoryServiceTest, AChangeCountsOnceWhateverBecomesOfItsRequest) {
    // The third value says whether the backend carries the change out before the answer is spoilt.
    // The device can't see this from the answer, yet it must repeat a change that was lost and
    // must not repeat one that was taken. The last entry is the reverse trap: a 200 for a change
    // that was not made.
    const Fault faultsOfOne[] = {
        {"PATCH"},             // lost on the way
        {"PATCH", 0, true},    // the answer is lost
        {"PATCH", 503},        // too busy
        {"PATCH", 503, true},  // broke down afterwards
        {"PATCH", 501, true},  // some server in between
        {"PATCH", 520, true},
        {"PATCH", 200, true, "<html>Welcome"},  // a hotel's page
        {"PATCH", 200, false, "<html>Welcome"},
        {"PATCH", 204, true},  // says yes, and nothing else
        {"PATCH", 200, false},
    };
    const auto device = Start("a");
    const std::string me = device->root.Id();
    int expected = 500;
    // One device goes through all ten faults, so a mistake in one round spoils the later ones as
    // well. Each round wins 10 under the fault and pays 3 without it, which is 7 more, and ends at
    // 570 after the last.
    for (const Fault& fault : faultsOfOne) {
        SCOPED_TRACE(testing::Message() << fault.status << (fault.isCarriedOut ? " carried out " : " ") << fault.page);
        faults = {fault};
        device->Win(10);
        Play(8);
        EXPECT_TRUE(faults.empty());
        device->Pay(3);
        Play(8);
        expected += 7;
        EXPECT_EQ(device->Coins(), expected);
        EXPECT_EQ(CoinsAt(me), expected);
    }
}

TEST_F(GMInventoryServiceTest, AChangeIsSentAgainWhenOnlyTheSessionHasEnded) {
    const auto device = Start("a");
    // The change itself was not refused. It has to arrive without another Win, after the session
    // was renewed.
    players.ExpireSessions();
    device->Win(10);
    Play(2);
    EXPECT_EQ(CoinsAt(device->root.Id()), 510);
}

TEST_F(GMInventoryServiceTest, AsksAgainByItselfWhenNobodyKnowsWhatBecameOfAChange) {
    const auto device = Start("a");
    const std::string me = device->root.Id();
    // With so many repetitions the fault outlasts the test, until faults is cleared.
    faults = {{.method = "PATCH", .status = 503, .times = 1000}};
    device->Win(10);
    Play(5);
    device->Win(5);
    Play(1);
    const double start = engine::Time::RealNow();
    // FinishPending has to report failure quickly. If it waited through the pauses between the
    // attempts, whoever calls it would be held up for as long as the backend is ill.
    EXPECT_FALSE(Finish(device->inventory->FinishPending()));
    EXPECT_LT(engine::Time::RealNow(), start + 2) << "nobody waits for the pauses";
    faults.clear();
    // Nothing is won or paid here, so the service must try again on its own. Both waiting changes
    // arrive: 500 + 10 + 5 = 515.
    Play(20);
    EXPECT_EQ(CoinsAt(me), 515);
}

// Another device goes on before this one can ask what became of its change.
TEST_F(GMInventoryServiceTest, InDoubtThePlayerKeepsWhatHeHasWonAndPaysOnce) {
    // When it can't be found out whether a change was taken, a gain is added and a payment is
    // dropped. A lost gain of 200 gives 520 + 200 = 720. A gain that was taken gives 720 + 200 =
    // 920, so the player has it twice. A payment leaves theirs as it is: 520 if it was lost, 320
    // if it was taken.
    for (const bool isCarriedOut : {false, true}) {
        for (const int change : {200, -200}) {
            SCOPED_TRACE(testing::Message() << change << (isCarriedOut ? " was taken" : " was lost"));
            // Files still waiting to be written go out first, so that none of them turns up in the
            // emptied folder during the next round.
            engine::PlayerFiles::WriteDue();
            std::filesystem::remove_all(folder);
            auto device = Start("a");
            const std::string me = device->root.Id();
            faults = {{"PATCH", 503, isCarriedOut}};
            if (change > 0) device->Win(change);
            else device->Pay(-change);
            Play(1);
            device.reset();
            ChangeElsewhere(me, 10);
            ChangeElsewhere(me, 10);
            const int theirs = CoinsAt(me);
            device = Start("a");
            Play(8);
            EXPECT_EQ(device->Coins(), theirs + std::max(change, 0));
            EXPECT_EQ(CoinsAt(me), device->Coins());
        }
    }
}

TEST_F(GMInventoryServiceTest, AnAnswerForOnePlayerDoesNotReachTheNext) {
    const auto device = Start("a");
    ChangeElsewhere(device->root.Id(), 1000);
    // Each reply now takes a second, so the answer to the PATCH is still on its way when the
    // player changes. It describes the goods of the former player and must not touch bert's 42
    // coins.
    const auto net = backend->answer;
    backend->answer = [&](const HttpRequestTemplate& request) {
        FakeBackend::Reply reply = net(request);
        reply.seconds = 1;
        return reply;
    };
    device->Win(10);
    Play(1.8);  // the goods are on their way
    device->root.Auth().PlayerID = "bert";
    RemoteInventory berts{1, {}};
    berts.state.ItemList.emplace_back("Coin", 42);
    device->inventory->SwitchPlayerWithRemoteState(berts);
    // The backend now refuses everything, so that only the late answer could still change bert's
    // goods.
    backend->answer = [](const auto&) { return FakeBackend::Reply{.status = 503}; };
    Play(20);
    EXPECT_EQ(device->Coins(), 42);
    backend->answer = net;
}

TEST_F(GMInventoryServiceTest, ABackendThatGoesBackToAnOlderCopyTakesNothingAway) {
    auto device = Start("a");
    const std::string me = device->root.Id();
    device->Pay(200);
    Play(2);
    const engine::JsonValue older = Goods(me);
    for (int i = 0; i < 3; ++i) {
        device->Win(1000);
        Play(2);
    }
    // This sets back the version together with the goods, from 3300 coins to 300. The device must
    // hold on to its own 3300 and bring the backend up to it, even though the first PATCH fails.
    Goods(me) = older;
    device.reset();
    device = Start("a");
    faults = {{"PATCH", 503}};
    device->Win(1);
    Play(20);
    EXPECT_EQ(device->Coins(), 3301);
    EXPECT_EQ(CoinsAt(me), 3301);
}

// The version of the other device is known by then, but not built upon yet.
TEST_F(GMInventoryServiceTest, AFailedRequestDoesNotUndoAnotherDevicesChange) {
    const auto device = Start("a");
    const std::string me = device->root.Id();
    // The backend is at 300 while the device still builds on 500. After the failed request it must
    // add its changes to the 300: 300 + 10 + 1 = 311. Sending its own total would bring the 200
    // coins back.
    ChangeElsewhere(me, -200);
    faults = {{"PATCH", 503}};
    device->Win(10);
    Play(8);
    device->Win(1);
    Play(8);
    EXPECT_EQ(device->Coins(), 311);
    EXPECT_EQ(CoinsAt(me), 311);
}

// Both win the same, so that the goods look as if this device's own request had been carried out.
TEST_F(GMInventoryServiceTest, TheSameChangeOnTwoDevicesCountsTwice) {
    const auto device = Start("a");
    const std::string me = device->root.Id();
    // The other device's 10 coins arrive just before this PATCH is handled. The backend then holds
    // 510, the very sum this device expects from its own change, so comparing amounts would end at
    // 510 instead of 520.
    beforePatch = [&] { ChangeElsewhere(me, 10); };
    device->Win(10);
    Play(8);
    EXPECT_EQ(device->Coins(), 520);
    EXPECT_EQ(CoinsAt(me), 520);
}

// The first attempt has arrived, and the next one is refused, such as by a session that can't be renewed.
TEST_F(GMInventoryServiceTest, ARefusalAfterALostAnswerTakesNothingTwice) {
    engine::LogCapture log;
    for (const int status : {401, 403}) {
        SCOPED_TRACE(status);
        engine::PlayerFiles::WriteDue();
        std::filesystem::remove_all(folder);
        const auto device = Start("a");
        const std::string me = device->root.Id();
        // The payment is carried out although the answer is 503. The refusals that follow say
        // nothing about that first attempt, so the payment must be neither repeated (101 coins)
        // nor given back (501): 500 - 200 + 1 = 301.
        faults = {{"PATCH", 503, true}};
        device->Pay(200);
        Play(1);
        // Reading is refused as well as writing, so for 20 seconds the device has no way to look
        // up what became of the payment.
        for (const char* method : {"GET", "PUT", "PATCH"})
            faults.push_back({.method = method, .status = status, .times = 1000});
        Play(20);
        faults.clear();
        device->Win(1);
        Play(20);
        EXPECT_EQ(device->Coins(), 301);
        EXPECT_EQ(CoinsAt(me), 301);
    }
}

TEST_F(GMInventoryServiceTest, GivesUpAfterAFewRefusalsAndKeepsTheChange) {
    const auto device = Start("a");
    const std::string me = device->root.Id();
    const int before = Count("PATCH");
    // A 409 is tried three times and then left alone, which keeps a lasting refusal from causing
    // endless requests. The 10 coins stay on the device and travel with the next change: 500 + 10
    // + 1 = 511.
    faults = {{.method = "PATCH", .status = 409, .times = 1000}};
    device->Win(10);
    Play(30);
    EXPECT_EQ(Count("PATCH"), before + 3);
    EXPECT_EQ(device->Coins(), 510);
    // A backend that was set back to an older version is no reason to refuse for ever.
    Goods(me)["version"] = 0;
    faults.clear();
    device->Win(1);
    Play(8);
    EXPECT_EQ(CoinsAt(me), 511);
}

TEST_F(GMInventoryServiceTest, ABackendThatHasLostTheGoodsGetsThemAgain) {
    const auto device = Start("a");
    const std::string me = device->root.Id();
    device->Win(100);
    Play(2);
    // An empty inventory at version 0 means that the goods were lost, not spent. The device has to
    // send all it holds, 500 + 100 - 10 = 590, because the payment of 10 alone would have nothing
    // to be taken from.
    Goods(me) = {{"version", 0}, {"items", engine::JsonValue::array()}};
    device->Pay(10);
    Play(8);
    EXPECT_EQ(device->Coins(), 590);
    EXPECT_EQ(CoinsAt(me), 590);
}

// Another device may ask for them next.
TEST_F(GMInventoryServiceTest, ABackendThatKnowsThePlayerNoMoreLearnsAllThatHeHas) {
    engine::LogCapture log;
    auto device = Start("a");
    const std::string before = device->root.Id();
    device->Win(100);
    Play(2);
    device.reset();
    // Without its players the backend gives out a new id at the next start. The goods in the local
    // files have to follow to that id, although no change is pending for it.
    players.players = engine::JsonValue::object();
    device = Start("a");
    ASSERT_NE(device->root.Id(), before);
    device->inventory->SendPending();
    Play(2);
    EXPECT_EQ(device->Coins(), 600);
    EXPECT_EQ(CoinsAt(device->root.Id()), 600);
}

TEST_F(GMInventoryServiceTest, WhoComesToTheBackendLateKeepsWhatHeHas) {
    engine::LogCapture log;
    // As long as each POST fails, 500 - 100 + 30 = 430 exists only in the local files. The second
    // start must bring that sum to the backend instead of replacing it.
    faults = {{.method = "POST", .times = 1000}};
    auto device = Start("a");
    device->Pay(100);
    device->Win(30);
    device.reset();
    faults.clear();
    device = Start("a");
    EXPECT_EQ(device->Coins(), 430);
    Play(8);
    EXPECT_EQ(CoinsAt(device->root.Id()), 430);
}

// Half of an answer may still be good JSON.
TEST_F(GMInventoryServiceTest, AnAnswerWithoutGoodsTakesNothingAway) {
    auto device = Start("a");
    const std::string me = device->root.Id();
    device->Win(100);
    Play(2);
    device.reset();
    const engine::JsonValue goods = Goods(me)["items"];
    // Version 90 is far ahead of the device's, which would speak for the backend's copy. Because
    // it lists no goods, the 600 coins stay. Once the goods are back, the next change still has to
    // get through on top of that version.
    Goods(me) = {{"version", 90}, {"items", engine::JsonValue::array()}};
    device = Start("a");
    EXPECT_EQ(device->Coins(), 600);
    Goods(me)["items"] = goods;
    device->Win(1);
    Play(8);
    EXPECT_EQ(CoinsAt(me), 601);
}

TEST_F(GMInventoryServiceTest, ARestartTakesOverWhatAnotherDeviceDid) {
    auto device = Start("a");
    const std::string me = device->root.Id();
    device.reset();
    ChangeElsewhere(me, -200);
    device = Start("a");
    EXPECT_EQ(device->root.Id(), me);
    EXPECT_EQ(device->Coins(), 300);
    device.reset();

    // Whoever lost his file must not lose the backend's copy too.
    std::filesystem::remove_all(folder / "a/local");
    device = Start("a");
    EXPECT_EQ(device->Coins(), 300);
    EXPECT_EQ(CoinsAt(me), 300);
    device.reset();

    // The same without a connection: what he begins with again is no gain.
    std::filesystem::remove_all(folder / "a/local");
    // Without files and without an answer the device begins with 500 again and pays 10. After
    // connecting, only the changes count: 300 - 10 + 1 = 291. Taking the 500 for a gain would give
    // the player 200 coins too many.
    faults = {{.method = "GET", .times = 1000}};
    device = Start("a");
    device->Pay(10);
    Play(8);
    faults.clear();
    EXPECT_EQ(Finish(device->root.Connect()), ResponseType::Success);
    device->Win(1);
    Play(8);
    EXPECT_EQ(device->Coins(), 291);
    EXPECT_EQ(CoinsAt(me), 291);
}

// The game is killed before it can tell the backend, and another device buys something meanwhile.
TEST_F(GMInventoryServiceTest, WhatWasWonLastOutlivesAnotherDevicesChange) {
    auto device = Start("a");
    const std::string me = device->root.Id();
    // The device ends before the change is sent, so it lives only in the local file. The restart
    // adds it to what the other device left: 500 - 100 - 100 + 10 = 310.
    device->Win(10);
    device.reset();
    ChangeElsewhere(me, -100);
    ChangeElsewhere(me, -100);
    device = Start("a");
    Play(2);
    EXPECT_EQ(device->Coins(), 310);
    EXPECT_EQ(CoinsAt(me), 310);
}

TEST_F(GMInventoryServiceTest, TheBackendAddsGoodsAndRules) {
    players.definitions = {{{"item-id", "Coin"}, {"initial", 500}, {"min-value", 0}, {"max-value", 510}},
                           {{"item-id", "Shell"}, {"initial", 3}, {"accumulation", {{"rate", 30}}}}};
    for (const bool isOnline : {true, false}) {
        SCOPED_TRACE(isOnline ? "as it is told" : "as it is remembered");
        // The folder is not emptied between the rounds. With GET and PUT failing, the second round
        // can know the definitions only from what the first one stored.
        if (!isOnline) faults = {{.method = "GET", .times = 1000}, {.method = "PUT", .times = 1000}};
        const auto device = Start("a");
        const auto manager = device->inventory->ItemManager();
        EXPECT_EQ(manager->GetInventoryState()->Find("Shell")->quantity, 3);
        EXPECT_TRUE(manager->FetchDefinition("Shell")->Accumulation());
        EXPECT_EQ(manager->FetchDefinition("Coin")->MaxValue(), 510);
        EXPECT_TRUE(manager->FetchDefinition("Star")) << "which only the game names";
    }
}

TEST_F(GMInventoryServiceTest, WhoGivesUpADamagedInventoryHasTheBackendsLeft) {
    auto device = Start("a");
    device->Pay(100);
    Play(2);
    device.reset();
    engine::LogCapture log;
    // The previous copy is damaged too, so there is nothing local to fall back on. The inventory
    // then reports that it isn't ready instead of beginning anew with 500, and only after
    // GiveUpInventory are the backend's 400 taken.
    for (const char* file : {"inventory.data", "inventory.data.previous"})
        engine::Files::Write(folder / "a/local" / file, "a wave went over it");
    device = Start("a");
    EXPECT_FALSE(device->inventory->ItemManager()->IsReady());
    OfflineInventoryProvider::GiveUpInventory("local");
    Finish(device->inventory->BuildInventory("local"));
    EXPECT_EQ(device->Coins(), 400);
}

TEST_F(GMInventoryServiceTest, TheChoiceBetweenTwoInventoriesStandsWithoutAConnection) {
    for (const bool isMine : {true, false}) {
        SCOPED_TRACE(isMine);
        engine::PlayerFiles::WriteDue();
        std::filesystem::remove_all(folder);
        auto device = Start("a");
        const std::string me = device->root.Id();
        GMInventoryService& inventory = *device->inventory;
        // This keeps the service from settling the difference by itself, so that the conflict can
        // be fetched: 550 coins here, 300 there.
        inventory.performMerge = false;
        device->Win(50);
        ChangeElsewhere(me, -200);
        const auto conflict = Finish(inventory.MergeConflictDetected());
        ASSERT_TRUE(conflict.conflictDetected);

        inventory.performMerge = true;
        // The choice is made while neither reading nor sending works, and it has to hold until the
        // connection is back. Adding up both changes would give 350, which is neither of the two
        // inventories offered.
        faults = {{.method = "GET", .times = 1000}, {.method = "PATCH", .times = 1000}};
        Finish(inventory.UseInventory(isMine ? conflict.local : conflict.remote));
        const int chosen = isMine ? 550 : 300;
        EXPECT_EQ(device->Coins(), chosen);
        Play(60);
        faults.clear();
        Play(8);
        device->Win(1);
        Play(8);
        EXPECT_EQ(device->Coins(), chosen + 1);
        EXPECT_EQ(CoinsAt(me), chosen + 1);
    }
}

TEST_F(GMInventoryServiceTest, LimitsAndPendingChangesOfOneItem) {
    ItemInstance item("Coin", 95);
    InventoryState state;
    // Each transaction lists first what is added and then what is taken away. For Coin this gives
    // 30 - 20 = 10, and Star is left out.
    state.Transactions = {{{{"Coin", 30}}, {{"Star", 1}}}, {{}, {{"Coin", 20}}}};
    EXPECT_EQ(GMInventoryService::GetPendingItemTransaction(item, state), 10);
    EXPECT_EQ(GMInventoryService::AdjustTransactionForLimits(item, 10), 10);
    item.SetDefinition(std::make_shared<ItemDefinition>(
        "Coin", 0,
        std::vector<ModulePointer>{std::make_shared<MinValueModule>(0), std::make_shared<MaxValueModule>(100)}));
    // The limits come from the definition, without which the 10 passed unchanged above. With a
    // maximum of 100 only 5 more fit on 95, and with a minimum of 0 a payment of 98 shrinks to 95.
    EXPECT_EQ(GMInventoryService::GetPendingItemTransactionAndAdjustForLimits(item, state), 5);
    EXPECT_EQ(GMInventoryService::AdjustTransactionForLimits(item, -98), -95);
}

}  // namespace
}  // namespace Velmora
