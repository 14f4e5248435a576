/*
 * Tries what becomes of two players when a social account that belongs to one is used on the
 * device of the other. Starting from the same two devices, the tests go on as the account's
 * player, move the account to the local player, or make and drop links. `faults`, `players` and
 * `backend->answer` make requests fail or change what the backend holds. Finish waits for one
 * task, while Play lets time pass, in which work left over from a failed task is taken up again.
 */
#include "backend/social/gm_social_service.h"

#include "backend/client/relinking_players.h"
#include "backend/social/gm_link_connector.h"
#include "device_test.h"

namespace Velmora {
namespace {

const SocialAuth k_anna{"anna", "anna's token"};

class GMSocialServiceTest : public DeviceTest {
protected:
    // Anna has played on a tablet and linked it; then she takes up a phone that has a player already.
    GMSocialServiceTest() {
        tablet = Start("tablet");
        anna = tablet->root.Id();
        // The sums in the tests rest on 500 coins at the start: anna is left with 500 - 200 = 300,
        // and other gets 500 + 40 = 540. Play runs after both changes, so that the backend knows
        // the sums before a test reads them there.
        tablet->Pay(200);
        Finish(tablet->social->GetSocialLinks());
        EXPECT_EQ(Finish(GmLinkConnector(tablet->root, SocialNetwork::Facebook).Link(k_anna)), ResponseType::Success);
        Play(2);
        phone = Start("phone");
        other = phone->root.Id();
        phone->Win(40);
        Finish(phone->social->GetSocialLinks());
        Play(2);
    }

    // The two ids are taken before anything is switched, so they go on naming the same players
    // even when root.Id() of a device changes. As members of the derived class the devices are
    // destroyed before anything that DeviceTest holds.
    std::unique_ptr<Device> tablet, phone;
    std::string anna, other;
};

TEST_F(GMSocialServiceTest, ASecondDeviceGoesOnAsThePlayerOfTheAccount) {
    GmLinkConnector facebook(phone->root, SocialNetwork::Facebook);
    EXPECT_FALSE(facebook.LoadLinking());
    EXPECT_EQ(Finish(facebook.SwitchToSocialPlayer(k_anna)), ConnectWithSocialResultType::SwitchedAccounts);
    EXPECT_EQ(phone->root.Id(), anna);
    EXPECT_TRUE(facebook.LoadLinking());
    EXPECT_EQ(phone->Coins(), 300);
    // The same call with the same account now finds the player who is here already, so it reports
    // no second switch.
    EXPECT_EQ(Finish(facebook.SwitchToSocialPlayer(k_anna)), ConnectWithSocialResultType::CurrentOrNewLinkCreated);

    // From here on the devices take turns.
    phone->Win(5);
    // Play has to come before the other device is used, or that one would go on from an old sum.
    // Traced through: 300 + 5 = 305 on the phone, 305 + 7 = 312 on the tablet, 312 - 12 = 300 on
    // the phone again. The 540 of the player left behind stay untouched.
    Play(2);
    Use(*tablet);
    tablet->Win(7);
    Play(2);
    EXPECT_EQ(tablet->Coins(), 312);
    Use(*phone);
    phone->Pay(12);
    Play(2);
    EXPECT_EQ(phone->Coins(), 300);
    EXPECT_EQ(CoinsAt(anna), 300);
    EXPECT_EQ(CoinsAt(other), 540);
}

TEST_F(GMSocialServiceTest, GathersBothPlayersAndLeavesTheLocalOneAlone) {
    // A copy, to show further down that looking at the remote player does not replace the session
    // of the local one.
    const AuthData before = phone->root.Auth();
    const auto both = Finish(phone->social->GetRelinkingPlayers(k_anna, SocialNetwork::Facebook));
    EXPECT_TRUE(both.playerChanging);
    EXPECT_EQ(both.remoteAuth.playerId, anna);
    EXPECT_EQ(InventoryState(both.localInventoryState).Find("Coin")->quantity, 540);
    EXPECT_EQ(InventoryState(both.remoteInventory.state).Find("Coin")->quantity, 300);
    EXPECT_EQ(phone->root.Auth().SessionID, before.SessionID);
    // One more coin shows who is playing: it goes to other, 540 + 1 = 541, while anna keeps 300.
    phone->Win(1);
    Play(2);
    EXPECT_EQ(CoinsAt(other), 541);
    EXPECT_EQ(CoinsAt(anna), 300);

    // The account moves to this device's player.
    GmLinkConnector facebook(phone->root, SocialNetwork::Facebook);
    EXPECT_EQ(Finish(facebook.SwitchPlayerWithLocalState(both, k_anna)), ResponseType::Success);
    EXPECT_TRUE(phone->social->IsSocialNetworkLinked(SocialNetwork::Facebook));
    EXPECT_TRUE(players.players[anna]["social"].empty());
    EXPECT_EQ(phone->root.Id(), other);
}

TEST_F(GMSocialServiceTest, AnAccountThatCannotMoveStaysWithItsPlayer) {
    const auto both = Finish(phone->social->GetRelinkingPlayers(k_anna, SocialNetwork::Facebook));
    // Set only after the players were gathered, so that it strikes the move alone. A 403 is a
    // refusal, unlike the 503 in the next test, and the account has to stay with exactly one of
    // the two players.
    faults = {{.method = "PUT", .status = 403}};
    GmLinkConnector facebook(phone->root, SocialNetwork::Facebook);
    EXPECT_NE(Finish(facebook.SwitchPlayerWithLocalState(both, k_anna)), ResponseType::Success);
    EXPECT_FALSE(players.players[anna]["social"].empty());
    EXPECT_TRUE(players.players[other]["social"].empty());
}

// Its player has given up the old progress. Till then nobody finds either by it, so it must not stay like that.
TEST_F(GMSocialServiceTest, AnAccountIsTakenOverAsSoonAsTheBackendCan) {
    engine::LogCapture log;
    // The move fails at a different point each time: while the link is put, while one is deleted,
    // and when the put is carried out but reported as failed. In the last case a further attempt
    // meets a change that has already been made.
    for (const Fault& fault :
         {Fault{.method = "PUT", .status = 503, .times = 9}, Fault{.method = "DELETE", .status = 503, .times = 20},
          Fault{.method = "PUT", .status = 0, .isCarriedOut = true, .times = 9}}) {
        SCOPED_TRACE(fault.method + std::to_string(fault.status));
        const auto both = Finish(phone->social->GetRelinkingPlayers(k_anna, SocialNetwork::Facebook));
        // Each round needs the account back with anna. If the restoring at the end of the round
        // before did not work, the rest would prove nothing.
        ASSERT_TRUE(both.playerChanging);
        GmLinkConnector facebook(phone->root, SocialNetwork::Facebook);
        faults = {fault};
        EXPECT_NE(Finish(facebook.SwitchPlayerWithLocalState(both, k_anna)), ResponseType::Success);
        EXPECT_FALSE(facebook.LoadLinking());
        // Nothing here asks for the move again. It is finished while time passes, and the same
        // connector then goes from not linked to linked.
        Play(200);
        EXPECT_TRUE(facebook.LoadLinking());
        EXPECT_TRUE(players.players[anna]["social"].empty());
        // Gives the account back to anna behind the phone's back for the next round. The phone
        // would still believe in its link, so the list is fetched anew.
        std::swap(players.players[anna]["social"], players.players[other]["social"]);
        Finish(phone->social->GetSocialLinks());
    }
}

TEST_F(GMSocialServiceTest, WhoSignsInAgainWaitsForWhatIsJustBeingTried) {
    engine::LogCapture log;
    const auto both = Finish(phone->social->GetRelinkingPlayers(k_anna, SocialNetwork::Facebook));
    faults = {{.method = "DELETE", .status = 503, .times = 10}};
    // The connector is a temporary and gone after this statement, yet the move is still completed
    // later. So the pending attempt must not depend on the connector that began it.
    EXPECT_NE(Finish(GmLinkConnector(phone->root, SocialNetwork::Facebook).SwitchPlayerWithLocalState(both, k_anna)),
              ResponseType::Success);
    Play(6);
    // Makes sure that the sign-in below falls between the attempts, with the account still at
    // anna. It then answers only when the account has come to the phone's player, and so no change
    // of player is left to offer.
    ASSERT_FALSE(players.players[anna]["social"].empty());
    EXPECT_FALSE(Finish(phone->social->GetRelinkingPlayers(k_anna, SocialNetwork::Facebook)).playerChanging);
    EXPECT_TRUE(phone->social->IsSocialNetworkLinked(SocialNetwork::Facebook));
}

TEST_F(GMSocialServiceTest, AnInventoryThatCannotBeReadIsNotTakenForTheOthers) {
    // So many times that no repeated request gets through. The result has to be an error with a
    // message, not an empty inventory that the player might choose by mistake.
    faults = {{.method = "GET", .status = 403, .times = 1000}};
    const auto both = Finish(phone->social->GetRelinkingPlayers(k_anna, SocialNetwork::Facebook));
    EXPECT_EQ(both.resultType, ConnectWithSocialResultType::Error);
    EXPECT_FALSE(both.errorMessage.empty());
}

TEST_F(GMSocialServiceTest, GoesOnAsTheOtherOrStaysWhoItWas) {
    const auto both = Finish(phone->social->GetRelinkingPlayers(k_anna, SocialNetwork::Facebook));
    GmLinkConnector facebook(phone->root, SocialNetwork::Facebook);
    // With these faults the remote player cannot be taken on. The device must then be wholly the
    // old player again, in id, coins and link, and the same `both` must still serve for a second
    // try once the faults are gone.
    faults = {{.method = "PUT", .status = 401, .times = 10}, {.method = "POST", .status = 403, .times = 10}};
    EXPECT_NE(Finish(facebook.SwitchPlayerWithRemoteState(both)), ResponseType::Success);
    EXPECT_EQ(phone->root.Id(), other);
    EXPECT_EQ(phone->Coins(), 540);
    EXPECT_FALSE(facebook.LoadLinking());

    faults.clear();
    EXPECT_EQ(Finish(facebook.SwitchPlayerWithRemoteState(both)), ResponseType::Success);
    EXPECT_EQ(phone->root.Id(), anna);
    EXPECT_EQ(phone->Coins(), 300);
    EXPECT_TRUE(facebook.LoadLinking());
}

// His session has ended, and the device's own login leads to somebody else: he goes on with what he has.
TEST_F(GMSocialServiceTest, APlayerWhoseLoginLeadsToAnotherBeginsAnewWithAllHeHas) {
    engine::LogCapture log;
    // Ends the player's session at the backend and starts the phone again, then tells who it has
    // become. The reset comes first because the assignment alone would start the new device while
    // the old one still exists.
    const auto comeBack = [this](const std::string& player) {
        players.players[player]["session-id"] = "over";
        phone.reset();
        phone = Start("phone");
        EXPECT_TRUE(phone->root.AuthenticatedAndOnline());
        return phone->root.Id();
    };
    // He came by a social account, whose login tells of no device.
    players.lies.namesNoDevice = true;
    GmLinkConnector facebook(phone->root, SocialNetwork::Facebook);
    EXPECT_EQ(Finish(facebook.SwitchToSocialPlayer(k_anna)), ConnectWithSocialResultType::SwitchedAccounts);
    phone->Win(1);
    Play(2);
    const std::string first = comeBack(anna);
    EXPECT_NE(first, anna);
    EXPECT_NE(first, other);
    phone->Win(1);
    Play(2);
    // The new player takes over everything and adds his own coin: anna had 300 + 1 = 301, first
    // has 301 + 1 = 302, and second below has 302 + 1 = 303. The players left behind keep 301 and
    // 540, so nothing is booked on them any more.
    EXPECT_EQ(CoinsAt(first), 302);
    EXPECT_EQ(comeBack(first), first) << "the device is his now";
    // Or the backend mixes them up.
    players.lies.takesAllFor = other;
    const std::string second = comeBack(first);
    EXPECT_NE(second, first);
    phone->Win(1);
    Play(2);
    EXPECT_EQ(CoinsAt(second), 303);
    EXPECT_EQ(CoinsAt(anna), 301);
    EXPECT_EQ(CoinsAt(other), 540);
}

TEST_F(GMSocialServiceTest, TheLastGoodListHoldsUntilThereIsAnother) {
    engine::LogCapture log;
    // The old function is copied, since the new one takes its place and still has to call it for
    // everything but the failing list.
    const auto answer = backend->answer;
    bool isIll = true;
    backend->answer = [&](const HttpRequestTemplate& request) {
        const bool isList = request.Url.ends_with("/social-links");
        return isIll && isList ? FakeBackend::Reply{.status = 503} : answer(request);
    };
    EXPECT_FALSE(Finish(phone->social->GetSocialLinks()));
    EXPECT_EQ(Finish(phone->social->LinkSocial({"", "somebody"}, SocialNetwork::AppleID)).response,
              ResponseType::Success);
    // The list still fails here, so the link can be known only from the success of LinkSocial
    // itself.
    EXPECT_TRUE(phone->social->IsSocialNetworkLinked(SocialNetwork::AppleID)) << "without asking";

    phone.reset();
    phone = Start("phone");
    // After the restart there is no good list yet, and a network must not be offered on a guess.
    EXPECT_FALSE(phone->social->IsSocialLinkAvailable(SocialNetwork::Facebook));
    isIll = false;
    Play(20);
    EXPECT_TRUE(phone->social->IsSocialNetworkLinked(SocialNetwork::AppleID)) << "it was asked for again";
    // The function put into the backend refers to `isIll` and `answer`, which end with this test
    // body, while the backend is not a local of it. So the frames are ended first.
    engine::Frame::EndAll();
}

TEST_F(GMSocialServiceTest, RemembersLinksOnlyWhenTheyWereMade) {
    GmLinkConnector facebook(phone->root, SocialNetwork::Facebook), apple(phone->root, SocialNetwork::AppleID);
    // Anna's account belongs to the tablet's player already, so the link is refused and must leave
    // no trace, not even when another network is linked after it.
    EXPECT_EQ(Finish(facebook.Link(k_anna)), ResponseType::UnprocessableEntity);
    EXPECT_FALSE(facebook.LoadLinking());
    EXPECT_EQ(Finish(apple.Link({"", "somebody"})), ResponseType::Success);
    EXPECT_TRUE(apple.LoadLinking());
    EXPECT_FALSE(facebook.LoadLinking());
    // The root's next commit keeps it.
    phone->root.CommitAuth();
    phone.reset();
    phone = Start("phone");
    EXPECT_TRUE(GmLinkConnector(phone->root, SocialNetwork::AppleID).LoadLinking());
    EXPECT_EQ(Finish(GmLinkConnector(phone->root, SocialNetwork::AppleID).Unlink()), ResponseType::Success);
    EXPECT_FALSE(GmLinkConnector(phone->root, SocialNetwork::AppleID).LoadLinking());
}

}  // namespace
}  // namespace Velmora
