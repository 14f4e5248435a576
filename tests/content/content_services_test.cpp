/*
 * Builds packs from source folders and uses them through the services the game binds. PackMaker
 * writes a pack into a shipped folder, Mount points the engine there and mounts it into a fresh
 * container, and the tests then read assets, resolve names, share cached objects and look for
 * damage. Two further tests drive services by hand through engine time: the sweeps that clean up
 * resources, and the monitor that announces events whose assets are complete. Both reset the time
 * first, as it is shared by the process.
 */
#include <gmock/gmock.h>

#include "content/asset_resolution.h"
#include "content/cached_resource_provider.h"
#include "content/content_bindings.h"
#include "content/event_service_assets_monitor_service.h"
#include "content/packs/pack_maker.h"
#include "content/packs/package_list.h"
#include "content/resource_cleanup_service.h"
#include "support/game_folders.h"

namespace Velmora::Content {
namespace {

using testing::ElementsAre;

struct Plot {
    std::string name;
    DESCRIBE(Plot, (), name)
};

class MadePack : public GameFoldersTest {
protected:
    engine::Path Target() const { return m_root / "shipped/packs/V1_ALL_ANY_UNI_DATA"; }
    // The target is the same for all calls, so a second Make in a test works on the pack the first
    // one left.
    void Make(const engine::Path& source) { EXPECT_TRUE(PackMaker(source, Target(), "V1_ALL_ANY_UNI_DATA").Make()); }
    void Mount(engine::Container& container) {
        // The folders come first because the shipped packs are looked for below them, and Target
        // lies in shipped/packs.
        engine::Folders::Set(m_root / "shipped", m_root / "persistent", m_root / "cache");
        BindContent(container);
        MountShippedPacks(container);
    }
};

TEST_F(MadePack, HoldsTheGamesOwnContent) {
    Make("assets/content");
    engine::Container container("test");
    Mount(container);
    auto& cas = container.Get<ContentAbstractionSystem>();
    auto& resolved = container.Get<ResolvedAssetProvider>();
    resolved.AddProperties(*cas.LoadAllText("DATA/AssetManifest.json"), "DATA/AssetManifest.json");
    EXPECT_EQ(resolved.GetLocalisationKey("Coin.Name"), "T[COIN]");
    // What is already a key and no known property comes back unchanged.
    EXPECT_EQ(resolved.GetLocalisationKey("T[PLAY]"), "T[PLAY]");
    // A name can be added once; a second definition throws and doesn't replace the first.
    EXPECT_THROW(resolved.AddProperty("Coin.Name", {}), std::logic_error);

    engine::LogCapture log;
    // One good entry stands beside two bad ones: an unknown type, and data that is cut off. The
    // good one must still get in, while the bad ones answer with their own names.
    resolved.AddProperties(R"({"Fog": {"Name": {"type": "LocalisationKey", "data": "T[FOG]"},
                                       "Smell": {"type": "Perfume", "data": "{}"},
                                       "Half": {"type": "LocalisationKey", "data": "{\"en\": "}}})",
                           "test");
    EXPECT_EQ(resolved.GetLocalisationKey("Fog.Name"), "T[FOG]");
    EXPECT_EQ(resolved.GetLocalisationKey("Fog.Smell"), "Fog.Smell");
    EXPECT_EQ(resolved.GetLocalisationKey("Fog.Half"), "Fog.Half");
    EXPECT_TRUE(log.Has("Fog.Smell"));
}

TEST_F(MadePack, ListsItsFilesSoThatDamagedOnesCanBeNamed) {
    const engine::Path package = m_root / "package";
    for (const char* text : {"texts/one.json", "texts/two.json"}) engine::Files::Write(m_root / text, R"({"a": "b"})");
    for (const char* file : {"sounds/a b.ogg", "sounds/bell.ogg", "font.ttf"})
        engine::Files::Write(package / file, "1234");
    // The texts are reached through a link, so the list has to follow it: texts/two.json is
    // reported below under its path in the package.
    std::filesystem::create_directory_symlink(m_root / "texts", package / "texts");
    // The list records the package as it is now. What follows changes it behind the list's back.
    PackageList::Write(package);
    engine::Files::Write(package / "texts/one.json", R"({"a": "longer"})");
    EXPECT_THAT(PackageList::FindDamaged(package), ElementsAre()) << "an edited text is no damage";
    // Both texts differ from the list, but this one no longer parses, which is what makes it
    // damaged. The font is judged by its size, 2 bytes for 4. The missing sound has a space in its
    // name, which the list must carry through.
    engine::Files::Write(package / "texts/two.json", R"({"a": )");
    engine::Files::Write(package / "font.ttf", "12");
    std::filesystem::remove(package / "sounds/a b.ogg");
    EXPECT_THAT(PackageList::FindDamaged(package),
                testing::UnorderedElementsAre("texts/two.json", "font.ttf", "sounds/a b.ogg"));
}

TEST_F(MadePack, IsLeftAloneWhenSomethingIsWrong) {
    engine::Files::Write(m_root / "source/WORLD/plot.json", "{}");
    // A good pack is made first, so that there is something at the target to lose.
    Make(m_root / "source");
    // Two things have to hold: Make reports failure, and the listing below the target is the same
    // as before. The second operand runs after Make, so it sees what Make left behind.
    const auto isLeftAlone = [](const engine::Path& source, const engine::Path& target) {
        const auto before = engine::Files::ListBelow(target);
        return !PackMaker(source, target, "V1_ALL_ANY_UNI_DATA").Make() && engine::Files::ListBelow(target) == before;
    };
    engine::LogCapture log;
    EXPECT_TRUE(isLeftAlone(m_root / "sauce", Target())) << "a mistyped source";
    // This folder holds a file and no pack. Making a pack removes what its source doesn't have, so
    // taking the folder as a target would cost the letter.
    engine::Files::Write(m_root / "letters/to_mother.txt", "Dear mother");
    EXPECT_TRUE(isLeftAlone(m_root / "source", m_root / "letters")) << "a mistyped target";
    // The link points nowhere, so the source lists a file that can't be opened.
    std::filesystem::create_symlink("gone.json", m_root / "source/link.json");
    EXPECT_TRUE(isLeftAlone(m_root / "source", Target())) << "a source that can't be read";
}

TEST_F(MadePack, ThatIsDamagedIsNoticed) {
    Make("assets/content");
    constexpr int k_depth = 30'000;
    std::string deep = "{\"VirtualMap\": ";
    // Each level opens two braces, and the outermost object one more, so 2 * 30000 + 1 = 60001 are
    // closed at the end; the innermost "{}" closes itself. The text is well-formed JSON, and the
    // mount has to survive its depth and report the pack as damaged.
    for (int i = 0; i < k_depth; ++i) deep += R"({"VirtualSubFolders": {"a": )";
    deep += "{}" + std::string(2 * k_depth + 1, '}');
    for (const std::string& description : {std::string("{"), std::string("null"), deep}) {
        engine::Files::Write(Target() / "Info.json", description);
        engine::LogCapture log;
        engine::Container container("test");
        Mount(container);
        EXPECT_FALSE(AreShippedPacksWhole(container));
    }
    // The empty name is the control: nothing is removed and the pack must count as whole. With a
    // name, that file is missing and it must not.
    for (const char* file : {"", "Data/WORLD/World.json"}) {
        // Made anew each time, since the loop above has spoilt Info.json and each pass may remove
        // a file.
        Make("assets/content");
        if (*file) std::filesystem::remove(Target() / file);
        engine::LogCapture log;
        engine::Container container("test");
        Mount(container);
        EXPECT_EQ(AreShippedPacksWhole(container), !*file) << file;
    }
}

TEST_F(MadePack, FollowsItsSources) {
    engine::Files::Write(m_root / "source/WORLD/plot.json", R"({"name": "Harbour"})");
    engine::Files::Write(m_root / "source/WORLD/sea.png", "picture");
    engine::Files::Write(m_root / "source/old.txt", "old");
    Make(m_root / "source");
    const auto bundle = Target() / "AssetBundles/V1_ALL_ANY_UNI_DATA_WORLD";
    const auto before = engine::Files::Read(bundle);
    std::filesystem::remove(m_root / "source/old.txt");
    // The content stays and just the time moves on by an hour. The bundle must come out the same
    // byte for byte, so a source's time may not find its way into it.
    std::filesystem::last_write_time(m_root / "source/WORLD/sea.png",
                                     std::filesystem::file_time_type::clock::now() + std::chrono::hours(1));
    Make(m_root / "source");
    EXPECT_EQ(engine::Files::Read(bundle), before);
    // What has left the source leaves the pack as well.
    EXPECT_FALSE(std::filesystem::exists(Target() / "Data/old.txt"));

    engine::Container container("test");
    Mount(container);
    auto& cas = container.Get<ContentAbstractionSystem>();
    EXPECT_EQ(cas.LoadAsset<TextAsset>("WORLD/sea.png")->bytes, "picture");
    EXPECT_EQ(cas.LoadAllText("old.txt"), std::nullopt);

    auto& cache = container.Get<CachedResourceProvider>();
    // Both loads give the same cached object, but each gets a token of its own and counts as a
    // reference.
    const auto first = CacheUtils::LoadJSONFromCAS<Plot>(cache, cas, "WORLD/plot.json"),
               second = CacheUtils::LoadJSONFromCAS<Plot>(cache, cas, "WORLD/plot.json");
    EXPECT_EQ(first.object, second.object);
    EXPECT_EQ(first.object->name, "Harbour");
    EXPECT_NE(first.token, second.token);
    // Asking this way finds the cached object and adds no reference, so the count below is still
    // 2.
    EXPECT_EQ(CacheUtils::GetOrLoadJSONFromCAS<Plot>(cache, cas, "WORLD/plot.json").object, first.object);
    EXPECT_EQ(cache.GetReferencesCount("WORLD/plot.json"), 2);
    EXPECT_THROW(cache.TryGetObject<int>("WORLD/plot.json"), std::bad_cast);
    // A token can give back its own reference once. The second call changes nothing, and the
    // object stays until the other token is given back too.
    cache.DiscardObject("WORLD/plot.json", first.token);
    cache.DiscardObject("WORLD/plot.json", first.token);
    EXPECT_TRUE(cache.IsCached("WORLD/plot.json"));
    cache.DiscardObject("WORLD/plot.json", second.token);
    EXPECT_FALSE(cache.IsCached("WORLD/plot.json"));
}

TEST(ResourceCleanup, RunsOneAtATime) {
    engine::Time::Reset();
    // A sweep stays unfinished until the test completes its source, which makes it visible whether
    // a second one starts beside it.
    std::vector<engine::TaskSource<>> sweeps;
    ResourceCleanupService service([&sweeps] { return sweeps.emplace_back().GetTask(); });
    const auto frame = [&service] {
        engine::Time::Advance(0.02);
        service.Update();
    };
    EXPECT_FALSE(service.TryScheduleCleanupForReason(ResourceCleanupRequestReason::PreFeature));
    // Three requests are gathered into one sweep. It doesn't start in the next frame but in the
    // one after.
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(service.TryScheduleCleanupForReason(ResourceCleanupRequestReason::PostFeature));
    frame();
    EXPECT_EQ(sweeps.size(), 0u);
    frame();
    EXPECT_EQ(sweeps.size(), 1u);
    // Asked for twice while a sweep runs: nothing starts beside it, and once it is complete a
    // single further sweep covers both requests.
    service.PerformCleanupNow();
    service.PerformCleanupNow();
    frame();
    EXPECT_EQ(sweeps.size(), 1u);
    sweeps[0].Complete();
    frame();
    EXPECT_EQ(sweeps.size(), 2u);
    sweeps[1].Complete();
    frame();
    EXPECT_EQ(sweeps.size(), 2u);
    EXPECT_TRUE(service.TryPerformAndWaitOnCleanupNowForReason(ResourceCleanupRequestReason::PostFeature).IsDone());
}

TEST(EventAssets, EventsAppearOnceTheyAreComplete) {
    // Stands in for the event service: installed says which events are complete, and refreshes
    // counts how often the monitor has announced a change.
    struct : IEventAssets {
        std::set<std::string> installed;
        int refreshes = 0;
        void Update(const std::vector<std::string>&) override {}
        bool AllAssetsInstalledForEvent(const std::string& eventId) const override {
            return installed.contains(eventId);
        }
        void RefreshEventsFromContentEngine() override { ++refreshes; }
    } assets;
    engine::Time::Reset();
    EventServiceAssetsMonitorService monitor(assets);
    const auto pass = [&monitor](double seconds) {
        // Time goes in steps of a tenth of a second with an update after each, as frames would do,
        // so the monitor can't skip over its own interval in one leap.
        for (double passed = 0; passed < seconds; passed += 0.1) {
            engine::Time::Advance(0.1);
            monitor.Update();
        }
    };
    monitor.OnContentEngineDataUpdated({"a", "b"});
    assets.installed = {"a"};
    // Event a is complete at once but is announced after more than 1.5 seconds, and within about
    // 2.5.
    pass(1.5);
    EXPECT_EQ(assets.refreshes, 0);
    pass(1);
    EXPECT_EQ(assets.refreshes, 1);
    // Ten more seconds bring nothing new: a has been announced already and b is still incomplete.
    pass(10);
    EXPECT_EQ(assets.refreshes, 1);
    assets.installed = {"a", "b"};
    pass(10);
    EXPECT_EQ(assets.refreshes, 2);
}

}  // namespace
}  // namespace Velmora::Content
