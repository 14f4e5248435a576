#pragma once

#include <string>
#include <vector>

#include "content/dlc/files/dlc_file.h"

namespace Velmora {

// An archive: it is unpacked into the folder of the same name beside it, and only that folder stays. A list of what was
// unpacked lies in it; without one the folder doesn't count, so that a start after a kill unpacks again.
class DLCFileZip : public DLCFile {
public:
    static constexpr const char* k_manifestFileName = "zip_manifest.data";

    struct Entry {
        std::string filePath;
        std::string sha512Checksum;  // MD5 all the same, or that there is none
        std::int64_t length = -1;    // bytes; lists from earlier versions of the game don't tell
        DESCRIBE(Entry, (), filePath, sha512Checksum, length)
    };
    struct Manifest {
        std::vector<Entry> files;
        DESCRIBE(Manifest, (), files)
    };

    DLCFileZip(DLCFileManifest manifest, engine::Path destination, bool useChecksum, OnStateChange onStateChange);

    // Unpacks the archives that ship with the game, for the time before any list of files is known. Once they all were,
    // it is only done again for a game that ships others: a list may have dropped them meanwhile. On a worker.
    static void InstallShipped(const std::vector<std::string>& names);

    // Whether an archive for this place was unpacked, and the game could use what is there. On a worker.
    static bool IsWholePack(const engine::Path& archive);

    // Only the last ending goes: "a/pack.hd.zip" becomes "a/pack.hd".
    static engine::Path GetInstallPath(engine::Path archive) { return archive.replace_extension(); }
    const engine::Path& InstallationFilePath() const override { return m_installPath; }

protected:
    Outcome FindInstalled() override;
    Outcome Install() override;
    void DeleteAllFiles() override;

private:
    static constexpr const char* k_dummyChecksum = "dummy-checksum";

    static bool InstallShippedArchive(const std::string& name);

    engine::Path ManifestPath() const;
    // Empty when there is none that can be trusted.
    Manifest LoadManifest() const;
    bool SaveManifest() const;
    bool IsWhole(const Manifest& manifest) const;
    void DeleteInstalledFiles() const;

    const engine::Path m_installPath;
};

}  // namespace Velmora
