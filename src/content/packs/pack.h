#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "content/packs/asset_bundle_info.h"
#include "content/virtual_folder_info.h"
#include "engine/base/files.h"

namespace Velmora::Content {

// What a pack's "Info.json" says: which files it adds to the virtual tree, and which asset bundles it has.
struct PackInfo {
    std::string Name;
    std::unique_ptr<VirtualFolderInfo> VirtualMap;
    engine::OrderedMap<std::string, AssetBundleInfo> AssetBundles;
    std::string DataFolder = "Data";  // not stored: plain folders mounted as packs have their files at the top

    DESCRIBE(PackInfo, (), Name, VirtualMap, AssetBundles)

    // Throws engine::DataError, which names the source and the place, when the text is damaged.
    static PackInfo FromJson(std::string_view text, const std::string& source);
};

// One installed folder of game content: "Info.json", the files in "Data" and the archives in "AssetBundles".
class Pack {
public:
    static constexpr std::string_view k_invalidPackName = "INVALID_PACK";

    // Reads the folder's description.
    explicit Pack(engine::Path fileSystemPath);
    Pack(engine::Path fileSystemPath, PackInfo info);

    const engine::Path& FileSystemPath() const { return m_fileSystemPath; }
    bool IsValid() const { return m_packInfo.has_value(); }
    std::string Name() const { return m_packInfo ? m_packInfo->Name : std::string(k_invalidPackName); }
    const VirtualFolderInfo* VirtualMap() const { return m_packInfo ? m_packInfo->VirtualMap.get() : nullptr; }
    const engine::OrderedMap<std::string, AssetBundleInfo>& AssetBundles() const;

    bool LoadPackInfo();
    // None for a path that leads out of the pack's folder.
    std::optional<engine::Path> GetFullPathForPackRelativePath(std::string_view relativePath) const;
    // The file of one of the pack's data resources.
    std::optional<engine::Path> GetDataFile(const VirtualResourceInfo& resource) const;

private:
    engine::Path m_fileSystemPath;
    std::optional<PackInfo> m_packInfo;
};

}  // namespace Velmora::Content
