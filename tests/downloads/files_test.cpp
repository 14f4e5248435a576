#include "backend/device_test.h"
#include "content/dlc/files/dlc_service.h"
#include "content/packs/hash_utils.h"
#include "support/make_zip.h"
#include "support/web_server.h"

namespace Velmora {
namespace {

using State = DLCFile::FSMState;
using Type = DLCFileManifest::Type;

// A device that downloads from a real web server.
class Downloads : public DeviceTest {
protected:
    ~Downloads() override { engine::Web::Stop(); }

    // What a start of the game brings up.
    struct Game {
        explicit Game(Device& device, bool useChecksum = false)
            : offers(device.root, device.connectivity, device.time), files(device.root, offers, useChecksum) {
            files.SetDownloadSlots(4);
            files.OnDLCFileStateChange.Add(this, [this](const DLCFile& file) {
                states.push_back(file.State());
                if (file.State() == State::ReadyToDownload && isEager) files.SetDLCFileDownloadPriority(file.Id(), 1);
            });
        }
        ~Game() { engine::Frame::EndAll(); }
        ContentEngineService offers;
        DLCService files;
        std::vector<State> states;
        bool isEager = true;
    };
    DLCFileManifest Entry(const std::string& name, Type type = Type::Asset, std::string checksum = "") {
        if (checksum.empty()) checksum = Content::HashUtils::GetMD5HashStringForFileAtPath(web / name);
        return {name, server.Url(name), checksum, 1, type};
    }
    void Load(Game& game, std::vector<DLCFileManifest> files, ManifestType type = ManifestType::GameContent) {
        Finish(game.files.LoadDLCManifest({type, std::move(files)}));
    }
    // Lets the game run until the file gets there; the web lives in real time.
    State Reach(Game& game, const std::string& id, State wanted, int seconds = 20) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
        while (game.files.GetDLCFileState(id) != wanted && std::chrono::steady_clock::now() < end) {
            game.files.Update();
            Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return game.files.GetDLCFileState(id);
    }
    std::string Content(Game& game, const std::string& id, const std::string& inner = "") {
        const engine::Path path = game.files.GetDLCFileInstallationPath(id);
        return engine::Files::Read(inner.empty() ? path : path / inner).value_or("nothing");
    }
    std::vector<std::string> FilesOnDevice(const std::string& kind = "DLC") {
        std::vector<std::string> names;
        for (const engine::Path& path : engine::Files::ListBelow(phone->folder / kind))
            names.push_back(path.lexically_relative(phone->folder / kind));
        std::erase(names, ".sources");
        return names;
    }

    engine::LogCapture log;
    const engine::Path web = folder / "web";
    WebServer server{web, "location /slow/ { limit_rate 20k; } location /login/ { default_type text/html; }"};
    const std::unique_ptr<Device> phone = Start("phone");
};

TEST_F(Downloads, AFileComesAndIsThereAtTheNextStart) {
    engine::Files::Write(web / "map.json", "islands");
    MakeZip(web / "pack.zip", {{"a/b.txt", "deep"}, {"c.txt", "flat"}, {"a/", ""}});
    const DLCFileManifest map = Entry("map.json"), pack = Entry("pack.zip", Type::Zip);
    for (const bool useChecksum : {true, false}) {
        Game game(*phone, useChecksum);
        Load(game, {map, pack});
        ASSERT_EQ(Reach(game, map.source_url, State::Installed), State::Installed);
        ASSERT_EQ(Reach(game, pack.source_url, State::Installed), State::Installed);
        EXPECT_EQ(Content(game, map.source_url), "islands");
        EXPECT_EQ(Content(game, pack.source_url, "a/b.txt"), "deep");
        EXPECT_EQ(FilesOnDevice(),
                  (std::vector<std::string>{"map.json", "pack/a/b.txt", "pack/c.txt", "pack/zip_manifest.data"}));
        const bool isFirst = useChecksum;
        EXPECT_EQ(std::ranges::count(game.states, State::Downloading), isFirst ? 2 : 0);
    }
    // A part of it got lost: the whole is fetched again when somebody asks for that.
    std::filesystem::remove(phone->folder / "DLC/pack/c.txt");
    Game game(*phone);
    Load(game, {map, pack});
    EXPECT_EQ(Reach(game, pack.source_url, State::CriticalError), State::CriticalError);
    Play(0.2);
    EXPECT_EQ(FilesOnDevice(), std::vector<std::string>{"map.json"});
    game.files.GetDLCFile(pack.source_url)->ResetErrorState();
    EXPECT_EQ(Reach(game, pack.source_url, State::Installed), State::Installed);
}

TEST_F(Downloads, WhateverGoesWrongLeavesNothingBehind) {
    engine::Files::Write(web / "login/map.json", "<html>Please log in</html>");
    engine::Files::Write(web / "page.zip", "<html>");
    engine::Files::Write(web / "sum.json", "changed on its way");
    MakeZip(web / "climber.zip", {{"../../escaped.txt", "x"}, {"/escaped.txt", "x"}, {"ok.txt", "fine"}});
    const struct {
        DLCFileManifest file;
        State end;
        DLCFile::ErrorType error = DLCFile::ErrorType::None;
    } cases[] = {
        {Entry("missing.json", Type::Asset, "0"), State::CriticalError, DLCFile::ErrorType::DownloadFailure},
        {Entry("login/map.json"), State::CriticalError, DLCFile::ErrorType::DownloadFailure},
        {Entry("page.zip", Type::Zip), State::CriticalError, DLCFile::ErrorType::InstallationFailure},
        {Entry("sum.json", Type::Asset, "0"), State::CriticalError, DLCFile::ErrorType::VerificationFailure},
        {Entry("climber.zip", Type::Zip), State::Installed},
    };
    Game game(*phone, true);
    game.files.SetMaxDownloadAttempts(1);
    std::vector<DLCFileManifest> files;
    for (const auto& [file, end, error] : cases) files.push_back(file);
    Load(game, files);
    for (const auto& [file, end, error] : cases) {
        EXPECT_EQ(Reach(game, file.source_url, end), end) << file.asset_id;
        EXPECT_EQ(game.files.GetDLCFile(file.source_url)->Error(), error) << file.asset_id;
    }
    Play(0.2);
    EXPECT_EQ(FilesOnDevice(), (std::vector<std::string>{"climber/ok.txt", "climber/zip_manifest.data"}));
    EXPECT_FALSE(std::filesystem::exists(phone->folder / "escaped.txt"));
}

TEST_F(Downloads, AKillAtAnyMomentLeavesAWholeFileOrNone) {
    engine::Files::Write(web / "map.json", "islands");
    MakeZip(web / "pack.zip", {{"c.txt", "flat"}});
    const DLCFileManifest map = Entry("map.json"), pack = Entry("pack.zip", Type::Zip);
    const engine::Path home = phone->folder / "DLC";
    const std::string archive = *engine::Files::Read(web / "pack.zip");
    const struct {
        const char* moment;
        std::function<void()> leave;
    } cases[] = {
        {"downloading", [&] { engine::Files::Write(home / "map.json.temp", "isl"); }},
        {"unpacking",
         [&] {
             engine::Files::Write(home / "pack.zip", archive);
             engine::Files::Write(home / "pack/c.txt", "fl");
         }},
        {"deleting", [&] { engine::Files::Write(home / "pack/c.txt", "flat"); }},
    };
    for (const auto& [moment, leave] : cases) {
        std::filesystem::remove_all(home);
        leave();
        Game game(*phone);
        Load(game, {map, pack});
        Reach(game, map.source_url, State::Installed);
        Reach(game, pack.source_url, State::Installed);
        EXPECT_EQ(Content(game, map.source_url), "islands") << moment;
        EXPECT_EQ(Content(game, pack.source_url, "c.txt"), "flat") << moment;
        EXPECT_EQ(FilesOnDevice(), (std::vector<std::string>{"map.json", "pack/c.txt", "pack/zip_manifest.data"}));
    }
}

TEST_F(Downloads, ANewListReplacesTheOldOneWhateverIsUnderWay) {
    engine::Files::Write(web / "old/map.json", "old");
    engine::Files::Write(web / "new/map.json", "new");
    engine::Files::Write(web / "slow/big.json", std::string(200'000, 'x'));
    const DLCFileManifest old = Entry("old/map.json"), fresh = Entry("new/map.json"), slow = Entry("slow/big.json");
    {
        Game game(*phone);
        Load(game, {old, slow});
        Reach(game, old.source_url, State::Installed);
        Reach(game, slow.source_url, State::Downloading);
        // Of the same name, and while the other one is still there.
        Load(game, {fresh});
        EXPECT_EQ(Reach(game, fresh.source_url, State::Installed), State::Installed);
        EXPECT_EQ(Content(game, fresh.source_url), "new");
        EXPECT_EQ(Reach(game, slow.source_url, State::None), State::None) << "it was called off and forgotten";
        EXPECT_EQ(Reach(game, old.source_url, State::None), State::None);
        EXPECT_EQ(FilesOnDevice().size(), 1u);
    }
    Game later(*phone);
    Load(later, {old});
    EXPECT_EQ(Reach(later, old.source_url, State::Installed), State::Installed);
    EXPECT_EQ(Content(later, old.source_url), "old") << "a file of the same name is no reason not to fetch it";
}

TEST_F(Downloads, TheMostUrgentComeFirstAndOthersNever) {
    for (const char* name : {"a.json", "b.json", "c.json"}) engine::Files::Write(web / name, name);
    const DLCFileManifest a = Entry("a.json"), b = Entry("b.json"), c = Entry("c.json");
    Game game(*phone);
    game.isEager = false;
    game.files.SetDownloadSlots(0);  // one all the same
    std::vector<std::string> order;
    game.files.OnDLCFileStateChange.Add(&order, [&order](const DLCFile& file) {
        if (file.State() == State::Installed) order.push_back(file.FileName());
    });
    Load(game, {a, b, c});
    for (const auto& file : {a, b, c}) Reach(game, file.source_url, State::ReadyToDownload);
    game.files.SetDLCFileDownloadPriority(a.source_url, 0.5f);
    game.files.SetDLCFileDownloadPriority(b.source_url, 7);
    EXPECT_EQ(game.files.GetDLCFile(b.source_url)->DownloadPriority(), 1);
    Reach(game, a.source_url, State::Installed);
    EXPECT_EQ(order, (std::vector<std::string>{"b.json", "a.json"}));
    EXPECT_EQ(game.files.GetDLCFileState(c.source_url), State::ReadyToDownload);

    game.files.GetDLCFile(a.source_url)->RequestUninstall();
    EXPECT_EQ(Reach(game, a.source_url, State::ReadyToDownload), State::ReadyToDownload);
    EXPECT_EQ(FilesOnDevice(), std::vector<std::string>{"b.json"});
}

TEST_F(Downloads, AStandstillEndsInAnotherAttempt) {
    engine::Files::Write(web / "map.json", "islands");
    // Takes connections and says nothing.
    const int silent = ::socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    ::bind(silent, reinterpret_cast<sockaddr*>(&address), size);
    ::getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size);
    ::listen(silent, 4);
    const std::string url = fmt::format("http://127.0.0.1:{}/map.json", ntohs(address.sin_port));
    Game game(*phone);
    game.files.SetDownloadRequestTimeoutInSeconds(1);
    Load(game, {{"map.json", url, "0", 1, Type::Asset}});
    Reach(game, url, State::Downloading);
    EXPECT_EQ(Reach(game, url, State::ReadyToDownload), State::ReadyToDownload);
    ::close(silent);
}

TEST_F(Downloads, ShippedFilesNeedNoWebAndFollowTheGamesVersion) {
    const std::string url = "package/boats.json";
    for (const char* version : {"seven", "eight"}) {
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
    for (const char* end : {"..", ".", "", ".sources", "GameContentManifest.json", "a?b=c", "%2e%2e", "x\\..\\y"})
        files.push_back({"x", std::string("http://127.0.0.1:1/") + end, "0", 1, Type::Asset});
    files.push_back({"x", "http://127.0.0.1:1/archive", "0", 1, Type::Zip});
    Game game(*phone);
    game.isEager = false;
    Load(game, files);
    for (const auto& file : game.files.GetDLCFiles()) {
        const std::string name = file->DestinationFilePath().lexically_relative(phone->folder / "DLC");
        const bool isArchive = file->FileName() == "x" && name == "archive.zip";
        EXPECT_TRUE(isArchive || (name.size() == 32 && name.find_first_not_of("0123456789abcdef") == std::string::npos))
            << file->Id() << " lies at " << name;
        EXPECT_EQ(file->InstallationFilePath() == file->DestinationFilePath(), !isArchive);
    }
}

TEST_F(Downloads, TheListOfTheGamesFilesComesFromTheBackendOrFromTheLastTime) {
    engine::Files::Write(web / "map.json", "islands");
    engine::Files::Write(web / "more.json", "more");
    const auto offer = [this](const char* name) {
        return engine::JsonValue{{"file-name", name},
                                 {"link", server.Url(name)},
                                 {"md5", Content::HashUtils::GetMD5HashStringForFileAtPath(web / name)},
                                 {"size", 7}};
    };
    players.files = {offer("map.json")};
    using Provider = GameContentManifestProvider;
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
        const auto answer =
            std::exchange(backend->answer, [](const auto&) { return FakeBackend::Reply{.status = 404}; });
        Game game(*phone);
        game.files.GameContent().SetMinSecondsForManifestRefresh(1);
        game.files.GameContent().SetMaxSecondsForManifestRefresh(1);
        EXPECT_EQ(start(game), GameContentManifest::Source::RemoteCached);
        EXPECT_EQ(Reach(game, map, State::Installed), State::Installed);
        backend->answer = answer;
        Play(10);
        EXPECT_EQ(game.files.GetDLCFile(more), nullptr) << "a newer list counts from the next start on";
    }
    backend->answer = [](const auto&) { return FakeBackend::Reply{.status = 404}; };
    Game game(*phone);
    start(game);
    EXPECT_EQ(Reach(game, more, State::Installed), State::Installed);
}

TEST_F(Downloads, FilesOfEventsAndOffersFollowTheCatalogue) {
    engine::Files::Write(web / "boats.json", "seven");
    MakeZip(web / "cards.zip", {{"card.txt", "hello"}});
    const std::string boats = server.Url("boats.json"), cards = server.Url("cards.zip");
    const std::string sum = Content::HashUtils::GetMD5HashStringForFileAtPath(web / "cards.zip");
    players.offers = {
        {"regatta",
         {{"kind", "event"}, {"document", {{"assets", {{{"href", boats}, {"type", "json"}, {"rel", "boats"}}}}}}}},
        {"cards",
         {{"kind", "ota"},
          {"document", {{"type", "zip"}, {"data", {{"link", cards}, {"md5", sum}, {"name", "cards"}, {"size", 9}}}}}}}};
    Game game(*phone);
    game.offers.RefreshCooldownSeconds = 0;
    Finish(game.offers.CompleteInitialisation());
    Finish(game.files.Initialise({}, {}, "1"));
    EXPECT_TRUE(game.files.Initialised());
    EXPECT_EQ(Reach(game, boats, State::Installed), State::Installed);
    EXPECT_EQ(Reach(game, cards, State::Installed), State::Installed);
    EXPECT_EQ(FilesOnDevice("Events"), (std::vector<std::string>{"EventsContentManifest.json", "boats.json"}));

    players.offers.erase("cards");
    Finish(game.offers.CompleteInitialisation());
    game.offers.UpdateContentDataAndNotify();
    EXPECT_EQ(Reach(game, cards, State::None), State::None);
    EXPECT_EQ(Reach(game, boats, State::Installed), State::Installed);
    EXPECT_EQ(FilesOnDevice("OTA"), std::vector<std::string>{"OTAContentManifest.json"});
}

}  // namespace
}  // namespace Velmora
