#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <vector>

#include "content/dlc/files/dlc_file.h"
#include "engine/base/event.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// The files of one kind of manifest, and the folder in which they lie. A new manifest lets it forget what is no longer
// listed, begin with what is new, and look again at everything else.
class DLCFileCatalog : public engine::Tracked {
public:
    DLCFileCatalog(ManifestType type, std::string installDirectory)
        : m_manifestType(type), m_installDirectory(std::move(installDirectory)) {}

    ManifestType Type() const { return m_manifestType; }
    std::shared_ptr<DLCFile> GetDLCFile(const std::string& id) const;
    std::vector<std::shared_ptr<DLCFile>> AllFiles() const;
    template <class Visit>
    void ForEach(Visit visit) const {
        for (const auto& [id, file] : m_files) visit(file);
    }

    // After each manifest, before its files are looked at. Work that is handed over is waited for.
    engine::Event<std::vector<engine::Task<>>&> OnManifestUpdated;
    engine::Event<const DLCFile&> OnFileStateChange;

    // One after the other. Ends when it is known which files are there.
    engine::Task<> LoadDLCManifest(DLCManifest manifest, bool useChecksum);
    // Forgets what was purged.
    void Update();

private:
    static constexpr std::chrono::microseconds k_timeInFrame{800};
    static constexpr std::ptrdiff_t k_filesAtOnce = 100;
    using Files = engine::OrderedMap<std::string, std::shared_ptr<DLCFile>>;  // by id

    engine::Task<> LoadAfter(engine::Task<> earlier, std::shared_ptr<const DLCManifest> manifest, bool useChecksum);
    engine::Task<> PurgeAllBut(std::shared_ptr<const DLCManifest> manifest);
    void Add(const DLCFileManifest& entry, engine::Path destination, bool useChecksum);
    void OnStateChange(const DLCFile& file);

    const ManifestType m_manifestType;
    const std::string m_installDirectory;
    Files m_files;
    bool m_isAnyPurged = false;
    engine::Task<> m_loading;
};

}  // namespace Velmora
