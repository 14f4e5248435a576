/*
 * Plays the life of a player's save with a small game made of the real controller, serialization
 * and model provider. Loading turns the stored document into models; saving hands the models to
 * the controller, which writes at once, on a worker or after a delay. A save is accepted only
 * after a load that found a usable document or none at all. Most tests start a new Game to see
 * what a restart would find. The helpers SaveLevel and Store prepare the file, one through the
 * controller and one past it.
 */
#include "core/persistence/player_state/player_state_controller.h"

#include "core/persistence/datastores/data_store_manager.h"
#include "core/persistence/files/encrypted_file_system.h"
#include "core/persistence/player_state/player_state_backend.h"
#include "core/persistence/player_state/player_state_data_store.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/persistence/serialization/progress_model_registrar.h"
#include "engine/base/log.h"
#include "engine/base/storage/joint_write.h"
#include "hidden_object/hidden_object_progress_models.h"
#include "match3/levels/level_stats_models.h"
#include "support/game_folders.h"

namespace Velmora {
namespace {

// A game that does nothing but load and save.
class Game : public IPlayer, public IPlayerProvider {
public:
    // The body runs after the members below are built, so the registrar can fill both of them
    // before anything is loaded.
    Game() { ProgressModelRegistrar(m_serialization, m_models); }
    // True also when there is no save or an unusable one; the controller's State tells these
    // apart. Loading ends on the main thread, so frames have to run while it waits.
    bool Load() {
        const auto load = m_controller.Load();
        while (!load.IsDone()) Frame(0);
        if (load.HasFailed()) return false;
        const PlayerDataObj* save = m_controller.GetSaveData();
        if (!save) return true;
        auto converted = m_serialization.ConvertFromSerializedFormat(save->m_typesDictionary);
        for (auto& model : converted.models) m_models.SetDataModel(save->m_playerID, std::move(model));
        // Entries whose type this program doesn't know are kept, so that the next save can write
        // them back instead of dropping them.
        for (auto& [name, entry] : converted.unknownEntries) m_models.SetUnknownDataModel(name, entry);
        return true;
    }
    // Update may start work, the worker then finishes it, and its result is taken over on the main
    // thread. In this order one frame is enough for a save that has come due.
    void Frame(double seconds) {
        engine::Time::Advance(seconds);
        m_controller.Update();
        engine::WorkerPool::WaitUntilIdle();
        engine::MainThread::RunPosted();
    }
    int& Level() { return m_models.GetForCurrentPlayer<MatchThreeLevelsProgressModel>()->CurrentLevelIndex; }

    const std::string& Identifier() const override { return m_identifier; }
    void RequestWriteProgressSaveDataToExternal(std::string_view requester, bool immediate, bool synchronous,
                                                bool forceOffline) override {
        // The controller writes the data it was last given, so the models must be handed over
        // before the save is requested.
        m_controller.SetSaveData(m_identifier, m_models.DataModels(), m_models.UnknownDataModels());
        m_controller.RequestSave(requester, immediate, synchronous, forceOffline);
    }
    IPlayer& Player() override { return *this; }

    const std::string m_identifier = "Player1";
    // Members are built in this order, and the controller needs the serialization service to exist
    // already.
    SerializationService m_serialization;
    PlayerStateController m_controller{m_serialization};
    GameDataModelProvider m_models{*this};
};

// Looks at the disk when an upload begins.
struct WatchfulBackend : IPlayerStateBackend {
    explicit WatchfulBackend(engine::Path save) : file(std::move(save)) {}
    engine::Task<> UpdateRecord() override { co_return; }
    engine::Task<bool> Save() override {
        ++uploads;
        // Keeps the file as it is when the upload begins, so that a test can see whether the disk
        // came first.
        onDisk = engine::Files::Read(file);
        co_return true;
    }
    void SaveInternalData(SavedModelMap&) override {}
    void LoadInternalData(const SavedModelMap&) override {}

    const engine::Path file;
    std::optional<std::string> onDisk;
    int uploads = 0;
};

class PlayerSave : public GameFoldersTest {
protected:
    const engine::Path m_file = Persistent("Datastores/Velmora.GameManager.PlayerState.PlayerStateDataStore.ds");

    // Starts a game of its own, as a restart would. The result -1 means that the load failed, so
    // it can't be mistaken for a level.
    static int LoadedLevel() {
        Game game;
        return game.Load() ? game.Level() : -1;
    }
    static void SaveLevel(int level) {
        Game game;
        ASSERT_TRUE(game.Load());
        game.Level() = level;
        // Immediate and synchronous, so no frame is needed before the game goes away.
        game.m_models.RequestWriteProgressSaveDataToExternal("test", true, true);
    }
    // Goes past the controller, so a test can store a document that the controller would never
    // write, inside a file that is itself whole.
    static void Store(const std::string& document) {
        DataStoreManager stores;
        stores.RegisterDeviceStorage<PlayerStateDataStore>().SetPlayerState({true, document, "", 0});
        ASSERT_TRUE(stores.Commit<PlayerStateDataStore>() && engine::PlayerFiles::WriteDue());
    }
};

// The models hold no progress before a load. Writing them would replace level 7 with a new
// player's state, so the request is refused and the file stays the same, byte for byte.
TEST_F(PlayerSave, IsRefusedUntilASaveWasLoaded) {
    SaveLevel(7);
    const auto before = engine::Files::Read(m_file);
    {
        engine::LogCapture log;
        Game game;
        game.m_models.RequestWriteProgressSaveDataToExternal("an eager feature", true, true);
        game.Frame(1);
        EXPECT_TRUE(log.Has("The save that an eager feature asked for is refused"));
    }
    EXPECT_EQ(engine::Files::Read(m_file), before);
    EXPECT_EQ(LoadedLevel(), 7);
}

TEST_F(PlayerSave, GathersRequestsAndWritesWhatIsWaitingAtTheEnd) {
    Game game;
    ASSERT_TRUE(game.Load());
    for (int i = 0; i < 5; ++i) {
        game.Level() = 2 + i;
        game.m_models.RequestWriteProgressSaveDataToExternal("test");
        // Four frames of 0.1 seconds are too short for the delay, and the next request starts it
        // again. After the last request two more frames make 0.6 seconds, and by then the file is
        // written.
        for (int frame = 0; frame < 4; ++frame) game.Frame(0.1);
        EXPECT_FALSE(std::filesystem::exists(m_file)) << "each request restarts the delay";
    }
    game.Frame(0.1);
    game.Frame(0.1);
    EXPECT_EQ(LoadedLevel(), 6);
    game.Level() = 9;
    game.m_models.RequestWriteProgressSaveDataToExternal("test");
    // No frame has passed since the request, so Dispose has to write what is waiting.
    game.m_controller.Dispose();
    EXPECT_EQ(LoadedLevel(), 9);
}

// A game that is killed during an upload would otherwise take the level from the backend, and the star from nowhere.
TEST_F(PlayerSave, OfAJointWriteIsOnTheDiskBeforeTheBackendHearsOfIt) {
    WatchfulBackend backend(m_file);
    engine::Container project("the game");
    project.Instance<IPlayerStateBackend>(backend);
    // Made through the container, so that the controller finds the backend registered above.
    const auto game = project.Make<Game>();
    ASSERT_TRUE(game->Load());
    for (int level = 2; level < 5; ++level) {
        {
            const engine::JointWrite together;
            game->Level() = level;
            // Even an immediate, synchronous save waits for the end of the joint write, and the
            // upload must wait with it.
            game->m_models.RequestWriteProgressSaveDataToExternal("a win", true, true);
        }
        game->Frame(0);
        // One upload for each joint write: level 2 is the first, so the count is level - 1.
        EXPECT_EQ(backend.uploads, level - 1);
        EXPECT_EQ(backend.onDisk, engine::Files::Read(m_file));
    }
}

// Sends one document through a worker and right after it a later one directly. For level 2 the
// worker carries 2 and the direct save writes 200; when the worker finishes last, 2 must not land
// on top.
TEST_F(PlayerSave, ALaterDocumentIsNeverWrittenOverByAnEarlierOne) {
    Game game;
    ASSERT_TRUE(game.Load());
    for (int level = 2; level < 60; ++level) {
        game.Level() = level;
        game.m_models.RequestWriteProgressSaveDataToExternal("on a worker", true);
        game.Level() = level * 100;
        game.m_models.RequestWriteProgressSaveDataToExternal("at once", true, true);
        game.Frame(0);
        ASSERT_EQ(LoadedLevel(), level * 100);
    }
}

TEST_F(PlayerSave, ThatCanNotBeUsedIsNeitherTakenForANewPlayerNorWrittenOver) {
    // Checks one kind of unusable file from start to end: the load says what is wrong, neither a
    // request nor Dispose changes the file, and GiveUp makes room for a new player. It also clears
    // the place for the next case.
    const auto expect = [this](engine::FileState state) {
        const auto before = engine::Files::Read(m_file);
        engine::LogCapture log;
        Game game;
        // An unusable file is no failed load, so only the state shows that saving is forbidden.
        ASSERT_TRUE(game.Load());
        EXPECT_EQ(game.m_controller.State(), state);
        EXPECT_FALSE(game.m_controller.CanSave());
        game.m_models.RequestWriteProgressSaveDataToExternal("test", true, true);
        game.m_controller.Dispose();
        EXPECT_EQ(engine::Files::Read(m_file), before);
        game.m_controller.GiveUp();
        ASSERT_TRUE(game.Load());
        EXPECT_EQ(game.m_controller.State(), engine::FileState::Missing);
    };
    // Whatever a later version makes of the rest.
    Store(R"({"m_version": 3, "m_playerID": "Player1", "m_typesDictionary": ["all is new"]})");
    // The version has to be looked at before the rest. The dictionary is a list here, which would
    // otherwise count as damage.
    expect(engine::FileState::TooNew);
    for (const char* text : {"", "null", "{}", R"({"PlayerState": null})"}) {
        SCOPED_TRACE(text);
        // Properly encrypted, so the file can be opened and only the document in it is at fault.
        engine::Files::Write(m_file, EncryptedFileSystem::Encrypt(text));
        expect(engine::FileState::Damaged);
    }
    std::filesystem::create_directories(m_file);
    expect(engine::FileState::Unreadable);
}

TEST_F(PlayerSave, WithADamagedDocumentInsideAWholeFileTheVersionBeforeComesBack) {
    for (const char* damaged :
         {R"({"m_version": 2, "m_types)", R"({"m_version": 2, "m_typesDictionary": "gone"})",
          R"({"m_version": 2, "m_typesDictionary": null})", R"({"m_version": 2, "m_playerID": "Player1"})",
          R"({"m_version": 1, "m_data": "{"})", "null", ""}) {
        SaveLevel(7);
        // This write moves the good save to previous. The file decrypts without trouble, so the
        // load must also judge the document before it settles for this version, and then go back
        // to level 7.
        Store(damaged);
        engine::LogCapture log;
        EXPECT_EQ(LoadedLevel(), 7) << damaged;
    }
}

TEST_F(PlayerSave, KeepsWhatOtherServicesStoreInIt) {
    Store(
        R"({"internalData": {"EventsPlayerState": {"a": [1]}}, "m_version": 2, "m_playerID": "Player1", "m_typesDictionary": {"New.Model": {"x": 1}}})");
    // Loads the document and writes it anew. Neither the internal data nor the unknown model
    // belongs to the level, and both must survive that round trip.
    SaveLevel(3);
    Game game;
    ASSERT_TRUE(game.Load());
    EXPECT_EQ(engine::FormatJson(game.m_controller.GetSaveData()->internalData.at("EventsPlayerState")),
              R"({"a":[1]})");
    EXPECT_TRUE(game.m_models.UnknownDataModels().contains("New.Model"));
}

TEST_F(PlayerSave, AFeatureThatFailsWhileModelsAreSetCostsNoProgress) {
    SaveLevel(7);
    engine::LogCapture log;
    Game game;
    // The listener throws while Load is setting the models. If that stopped the loading, the save
    // below would write a game without its progress.
    game.m_models.OnDataModelSetEvent.Add(
        this, [](const std::string&, IDataModel&) { throw std::runtime_error("a feature's fault"); });
    ASSERT_TRUE(game.Load());
    game.m_models.RequestWriteProgressSaveDataToExternal("test", true, true);
    EXPECT_EQ(LoadedLevel(), 7);
}

TEST_F(PlayerSave, TheProviderTellsOfModelsThatAreSet) {
    Game game;
    int heard = 0;
    game.m_models.OnDataModelSetEvent.Add(this, [&heard](const std::string&, IDataModel&) { ++heard; });
    game.m_models.SetDataModel("Player1", std::make_shared<MatchBackgroundModel>());
    game.m_models.SetDataModel("Somebody", std::make_shared<MatchBackgroundModel>());
    // Two models were set, but listeners hear only of the current player's, so the one for
    // Somebody doesn't count.
    EXPECT_EQ(heard, 1);
    EXPECT_NE(game.m_models.TryGet<MatchBackgroundModel>("Somebody"),
              game.m_models.TryGetForCurrentPlayer<MatchBackgroundModel>());
    // A model of this type is already there, so registering another is refused.
    EXPECT_FALSE(game.m_models.RegisterDataModel(std::make_shared<MatchBackgroundModel>()));
    engine::LogCapture log;
    EXPECT_EQ(game.m_models.Get<HOGUnseenProgressModel>("Somebody"), nullptr);
    EXPECT_TRUE(log.Has("Unable to retrieve Velmora.HOGUnseenProgressModel for player Somebody"));
}

}  // namespace
}  // namespace Velmora
