/*
 * Lets downloads fail in many ways and checks what remains: bad answers, broken archives, a kill
 * half way, a silent server, a cut line and a full disk. In each case a file has to be there whole
 * or not at all, and no leftovers may stay in the folder. Several tests allow a single attempt, so
 * that a failure shows as CriticalError instead of being followed by another try. Others change
 * the list or the conditions while the game runs and expect the file to arrive after all.
 */
#include <csignal>

#include <sys/resource.h>

#include "downloads_test.h"
#include "support/cut_line.h"

namespace Velmora {
namespace {

TEST_F(Downloads, WhateverGoesWrongLeavesNothingBehind) {
    // A page that answers in place of the file, as the login of a public network does. The
    // download itself has to fail, not the check that comes after it.
    engine::Files::Write(web / "login/map.json", "<html>Please log in</html>");
    engine::Files::Write(web / "page.zip", "<html>");
    engine::Files::Write(web / "empty.zip", "");
    engine::Files::Write(web / "sum.json", "changed on its way");
    // Two of the entries would land outside the folder. They are left out, and the archive still
    // installs with the one that remains.
    MakeZip(web / "climber.zip", {{"../../escaped.txt", "x"}, {"/escaped.txt", "x"}, {"ok.txt", "fine"}});
    const struct {
        DLCFileManifest file;
        State end;
        DLCFile::ErrorType error = DLCFile::ErrorType::None;
    } cases[] = {
        {Entry("missing.json", Type::Asset, "0"), State::CriticalError, DLCFile::ErrorType::DownloadFailure},
        {Entry("login/map.json"), State::CriticalError, DLCFile::ErrorType::DownloadFailure},
        {Entry("page.zip", Type::Zip), State::CriticalError, DLCFile::ErrorType::InstallationFailure},
        {Entry("empty.zip", Type::Zip), State::CriticalError, DLCFile::ErrorType::InstallationFailure},
        {Entry("sum.json", Type::Asset, "0"), State::CriticalError, DLCFile::ErrorType::VerificationFailure},
        {Entry("climber.zip", Type::Zip), State::Installed},
    };
    // The sums are compared here. Without that the wrong sum of sum.json would go unnoticed.
    Game game(*phone, true);
    game.files.SetMaxDownloadAttempts(1);
    std::vector<DLCFileManifest> files;
    for (const auto& [file, end, error] : cases) files.push_back(file);
    // An entry without a usable type is not taken in at all, so the game knows no file for its
    // address.
    const DLCFileManifest unknown{"unknown", server.Url("unknown"), "0", 1, Type::None};
    files.push_back(unknown);
    Load(game, files);
    EXPECT_FALSE(game.files.GetDLCFile(unknown.source_url));
    for (const auto& [file, end, error] : cases) {
        EXPECT_EQ(Reach(game, file.source_url, end), end) << file.asset_id;
        EXPECT_EQ(game.files.GetDLCFile(file.source_url)->Error(), error) << file.asset_id;
    }
    // Leaves a moment for the remains of the failed files to be deleted before the folder is
    // looked at.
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
    // Nothing is really killed. Each entry lays out the folder as a kill at that moment would
    // leave it: a partial .temp file, an archive with a part cut to "fl", or a whole part. No case
    // has a zip_manifest.data, so the unpacked parts must not pass for a finished installation.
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
        // Takes away what the round before installed, so that only the staged remains are found.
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
    // Long enough to be caught while it is still downloading.
    engine::Files::Write(web / "slow/big.json", std::string(200'000, 'x'));
    // The first two share the name map.json, and their contents are both three bytes long. Neither
    // the name nor the size tells them apart, only the address.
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
        // Just the new map.json is left, without a piece of the download that was called off.
        EXPECT_EQ(FilesOnDevice().size(), 1u);
    }
    // The device now holds "new" under the name map.json, while the list asks for the file from
    // the old address.
    Game later(*phone);
    Load(later, {old});
    EXPECT_EQ(Reach(later, old.source_url, State::Installed), State::Installed);
    EXPECT_EQ(Content(later, old.source_url), "old") << "a file of the same name is no reason not to fetch it";
}

TEST_F(Downloads, AStandstillEndsInAnotherAttempt) {
    engine::Files::Write(web / "map.json", "islands");
    // Takes connections and says nothing.
    const int silent = ::socket(AF_INET, SOCK_STREAM, 0);
    // No port is given, so the system picks a free one. It is read back with getsockname before
    // the address is put together.
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    ::bind(silent, reinterpret_cast<sockaddr*>(&address), size);
    ::getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size);
    ::listen(silent, 4);
    const std::string url = fmt::format("http://127.0.0.1:{}/map.json", ntohs(address.sin_port));
    Game game(*phone);
    // The system completes connections to a listening socket even if nobody accepts them. The
    // download therefore waits for an answer, and only this limit of one second ends it.
    game.files.SetDownloadRequestTimeoutInSeconds(1);
    Load(game, {{"map.json", url, "0", 1, Type::Asset}});
    Reach(game, url, State::Downloading);
    // The attempts are not limited to one here, so the file goes back to waiting and not to
    // CriticalError.
    EXPECT_EQ(Reach(game, url, State::ReadyToDownload), State::ReadyToDownload);
    ::close(silent);
}

TEST_F(Downloads, AFileThatIsListedAgainComesAfterAll) {
    engine::Files::Write(web / "slow/big.json", std::string(10'000, 'x'));
    const DLCFileManifest slow = Entry("slow/big.json");
    Game game(*phone);
    Load(game, {slow});
    // Once the file is dropped in the middle of its download, and once after it was installed.
    for (const State at : {State::Downloading, State::Installed}) {
        ASSERT_EQ(Reach(game, slow.source_url, at), at);
        // It is still on its way out when the second list comes.
        const auto dropping = game.files.LoadDLCManifest({ManifestType::GameContent, {}});
        Load(game, {slow});
        EXPECT_EQ(Reach(game, slow.source_url, State::Installed), State::Installed);
        EXPECT_EQ(Content(game, slow.source_url).size(), 10'000u);
    }
}

TEST_F(Downloads, ALineCutAtAnyByteLeavesAWholeFileOrNone) {
    engine::Files::Write(web / "map.json", "islands");
    const CutLine line(server);
    // Has to be more than the head of the answer and the seven bytes of content together, so that
    // the last addresses deliver the file whole.
    constexpr std::size_t k_most = 400;
    std::vector<DLCFileManifest> files;
    // One address for each length from 0 to 400, which makes 401 files.
    for (std::size_t bytes = 0; bytes <= k_most; ++bytes)
        files.push_back({"map.json", line.Url(bytes, "map.json"), "0", 7, Type::Asset});
    Game game(*phone);
    game.files.SetDownloadSlots(10);
    // A cut comes at the same byte each time, so further attempts would only take longer.
    game.files.SetMaxDownloadAttempts(1);
    Load(game, files);
    // Waits until each file has ended in one of the two states, whichever it is.
    RunUntil(game, [&game, &files] {
        return game.files.GetDLCFiles({}, State::Installed).size() +
                   game.files.GetDLCFiles({}, State::CriticalError).size() ==
               files.size();
    });
    bool wasWhole = false;
    for (const DLCFileManifest& file : files) {
        const bool isWhole = game.files.GetDLCFileState(file.source_url) == State::Installed;
        EXPECT_EQ(Content(game, file.source_url), isWhole ? "islands" : "nothing") << file.source_url;
        // Once enough bytes get through, more of them must not break the file again. The results
        // may change from failed to whole a single time.
        EXPECT_GE(isWhole, wasWhole) << file.source_url;
        wasWhole = isWhole;
    }
    // Without this the test would also pass if no file had ever arrived.
    EXPECT_TRUE(wasWhole);
}

// Nothing that this program writes may be longer, as if the disk were full.
class ShortDisk {
public:
    // The limit holds for each file that the process writes. Going beyond it raises SIGXFSZ, which
    // would end the program. With the signal ignored the write fails with an error instead. The
    // hard limit stays as it was, because the soft one could not be raised above it again.
    explicit ShortDisk(rlim_t bytes) {
        std::signal(SIGXFSZ, SIG_IGN);
        ::getrlimit(RLIMIT_FSIZE, &m_before);
        const rlimit small{bytes, m_before.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &small);
    }
    // Gives the old limit back, so that the disk has room again from the end of the scope on.
    ~ShortDisk() { ::setrlimit(RLIMIT_FSIZE, &m_before); }
    // A copy would put the limit back a second time, at a moment of its own.
    ShortDisk(const ShortDisk&) = delete;
    ShortDisk& operator=(const ShortDisk&) = delete;

private:
    rlimit m_before{};
};

TEST_F(Downloads, AFullDiskKeepsNothingAndTheNextAttemptFindsRoom) {
    engine::Files::Write(web / "map.json", "islands");
    engine::Files::Write(web / "long.json", std::string(3'000'000, 'x'));
    MakeZip(web / "pack.zip", {{"a.txt", "flat"}, {"long.txt", std::string(3'000'000, 'x')}});
    const DLCFileManifest map = Entry("map.json"), pack = Entry("pack.zip", Type::Zip), longFile = Entry("long.json");
    DLCFileManifest endless = Entry("map.json");
    // The addition makes it another address and so another file than map.json, though both come
    // from the same content on the web.
    endless.source_url += "?endless";
    // A stated size of 2 to the power of 60 bytes, which no disk has room for.
    endless.size = std::int64_t{1} << 60;
    Game game(*phone);
    game.files.SetMaxDownloadAttempts(1);
    {
        // The files on the web are written before this, as the limit would hit them too. At one
        // million bytes map.json fits, while the texts of three million do not.
        const ShortDisk disk(1'000'000);
        Load(game, {endless, pack, longFile, map});
        EXPECT_EQ(Reach(game, map.source_url, State::Installed), State::Installed);
        for (const auto& file : {endless, pack, longFile})
            EXPECT_EQ(Reach(game, file.source_url, State::CriticalError), State::CriticalError) << file.source_url;
        Play(0.2);
        EXPECT_EQ(FilesOnDevice(), std::vector<std::string>{"map.json"});
    }
    // The endless one is left out, since it would not fit without the limit either.
    for (const auto& file : {pack, longFile}) {
        game.files.TryAgain(file.source_url);
        EXPECT_EQ(Reach(game, file.source_url, State::Installed), State::Installed) << file.source_url;
    }
    EXPECT_EQ(Content(game, pack.source_url, "long.txt").size(), 3'000'000u);
}

TEST_F(Downloads, WhatNeverCameIsTriedAgainWhenTheConnectionIsBack) {
    engine::Files::Write(web / "boats.json", "seven");
    // There is no sails.json on the web yet, so its sum cannot be taken. The "0" does no harm
    // later, because this game is made without asking for checksums.
    const DLCFileManifest boats = Entry("boats.json"), sails = Entry("sails.json", Type::Asset, "0");
    Game game(*phone);
    game.files.SetMaxDownloadAttempts(1);
    Load(game, {boats, sails});
    EXPECT_EQ(Reach(game, sails.source_url, State::CriticalError), State::CriticalError);
    EXPECT_EQ(Reach(game, boats.source_url, State::Installed), State::Installed) << "the other one goes its own way";
    engine::Files::Write(web / "sails.json", "white");
    // Takes up the failed files without being told their addresses, unlike TryAgain. The file has
    // to be on the web by then, as only one attempt is allowed.
    game.files.TryFailedDownloadsAgain();
    EXPECT_EQ(Reach(game, sails.source_url, State::Installed), State::Installed);
}

}  // namespace
}  // namespace Velmora
