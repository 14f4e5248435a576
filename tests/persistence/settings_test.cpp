/*
 * Checks where settings come from and who sees a change. RemoteSettingsService starts from the
 * values in the code, lays the built-in file over them and, on each refresh, lets remote blocks of
 * higher priority replace those. Readers get copies, scenes keep the state they began with, and a
 * cached provider keeps settings for each id. The built-in file must be written before a service
 * is made, because the service reads it when it starts.
 */
#include "core/persistence/settings/cached_game_settings_provider.h"
#include "core/persistence/settings/client_update_settings_model.h"
#include "core/persistence/settings/cross_feature_panel_settings_model.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/persistence/settings/remote_settings_service.h"
#include "engine/base/log.h"
#include "support/game_folders.h"

namespace Velmora {
namespace {

struct TideSettingsModel : SettingsModel<TideSettingsModel> {
    // Remote blocks are matched by this text, version included; the built-in file uses k_typeName
    // as its key.
    static constexpr const char* k_typeAndVersion = "kz.tide-settings-model.v2";
    static constexpr const char* k_typeName = "Test.TideSettingsModel";

    // These defaults are what remains when no block can be used, so a height of 3 in the tests
    // means "from the code".
    int height = 3;
    std::vector<int> days = {1, 2};

    DESCRIBE(TideSettingsModel, (GameSettingsDataModel), height, days)
};

class Settings : public GameFoldersTest, public IRemoteSettingsSource {
protected:
    // The fixture is itself the remote source. No value means that the source couldn't be reached,
    // while an empty list means that it was reached and had nothing to say.
    std::optional<std::vector<RemoteSettingsBlock>> UpdateAndGetBlocks() override { return m_blocks; }

    // The text is set between the braces as it is, so a test can also pass something that breaks
    // the whole file.
    void BuiltIn(const std::string& blocks) {
        engine::Files::Write(m_root / "resources/Settings/GameSettings.json",
                             R"({"UserId": "", "DataModels": {)" + blocks + "}}");
        engine::Resources::AddRoot(m_root / "resources");
    }
    static RemoteSettingsBlock Block(int height, float priority) {
        // The type comes from the block's own field; the "anything" inside the data shows that the
        // copy there isn't used.
        return {"kz.tide-settings-model.v2",
                {{"TypeAndVersion", "anything"}, {"Priority", priority}, {"height", height}}};
    }
    static int Height(const RemoteSettingsService& service) {
        return service.GetDataModelCopy<TideSettingsModel>()->height;
    }

    std::optional<std::vector<RemoteSettingsBlock>> m_blocks;
};

TEST_F(Settings, TheHighestPriorityCountsAndTiesKeepWhatIsThere) {
    BuiltIn(
        R"("Test.TideSettingsModel": {"TypeAndVersion": "kz.tide-settings-model.v2", "Priority": 1, "height": 10}, "Unknown": {})");
    engine::LogCapture log;
    RemoteSettingsService service(this);
    EXPECT_EQ(Height(service), 10);
    int updates = 0;
    service.OnRemoteSettingsUpdated.Add(this, [&updates] { ++updates; });

    const RemoteSettingsBlock older{"kz.tide-settings-model.v1", {{"Priority", 9}}};
    // Its priority of 9 would win, but the height is text, so the block is dropped as a whole and
    // 10 stays.
    const RemoteSettingsBlock broken{"kz.tide-settings-model.v2", {{"Priority", 9}, {"height", "high"}}};
    const struct {
        std::vector<RemoteSettingsBlock> blocks;
        int expected;
    } cases[] = {{{Block(20, 1)}, 10},
                 {{Block(20, 2)}, 20},
                 {{Block(20, 2), Block(30, 2)}, 20},
                 {{Block(20, 2), Block(30, 3)}, 30},
                 {{Block(20, -1)}, 10},
                 {{}, 10},
                 {{older}, 10},
                 {{broken}, 10}};
    for (const auto& [blocks, expected] : cases) {
        // Each refresh starts again from the built-in settings: after the case that gives 30, a
        // block of priority -1 leads back to 10 and not to 30.
        m_blocks = blocks;
        EXPECT_TRUE(service.RefreshSettingsFromContentEngine());
        EXPECT_EQ(Height(service), expected);
    }
    // There are eight cases, and each refresh that reaches the source is announced, even when the
    // values come out the same.
    EXPECT_EQ(updates, 8);
    EXPECT_TRUE(log.Has("OTA type not recognised! Type: kz.tide-settings-model.v1"));
    EXPECT_TRUE(log.Has("kz.tide-settings-model.v2: height: expected a whole number, found \"high\""));

    m_blocks = {Block(20, 2)};
    service.RefreshSettingsFromContentEngine();
    // Without an answer from the source the refresh returns false and changes nothing, so 20 stays
    // and still counts as remote.
    m_blocks.reset();
    EXPECT_FALSE(service.RefreshSettingsFromContentEngine());
    EXPECT_EQ(Height(service), 20) << "offline, the last settings stay";
    EXPECT_TRUE(RemoteSettingsService::IsDataModelFromRemote(service.GetDataModelCopy<TideSettingsModel>().get()));
}

TEST_F(Settings, ABadBlockLeavesTheValuesInTheCode) {
    // In turn: another version, no priority, a height of the wrong kind, broken JSON and no entry
    // at all. Each leaves the height at 3 and has to be logged.
    const char* blocks[] = {
        R"("Test.TideSettingsModel": {"TypeAndVersion": "kz.tide-settings-model.v1", "Priority": 1, "height": 10})",
        R"("Test.TideSettingsModel": {"TypeAndVersion": "kz.tide-settings-model.v2", "height": 10})",
        R"("Test.TideSettingsModel": {"TypeAndVersion": "kz.tide-settings-model.v2", "Priority": 1, "height": []})",
        R"("Test.TideSettingsModel": )", ""};
    for (const char* block : blocks) {
        BuiltIn(block);
        engine::LogCapture log;
        EXPECT_EQ(Height(RemoteSettingsService()), 3) << block;
        EXPECT_TRUE(log.Has("The data 'Test.TideSettingsModel' in the embedded settings")) << block;
    }
}

TEST_F(Settings, ReadersHoldCopies) {
    BuiltIn(R"("Test.TideSettingsModel": {"TypeAndVersion": "kz.tide-settings-model.v2", "Priority": 1})");
    engine::LogCapture log;
    RemoteSettingsService service(this);
    GlobalRemoteSettingsProvider provider(&service);
    const SceneRemoteSettingsDataProvider scene(service);
    // Changes only the copy. The next reader still gets 3, which comes from the code because the
    // built-in block names no height.
    provider.GetDataModelCopy<TideSettingsModel>()->height = 99;
    EXPECT_EQ(provider.GetDataModelCopy<TideSettingsModel>()->height, 3);
    int heard = 0;
    // Reads inside the event, to prove that the new values are in place before anyone is told.
    provider.OnRemoteSettingsUpdated.Add(this, [&] { heard = provider.GetDataModelCopy<TideSettingsModel>()->height; });
    m_blocks = {Block(20, 2)};
    service.RefreshSettingsFromContentEngine();
    EXPECT_EQ(heard, 20);
    EXPECT_EQ(scene.GetSettingsData<TideSettingsModel>()->height, 3) << "a scene keeps the settings it began with";
    // Without a service the provider gives null instead of failing.
    EXPECT_EQ(GlobalRemoteSettingsProvider(nullptr).GetDataModelCopy<TideSettingsModel>(), nullptr);
}

// Every settings model of this program must have a valid block among the shipped settings.
TEST_F(Settings, TheShippedSettingsAreComplete) {
    engine::LogCapture log;
    const RemoteSettingsService service;
    const GameSettingsDataModelProvider settings = service.GetSettingsDataModelProviderCopy();
    for (const auto& [name, model] : settings.DataModels()) {
        // Models of the tests are registered in this program too but aren't among the shipped
        // settings, so their prefix exempts them.
        EXPECT_TRUE(model->IsValid() || name.starts_with("Test.")) << name;
    }
    EXPECT_TRUE(service.GetDataModelCopy<CrossFeaturePanelSettingsModel>());
    EXPECT_EQ(service.GetDataModelCopy<ClientUpdateSettingsModel>()->ForceUpdateMinVersion, Version(0, 0, 0));
}

TEST(CachedSettings, AnInstanceKeepsTheSettingsItStartedWith) {
    struct Provider : CachedGameSettingsProvider<TideSettingsModel> {
        Shared GetCachedSettingsForID(const std::string& id) override {
            // Null means that nothing is cached for this id, and GetSettings then takes the remote
            // settings and stores them.
            return cache.contains(id) ? Deserialize(cache[id]) : nullptr;
        }
        void SetCachedSettingForID(const std::string& id, const Shared& settings) override {
            cache[id] = Serialize(*settings);
        }
        void DeleteCachedSettingForID(const std::string& id) override { cache.erase(id); }
        void SaveCachedSettings() override { ++saves; }
        // Asked about the remote settings: above 100 they replace even a cached instance.
        bool ShouldOverrideWithRemoteSettings(const Shared& settings) override { return settings->height > 100; }
        Shared GetRemoteSetting() override { return std::make_shared<TideSettingsModel>(remote); }
        std::map<std::string, std::string> cache;
        TideSettingsModel remote;
        int saves = 0;
    } provider;
    EXPECT_EQ(provider.GetSettings("league")->height, 3);
    provider.remote.height = 4;
    // The cached 3 holds although the remote height is now 4; only a new id such as "other" gets
    // the 4.
    EXPECT_EQ(provider.GetSettings("league")->height, 3);
    EXPECT_EQ(provider.GetSettings("other")->height, 4);
    provider.remote.height = 101;
    EXPECT_EQ(provider.GetSettings("league")->height, 101);
    // One save each for the first "league", for "other" and for the replaced "league"; reading
    // from the cache saves nothing.
    EXPECT_EQ(provider.saves, 3);
    provider.DestroyCachedSettings("league");
    provider.SetOverride(std::make_shared<TideSettingsModel>());
    // The cache entry is gone and the remote height is still 101, so this 3 can only come from the
    // override, which isn't put into the cache either.
    EXPECT_EQ(provider.GetSettings("league")->height, 3);
    EXPECT_FALSE(provider.cache.contains("league"));
}

}  // namespace
}  // namespace Velmora
