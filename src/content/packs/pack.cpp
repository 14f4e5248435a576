/*
 * Loads a pack's description and resolves the paths of its files. Pack reads the text and hands it
 * to PackInfo::FromJson, which tries a quick simdjson reader first and falls back on the common
 * one if that gives up. A pack whose description can't be loaded still exists, but IsValid is
 * false and its accessors answer with placeholders.
 */
#include "content/packs/pack.h"

#include <simdjson.h>

#include "content/packs/content_utils.h"
#include "content/packs/pack_utils.h"
#include "core/utils/log_utils.h"

namespace Velmora::Content {

namespace {

namespace dom = simdjson::dom;

// Packs list tens of thousands of resources, for which the common reader takes half a second.
// This one reads just these records, as fast as the file comes in.
class PackInfoReader {
public:
    // Gives none at the first thing it can't accept, without saying what. Members it doesn't know
    // are passed over silently, so a field added to the described records must be added here too,
    // or it will be lost on the quick path.
    static std::optional<PackInfo> Read(std::string_view text) {
        // The parser owns the memory behind the elements and string views, so whatever goes into
        // the result must be copied before it ends.
        dom::parser parser;
        dom::object json;
        if (parser.parse(text.data(), text.size()).get(json)) return std::nullopt;
        PackInfo info;
        if (!Take(json, "Name", info.Name)) return std::nullopt;
        // Made even when the member is absent, so a pack read here has at least an empty root
        // folder. Being on the heap, the root keeps its address when the PackInfo is moved, which
        // the resources' pointers back to it need.
        info.VirtualMap = std::make_unique<VirtualFolderInfo>();
        dom::object map, bundles;
        if (HasObject(json, "VirtualMap", map) && !ReadFolder(map, *info.VirtualMap)) return std::nullopt;
        if (HasObject(json, "AssetBundles", bundles) && !ReadBundles(bundles, info)) return std::nullopt;
        return info;
    }

private:
    static bool HasObject(const dom::object& json, std::string_view key, dom::object& object) {
        // A member of another type counts as absent here, so it is skipped rather than failing the
        // read.
        return json[key].get(object) == simdjson::SUCCESS;
    }
    // Absent and null members leave the value as it was.
    template <class T>
    static bool Take(const dom::object& json, std::string_view key, T& value) {
        dom::element member;
        if (json[key].get(member) || member.is_null()) return true;
        if constexpr (std::is_same_v<T, std::string>) {
            std::string_view text;
            if (member.get(text)) return false;
            value = text;
        } else {
            std::int64_t number = 0;
            if (member.get(number)) return false;
            // This branch serves numbers and enums alike: Type, Priority and RetentionMode must be
            // stored as integers, and a text or a fraction makes the read fail.
            value = static_cast<T>(number);
        }
        return true;
    }

    // Fills the given folder and calls itself for each subfolder. One bad record anywhere below
    // ends the whole read, and the half-filled tree is thrown away with the PackInfo.
    static bool ReadFolder(const dom::object& json, VirtualFolderInfo& folder) {
        if (!Take(json, "Name", folder.Name) || !Take(json, "FileSystemPath", folder.FileSystemPath)) return false;
        dom::object resources, folders;
        if (HasObject(json, "VirtualResources", resources)) {
            folder.VirtualResources.reserve(resources.size());
            for (const auto& [name, element] : resources) {
                dom::object record;
                if (element.get(record)) return false;
                auto resource = std::make_unique<VirtualResourceInfo>();
                // The name comes from the key in the surrounding object, not from a member of the
                // record.
                resource->Name = name;
                resource->VirtualFolder = &folder;
                if (!ReadResource(record, *resource)) return false;
                folder.VirtualResources.emplace(name, std::move(resource));
            }
        }
        if (HasObject(json, "VirtualSubFolders", folders)) {
            for (const auto& [name, element] : folders) {
                dom::object record;
                if (element.get(record) || !ReadFolder(record, folder.AddSubFolder(std::string(name)))) return false;
            }
        }
        return true;
    }

    static bool ReadResource(const dom::object& json, VirtualResourceInfo& resource) {
        dom::object bundle;
        // The emplace runs only if the member is there, so a resource outside any bundle keeps an
        // empty AssetBundle.
        if (HasObject(json, "AssetBundle", bundle) && !Take(bundle, "Name", resource.AssetBundle.emplace().Name))
            return false;
        return Take(json, "FileSystemPath", resource.FileSystemPath) && Take(json, "Type", resource.Type) &&
               Take(json, "Pack", resource.Pack) && Take(json, "Priority", resource.Priority);
    }

    static bool ReadBundles(const dom::object& json, PackInfo& info) {
        for (const auto& [name, element] : json) {
            dom::object record;
            AssetBundleInfo bundle;
            if (element.get(record) || !Take(record, "UnobfuscatedName", bundle.UnobfuscatedName) ||
                !Take(record, "RetentionMode", bundle.RetentionMode)) {
                return false;
            }
            dom::array dependencies;
            // Missing dependencies are fine and leave the list empty, but an entry that is no text
            // fails the read.
            if (record["Dependencies"].get(dependencies) == simdjson::SUCCESS) {
                for (const auto dependency : dependencies) {
                    std::string_view text;
                    if (dependency.get(text)) return false;
                    bundle.Dependencies.emplace_back(text);
                }
            }
            info.AssetBundles.emplace(name, std::move(bundle));
        }
        return true;
    }
};

}  // namespace

PackInfo PackInfo::FromJson(std::string_view text, const std::string& source) {
    // Falling through doesn't yet mean damage: the common reader has the last word, and it may
    // still accept the text or throw.
    if (auto info = PackInfoReader::Read(text)) return std::move(*info);
    // The common reader is slow but tells where the fault is.
    const engine::JsonValue json = engine::ParseJson(text, source);
    if (!json.is_object()) throw engine::DataError(source + ": expected an object that describes the pack");
    return engine::FromJson<PackInfo>(json, source);
}

// The outcome of loading is not passed on, so callers have to ask IsValid. The path must be set
// before, as loading starts from it.
Pack::Pack(engine::Path fileSystemPath) : m_fileSystemPath(std::move(fileSystemPath)) { LoadPackInfo(); }
Pack::Pack(engine::Path fileSystemPath, PackInfo info)
    : m_fileSystemPath(std::move(fileSystemPath)), m_packInfo(std::move(info)) {}

const engine::OrderedMap<std::string, AssetBundleInfo>& Pack::AssetBundles() const {
    // Static because a reference is returned, which must outlive the call when there is no
    // description.
    static const engine::OrderedMap<std::string, AssetBundleInfo> none;
    return m_packInfo ? m_packInfo->AssetBundles : none;
}

bool Pack::LoadPackInfo() {
    const engine::Path file = m_fileSystemPath / PackUtils::PackInfoRelativeFilePath;
    const auto text = engine::Files::Read(file);
    if (!text) {
        LogUtils::ErrorLog(fmt::format("Couldn't find PackInfo file at {}", file.string()));
        return false;
    }
    try {
        // Assigned only after the text was read in full, so a failed reload keeps the earlier
        // description. A successful one destroys the old tree, and pointers taken from VirtualMap
        // before it no longer hold.
        m_packInfo = PackInfo::FromJson(*text, file.string());
        return true;
    } catch (const engine::DataError& error) {
        // Only DataError is turned into false; other exceptions reach the caller.
        LogUtils::ErrorLog(fmt::format("PackInfo file at {} failed to deserialize: {}", file.string(), error.what()));
        return false;
    }
}

std::optional<engine::Path> Pack::GetFullPathForPackRelativePath(std::string_view relativePath) const {
    // Paths come from the pack's own description, so one that leads outside the folder is logged
    // and gives none.
    auto path = ContentUtils::PathInside(m_fileSystemPath, relativePath);
    if (!path) LogUtils::ErrorLog(fmt::format("Pack {} names a file outside its folder: {}", Name(), relativePath));
    return path;
}

std::optional<engine::Path> Pack::GetDataFile(const VirtualResourceInfo& resource) const {
    // Only whether DataFolder is empty matters, not its text. Descriptions read from a file keep
    // the default, so plain folders come in through the constructor that takes a PackInfo. A pack
    // without a description is treated like an ordinary one.
    const bool isPlainFolder = m_packInfo && m_packInfo->DataFolder.empty();
    return GetFullPathForPackRelativePath(
        isPlainFolder ? resource.FileSystemPath : PackUtils::GetDataFileRelativePathInPack(resource.FileSystemPath));
}

}  // namespace Velmora::Content
