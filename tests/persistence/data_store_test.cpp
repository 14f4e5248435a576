/*
 * Checks that data stores survive restarts, kills and damaged files, and that encrypted files
 * notice changes. Most tests run for four kinds, encrypted or plain and of the device or the
 * player, through the static functions of Kind. Since Save() and Load() both make a new
 * DataStoreManager, what Load() returns has come from the disk. The tests then put files in the
 * places where a save keeps its current, staging and previous versions, and look at which one is
 * picked. The last groups test the manager and the encrypted format by themselves.
 */
#include <sys/wait.h>
#include <csignal>

#include "core/persistence/datastores/data_store_manager.h"
#include "core/persistence/files/encrypted_file_system.h"
#include "engine/base/log.h"
#include "support/game_folders.h"

namespace Velmora {
namespace {

// A small store with a text and a number. The setters go through SetField, which is how a change
// becomes known to the manager and gets into the patches.
class NoteStore : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Test.NoteStore";

    const std::string& Note() const { return m_note; }
    void SetNote(std::string note) { SetField(m_note, std::move(note), "Note"); }
    void SetCount(int count) { SetField(m_count, count, "Count"); }
    int Count() const { return m_count; }

private:
    std::string m_note;
    int m_count = 0;

    DESCRIBE(NoteStore, (), m_note, m_count)
};
// The same fields written as readable JSON, so that tests can also look into the files.
class PlainNoteStore : public NoteStore {
public:
    static constexpr const char* k_typeName = "Test.PlainNoteStore";
    static constexpr bool k_isUnencrypted = true;
    DESCRIBE(PlainNoteStore, (NoteStore))
};

constexpr bool k_device = false, k_player = true;

// Binds a store type to the way it is registered, so that one test body serves all four
// combinations.
template <class Store, bool IsPlayer>
struct Kind {
    static Store& Register(DataStoreManager& stores) {
        if constexpr (IsPlayer) return stores.RegisterPlayerStorage<Store>();
        else return stores.RegisterDeviceStorage<Store>();
    }
    static void Save(const std::string& note) {
        DataStoreManager stores;
        Register(stores).SetNote(note);
        // Commit comes first, as WriteDue writes what is waiting by then. ASSERT_TRUE ends only
        // this function, not the test that called it.
        ASSERT_TRUE(stores.Commit<Store>() && engine::PlayerFiles::WriteDue());
    }
    static std::string Load() {
        DataStoreManager stores;
        return Register(stores).Note();
    }
    static engine::Path File(const std::string& version = "") {
        // The version stands before the ending: the staging file of a player's NoteStore is
        // Datastores/Test.NoteStore-latest.staging.ds, that of the device's is
        // Datastores/Test.NoteStore.staging.ds.
        return std::string("Datastores/") + Store::k_typeName + (IsPlayer ? "-latest" : "") + version + ".ds";
    }
};

template <class K>
class DataStores : public GameFoldersTest {};
using Kinds = testing::Types<Kind<NoteStore, k_device>, Kind<PlainNoteStore, k_device>, Kind<NoteStore, k_player>,
                             Kind<PlainNoteStore, k_player>>;
TYPED_TEST_SUITE(DataStores, Kinds);

TYPED_TEST(DataStores, KeepsWhatWasCommittedAndNothingElse) {
    EXPECT_EQ(TypeParam::Load(), "");
    // Loading alone must leave no trace; the folder appears with the first save.
    EXPECT_FALSE(std::filesystem::exists(this->Persistent("Datastores")));
    TypeParam::Save("first");
    TypeParam::Save("second");
    EXPECT_EQ(TypeParam::Load(), "second");
    EXPECT_FALSE(std::filesystem::exists(this->Persistent(TypeParam::File(".staging"))));
}

// A kill leaves one of these on the disk; each must give a whole version back, and the next save must work.
TYPED_TEST(DataStores, EveryInterruptedSaveLeavesAWholeVersion) {
    const auto file = [this](const char* version) { return this->Persistent(TypeParam::File(version)); };
    TypeParam::Save("old");
    // Copies of really saved files serve as building blocks, so the encrypted kinds get valid
    // contents too.
    std::filesystem::copy(file(""), this->m_root / "old");
    TypeParam::Save("new");
    std::filesystem::copy(file(""), this->m_root / "new");

    const auto expect = [&](const char* when, const char* expected) {
        EXPECT_EQ(TypeParam::Load(), expected) << when;
        // The first load may tidy up the files; the second shows that it left them in a state that
        // gives the same version.
        EXPECT_EQ(TypeParam::Load(), expected) << when << ", second load";
        TypeParam::Save("next");
        EXPECT_EQ(TypeParam::Load(), "next") << when;
    };
    const auto lay = [&](std::vector<std::pair<const char*, const char*>> files) {
        // std::filesystem::copy fails if the target exists, so all three places are cleared first.
        // Removing a file that is not there is no error.
        for (const char* version : {"", ".staging", ".previous"}) std::filesystem::remove(file(version));
        for (const auto& [version, content] : files) std::filesystem::copy(this->m_root / content, file(version));
    };
    lay({{"", "old"}});
    engine::Files::Write(file("").string() + ".new-1-1", "half a fi");
    expect("while the new version was written beside", "old");
    // A save writes the staging file, moves the current one to .previous, then moves the staging
    // file into its place. A whole staging file is therefore newer than the current one and wins.
    lay({{"", "old"}, {".staging", "new"}});
    expect("before the old version was moved", "new");
    lay({{".previous", "old"}, {".staging", "new"}});
    expect("between the two moves", "new");
    // The previous version is still there after a finished save and must not be preferred to the
    // current one.
    lay({{".previous", "old"}, {"", "new"}});
    expect("after both", "new");
}

TYPED_TEST(DataStores, ADamagedFileGivesWayToTheVersionBeforeAndIsKept) {
    const engine::Path file = this->Persistent(TypeParam::File());
    const engine::Path aside = file.string() + ".damaged";
    TypeParam::Save("good");
    TypeParam::Save("damaged");
    const std::string whole = *engine::Files::Read(file);
    // The second save moved "good" here; it is the version that has to come back.
    const std::string previous = *engine::Files::Read(this->Persistent(TypeParam::File(".previous")));

    // An empty file, a block of zeros, JSON with something after its end, and valid JSON that is
    // no object. Cut-off files of many lengths follow.
    std::vector<std::string> damages = {"", std::string(300, '\0'), "{}}", "[1,2]"};
    for (std::size_t size = 1; size < whole.size(); size += 7) damages.push_back(whole.substr(0, size));
    // A plain store begins with the brace of its JSON object, so any other first byte means an
    // encrypted one.
    if (whole[0] != '{') {
        // Encryption notices any change; in a plain file some changes only make another text.
        for (std::size_t at = 4; at < whole.size(); at += 5) {
            damages.push_back(whole);
            damages.back()[at] ^= 0x20;
        }
    }
    for (const std::string& damage : damages) {
        engine::LogCapture log;
        engine::Files::Write(file, damage);
        // Loading repairs the files, so both versions are laid out anew and the file set aside is
        // removed; otherwise a round could pass on what the one before left.
        engine::Files::Write(this->Persistent(TypeParam::File(".previous")), previous);
        std::filesystem::remove(aside);
        ASSERT_EQ(TypeParam::Load(), "good") << "with " << damage.size() << " bytes";
        EXPECT_EQ(engine::Files::Read(aside), damage);
        EXPECT_TRUE(log.Has(file.string()));
        EXPECT_TRUE(log.Has("the last good version was restored"));
    }
}

TYPED_TEST(DataStores, WithNothingWholeTheDefaultsHoldAndTheFileIsKept) {
    TypeParam::Save("only");
    const engine::Path file = this->Persistent(TypeParam::File());
    engine::Files::Write(file, "nonsense");
    engine::LogCapture log;
    // Even a first save can be restored, although there was no older version to move aside.
    EXPECT_EQ(TypeParam::Load(), "only") << "what was written once has a copy";
    engine::Files::Write(file, "more nonsense");
    engine::Files::Write(this->Persistent(TypeParam::File(".previous")), "more nonsense");
    EXPECT_EQ(TypeParam::Load(), "");
    // The newly damaged file replaces "nonsense", which the load before had set aside under the
    // same name.
    EXPECT_EQ(engine::Files::Read(file.string() + ".damaged"), "more nonsense");
    TypeParam::Save("new start");
    EXPECT_EQ(TypeParam::Load(), "new start");
}

TYPED_TEST(DataStores, AHalfWrittenStagingFileIsDropped) {
    TypeParam::Save("good");
    // Cut off in the middle of a text, so it is no JSON; at 11 bytes it is also shorter than the
    // 28 that an encrypted file has before its contents.
    engine::Files::Write(this->Persistent(TypeParam::File(".staging")), R"({"Note":"ha)");
    engine::LogCapture log;
    EXPECT_EQ(TypeParam::Load(), "good");
    EXPECT_FALSE(std::filesystem::exists(this->Persistent(TypeParam::File(".staging"))));
}

// Kills a process that saves without pause, at moments that nobody chose, and expects every commit it reported.
TYPED_TEST(DataStores, SurvivesKillsAtAnyMoment) {
    // Makes the files large enough for a kill to fall into the writing of one.
    const std::string ballast(20'000, 'x');
    int last = 0;
    for (int round = 0; round < 12; ++round) {
        int reports[2];
        ASSERT_EQ(::pipe(reports), 0);
        // fork() copies only the calling thread. Workers running now would be missing in the
        // child, and a lock one of them held would stay locked there.
        engine::WorkerPool::Stop();
        const pid_t child = ::fork();
        if (child == 0) {
            DataStoreManager stores;
            auto& store = TypeParam::Register(stores);
            // The child leaves this loop only through _exit or the kill, so it never gets into the
            // rest of the test or runs the parent's cleanup.
            for (int count = last + 1;; ++count) {
                store.SetNote(ballast + std::to_string(count));
                store.SetCount(count);
                if (!stores.template Commit<std::remove_reference_t<decltype(store)>>()) ::_exit(1);
                if (!engine::PlayerFiles::WriteDue()) ::_exit(1);
                // Reported only after WriteDue has succeeded, so a number in the pipe stands for a
                // version that must be on the disk.
                if (::write(reports[1], &count, sizeof count) != sizeof count) ::_exit(1);
            }
        }
        ::close(reports[1]);
        // Three reports show that the child is well into saving. The pause after them grows with
        // the round, from 0 to 7.7 milliseconds, to move the moment of the kill.
        for (int i = 0; i < 3; ++i)
            ASSERT_EQ(::read(reports[0], &last, sizeof last), static_cast<ssize_t>(sizeof last));
        ::usleep(static_cast<useconds_t>(round * 700));
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        // Fetches the reports still in the pipe, so that last is the final one. The loop ends
        // because no writing end is open any more: the parent closed its own and the child is
        // dead.
        while (::read(reports[0], &last, sizeof last) == sizeof last) {}
        ::close(reports[0]);

        DataStoreManager stores;
        const auto& store = TypeParam::Register(stores);
        EXPECT_GE(store.Count(), last);
        // The kill can come after a version was written and before it was reported, so one more
        // than the last report is right too.
        EXPECT_LE(store.Count(), last + 1);
        // Text and number were set together; if they differ, the file mixes two versions.
        EXPECT_EQ(store.Note(), ballast + std::to_string(store.Count()));
        // The next child counts on from what is really on the disk, not from the last report.
        last = store.Count();
    }
}

class DataStoreManagerTest : public GameFoldersTest {};

TEST_F(DataStoreManagerTest, ChangesOfAPlayersStoreAreKeptAsPatches) {
    for (const int count : {1, 2, 3}) {
        DataStoreManager stores;
        auto& store = stores.RegisterPlayerStorage<PlainNoteStore>();
        // Two changes before a commit make one patch with the final value, so 100, 200 and 300
        // must not turn up in the file.
        store.SetCount(count * 100);
        store.SetCount(count);
        stores.Commit<PlainNoteStore>();
        stores.Commit<PlainNoteStore>();  // nothing changed
    }
    ASSERT_TRUE(engine::PlayerFiles::WriteDue());
    const auto patches =
        engine::ParseJson(*engine::Files::Read(Persistent("Datastores/Test.PlainNoteStore-patches.ds")), "patches");
    ASSERT_EQ(patches.size(), 3u);
    // A patch holds the changed field alone; the note was not touched and is missing.
    EXPECT_EQ(patches[2]["Patches"], engine::JsonValue({{"Count", 3}}));
    EXPECT_TRUE(DateTime::FromText(patches[2]["PatchTime"].get<std::string>()));
}

TEST_F(DataStoreManagerTest, OnlyTheRegisteredStoreIsSaved) {
    DataStoreManager stores;
    EXPECT_THROW(stores.Get<NoteStore>(), std::out_of_range);
    stores.RegisterDeviceStorage<NoteStore>();
    engine::LogCapture log;
    // An instance of the right type is not enough: it has to be the one the manager holds, or a
    // stray copy could overwrite the player's data.
    EXPECT_FALSE(stores.Commit(NoteStore()));
    EXPECT_TRUE(log.Has("Provided instance is not the active storage for Test.NoteStore, won't save"));
    EXPECT_TRUE(stores.Commit(stores.Get<NoteStore>()));

    stores.Delete<NoteStore>();
    EXPECT_FALSE(stores.Exists<NoteStore>());
    // is_empty throws if the folder is missing, so Delete must clear the files and leave the
    // folder.
    EXPECT_TRUE(std::filesystem::is_empty(Persistent("Datastores")));
}

TEST_F(DataStoreManagerTest, TheLogNamesChangesButNotTheirValues) {
    std::string logged;
    const int listener =
        engine::Log::AddListener([&logged](engine::LogLevel, const std::string& text) { logged += text; });
    DataStoreManager stores;
    stores.RegisterDeviceStorage<NoteStore>().SetNote("my secret");
    // The listener refers to a local string, so it is removed before that string goes out of
    // scope.
    engine::Log::RemoveListener(listener);
    EXPECT_NE(logged.find("Note"), std::string::npos);
    EXPECT_EQ(logged.find("secret"), std::string::npos);
}

class EncryptedFiles : public GameFoldersTest {};

TEST_F(EncryptedFiles, HaveTheirFormAndNoticeChanges) {
    const auto save = [](std::string_view contents) {
        EncryptedFileSystem::SaveFile(StorageType::Permanent, "a/file", contents);
    };
    const auto load = [] { return EncryptedFileSystem::LoadFile(StorageType::Permanent, "a/file"); };
    const engine::Path path = Persistent("a/file");
    save("");
    // 28 bytes come before the contents, which are padded to blocks of 16. Padding is added even
    // to nothing, hence 28 + 16 = 44.
    EXPECT_EQ(engine::Files::Read(path)->size(), 44u);
    EXPECT_EQ(load().File, "");
    EXPECT_FALSE(load().HashTamperDetected);

    save("sixteen letters!");
    const std::string whole = *engine::Files::Read(path);
    // Sixteen letters fill a block, and the padding takes another one: 32 bytes.
    EXPECT_EQ(whole.size(), 28u + 32u);
    // The version number 1, lowest byte first. The length is given because the text would
    // otherwise end at the first zero.
    EXPECT_EQ(whole.substr(0, 4), std::string("\1\0\0\0", 4));
    EXPECT_EQ(load().File, "sixteen letters!");

    // Flips one bit of the whole file and loads it; changes do not add up from call to call.
    const auto change = [&](std::size_t at) {
        std::string changed = whole;
        changed[at] ^= 1;
        engine::Files::Write(path, changed);
        return load();
    };
    engine::LogCapture log;
    EXPECT_FALSE(change(0).HashTamperDetected) << "the version is not checked";
    EXPECT_TRUE(change(6).HashTamperDetected);
    EXPECT_TRUE(change(20).HashTamperDetected);
    // Byte 20 belongs to the check and not to what decryption needs, so the contents still come
    // back beside the warning.
    EXPECT_EQ(change(20).File, "sixteen letters!");
    EXPECT_TRUE(change(59).HashTamperDetected);

    // One byte short of the 28, so there is nothing to decrypt: the contents are empty and the
    // warning is set.
    engine::Files::Write(path, whole.substr(0, 27));
    EXPECT_EQ(load().File, "");
    EXPECT_TRUE(load().HashTamperDetected);
    // Leaves 22 bytes of contents, no multiple of 16. Decryption fails, and File has no value at
    // all instead of an empty text.
    engine::Files::Write(path, whole.substr(0, 50));
    EXPECT_FALSE(load().File);
    EXPECT_TRUE(log.Has("Exception decrypting file - a/file, this may be the result of tampering."));
}

}  // namespace
}  // namespace Velmora
