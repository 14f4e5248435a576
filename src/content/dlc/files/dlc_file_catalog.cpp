/*
 * Keeps the set of known files in step with the manifests that arrive. A load waits for the one
 * before it, asks files that are no longer listed to purge, has a worker tidy the folder and name
 * the places, adds what is new, and then has all files looked at again in groups. Purged files
 * leave m_files only in Update, which has to be called regularly, since a state change merely
 * raises a flag. The long loops work on snapshots, because Update may rebuild m_files while they
 * wait for the next frame.
 */
#include "content/dlc/files/dlc_file_catalog.h"

#include <unordered_set>

#include "content/dlc/files/dlc_log.h"
#include "content/dlc/files/install_folder.h"
#include "core/utils/yield_alarm_clock.h"

namespace Velmora {

using namespace std::chrono_literals;

// Null for an unknown id. The caller shares ownership, so the file may outlive its place in
// m_files.
std::shared_ptr<DLCFile> DLCFileCatalog::GetDLCFile(const std::string& id) const {
    const auto* file = m_files.Find(id);
    return file ? *file : nullptr;
}

engine::Task<> DLCFileCatalog::LoadDLCManifest(DLCManifest manifest, bool useChecksum) {
    // The current tail of the chain goes into the new load, which then becomes the tail: of three
    // quick calls, the third waits for the second and that for the first.
    return m_loading = LoadAfter(m_loading, std::make_shared<const DLCManifest>(std::move(manifest)), useChecksum);
}

engine::Task<> DLCFileCatalog::LoadAfter(engine::Task<> earlier, std::shared_ptr<const DLCManifest> manifest,
                                         bool useChecksum) {
    // Before the first load m_loading is a task that isn't valid, which counts as free.
    const auto isFree = engine::Until([earlier] { return !earlier.IsValid() || earlier.IsDone(); });
    co_await isFree;
    const InstallFolder folder(engine::Folders::Persistent() / m_installDirectory);
    std::error_code error;
    // With nothing listed, nothing known and no folder, the load ends here, and OnManifestUpdated
    // isn't raised. If the folder exists, it goes on even for an empty list, so that leftovers are
    // tidied.
    const bool hasNothing = manifest->files.empty() && m_files.empty();
    if (hasNothing && !std::filesystem::exists(folder.GetPath(), error)) co_return;
    const auto purging = PurgeAllBut(manifest);
    co_await purging;
    const auto tidying =
        engine::OnWorker([folder, manifest, present = AllFiles()] { return folder.Tidy(manifest->files, present); });
    const std::vector<std::string> names = co_await tidying;

    YieldAlarmClock clock(k_timeInFrame);
    for (std::size_t i = 0; i < names.size(); ++i) {
        // names[i] must belong to manifest->files[i]; Tidy has to keep that order.
        Add(manifest->files[i], folder.GetPath() / names[i], useChecksum);
        if (!clock.ShouldYield()) continue;
        co_await engine::NextFrame();
        clock.Resume();
    }
    std::vector<engine::Task<>> reactions;
    OnManifestUpdated(reactions);
    for (const engine::Task<>& reaction : reactions) co_await reaction;

    const std::vector<std::shared_ptr<DLCFile>> files = AllFiles();
    std::vector<engine::Task<>> looks;
    clock.Resume();
    for (auto next = files.begin(); next != files.end();) {
        const auto end = next + std::min<std::ptrdiff_t>(k_filesAtOnce, files.end() - next);
        // Groups are begun without waiting for one another and awaited together below. 250 files
        // make groups of 100, 100 and 50.
        looks.push_back(DLCFile::RestartAll({next, end}));
        next = end;
        if (!clock.ShouldYield()) continue;
        co_await engine::NextFrame();
        clock.Resume();
    }
    for (const engine::Task<>& look : looks) co_await look;
}

engine::Task<> DLCFileCatalog::PurgeAllBut(std::shared_ptr<const DLCManifest> manifest) {
    // These views point into the manifest's entries, which the shared pointer keeps alive across
    // the frames.
    std::unordered_set<std::string_view> wanted;
    if (!m_files.empty())
        for (const DLCFileManifest& entry : manifest->files) wanted.insert(entry.source_url);
    YieldAlarmClock clock(k_timeInFrame);
    const std::vector<std::shared_ptr<DLCFile>> files = AllFiles();
    for (const auto& file : files) {
        if (wanted.contains(file->Id())) {
            // A file may be listed again before Update has dropped it; then it stays.
            file->CallPurgeOff();
        } else {
            DlcLog().VerboseFormat("[DLCService] Starting purge process for file '{}'", file->Id());
            file->RequestPurge();
        }
        if (!clock.ShouldYield()) continue;
        co_await engine::NextFrame();
        clock.Resume();
    }
}

void DLCFileCatalog::Add(const DLCFileManifest& entry, engine::Path destination, bool useChecksum) {
    // Of entries with the same URL the first wins, and a file that is already known keeps its old
    // entry.
    if (entry.source_url.empty() || m_files.Find(entry.source_url)) return;
    // An archive that is taken for a plain file would count as installed and never be unpacked.
    if (entry.type == DLCFileManifest::Type::None)
        return DlcLog().ErrorFormat("[DLCService] Nobody says whether {} is an archive", entry.source_url);
    // Events give no checksum to compare with, so theirs is never asked for, whatever the caller
    // wants.
    const bool hasChecksum = useChecksum && m_manifestType != ManifestType::EventContent;
    auto file = DLCFile::Create(entry, std::move(destination), hasChecksum,
                                [self = engine::Ref<DLCFileCatalog>(this)](const DLCFile& changed) {
                                    // Files are shared and can outlive the catalog, hence the
                                    // test.
                                    if (self) self->OnStateChange(changed);
                                });
    m_files.emplace(entry.source_url, std::move(file));
}

void DLCFileCatalog::OnStateChange(const DLCFile& file) {
    // Added to the flag, not assigned, so that a later change of another file doesn't hide a purge
    // before Update has run.
    m_isAnyPurged |= file.State() == DLCFile::FSMState::ReadyToPurge;
    OnFileStateChange(file);
}

std::vector<std::shared_ptr<DLCFile>> DLCFileCatalog::AllFiles() const {
    std::vector<std::shared_ptr<DLCFile>> files;
    files.reserve(m_files.size());
    for (const auto& [id, file] : m_files) files.push_back(file);
    return files;
}

void DLCFileCatalog::Update() {
    if (!std::exchange(m_isAnyPurged, false)) return;
    Files left;
    for (auto& [id, file] : m_files) {
        // The state alone isn't enough: the purge may have been called off after the file became
        // ready for it.
        const bool isPurged = file->State() == DLCFile::FSMState::ReadyToPurge && file->PurgeRequested();
        if (!isPurged) left.emplace(id, std::move(file));
        else DlcLog().VerboseFormat("[DLCService] Completing purge process for file '{}'", id);
    }
    m_files = std::move(left);
}

}  // namespace Velmora
