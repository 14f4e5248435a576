/*
 * Turns the backend's answers into lists of files to download, and reads stored lists back from
 * the device. The constructors drop entries that lack what a download needs, and Files brings the
 * rest into the common form that the catalog loads. ManifestCache hands out a stored text only if
 * it could be decrypted and its hash fits.
 */
#include "content/dlc/files/dlc_manifest.h"

#include "content/dlc/files/dlc_log.h"

namespace Velmora {

using Type = DLCFileManifest::Type;

GameContentManifest::GameContentManifest(const GameDLCManifestResponse& response)
    : version_name(response.versionedManifest.versionName),
      updated_at(response.versionedManifest.updatedAt),
      source(Source::Remote) {
    for (const AssetDataModel& asset : response.versionedManifest.dlcList) {
        // Incomplete entries are left out without a word; the others stay usable.
        if (asset.fileName.empty() || asset.link.empty() || asset.md5.empty() || asset.size < 1) continue;
        // Only the ending decides, and its case matters: "a.hd.zip" is an archive, "a.zip.txt" and
        // "a.ZIP" are plain files.
        const Type type = asset.fileName.ends_with(".zip") ? Type::Zip : Type::Asset;
        dlc_manifest_list.push_back({asset.fileName, asset.link, asset.md5, asset.size, type});
    }
}

OTAContentManifest::OTAContentManifest(const ContentCatalogModel& catalog) : userId(catalog.UserId) {
    for (const auto& [id, entry] : catalog.OtaCatalog.Catalog) {
        const ZipPayloadContentModel& zip = entry.ZipData;
        const bool isWhole = !zip.name.empty() && !zip.link.empty() && !zip.md5.empty() && zip.size > 0;
        // Entries of other types are skipped even when their zip data is complete.
        if (entry.Type == OTAModel::k_zipType && isWhole) assets.push_back({zip});
    }
}

DLCManifest OTAContentManifest::Files() const {
    DLCManifest manifest{ManifestType::OTAContent, {}};
    for (const auto& [zip] : assets) manifest.files.push_back({zip.name, zip.link, zip.md5, zip.size, Type::Zip});
    return manifest;
}

EventContentManifest::EventContentManifest(const ContentCatalogModel& catalog) : userId(catalog.UserId) {
    for (const auto& [id, event] : catalog.EventCatalog.Catalog) {
        for (const auto& asset : event.Assets) {
            // An asset that two events share is listed twice; the catalog keeps the first of each
            // URL.
            if (!asset.rel.empty() && !asset.href.empty()) assets.push_back({asset});
        }
    }
}

DLCManifest EventContentManifest::Files() const {
    DLCManifest manifest{ManifestType::EventContent, {}};
    for (const auto& [asset] : assets) {
        // Always one of the two, never None, which the catalog would refuse.
        const Type type = asset.type == OTAModel::k_zipType ? Type::Zip : Type::Asset;
        // Empty checksum and size 0 stand for "not given".
        manifest.files.push_back({asset.rel, asset.href, "", 0, type});
    }
    return manifest;
}

std::optional<std::string> ManifestCache::Read(const char* file) {
    if (!FileSystem::FileExists(StorageType::Permanent, file)) return std::nullopt;
    DecryptionResult result = EncryptedFileSystem::LoadFile(StorageType::Permanent, file);
    if (result.File && !result.HashTamperDetected) return std::move(result.File);
    // Deleted, so that the next start finds no manifest instead of meeting the same damage again.
    Delete(file, "it was damaged or changed");
    return std::nullopt;
}

// Also used by TryLoadFromDisk, for text that was decrypted but can't be parsed.
void ManifestCache::Delete(const char* file, std::string_view reason) {
    DlcLog().ErrorFormat("[DLCService] Impossible to load the manifest '{}', deleting it: {}", file, reason);
    FileSystem::DeleteFile(StorageType::Permanent, file);
}

}  // namespace Velmora
