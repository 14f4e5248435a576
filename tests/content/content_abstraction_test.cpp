/*
 * Runs the content system against small packs that the tests write to disk: a pack is mounted, its
 * files are asked for by virtual path, and both the answer and the log are checked. MakePack lays
 * out a pack folder as the pack manager expects it. The system then finds the entry, reads it from
 * the data folder or through the bundle manager, and hands assets to the registered loader.
 * Asynchronous loads need Settle before their result is read. The tests cover priorities, damaged
 * packs, patches and how long bundles stay loaded.
 */
#include "content/content_abstraction_system.h"

#include <gmock/gmock.h>
#include <zip.h>

#include "content/cask.h"
#include "content/packs/content_utils.h"
#include "content/packs/pack_utils.h"
#include "engine/base/frame_time.h"
#include "engine/base/main_thread.h"
#include "engine/base/worker_pool.h"
#include "support/game_folders.h"

namespace Velmora::Content {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

struct Picture {
    std::string pixels;
};

class ContentSystem : public GameFoldersTest {
protected:
    void SetUp() override {
        GameFoldersTest::SetUp();
        // A loader works in two steps: this function takes the file's bytes and may throw, and the
        // function it returns builds the object. The content "broken" throws in the first step,
        // which is how a failing load is brought about below.
        m_loaders.Register<Picture>([](AssetFile file) {
            if (file.bytes == "broken") throw std::runtime_error("no picture");
            return [pixels = std::move(file.bytes)] { return std::make_shared<Picture>(Picture{pixels}); };
        });
    }
    void TearDown() override {
        // Work still under way has to end while the managers and the folder exist, since the base
        // class and the destructors come next.
        Settle();
        GameFoldersTest::TearDown();
    }
    static void Settle() {
        // Work on the pool may post to the main thread and posted work may start more on the pool,
        // so one round isn't enough. Twenty rounds bound the wait: a chain of more than twenty
        // such turns would still be unfinished afterwards.
        for (int i = 0; i < 20; ++i) {
            engine::WorkerPool::WaitUntilIdle();
            engine::MainThread::RunPosted();
        }
    }

    // A pack with files in "Data" and in bundles, named "BUNDLE:file".
    engine::Path MakePack(const std::string& name, const std::vector<std::pair<std::string, std::string>>& files,
                          const std::vector<std::pair<std::string, AssetBundleInfo>>& bundles = {}, int priority = 0) {
        // The folder gets "Data" for loose files, "AssetBundles" with one zip archive per bundle,
        // and Info.json, which describes both. The pack is only written here; a test still has to
        // mount the folder it gets back.
        const engine::Path folder = m_root / "packs" / name;
        PackInfo info;
        info.Name = name;
        info.VirtualMap = std::make_unique<VirtualFolderInfo>();
        for (const auto& [bundle, description] : bundles) {
            info.AssetBundles[bundle] = description;
            std::filesystem::create_directories(folder / "AssetBundles");
            zip* archive = zip_open((folder / "AssetBundles" / bundle).c_str(), ZIP_CREATE, nullptr);
            for (const auto& [file, content] : files) {
                // The colon is part of the comparison, so a bundle "B" doesn't take in the files
                // of a bundle "BASE".
                if (!file.starts_with(bundle + ":")) continue;
                // The source points at the caller's content and doesn't copy it: the last 0 tells
                // libzip not to free the buffer. The data is read when the archive is closed, so
                // files must stay alive until then. The name loses its bundle, so "B:b.json" is
                // stored as "b.json".
                zip_file_add(archive, file.substr(bundle.size() + 1).c_str(),
                             zip_source_buffer(archive, content.data(), content.size(), 0), 0);
            }
            zip_close(archive);
        }
        for (const auto& [file, content] : files) {
            // Without a colon find gives npos, and npos + 1 wraps round to 0, so substr below
            // keeps the whole name. For "B:b.json" the colon is at 1 and the name starts at 2.
            const auto colon = file.find(':');
            VirtualResourceInfo resource;
            resource.FileSystemPath = resource.Name = file.substr(colon + 1);
            resource.Pack = name;
            resource.Priority = priority;
            if (colon == file.npos) {
                engine::Files::Write(folder / "Data" / file, content);
            } else {
                resource.Type = VirtualResourceType::AssetBundleResource;
                resource.AssetBundle = {file.substr(0, colon)};
            }
            // Loose and bundled files all go into the virtual folder F. Tests therefore ask for
            // "F/b.json" and needn't know which bundle holds it.
            info.VirtualMap->AddSubFolder("F").AddResource(std::move(resource));
        }
        engine::Files::Write(folder / "Info.json", engine::FormatJson(engine::ToJson(info), true));
        return folder;
    }

    // The order matters: the bundle manager takes references to the packs and loaders, and the
    // system to all three. Declared this way they are built after what they use and destroyed
    // before it.
    ContentPackManager m_packs;
    AssetLoaders m_loaders;
    AssetBundleManager m_bundles{m_packs, m_loaders};
    ContentAbstractionSystem m_cas{m_packs, m_bundles, m_loaders};
};

TEST_F(ContentSystem, FindsDataWhereverItLies) {
    // The texts differ in encoding. a.json opens with the UTF-8 byte order mark, which must not
    // show in the result. wide.txt is UTF-16, little-endian by its mark FF FE: 41 00 is U+0041,
    // "A", and AC 20 is U+20AC, the euro sign. Its length of 6 is given because the zero byte
    // would otherwise end the string.
    const auto base = MakePack(
        "BASE",
        {{"a.json", "\xEF\xBB\xBF{}"}, {"wide.txt", std::string("\xFF\xFE\x41\x00\xAC\x20", 6)}, {"B:b.json", "[1]"}},
        {{"B", {.RetentionMode = AssetBundleRetentionMode::ReferenceCount}}});
    EXPECT_TRUE(m_packs.AddPackWithPath(base));
    EXPECT_EQ(m_cas.LoadAllText("F/a.json"), "{}");
    EXPECT_EQ(m_cas.LoadAllText("F/wide.txt"), "A\u20AC");
    EXPECT_EQ(m_cas.LoadAllText("F/b.json"), "[1]");
    EXPECT_FALSE(m_bundles.TryGetLoadedAssetBundle("B"));  // given back at once
    EXPECT_EQ(m_cas.LoadAllText("F/nothing"), std::nullopt);

    // Priority 1 beats the 0 of BASE, so a.json now comes from NEWER while b.json, which NEWER
    // lacks, still comes from BASE. Removing NEWER uncovers the older a.json again.
    const auto newer = MakePack("NEWER", {{"a.json", "2"}}, {}, 1);
    EXPECT_TRUE(m_packs.AddPackWithPath(newer));
    auto text = m_cas.LoadAllTextAsync("F/a.json");
    auto packed = m_cas.LoadAllTextAsync("F/b.json");
    Settle();
    EXPECT_EQ(text.Result(), "2");
    EXPECT_EQ(packed.Result(), "[1]");
    EXPECT_TRUE(m_packs.RemovePackWithPath(newer, true));
    EXPECT_EQ(m_cas.LoadAllText("F/a.json"), "{}");

    EXPECT_THAT(*m_cas.GetResourceNamesAtPath("F", {.full = true}),
                UnorderedElementsAre("F/a.json", "F/wide.txt", "F/b.json"));
    // The search starts at the root and goes down into F. Without data files just the bundled
    // b.json is left.
    EXPECT_THAT(*m_cas.GetResourceNamesAtPath("", {.recursive = true, .includeData = false}), ElementsAre("F/b.json"));
    // A folder that doesn't exist gives no list at all, which differs from an empty list.
    EXPECT_EQ(m_cas.GetResourceNamesAtPath("G", {}), std::nullopt);
}

TEST_F(ContentSystem, WhatCantBeLoadedIsNamedAndAnsweredWithNothing) {
    m_packs.AddPackWithPath(
        MakePack("P", {{"gone.txt", "x"}, {"B:a.png", "p"}, {"B:broken.png", "broken"}}, {{"B", {}}}));
    // The file goes after the pack is mounted, so the virtual tree still lists it and the failure
    // comes up at the read.
    std::filesystem::remove(m_root / "packs/P/Data/gone.txt");
    engine::LogCapture log;
    EXPECT_EQ(m_cas.LoadAllText("F/gone.txt"), std::nullopt);
    auto gone = m_cas.LoadAllTextAsync("F/gone.txt");
    Settle();
    EXPECT_EQ(gone.Result(), std::nullopt);
    EXPECT_TRUE(log.Has("F/gone.txt can't be read from"));
    // A picture in a bundle isn't text. The entry exists, so the log tells its type and extension
    // and not that it is missing.
    EXPECT_EQ(m_cas.LoadAllText("F/a.png"), std::nullopt);
    EXPECT_TRUE(log.Has("(type: AssetBundleResource  extension: png)"));
    EXPECT_FALSE(m_cas.LoadAsset<Picture>("F/gone.txt"));
    EXPECT_FALSE(m_cas.LoadAsset<Picture>("F/broken.png"));
    // The exception from the loader must not escape on the asynchronous path either: the task ends
    // with an empty result and the log names the asset and its bundle.
    auto broken = m_cas.LoadAssetAsync<Picture>("F/broken.png");
    Settle();
    EXPECT_FALSE(broken.Result());
    EXPECT_TRUE(log.Has("Failed to load asset broken.png from AssetBundle B"));
}

TEST_F(ContentSystem, PathsThatLeaveTheirPackAreRefused) {
    // The file really exists, so an empty answer below can't be put down to a missing file.
    engine::Files::Write(m_root / "packs/secret.txt", "secret");
    // Each path would lead to packs/secret.txt. From EVIL/Data, "../../" climbs to packs;
    // "x/../../../" goes one down and three up to the same place; the third entry does it through
    // the name of its bundle. The braces are doubled because fmt reads a single one as a
    // placeholder.
    engine::Files::Write(m_root / "packs/EVIL/Info.json",
                         fmt::format(R"({{"Name": "EVIL", "VirtualMap": {{"VirtualResources": {{
        "up": {{"Name": "up", "FileSystemPath": "../../secret.txt", "Pack": "EVIL"}},
        "inside": {{"Name": "inside", "FileSystemPath": "x/../../../secret.txt", "Pack": "EVIL"}},
        "root.txt": {{"Name": "root.txt", "FileSystemPath": "a", "Pack": "EVIL", "Type": 1, "AssetBundle": {{"Name": "../../secret.txt"}}}}
        }}}}, "AssetBundles": {{"../../secret.txt": {{}}}}}})"));
    // Such a pack still mounts, as the refusal comes when one of its files is asked for.
    ASSERT_TRUE(m_packs.AddPackWithPath(m_root / "packs/EVIL"));
    engine::LogCapture log;
    for (const char* path : {"up", "inside", "root.txt"}) {
        EXPECT_EQ(m_cas.LoadAllText(path), std::nullopt) << path;
        EXPECT_TRUE(log.Has("Pack EVIL names a file outside its folder")) << path;
    }
    // Absolute paths and those that climb are refused, and so are "a/.." and the empty path, which
    // would name the folder itself. Backslashes are refused as separators too, even where the path
    // would end up inside.
    for (const char* path : {"/etc/passwd", "..", "a/..", "a\\..\\b", ""})
        EXPECT_FALSE(ContentUtils::PathInside("/x", path)) << path;
}

TEST_F(ContentSystem, DamagedPacksNameThemselvesAndTheGameGoesOn) {
    // In turn: a null document, a name of the wrong type, a number where a resource is expected,
    // text that is cut off, and an empty file. All give the same message with the path of the
    // description.
    for (const char* text :
         {"null", "{\"Name\": []}", "{\"Name\": \"P\",\n \"VirtualMap\": {\"VirtualResources\": {\"a\": 1}}}",
          "{\"Name\": \"P\"", ""}) {
        SCOPED_TRACE(text);
        engine::Files::Write(m_root / "packs/BAD/Info.json", text);
        engine::LogCapture log;
        EXPECT_FALSE(m_packs.AddPackWithPath(m_root / "packs/BAD"));
        EXPECT_TRUE(log.Has("packs/BAD/Info.json failed to deserialize"));
    }
    engine::LogCapture log;
    // A folder without a description gets a message of its own, apart from one that can't be
    // parsed.
    EXPECT_FALSE(m_packs.AddPackWithPath(m_root / "packs/NONE"));
    EXPECT_TRUE(log.Has("Couldn't find PackInfo file at"));
    const auto good = MakePack("GOOD", {{"a.txt", "x"}});
    EXPECT_TRUE(m_packs.AddPackWithPath(good));
    // Mounting the same folder twice is refused, and the first mount goes on working.
    EXPECT_FALSE(m_packs.AddPackWithPath(good));
    EXPECT_EQ(m_cas.LoadAllText("F/a.txt"), "x");
}

TEST_F(ContentSystem, PlainFoldersAreMountedAsPatches) {
    m_packs.AddPackWithPath(MakePack("P", {{"a.txt", "old"}}));
    engine::Files::Write(m_root / "patch/sub/a.txt", "new");
    ContentPatchManager patches(m_packs);
    // The target path is tidied: "/G//H/" becomes G/H, and the folder sub below the patch is kept,
    // which gives G/H/sub/a.txt.
    EXPECT_TRUE(patches.ApplyPatch({m_root / "patch", "/G//H/", "PATCH"}));
    EXPECT_EQ(m_cas.LoadAllText("G/H/sub/a.txt"), "new");
    engine::LogCapture log;
    // A name may be taken by another patch or by an ordinary pack such as P; either is refused.
    // The last case has a free name but no folder.
    EXPECT_FALSE(patches.ApplyPatch({m_root / "patch", "", "PATCH"}));
    EXPECT_FALSE(patches.ApplyPatch({m_root / "patch", "", "P"}));
    EXPECT_FALSE(patches.ApplyPatch({m_root / "nowhere", "", "Q"}));
    EXPECT_TRUE(patches.RemovePatch("PATCH"));
    EXPECT_EQ(m_cas.LoadAllText("G/H/sub/a.txt"), std::nullopt);
}

TEST_F(ContentSystem, BundlesStayAsLongAsTheyAreNeeded) {
    using Mode = AssetBundleRetentionMode;
    // SHARED and SIGNAL set no mode and so show the default, which keeps a bundle until the
    // release signal. SHARED is also a dependency of two bundles with different modes.
    m_packs.AddPackWithPath(
        MakePack("P",
                 {{"SHARED:s.png", "s"},
                  {"SIGNAL:a.png", "a"},
                  {"AT_ONCE:b.png", "b"},
                  {"COUNTED:c.png", "c"},
                  {"MANUAL:d.png", "d"}},
                 {{"SHARED", {}},
                  {"SIGNAL", {.Dependencies = {"SHARED"}}},
                  {"AT_ONCE", {.RetentionMode = Mode::ImmediateRelease, .Dependencies = {"SHARED"}}},
                  {"COUNTED", {.RetentionMode = Mode::ReferenceCount}},
                  {"MANUAL", {.RetentionMode = Mode::ManualRelease}}}));
    const auto isLoaded = [this](const char* name) { return m_bundles.TryGetLoadedAssetBundle(name) != nullptr; };

    // The picture outlives its bundle: the shared pointer keeps the object although AT_ONCE is
    // unloaded as soon as the load is done.
    const auto kept = m_cas.LoadAsset<Picture>("F/b.png");
    EXPECT_FALSE(isLoaded("AT_ONCE"));
    EXPECT_EQ(kept->pixels, "b");
    m_cas.LoadAsset<Picture>("F/a.png");
    m_cas.LoadAsset<Picture>("F/d.png");
    EXPECT_TRUE(isLoaded("SIGNAL") && isLoaded("SHARED") && isLoaded("MANUAL"));
    // The signal takes SIGNAL and its dependency SHARED, but not MANUAL, which goes when it is
    // unloaded by name.
    m_cas.InvokeReleaseSignal();
    EXPECT_FALSE(isLoaded("SIGNAL") || isLoaded("SHARED"));
    EXPECT_TRUE(isLoaded("MANUAL"));
    EXPECT_TRUE(m_bundles.UnloadAssetBundle("MANUAL"));

    // COUNTED is held twice, once through key and once by the direct load, and both get the same
    // object. The release gives back one hold, so the bundle stays until key is destroyed and
    // gives back the other. After that nothing is counted and a further release returns false,
    // though the pointer itself is still valid.
    auto key = std::make_unique<CASK>(m_cas);
    const auto counted = key->LoadAsset<Picture>("F/c.png");
    EXPECT_EQ(m_cas.LoadAsset<Picture>("F/c.png"), counted);
    EXPECT_TRUE(m_cas.ReleaseAsset(counted));
    EXPECT_TRUE(isLoaded("COUNTED"));
    key.reset();
    EXPECT_FALSE(isLoaded("COUNTED"));
    EXPECT_FALSE(m_cas.ReleaseAsset(counted));
}

TEST_F(ContentSystem, ReleaseSignalDuringALoadWaitsForIt) {
    m_packs.AddPackWithPath(
        MakePack("P", {{"B:a.png", "a"}, {"C:c.png", "c"}}, {{"B", {.Dependencies = {"C"}}}, {"C", {}}}));
    m_cas.LoadAsset<Picture>("F/c.png");
    // B is already loaded when the signal comes, so what keeps it is the two loads under way and
    // not a bundle that arrives later.
    m_bundles.GetOrLoadAssetBundle("B");
    auto first = m_cas.LoadAssetAsync<Picture>("F/a.png"), second = m_cas.LoadAssetAsync<Picture>("F/a.png");
    m_cas.InvokeReleaseSignal();
    EXPECT_TRUE(m_bundles.TryGetLoadedAssetBundle("B"));
    Settle();
    ASSERT_TRUE(first.Result());
    // Two requests for one asset at the same time end in one object.
    EXPECT_EQ(first.Result(), second.Result());
    // The signal isn't lost by waiting: once the loads are done both B and its dependency C go.
    EXPECT_FALSE(m_bundles.TryGetLoadedAssetBundle("B") || m_bundles.TryGetLoadedAssetBundle("C"));
}

TEST_F(ContentSystem, BundlesThatNeedEachOtherAreRefused) {
    // A needs B and B needs A, so following dependencies without a check would never come to an
    // end. Both the direct and the asynchronous load have to notice it.
    m_packs.AddPackWithPath(MakePack("P", {{"A:a.png", "a"}, {"B:b.png", "b"}},
                                     {{"A", {.Dependencies = {"B"}}}, {"B", {.Dependencies = {"A"}}}}));
    engine::LogCapture log;
    EXPECT_FALSE(m_cas.LoadAsset<Picture>("F/a.png"));
    auto later = m_cas.LoadAssetAsync<Picture>("F/a.png");
    Settle();
    EXPECT_FALSE(later.Result());
    EXPECT_TRUE(log.Has("its dependencies lead back to it"));
}

}  // namespace
}  // namespace Velmora::Content
