/*
 * Downloads, unpacks and mounts content packs against a real web server, so that requests,
 * priorities, failures and batches are tested from end to end. Offer builds a pack and puts its
 * archive into the server's folder, Load hands the manifests to a Game, and PlayUntil keeps
 * updating that Game until a condition holds or the time is up. A pack comes only once a
 * dependency on it has been given a priority. Two tests need no Game: one unpacks archives that
 * ship with the game, the other gives a tracker each moment as an argument.
 */
#include <gmock/gmock.h>

#include "backend/device_test.h"
#include "content/content_abstraction_system.h"
#include "content/dlc/files/dlc_file_zip.h"
#include "content/gates/kzr_content_gate_ui.h"
#include "content/gates/kzr_content_tracker.h"
#include "content/gates/kzr_download_slot_manager.h"
#include "content/packs/pack_maker.h"
#include "content/packs/zip_writer.h"
#include "support/web_server.h"

namespace Velmora::Content {
namespace {

using testing::ElementsAre;

// A device on which packs arrive from a real web server.
class Packs : public DeviceTest {
protected:
    // The body runs before the members are destroyed, so the web requests stop while the server
    // and the phone still exist.
    ~Packs() override { engine::Web::Stop(); }

    // Answers High whatever the platform, so packs marked HI fit this client and those marked LO
    // don't.
    struct Quality : IClientQualityResolver {
        void InitForPlatform(ContentPlatform) override {}
        ContentQuality GetClientQuality() override { return ContentQuality::High; }
    };
    // What a start of the game brings up.
    struct Game {
        // Fields are initialised in the order of their declaration below, so whatever the
        // downloader and the slots are given has to stay declared above them.
        explicit Game(Device& device)
            : offers(device.root, device.connectivity, device.time),
              files(device.root, offers),
              downloader(catalog, files, priorities, device.connectivity) {}
        // Runs while all the fields still exist; they are destroyed only afterwards, the slots and
        // the downloader first.
        ~Game() { engine::Frame::EndAll(); }
        ContentEngineService offers;
        DLCService files;
        Quality quality;
        ClientPermutationSetManager client{quality, [] { return "de"; }};
        ContentPackManager mounted;
        PackCatalog catalog{mounted, client};
        DependencyPriorityManager priorities;
        KZRContentDownloader downloader;
        KZRDownloadSlotManager slots{downloader, files, priorities};
    };

    // Makes a pack with one text and offers it.
    DLCFileManifest Offer(const std::string& name, const std::string& text = "text") {
        const engine::Path source = folder / "source" / name, made = folder / "made" / name;
        engine::Files::Write(source / "TEXTS" / (name + ".txt"), text);
        EXPECT_TRUE(PackMaker(source, made, name).Make());
        ZipWriter::Entries entries;
        // Entries are named relative to the made folder, so the archive holds the pack's own
        // layout and not the test's folders.
        for (const auto& file : engine::Files::ListBelow(made))
            entries.emplace_back(file.lexically_relative(made), file);
        // The file name depends on the pack's name alone, so offering the same pack again replaces
        // the archive behind the same URL.
        return OfferFile(name + "_0a1b.zip", entries);
    }
    // The size is read back from the written archive, so the manifest agrees with what the server
    // holds until a test changes that file.
    DLCFileManifest OfferFile(const std::string& file, const ZipWriter::Entries& entries) {
        EXPECT_TRUE(ZipWriter::Write(web / file, entries, ZipWriter::Packing::Small));
        const auto size = static_cast<std::int64_t>(std::filesystem::file_size(web / file));
        return {file, server.Url(file), "", size, DLCFileManifest::Type::Zip};
    }
    void Load(Game& game, std::vector<DLCFileManifest> files) {
        Finish(game.files.LoadDLCManifest({ManifestType::GameContent, std::move(files)}));
    }
    // Measures real time, since the transfers are real too, and sleeps a millisecond each round
    // instead of spinning. With a condition that is never true it serves as a plain wait.
    bool PlayUntil(Game& game, const std::function<bool()>& isReached, int seconds = 20) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
        while (!isReached() && std::chrono::steady_clock::now() < end) {
            game.files.Update();
            Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // Asked once more after the loop, so a condition that came true in the last round counts
        // even if the time ran out meanwhile.
        return isReached();
    }

    engine::LogCapture log;
    // Has to be declared before the server, which is given this folder when it is built.
    const engine::Path web = folder / "web";
    WebServer server{web};
    const std::unique_ptr<Device> phone = Start("phone");
};

// Of seven names four stay: the IOS and LO packs don't fit this client, and plain BG lacks the
// parts that the other names have. The FR pack would not fit a client that speaks "de", but the
// whitelist pattern lets it in.
TEST_F(Packs, AreFoundByRequests) {
    Game game(*phone);
    VirtualContentDependency needs("Level");
    EXPECT_FALSE(game.catalog.TryResolve(needs)) << "nobody knows yet";
    std::vector<PackCatalog::Entry> entries;
    for (const char* name : {"V1_ALL_ANY_UNI_LEVELS_1TO20", "V1_ANDROID_HI_DE_BG", "V1_IOS_HI_DE_BG",
                             "V1_ALL_LO_UNI_BG", "V1_ALL_ANY_FR_TEXTS", "V1_ALL_ANY_UNI_LEVELS_LIST", "BG"})
        entries.push_back({name, name});
    game.catalog.SetVirtualWhitelist({"@V1_*_*_*_TEXTS"});
    Finish(game.catalog.Populate(entries));
    EXPECT_THAT(game.catalog.GetAllPackNames(), ElementsAre("V1_ALL_ANY_UNI_LEVELS_1TO20", "V1_ANDROID_HI_DE_BG",
                                                            "V1_ALL_ANY_FR_TEXTS", "V1_ALL_ANY_UNI_LEVELS_LIST"));
    // Fits the pack 1TO20 because 12 lies in that range; the pack LIST is found by the wildcard
    // alone.
    needs.AddRequest("LEVELS_#12", 0.4f);
    needs.AddRequest("LEVELS_**", 0.8f);
    // The same request a second time doesn't raise its priority: 1TO20 is asked for with 0.4 and
    // 0.8, and 0.8 is expected below, not 1.
    needs.AddRequest("LEVELS_**", 1);
    const auto found = game.catalog.TryResolve(needs);
    ASSERT_TRUE(found);
    EXPECT_THAT(found->Packs, ElementsAre(testing::Property(&PackDependency::Name, "V1_ALL_ANY_UNI_LEVELS_1TO20"),
                                          testing::Property(&PackDependency::Name, "V1_ALL_ANY_UNI_LEVELS_LIST")));
    EXPECT_FLOAT_EQ(found->Packs[0].Priority(), 0.8f) << "the highest of those that ask for it";
}

TEST_F(Packs, ComeInTheOrderInWhichTheyAreWanted) {
    Game game(*phone);
    std::vector<DLCFileManifest> files;
    for (const char* name : {"STORY_A", "STORY_B", "STORY_C", "URGENT"})
        files.push_back(Offer(std::string("V1_ALL_ANY_UNI_") + name));
    Load(game, files);
    std::vector<std::string> arrived;
    game.mounted.OnPackAdded.Add(this, [&](const PackPointer& pack) { arrived.push_back(pack->Name()); });
    // Resolves the request through the catalog and uses the result unchecked, so the packs have to
    // be loaded first.
    const auto want = [&game](const char* request, float priority) {
        VirtualContentDependency needs(request);
        needs.AddRequest(request);
        game.priorities.SetDependencyPriority(*game.catalog.TryResolve(needs), priority);
    };
    // One second without any priority set: offering packs alone must not start a download.
    EXPECT_FALSE(PlayUntil(
        game, [&] { return !arrived.empty(); }, 1))
        << "nobody wants any of them";
    // The less important packs are asked for first, so URGENT has to overtake them instead of
    // merely being first in line.
    want("STORY_**", PriorityLevels::k_eventual);
    want("URGENT", PriorityLevels::k_local);
    ASSERT_TRUE(PlayUntil(game, [&] { return arrived.size() == 4; }));
    // Looks at the first two arrivals only; find returns the end of that range if URGENT isn't
    // among them. The assertion above makes sure that there are at least two.
    EXPECT_NE(std::ranges::find(arrived.begin(), arrived.begin() + 2, "V1_ALL_ANY_UNI_URGENT"), arrived.begin() + 2)
        << "at most one of the others is on its way already";
    EXPECT_EQ(game.downloader.GetRemainingDownloadSize(), 0);
}

// The first archive is a valid zip without a pack inside, so the transfer works and the failure
// comes from the content.
TEST_F(Packs, ThatAreBrokenCanBeTriedAgain) {
    Game game(*phone);
    const std::string name = "V1_ALL_ANY_UNI_PLACE";
    engine::Files::Write(folder / "letter.txt", "no pack at all");
    const DLCFileManifest file = OfferFile(name + "_0a1b.zip", {{"letter.txt", folder / "letter.txt"}});
    Load(game, {file});
    game.priorities.SetDependencyPriority({"Place", {PackDependency(name, 1)}}, 1);
    const auto state = [&] { return game.downloader.GetPackAvailability(name).State; };
    ASSERT_TRUE(PlayUntil(game, [&] { return state() == AvailabilityState::NotProgressing; }));
    // Overwrites the archive under the same file name. The manifest loaded above stays in use, so
    // its result isn't needed here.
    Offer(name);
    // Until the error is cleared the pack counts as NotProgressing; the priority set earlier is
    // still there, so nobody has to ask for it again.
    game.downloader.ClearPackError(name);
    EXPECT_TRUE(PlayUntil(game, [&] { return state() == AvailabilityState::Available; }));

    // Somebody removes it to make room.
    game.files.GetDLCFile(file.source_url)->RequestUninstall();
    // No update in between: the pack has to be gone as soon as the uninstall is requested.
    EXPECT_FALSE(game.mounted.HasPack(name));
}

// Two different failures, a file the server doesn't have and one that is no archive, give the same
// message. While the device is offline, the missing connection is named instead.
TEST_F(Packs, TellWhyTheyDoNotCome) {
    Game game(*phone);
    const std::string gone = "V1_ALL_ANY_UNI_GONE", broken = "V1_ALL_ANY_UNI_BROKEN";
    const DLCFileManifest first = Offer(gone), second = Offer(broken);
    // Spoiled only after Offer, so that both manifests look valid and the failure shows up during
    // the download.
    std::filesystem::remove(web / first.asset_id);
    engine::Files::Write(web / second.asset_id, "no archive");
    Load(game, {first, second});
    for (const std::string& name : {gone, broken}) {
        const ContentDependency needs{name, {PackDependency(name, 1)}};
        game.priorities.SetDependencyPriority(needs, 1);
        // Asks anew at each call, so the message below follows the change of connectivity without
        // another download.
        const auto status = [&] { return game.downloader.GetAvailability(&needs); };
        const auto message = [&] { return KZRContentGateUI::GetErrorMessageKey(status(), false); };
        ASSERT_TRUE(PlayUntil(game, [&] { return status().HasError(); }));
        EXPECT_EQ(message(), "I[DOWNLOADING_CONTENT_ERROR_SERVER]") << name;
        phone->connectivity.ConnectivityOverrideState = ConnectivityOverrideStates::OverrideToUnconnected;
        EXPECT_EQ(message(), "I[DOWNLOADING_CONTENT_ERROR_NO_CONNECTION]") << name;
        // Back online before the next round, whose pack still has to reach the server.
        phone->connectivity.ConnectivityOverrideState = ConnectivityOverrideStates::NoOverride;
    }
}

// A list of shipped packs is worked off until all of it has been unpacked, and then left alone.
// Deleting an unpacked folder afterwards doesn't bring it back, while a different list is unpacked
// as usual.
TEST_F(Packs, ThatShipAreUnpackedOnceForEachVersionOfTheGame) {
    const engine::Path downloads = engine::Folders::Persistent() / "DLC",
                       shipped = folder / "resources/PrePackedContent";
    // The letter holds the pack's own name, so reading it back shows which archive it came from.
    const auto ship = [&](const std::string& name) {
        engine::Files::Write(folder / "letter.txt", name);
        EXPECT_TRUE(ZipWriter::Write(shipped / (name + ".zip"), {{"letter.txt", folder / "letter.txt"}},
                                     ZipWriter::Packing::Small));
        engine::Resources::AddRoot(folder / "resources");
    };
    // Yields nothing when the pack hasn't been unpacked, which the check after the removal relies
    // on.
    const auto letter = [&](const std::string& name) { return engine::Files::Read(downloads / name / "letter.txt"); };
    ship("OLD_1");
    // MISSING_1 has no archive yet. OLD_1 is unpacked all the same, but the list doesn't count as
    // done.
    DLCFileZip::InstallShipped({"OLD_1", "MISSING_1"});
    EXPECT_EQ(letter("OLD_1"), "OLD_1");
    ship("MISSING_1");
    DLCFileZip::InstallShipped({"OLD_1", "MISSING_1"});
    EXPECT_EQ(letter("MISSING_1"), "MISSING_1") << "the first start didn't get to its end";
    std::filesystem::remove_all(downloads / "OLD_1");
    DLCFileZip::InstallShipped({"OLD_1", "MISSING_1"});
    EXPECT_FALSE(letter("OLD_1")) << "a newer list has dropped it, and each start would unpack it in vain";
    ship("NEW_2");
    DLCFileZip::InstallShipped({"NEW_2"});
    EXPECT_EQ(letter("NEW_2"), "NEW_2");
}

// Tracking starts at 8:01 and content is due at 8:10. The status depends on the moment asked
// about, on whether an alarm was raised and on when the content was complete.
TEST(ContentTracker, TellsWhetherContentCameInTime) {
    using enum KZRContentTracker::Status;
    const auto at = [](int minute) { return DateTime(2031, 5, 17, 8, minute); };
    KZRContentTracker tracker("Place");
    EXPECT_EQ(tracker.GetStatus(at(0)), NotStarted);
    tracker.StartTracking(at(1), at(10));
    EXPECT_EQ(tracker.GetStatus(at(9)), Started);
    EXPECT_EQ(tracker.GetStatus(at(11)), Due);
    // Copied before the alarm, so both know the start and the due time but no alarm.
    KZRContentTracker unwanted = tracker, early = tracker;
    tracker.TriggerAlarm(at(12));
    // The first alarm counts: completion at 8:15 is reported 180 s after it, which is 8:12; from
    // 8:13 it would be 120 s.
    tracker.TriggerAlarm(at(13));
    EXPECT_EQ(tracker.GetStatus(at(14)), Late);
    tracker.Complete(at(15));
    EXPECT_EQ(tracker.GetStatus(at(20)), CompletedLate);
    // The 660 s are the 11 minutes from the start at 8:01 to the alarm at 8:12; the 300 s run from
    // 8:10 to 8:15.
    EXPECT_THAT(tracker.CreateReportString(at(20)),
                testing::AllOf(testing::StartsWith("Place: CompletedLate\n"),
                               testing::HasSubstr("(660.0s from tracking start)\n"),
                               testing::EndsWith("Complete vs Due: 300.0s\nComplete vs Alarm: 180.0s\n")));
    // Just as late as the first tracker, but without an alarm, so it is past due and not late.
    unwanted.Complete(at(15));
    EXPECT_EQ(unwanted.GetStatus(at(20)), CompletedPastDue);
    early.Complete(at(5));
    // An alarm after completion doesn't change the status; it only makes the difference negative,
    // 8:05 minus 8:06.
    early.TriggerAlarm(at(6));
    EXPECT_EQ(early.GetStatus(at(20)), CompletedOnTime);
    EXPECT_THAT(early.CreateReportString(at(20)), testing::HasSubstr("Complete vs Alarm: -60.0s"));
}

// A pack of a batch may be downloaded completely and still not be mounted: its progress is 1 while
// its state stays Progressing, until the other pack is there too.
TEST_F(Packs, OfABatchEnterTogether) {
    Game game(*phone);
    const std::string one = "V1_ALL_ANY_UNI_PAIR_ONE", two = "V1_ALL_ANY_UNI_PAIR_TWO";
    game.catalog.SetVirtualPackBatches({{"Pair", {"PAIR_*"}}});
    Load(game, {Offer(one), Offer(two)});
    game.priorities.SetDependencyPriority({"One", {PackDependency(one, 1)}}, 1);
    const auto progress = [&] { return game.downloader.GetPackAvailability(one); };
    ASSERT_TRUE(PlayUntil(game, [&] { return progress().Progress == 1; }));
    // Runs on for a second with a condition that is never met, to give the pack time to enter too
    // early if it were going to.
    PlayUntil(
        game, [] { return false; }, 1);
    EXPECT_EQ(progress().State, AvailabilityState::Progressing) << "it waits for the other";
    game.priorities.SetDependencyPriority({"Two", {PackDependency(two, 1)}}, 1);
    EXPECT_TRUE(PlayUntil(game, [&] { return game.mounted.HasPack(one) && game.mounted.HasPack(two); }));
}

}  // namespace
}  // namespace Velmora::Content
