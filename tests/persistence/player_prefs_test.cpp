/*
 * Checks preferences kept per player and a loader for JSON models. PlayerPrefsUtils puts the id of
 * the current login in front of each key of a shared engine::Preferences, so changing the login
 * changes whose values are seen. ModelLoader reads its text on a worker or at once when the model
 * is needed, and a background load ends only when the main thread runs what was posted.
 */
#include "core/persistence/player_prefs_utils.h"

#include "core/persistence/serialization/model_loader.h"
#include "engine/base/log.h"
#include "support/game_folders.h"

namespace Velmora {
namespace {

// The id can change in the middle of a test, and an empty one means that nobody is logged in.
struct Login : IBackendIdentity {
    std::string Id() const override { return id; }
    std::string id;
};

class PlayerPrefs : public GameFoldersTest {};

TEST_F(PlayerPrefs, EachPlayerHasTheirOwnAndTheyOutliveTheProgram) {
    Login login;
    {
        engine::Preferences stored(Persistent("preferences.json"));
        PlayerPrefsUtils preferences(stored, &login);
        preferences.SetPlayerInt("muteBGM", 1);
        login.id = "A1B2";
        // Player A1B2 has no value yet, so the one set before the login counts until they set
        // their own.
        EXPECT_EQ(preferences.TryGetPlayerInt("muteBGM"), 1) << "whoever turned the music off stays undisturbed";
        preferences.SetPlayerInt("muteBGM", 0);
        EXPECT_EQ(preferences.TryGetPlayerInt("muteBGM"), 0);
        preferences.SetPlayerBool("console", false);
        preferences.SetPlayerTimeOffset("timeOffset", -std::chrono::hours(2));
        EXPECT_EQ(stored.GetText("A1B2timeOffset"), "-02:00:00");
    }
    engine::Preferences stored(Persistent("preferences.json"));
    PlayerPrefsUtils preferences(stored, &login);
    EXPECT_EQ(preferences.TryGetPlayerBool("console"), false);
    EXPECT_EQ(preferences.TryGetPlayerTimeOffset("timeOffset"), -std::chrono::hours(2));
    login.id = "C3";
    // C3 has no offset, and none was set without a login, so there is nothing to fall back on.
    EXPECT_FALSE(preferences.TryGetPlayerTimeOffset("timeOffset"));
    preferences.ResetKZRPlayerPrefs();
    login.id = "";
    EXPECT_FALSE(preferences.TryGetPlayerInt("muteBGM"));
}

struct World {
    std::string name;
    DESCRIBE(World, (), name)
};

TEST(ModelLoader, LoadsOnceAheadOfTimeOrWhenNeeded) {
    // Atomic, because the reader may run on a worker thread.
    std::atomic<int> reads = 0;
    ModelLoader<World> loader("WORLD/World.json", [&reads](const std::string&) -> std::optional<std::string> {
        ++reads;
        return R"({"name": "Tern Bay"})";
    });
    const auto finish = [] {
        engine::WorkerPool::WaitUntilIdle();
        engine::MainThread::RunPosted();
    };
    loader.LoadNonBlocking();
    // The second call finds a load in progress and starts no other, so reads stays at 1.
    loader.LoadNonBlocking();
    EXPECT_TRUE(loader.IsLoadInProgress());
    finish();
    EXPECT_TRUE(loader.IsLoaded());
    EXPECT_EQ(loader.TryLoadOrGetModel()->name, "Tern Bay");
    EXPECT_EQ(reads, 1);

    loader.Shutdown();
    loader.LoadNonBlocking();
    // Shutdown has dropped the model, and it is needed before the worker has delivered. It is
    // loaded at once, and the late result must not replace it.
    const auto needed = loader.TryLoadOrGetModel();
    finish();
    EXPECT_EQ(loader.TryLoadOrGetModel(), needed) << "what is in use stays";
}

TEST(ModelLoader, ABrokenModelIsReportedAndMayBeLoadedAgain) {
    engine::LogCapture log;
    // The reader sees this variable by reference, so the test can turn the file from broken to
    // missing to whole.
    std::optional<std::string> text = "{";
    ModelLoader<World> loader("WORLD/World.json", [&text](const std::string&) { return text; });
    loader.LoadNonBlocking();
    engine::WorkerPool::WaitUntilIdle();
    engine::MainThread::RunPosted();
    EXPECT_FALSE(loader.IsLoadInProgress());
    EXPECT_TRUE(log.Has("WORLD/World.json: parse error at line 1"));
    text.reset();
    EXPECT_EQ(loader.TryLoadOrGetModel(), nullptr);
    EXPECT_TRUE(log.Has("WORLD/World.json is missing"));
    text = R"({"name": "back"})";
    EXPECT_EQ(loader.TryLoadOrGetModel()->name, "back");
}

}  // namespace
}  // namespace Velmora
