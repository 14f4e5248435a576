#pragma once

#include <memory>
#include <string>

#include "content/packs/pack.h"
#include "content/packs/pack_records.h"
#include "engine/base/event.h"

namespace Velmora::Content {

using PackPointer = std::shared_ptr<const Pack>;

// Knows the packs that are mounted and tells when one comes or goes; all content of the game enters here.
class ContentPackManager {
public:
    engine::Event<const PackPointer&> OnPackAdded;
    engine::Event<const PackPointer&> OnPackRemoved;
    // Raised behind the other two; true for an added pack.
    engine::Event<const PackPointer&, bool> OnPackChanged;

    // False when the folder holds no readable pack, or one that is mounted already.
    bool AddPackWithPath(const engine::Path& path);
    bool AddPackWithPathAndInfo(const engine::Path& path, PackInfo info);
    bool RemovePackWithPath(const engine::Path& path, bool logError);
    PackPointer GetPack(std::string_view name) const;
    bool HasPack(std::string_view name) const { return m_packs.contains(name); }

private:
    bool Add(PackPointer pack);

    engine::OrderedMap<std::string, PackPointer> m_packs;
    engine::OrderedMap<std::string, std::string> m_packNamesByPath;
};

// Mounts plain folders over the game's content, so that changed files can be tried without making a pack.
class ContentPatchManager {
public:
    explicit ContentPatchManager(ContentPackManager& contentPackManager) : m_contentPackManager(contentPackManager) {}
    bool ApplyPatch(const PatchInfo& patch);
    bool RemovePatch(const std::string& packName);

private:
    ContentPackManager& m_contentPackManager;
    engine::OrderedMap<std::string, PatchInfo> m_appliedPatches;
};

}  // namespace Velmora::Content
