/*
 * Unpacks archives into a folder and tells at a later start whether that folder is still complete.
 * Install unpacks, writes an encrypted list of the files and only then drops the archive;
 * FindInstalled reads the list and checks each file against it. Because the list is written last
 * and deleted first, it doesn't vouch for a half-unpacked or half-deleted folder. The static
 * methods build a short-lived DLCFileZip for a path and go through the same steps without a
 * catalog.
 */
#include "content/dlc/files/dlc_file_zip.h"

#include "content/dlc/files/dlc_log.h"
#include "content/dlc/files/zip_archive.h"
#include "content/packs/pack.h"
#include "content/packs/pack_utils.h"

namespace Velmora {

namespace {

// Asked of texts and of archives of things: they are short, and without one of them nobody might come home or into a
// level any more.
bool IsReadable(const engine::Path& file) {
    // Only the syntax is checked, not whether the fields are those the game expects.
    if (file.extension() == ".json")
        return engine::JsonValue::accept(engine::Files::Read(file).value_or(""), /* ignore_comments */ true);
    // Only the direct parent folder counts: files elsewhere pass without being opened.
    return file.parent_path().filename() != Content::PackUtils::k_assetBundlesFolder || ZipArchive::IsWhole(file);
}

// None when all is as it was unpacked.
const char* FindProblem(const engine::Path& file, std::int64_t length) {
    // The cheap questions come first, and the content is only read when the length fits. A list
    // without lengths has -1, which skips the comparison; 1000 in the list against 998 on the disk
    // is a problem.
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(file, error);
    if (error) return "is missing";
    if (length >= 0 && size != static_cast<std::uintmax_t>(length)) return "has another length";
    return IsReadable(file) ? nullptr : "can't be read";
}

}  // namespace

DLCFileZip::DLCFileZip(DLCFileManifest manifest, engine::Path destination, bool useChecksum,
                       OnStateChange onStateChange)
    : DLCFile(std::move(manifest), destination, useChecksum, std::move(onStateChange)),
      m_installPath(GetInstallPath(std::move(destination))) {}

void DLCFileZip::InstallShipped(const std::vector<std::string>& names) {
    // The downloads keep hidden files in their folder.
    const engine::Path record = engine::Folders::Persistent() / "DLC/.shipped";
    const std::string all = fmt::format("{}", fmt::join(names, "\n"));
    // The names are compared as one text, so a changed order also counts as another set.
    if (engine::Files::Read(record) == all) return;
    bool areAllThere = true;
    // Every archive gets its turn, even after one has failed. If one did, no record is written and
    // the next start tries again, passing quickly over those that already have their list.
    for (const std::string& name : names) areAllThere &= InstallShippedArchive(name);
    if (areAllThere) engine::Files::Write(record, all);
}

bool DLCFileZip::InstallShippedArchive(const std::string& name) {
    const std::string archive = name + ".zip";
    // Without checksums, the list that Install writes holds the dummy in their place.
    DLCFileZip file({.asset_id = archive}, engine::Folders::Persistent() / "DLC" / archive, false, {});
    // Without a list, it was never unpacked to its end.
    if (Exists(file.m_installPath / k_manifestFileName)) return true;
    // ReadyToInstall means that the archive is there or could be copied from the package.
    // Otherwise Install isn't called and the answer is false.
    return file.FindInstalled().next == FSMState::ReadyToInstall && file.Install().next == FSMState::Installed;
}

bool DLCFileZip::IsWholePack(const engine::Path& archive) {
    const DLCFileZip file({}, archive, false, {});
    const Manifest manifest = file.LoadManifest();
    // An empty list has to be ruled out first, as IsWhole finds nothing wrong with it. Checksums
    // are off here, so files are judged by presence, length and readability.
    return !manifest.files.empty() && file.IsWhole(manifest) && Content::Pack(file.m_installPath).IsValid();
}

// Relative to the folder that encrypted files lie in.
engine::Path DLCFileZip::ManifestPath() const {
    // For the archive "DLC/a.zip" this gives "DLC/a/zip_manifest.data".
    return (m_installPath / k_manifestFileName).lexically_relative(engine::Folders::Persistent());
}

DLCFile::Outcome DLCFileZip::FindInstalled() {
    const Manifest manifest = LoadManifest();
    if (!manifest.files.empty() && IsWhole(manifest)) {
        // A kill between saving the list and dropping the archive can leave both, so the archive
        // is dropped here too. The base's version is named because the override would also delete
        // the unpacked folder.
        DLCFile::DeleteAllFiles();
        return {FSMState::Installed};
    }
    // What is left of it is no use to anybody: it comes anew, from the package where that has it.
    if (!manifest.files.empty()) DeleteInstalledFiles();
    // An archive that already lies at the destination is preferred to a copy from the package.
    const bool isArchiveThere = Exists(DestinationFilePath()) || TryToCopyFromResources();
    return {isArchiveThere ? FSMState::ReadyToInstall : FSMState::ReadyToDownload};
}

DLCFile::Outcome DLCFileZip::Install() {
    // SaveManifest lists whatever lies in the folder, so files of an earlier unpacking would
    // otherwise be taken for part of this archive.
    DeleteInstalledFiles();
    DlcLog().VerboseFormat("[DLCService] Unzipping {}!!", DestinationFilePath().string());
    try {
        ZipArchive::Unpack(DestinationFilePath(), m_installPath);
    } catch (const std::exception& error) {
        DlcLog().ErrorFormat("[DLCService] Encountered problems when unzipping '{0}' - Error: {1}",
                             DestinationFilePath().string(), error.what());
        // What was unpacked so far has no list and doesn't count. The archive isn't deleted here.
        return {FSMState::CriticalError, ErrorType::InstallationFailure};
    }
    // The list must be on the disk before the archive goes; a kill in between would otherwise
    // leave a folder that doesn't count and nothing to unpack.
    if (!SaveManifest()) return {FSMState::CriticalError, ErrorType::InstallationFailure};
    DLCFile::DeleteAllFiles();
    return {FSMState::Installed};
}

void DLCFileZip::DeleteAllFiles() {
    DeleteInstalledFiles();
    DLCFile::DeleteAllFiles();
}

void DLCFileZip::DeleteInstalledFiles() const {
    std::error_code error;
    // First the list, so that what a kill leaves doesn't count.
    std::filesystem::remove(m_installPath / k_manifestFileName, error);
    // A folder that doesn't exist is no error, so Install can call this before the first
    // unpacking.
    std::filesystem::remove_all(m_installPath, error);
    if (error)
        DlcLog().ErrorFormat("[DLCService] Encountered problems deleting the installed files in '{0}' - Error: {1}",
                             m_installPath.string(), error.message());
}

DLCFileZip::Manifest DLCFileZip::LoadManifest() const {
    const engine::Path path = ManifestPath();
    // No list is the usual case before the first unpacking, so it isn't logged.
    if (!FileSystem::FileExists(StorageType::Permanent, path)) return {};
    // Stands for a failed decryption or a wrong hash; a parse error replaces it with its own text.
    std::string problem = "it was damaged or changed";
    const DecryptionResult result = EncryptedFileSystem::LoadFile(StorageType::Permanent, path);
    try {
        if (result.File && !result.HashTamperDetected) return Json::Deserialize<Manifest>(*result.File, path.string());
    } catch (const engine::DataError& error) { problem = error.what(); }
    DlcLog().ErrorFormat("[DLCService] Impossible to load the zip manifest '{}', deleting it: {}", path.string(),
                         problem);
    // Without its list the folder counts as never unpacked. Its files stay until Install clears
    // them away.
    FileSystem::DeleteFile(StorageType::Permanent, path);
    return {};
}

bool DLCFileZip::SaveManifest() const {
    Manifest manifest;
    // The list isn't among these files, since Install deleted the old one and the new one is saved
    // only afterwards. Names are relative to the folder, so they hold wherever it lies.
    for (const engine::Path& file : engine::Files::ListBelow(m_installPath)) {
        manifest.files.push_back({file.lexically_relative(m_installPath).generic_string(),
                                  UsesChecksum() ? CalculateFileChecksum(file) : k_dummyChecksum,
                                  static_cast<std::int64_t>(std::filesystem::file_size(file))});
    }
    return EncryptedFileSystem::SaveFile(StorageType::Permanent, ManifestPath(), Json::Serialize(manifest));
}

bool DLCFileZip::IsWhole(const Manifest& manifest) const {
    for (const auto& [name, checksum, length] : manifest.files) {
        const engine::Path file = m_installPath / name;
        const char* problem = FindProblem(file, length);
        // Both sides need a checksum: a list that was written without them stays valid when they
        // are switched on later.
        const bool hasChecksum = UsesChecksum() && checksum != k_dummyChecksum;
        // Comes last because it reads the whole file.
        if (!problem && hasChecksum && CalculateFileChecksum(file) != checksum) problem = "has changed";
        if (!problem) continue;
        DlcLog().ErrorFormat("[DLCService] {} of {} {}", name, m_installPath.string(), problem);
        return false;
    }
    return true;
}

}  // namespace Velmora
