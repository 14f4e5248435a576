#include "content/dlc/files/dlc_file_zip.h"

#include "content/dlc/files/dlc_log.h"
#include "content/dlc/files/zip_archive.h"

namespace Velmora {

DLCFileZip::DLCFileZip(DLCFileManifest manifest, engine::Path destination, bool useChecksum,
                       OnStateChange onStateChange)
    : DLCFile(std::move(manifest), destination, useChecksum, std::move(onStateChange)),
      m_installPath(GetInstallPath(std::move(destination))) {}

void DLCFileZip::InstallShipped(const std::vector<std::string>& names) {
    // The downloads keep hidden files in their folder.
    const engine::Path record = engine::Folders::Persistent() / "DLC/.shipped";
    const std::string all = fmt::format("{}", fmt::join(names, "\n"));
    if (engine::Files::Read(record) == all) return;
    bool areAllThere = true;
    for (const std::string& name : names) areAllThere &= InstallShippedArchive(name);
    if (areAllThere) engine::Files::Write(record, all);
}

bool DLCFileZip::InstallShippedArchive(const std::string& name) {
    const std::string archive = name + ".zip";
    DLCFileZip file({.asset_id = archive}, engine::Folders::Persistent() / "DLC" / archive, false, {});
    // Without a list, it was never unpacked to its end.
    if (Exists(file.m_installPath / k_manifestFileName)) return true;
    return file.FindInstalled().next == FSMState::ReadyToInstall && file.Install().next == FSMState::Installed;
}

// Relative to the folder that encrypted files lie in.
engine::Path DLCFileZip::ManifestPath() const {
    return (m_installPath / k_manifestFileName).lexically_relative(engine::Folders::Persistent());
}

DLCFile::Outcome DLCFileZip::FindInstalled() {
    const Manifest manifest = LoadManifest();
    if (manifest.files.empty()) {
        const bool isArchiveThere = Exists(DestinationFilePath()) || TryToCopyFromResources();
        return {isArchiveThere ? FSMState::ReadyToInstall : FSMState::ReadyToDownload};
    }
    const ErrorType error = CheckIntegrity(manifest);
    if (error != ErrorType::None) return {FSMState::CriticalError, error};
    DLCFile::DeleteAllFiles();
    return {FSMState::Installed};
}

DLCFile::Outcome DLCFileZip::Install() {
    DeleteInstalledFiles();
    DlcLog().VerboseFormat("[DLCService] Unzipping {}!!", DestinationFilePath().string());
    try {
        ZipArchive::Unpack(DestinationFilePath(), m_installPath);
    } catch (const std::exception& error) {
        DlcLog().ErrorFormat("[DLCService] Encountered problems when unzipping '{0}' - Error: {1}",
                             DestinationFilePath().string(), error.what());
        return {FSMState::CriticalError, ErrorType::InstallationFailure};
    }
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
    std::filesystem::remove_all(m_installPath, error);
    if (error)
        DlcLog().ErrorFormat("[DLCService] Encountered problems deleting the installed files in '{0}' - Error: {1}",
                             m_installPath.string(), error.message());
}

DLCFileZip::Manifest DLCFileZip::LoadManifest() const {
    const engine::Path path = ManifestPath();
    if (!FileSystem::FileExists(StorageType::Permanent, path)) return {};
    std::string problem = "it was damaged or changed";
    const DecryptionResult result = EncryptedFileSystem::LoadFile(StorageType::Permanent, path);
    try {
        if (result.File && !result.HashTamperDetected) return Json::Deserialize<Manifest>(*result.File, path.string());
    } catch (const engine::DataError& error) { problem = error.what(); }
    DlcLog().ErrorFormat("[DLCService] Impossible to load the zip manifest '{}', deleting it: {}", path.string(),
                         problem);
    FileSystem::DeleteFile(StorageType::Permanent, path);
    return {};
}

bool DLCFileZip::SaveManifest() const {
    Manifest manifest;
    for (const engine::Path& file : engine::Files::ListBelow(m_installPath)) {
        manifest.files.push_back({file.lexically_relative(m_installPath).generic_string(),
                                  UsesChecksum() ? CalculateFileChecksum(file) : k_dummyChecksum});
    }
    return EncryptedFileSystem::SaveFile(StorageType::Permanent, ManifestPath(), Json::Serialize(manifest));
}

DLCFile::ErrorType DLCFileZip::CheckIntegrity(const Manifest& manifest) const {
    for (const auto& [name, checksum] : manifest.files) {
        const engine::Path file = m_installPath / name;
        const bool isThere = Exists(file);
        const bool isSound =
            isThere && (!UsesChecksum() || checksum == k_dummyChecksum || CalculateFileChecksum(file) == checksum);
        if (isSound) continue;
        DlcLog().ErrorFormat("[DLCService] Integrity check of the zip manifest '{0}' failed. {1} '{2}'",
                             ManifestPath().string(),
                             isThere ? "Failed checksum verification for file" : "Missing file", name);
        return isThere ? ErrorType::VerificationFailure : ErrorType::MissingFiles;
    }
    return ErrorType::None;
}

}  // namespace Velmora
