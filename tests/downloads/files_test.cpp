/*
 * Drives downloads from end to end: a test puts files into the web folder, lists them in manifest
 * entries, hands these to a Game and waits with Reach until a file arrives at a state. What counts
 * is the state that Reach returns, the content that the game reads and the list of files left on
 * the device. Games made on the same phone share its folder, so a second Game stands for the next
 * start and finds what the first one stored. Lists come straight from the test, from the backend
 * or from the catalogue of offers.
 */
#include "downloads_test.h"

namespace Velmora {
namespace {

TEST_F(Downloads, AFileComesAndIsThereAtTheNextStart) {
    engine::Files::Write(web / "map.json", "islands");
    // The entry "a/" is a folder without content. It is listed after the file inside it, and it
    // must neither disturb the unpacking nor show up among the files on the device.
    MakeZip(web / "pack.zip", {{"a/b.txt", "deep"}, {"c.txt", "flat"}, {"a/", ""}});
    const DLCFileManifest map = Entry("map.json"), pack = Entry("pack.zip", Type::Zip);
    // The second round is the next start: it has the same phone and the same entries, but no
    // checksums to compare.
    for (const bool useChecksum : {true, false}) {
        Game game(*phone, useChecksum);
        Load(game, {map, pack});
        ASSERT_EQ(Reach(game, map.source_url, State::Installed), State::Installed);
        ASSERT_EQ(Reach(game, pack.source_url, State::Installed), State::Installed);
        EXPECT_EQ(Content(game, map.source_url), "islands");
        EXPECT_EQ(Content(game, pack.source_url, "a/b.txt"), "deep");
        // The archive itself is gone after the installation. Its parts lie in a folder named after
        // it, beside the zip_manifest.data that the installation adds.
        EXPECT_EQ(FilesOnDevice(),
                  (std::vector<std::string>{"map.json", "pack/a/b.txt", "pack/c.txt", "pack/zip_manifest.data"}));
        const bool isFirst = useChecksum;
        // One Downloading for each of the two files at the first start, and none at the second,
        // which has to be content with what lies on the disk.
        EXPECT_EQ(std::ranges::count(game.states, State::Downloading), isFirst ? 2 : 0);
    }
    // A part of it got lost or was changed: the whole is fetched again.
    const engine::Path part = phone->folder / "DLC/pack/c.txt";
    for (const char* damage : {"", "fla"}) {
        // The part is removed in both rounds. Only the second writes it again, with the three
        // bytes "fla" in place of the four of "flat".
        std::filesystem::remove(part);
        if (*damage) engine::Files::Write(part, damage);
        Game game(*phone);
        Load(game, {map, pack});
        ASSERT_EQ(Reach(game, pack.source_url, State::Installed), State::Installed);
        EXPECT_EQ(Content(game, pack.source_url, "c.txt"), "flat");
    }
}

TEST_F(Downloads, TheMostUrgentComeFirstAndOthersNever) {
    for (const char* name : {"a.json", "b.json", "c.json"}) engine::Files::Write(web / name, name);
    const DLCFileManifest a = Entry("a.json"), b = Entry("b.json"), c = Entry("c.json");
    Game game(*phone);
    // Without this the files would not wait at ReadyToDownload until they get a priority.
    game.isEager = false;
    // With a single slot the order of the installations is also the order in which the downloads
    // began.
    game.files.SetDownloadSlots(0);  // one all the same
    std::vector<std::string> order;
    game.files.OnDLCFileStateChange.Add(&order, [&order](const DLCFile& file) {
        if (file.State() == State::Installed) order.push_back(file.FileName());
    });
    Load(game, {a, b, c});
    // All three must be waiting before the first priority is set, or the order would depend on
    // which one was ready sooner.
    for (const auto& file : {a, b, c}) Reach(game, file.source_url, State::ReadyToDownload);
    game.files.SetDLCFileDownloadPriority(a.source_url, 0.5f);
    // No frame runs between the two calls, so b can still overtake a although a was asked for
    // first. The 7 is cut down to 1, which is still more than 0.5.
    game.files.SetDLCFileDownloadPriority(b.source_url, 7);
    EXPECT_EQ(game.files.GetDLCFile(b.source_url)->DownloadPriority(), 1);
    Reach(game, a.source_url, State::Installed);
    EXPECT_EQ(order, (std::vector<std::string>{"b.json", "a.json"}));
    // c was ready as early as the others but got no priority, so it is not fetched even when the
    // slot is free.
    EXPECT_EQ(game.files.GetDLCFileState(c.source_url), State::ReadyToDownload);

    // The file is still on the list, so removing it leads back to ReadyToDownload and not to None.
    game.files.GetDLCFile(a.source_url)->RequestUninstall();
    EXPECT_EQ(Reach(game, a.source_url, State::ReadyToDownload), State::ReadyToDownload);
    EXPECT_EQ(FilesOnDevice(), std::vector<std::string>{"b.json"});
}

TEST_F(Downloads, ShippedFilesNeedNoWebAndFollowTheGamesVersion) {
    const std::string url = "package/boats.json";
    for (const char* version : {"seven", "eight"}) {
        // Both texts have five bytes and the entry is the same in both rounds, so neither the size
        // nor the list tells that the content is a new one.
        engine::Files::Write(folder / "resources/PrePackedContent/boats.json", version);
        engine::Resources::AddRoot(folder / "resources");
        Game game(*phone);
        Load(game, {{"boats", url, "", 0, Type::Asset}}, ManifestType::EventContent);
        EXPECT_EQ(Reach(game, url, State::Installed), State::Installed);
        EXPECT_EQ(Content(game, url), version);
    }
}

// The addresses come from outside.
TEST_F(Downloads, NoAddressLeadsOutOfTheFolder) {
    std::vector<DLCFileManifest> files;
    // Endings that are no plain file name: "%2e%2e" is ".." in escaped form, and a backslash
    // separates folders on some systems. Each of these files has to get a name of 32 hexadecimal
    // digits instead.
    for (const char* end : {"..", ".", "", ".sources", "GameContentManifest.json", "a?b=c", "%2e%2e", "x\\..\\y"})
        files.push_back({"x", std::string("http://127.0.0.1:1/") + end, "0", 1, Type::Asset});
    files.push_back({"x", "http://127.0.0.1:1/archive", "0", 1, Type::Zip});
    Game game(*phone);
    // Only the paths matter here, so nothing has to be fetched from these addresses.
    game.isEager = false;
    Load(game, files);
    for (const auto& file : game.files.GetDLCFiles()) {
        const std::string name = file->DestinationFilePath().lexically_relative(phone->folder / "DLC");
        const bool isArchive = file->FileName() == "x" && name == "archive.zip";
        EXPECT_TRUE(isArchive || (name.size() == 32 && name.find_first_not_of("0123456789abcdef") == std::string::npos))
            << file->Id() << " lies at " << name;
        // A plain file stays where it was downloaded to. An archive is unpacked to another place,
        // so its two paths differ.
        EXPECT_EQ(file->InstallationFilePath() == file->DestinationFilePath(), !isArchive);
    }
}

TEST_F(Downloads, TheListOfTheGamesFilesComesFromTheBackendOrFromTheLastTime) {
    engine::Files::Write(web / "map.json", "islands");
    engine::Files::Write(web / "more.json", "more");
    // The sum is taken from the file in the web folder, which therefore has to be written before
    // it is offered.
    const auto offer = [this](const char* name) {
        return engine::JsonValue{{"file-name", name},
                                 {"link", server.Url(name)},
                                 {"md5", Content::HashUtils::GetMD5HashStringForFileAtPath(web / name)},
                                 {"size", 7}};
    };
    players.files = engine::JsonValue::array({offer("map.json")});
    using Provider = GameContentManifestProvider;
    // Tells where the list of this start came from. With NextSession a list that arrives later
    // does not touch the running game.
    const auto start = [this](Game& game) {
        Finish(game.files.Initialise(Provider::StartupManifest::RemoteOverLocal, Provider::ReloadPolicy::NextSession,
                                     "1"));
        return game.files.GameContent().ManifestSource();
    };
    const std::string map = server.Url("map.json"), more = server.Url("more.json");
    {
        Game game(*phone);
        EXPECT_EQ(start(game), GameContentManifest::Source::Remote);
        EXPECT_EQ(Reach(game, map, State::Installed), State::Installed);
    }
    players.files.push_back(offer("more.json"));
    players.filesUpdatedAt = "2027-02-01T00:00:00Z";
    {
        // The exchange keeps the usual answer, so that the backend can come back while this game
        // is still running.
        const auto answer =
            std::exchange(backend->answer, [](const auto&) { return FakeBackend::Reply{.status = 404}; });
        Game game(*phone);
        // The same minimum and maximum fix the pause between two refreshes at one second, so the
        // ten seconds below have room for several.
        game.files.GameContent().SetMinSecondsForManifestRefresh(1);
        game.files.GameContent().SetMaxSecondsForManifestRefresh(1);
        EXPECT_EQ(start(game), GameContentManifest::Source::RemoteCached);
        EXPECT_EQ(Reach(game, map, State::Installed), State::Installed);
        backend->answer = answer;
        Play(10);
        EXPECT_EQ(game.files.GetDLCFile(more), nullptr) << "a newer list counts from the next start on";
    }
    {
        const auto offered = std::exchange(players.files, engine::JsonValue::array());
        // The date is later than that of the list before, so it is the emptiness and not the age
        // that makes this refresh an error.
        players.filesUpdatedAt = "2027-03-01T00:00:00Z";
        Game game(*phone);
        EXPECT_EQ(start(game), GameContentManifest::Source::RemoteCached) << "a server that is still being filled";
        EXPECT_TRUE(game.files.GameContent().LastRemoteRefreshResult().WasError);
        EXPECT_EQ(Reach(game, map, State::Installed), State::Installed);
        players.files = offered;
    }
    {
        const auto answer =
            std::exchange(backend->answer, [](const auto&) { return FakeBackend::Reply{.status = 404}; });
        Game game(*phone);
        start(game);
        EXPECT_EQ(Reach(game, map, State::Installed), State::Installed);
        EXPECT_EQ(game.files.GetDLCFile(more), nullptr) << "without a line he goes on with what he has";
        backend->answer = answer;
    }
    // The backend answers again with both files, and now the longer list counts.
    Game game(*phone);
    start(game);
    EXPECT_EQ(Reach(game, more, State::Installed), State::Installed);
}

TEST_F(Downloads, FilesOfEventsAndOffersFollowTheCatalogue) {
    engine::Files::Write(web / "boats.json", "seven");
    MakeZip(web / "cards.zip", {{"card.txt", "hello"}});
    const std::string boats = server.Url("boats.json"), cards = server.Url("cards.zip");
    const std::string sum = Content::HashUtils::GetMD5HashStringForFileAtPath(web / "cards.zip");
    // The two kinds name their files differently: an event has a list of assets with addresses, an
    // offer of the kind "ota" describes a single archive with its sum.
    players.offers = {
        {"regatta",
         {{"kind", "event"}, {"document", {{"assets", {{{"href", boats}, {"type", "json"}, {"rel", "boats"}}}}}}}},
        {"cards",
         {{"kind", "ota"},
          {"document", {{"type", "zip"}, {"data", {{"link", cards}, {"md5", sum}, {"name", "cards"}, {"size", 9}}}}}}}};
    Game game(*phone);
    // Without a pause between refreshes the second CompleteInitialisation below really asks again.
    game.offers.RefreshCooldownSeconds = 0;
    Finish(game.offers.CompleteInitialisation());
    Finish(game.files.Initialise({}, {}, "1"));
    EXPECT_TRUE(game.files.Initialised());
    EXPECT_EQ(Reach(game, boats, State::Installed), State::Installed);
    EXPECT_EQ(Reach(game, cards, State::Installed), State::Installed);
    EXPECT_EQ(FilesOnDevice("Events"), (std::vector<std::string>{"EventsContentManifest.json", "boats.json"}));

    players.offers.erase("cards");
    Finish(game.offers.CompleteInitialisation());
    // Fetching alone changes nothing for a running game. Only this call makes the shorter
    // catalogue count and so takes the cards off the list.
    game.offers.UpdateContentDataAndNotify();
    EXPECT_EQ(Reach(game, cards, State::None), State::None);
    EXPECT_EQ(Reach(game, boats, State::Installed), State::Installed);
    // Each kind has a folder with a manifest of its own. The unpacked cards are gone, while the
    // manifest stays even with nothing left to list.
    EXPECT_EQ(FilesOnDevice("OTA"), std::vector<std::string>{"OTAContentManifest.json"});
}

}  // namespace
}  // namespace Velmora
