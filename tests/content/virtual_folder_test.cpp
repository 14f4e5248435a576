/*
 * Checks how the virtual trees of several packs are laid over one another in a single root. Where
 * packs share a path, their resources form a chain through Hides, from the visible one down to the
 * lowest, ordered by priority. Merging puts a pack's resources into their place in the chain and
 * removing takes them out again, so the next one below comes into view. Tree builds the tree of
 * one pack, and Chain reads the packs back in order for comparison.
 */
#include "content/virtual_folder_info.h"

#include <gmock/gmock.h>

#include "content/virtual_utils.h"
#include "engine/base/log.h"

namespace Velmora::Content {
namespace {

using testing::ElementsAre;

// "DATA/x.json" of a pack with a priority, as a tree of its own.
std::unique_ptr<VirtualFolderInfo> Tree(const std::string& pack, int priority,
                                        std::initializer_list<const char*> paths = {"DATA/x.json"}) {
    auto root = std::make_unique<VirtualFolderInfo>();
    for (const char* path : paths) {
        // For "DATA/x.json" the last part, x.json, names the resource and is taken off the list;
        // the rest are the folders to walk through, added where they are missing. A path without a
        // slash puts its resource into the root.
        auto parts = VirtualUtils::SplitVirtualPath(path);
        VirtualResourceInfo resource;
        resource.Name = parts.back();
        resource.FileSystemPath = pack;
        resource.Pack = pack;
        resource.Priority = priority;
        parts.pop_back();
        VirtualFolderInfo* folder = root.get();
        for (const auto& part : parts) folder = &folder->AddSubFolder(part);
        folder->AddResource(std::move(resource));
    }
    return root;
}

std::vector<std::string> Chain(const VirtualFolderInfo& root) {
    std::vector<std::string> packs;
    // Gives the visible pack first and then what it hides. An unknown path gives an empty list.
    for (const auto* resource = BaseUtils::GetResource(root, "DATA/x.json"); resource;
         resource = resource->Hides.get()) {
        packs.push_back(resource->Pack);
    }
    return packs;
}

TEST(VirtualTree, HighestPriorityIsSeenAndRemovalBringsBackWhatItHid) {
    VirtualFolderInfo root;
    const auto a = Tree("A", 0, {"DATA/x.json", "DATA/only.txt"}), b = Tree("B", 5), c = Tree("C", 3);
    EXPECT_TRUE(root.Merge(a.get(), VirtualConflictMode::FailOnEqualPriority));
    EXPECT_TRUE(root.Merge(b.get(), VirtualConflictMode::FailOnEqualPriority));
    // C comes last but has priority 3, so it goes below B with 5 and above A with 0: the order of
    // merging doesn't decide.
    EXPECT_TRUE(root.Merge(c.get(), VirtualConflictMode::FailOnEqualPriority));
    EXPECT_THAT(Chain(root), ElementsAre("B", "C", "A"));
    EXPECT_TRUE(root.Remove(c.get()));
    // With true this is a trial: it tells whether the removal would work but changes nothing, so B
    // is still on top below.
    EXPECT_TRUE(root.Remove(b.get(), true));
    EXPECT_THAT(Chain(root), ElementsAre("B", "A"));
    EXPECT_TRUE(root.Remove(b.get()));
    EXPECT_THAT(Chain(root), ElementsAre("A"));
    EXPECT_TRUE(root.Remove(a.get()));
    // Folders left without content have to go too, or the root wouldn't be empty.
    EXPECT_TRUE(root.Empty());
}

struct ConflictCase {
    VirtualConflictMode mode;
    std::vector<std::string> expected;
    bool isMerged;
};

TEST(VirtualTree, EqualPrioritiesFollowTheMode) {
    const std::vector<std::string> kept{"Ten", "Five", "Zero"};
    // New comes with priority 5, the same as Five. It goes above or below Five, depending on the
    // mode, but stays between Ten and Zero in either case. The two failing modes leave the chain
    // as it was.
    for (const auto& [mode, expected, isMerged] :
         {ConflictCase{VirtualConflictMode::PrioritizeIncoming, {"Ten", "New", "Five", "Zero"}, true},
          ConflictCase{VirtualConflictMode::PrioritizeExisting, {"Ten", "Five", "New", "Zero"}, true},
          ConflictCase{VirtualConflictMode::FailOnEqualPriority, kept, false},
          ConflictCase{VirtualConflictMode::FailOnExisting, kept, false}}) {
        VirtualFolderInfo root;
        for (const auto& [pack, priority] : {std::pair("Ten", 10), std::pair("Zero", 0), std::pair("Five", 5)}) {
            // The tree is a temporary that dies with this statement, so the root can't keep
            // pointers into it and must hold copies.
            root.Merge(Tree(pack, priority).get(), VirtualConflictMode::FailOnEqualPriority);
        }
        engine::LogCapture log;
        const auto incoming = Tree("New", 5, {"DATA/x.json", "DATA/other.json"});
        // The trial must foretell the result of the real merge without touching the chain.
        EXPECT_EQ(root.Merge(incoming.get(), mode, true), isMerged);
        EXPECT_EQ(Chain(root), kept);
        EXPECT_EQ(root.Merge(incoming.get(), mode), isMerged);
        EXPECT_EQ(Chain(root), expected);
        // The others come in all the same.
        EXPECT_TRUE(BaseUtils::GetResource(root, "DATA/other.json"));
    }
}

TEST(VirtualTree, FindsExactPathsOnly) {
    const auto root = Tree("A", 0, {"a/b.json", "top.txt"});
    EXPECT_EQ(BaseUtils::GetFolder(*root, ""), root.get());
    EXPECT_TRUE(BaseUtils::GetResource(*root, "a/b.json"));
    EXPECT_TRUE(BaseUtils::GetResource(*root, "top.txt"));
    // Near misses: a slash too many in front, inside or at the end, another case, a folder in
    // place of a file, and a name without its folder. None is tidied into a match.
    for (const char* path : {"", "/a/b.json", "a//b.json", "A/b.json", "a/b.json/", "a/", "a", "b.json"}) {
        EXPECT_FALSE(BaseUtils::GetResource(*root, path)) << path;
    }
    EXPECT_FALSE(BaseUtils::GetFolder(*root, "a/"));
    // A folder's own files come before its subfolders, and the root stands as a folder without a
    // name.
    EXPECT_EQ(root->GetStructureString("", true, true, true), "[]\n - top.txt (D)\n   [a]\n    - b.json (D)\n");
}

TEST(VirtualTree, RemovingAnotherPacksResourceNamesBoth) {
    VirtualFolderInfo root;
    root.Merge(Tree("A", 0).get(), VirtualConflictMode::FailOnEqualPriority);
    engine::LogCapture log;
    // Two things go wrong here: x.json belongs to A, and OTHER doesn't exist. Both are logged, so
    // the first doesn't end the removal, and the resource of A stays in place.
    EXPECT_FALSE(root.Remove(Tree("B", 0, {"DATA/x.json", "OTHER/y"}).get()));
    EXPECT_TRUE(log.Has("originated from pack A whereas the resource to be removed originated from pack B"));
    EXPECT_TRUE(log.Has("Failed to remove contents of folder OTHER"));
    EXPECT_THAT(Chain(root), ElementsAre("A"));
}

}  // namespace
}  // namespace Velmora::Content
