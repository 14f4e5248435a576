#include "engine/base/storage/player_files.h"

#include <cerrno>
#include <chrono>
#include <cstring>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <sstream>
#include <thread>
#include <vector>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/base/log.h"
#include "engine/base/storage/joint_write.h"

namespace engine {

namespace {

constexpr const char* k_lockName = ".lock";
constexpr const char* k_joint = ".joint";
constexpr int k_lastTries = 4;
constexpr auto k_timeBetweenLastTries = std::chrono::milliseconds(300);

struct Due {
    PlayerFile file;
    std::string bytes;
    bool isTied = false;  // was saved jointly with others, and may only reach the disk with them
};

std::mutex s_mutex;
std::map<Path, Due> s_due;
std::set<Path> s_untouchable;  // could not be loaded
int s_lock = -1;
int s_openJointWrites = 0;           // of all threads
thread_local int s_jointWrites = 0;  // of this one
thread_local std::map<const void*, std::function<void()>> s_savedAtEnd;

// Closes the file when it goes.
class OpenFile {
public:
    OpenFile(const Path& path, int flags) : m_file(::open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    ~OpenFile() { Close(); }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    explicit operator bool() const { return m_file >= 0; }
    bool Write(std::string_view bytes) const {
        while (!bytes.empty()) {
            const ssize_t written = ::write(m_file, bytes.data(), bytes.size());
            if (written < 0 && errno == EINTR) continue;
            if (written <= 0) return false;
            bytes.remove_prefix(static_cast<std::size_t>(written));
        }
        return ::fdatasync(m_file) == 0;
    }
    bool Read(std::string& bytes) const {
        char part[16384];
        for (;;) {
            const ssize_t count = ::read(m_file, part, sizeof part);
            if (count < 0 && errno == EINTR) continue;
            if (count <= 0) return count == 0;
            bytes.append(part, static_cast<std::size_t>(count));
        }
    }
    bool Close() { return m_file < 0 || ::close(std::exchange(m_file, -1)) == 0; }

private:
    int m_file;
};

// A link whose target is gone, such as a folder on a drive that is not there today, hides a file instead of lacking it.
bool IsBehindDeadLink(Path path) {
    std::error_code error;
    for (; !path.empty() && path != path.root_path(); path = path.parent_path()) {
        if (std::filesystem::exists(path, error)) return false;
        if (std::filesystem::is_symlink(std::filesystem::symlink_status(path, error))) return true;
    }
    return false;
}

FileState Look(const Path& path, const PlayerFiles::Judge& judge) {
    const OpenFile file(path, O_RDONLY);
    std::string bytes;
    if (file && file.Read(bytes)) return judge(bytes, path) ? FileState::Whole : FileState::Damaged;
    if (!file && errno == ENOENT && !IsBehindDeadLink(path)) return FileState::Missing;
    Log::Error("{} can't be read: {}", path.string(), std::strerror(errno));
    return FileState::Unreadable;
}

// Both names stand for the same file until the new one takes its place, so that there always is a whole one.
void KeepPrevious(const PlayerFile& file) {
    std::error_code error;
    if (!std::filesystem::exists(file.path, error)) return;
    std::filesystem::remove(file.previous, error);
    std::filesystem::create_hard_link(file.path, file.previous, error);
    if (error) {
        std::filesystem::copy_file(file.path, file.previous, std::filesystem::copy_options::overwrite_existing, error);
    }
}

bool TakeOver(const PlayerFile& file) {
    KeepPrevious(file);
    return ::rename(file.next.c_str(), file.path.c_str()) == 0;
}

// Leaves nothing half-written behind.
bool WriteWhole(const Path& path, std::string_view bytes) {
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);
    OpenFile file(path, O_WRONLY | O_CREAT | O_TRUNC);
    if (file && file.Write(bytes) && file.Close()) return true;
    const int reason = errno;
    ::unlink(path.c_str());
    errno = reason;
    return false;
}

bool Write(const PlayerFile& file, std::string_view bytes) { return WriteWhole(file.next, bytes) && TakeOver(file); }

// --- several files at once: the new versions lie beside the old ones as NAME.joint; as soon as there is a list of
// them, they count, and whoever opens the folder next finishes the work.

Path JointList(const Path& folder) { return folder / "joint.list"; }

Path JointPart(const Path& path) { return path.string() + k_joint; }

// False while one of the files doesn't take its new version; the list stays then.
bool FinishJointWrite(const Path& folder) {
    const Path list = JointList(folder);
    std::error_code error;
    if (!std::filesystem::exists(list, error)) return !error;
    const auto text = Files::Read(list);
    if (!text) {
        Files::SetAside(list, "it can't be read");
        return !std::filesystem::exists(list, error);
    }
    // Relative to the folder, which may have been moved or copied since.
    std::istringstream lines(*text);
    for (std::string path, previous; std::getline(lines, path) && std::getline(lines, previous);) {
        const Path part = JointPart(folder / path);
        const bool isDone = !std::filesystem::exists(part, error) && !error;
        if (!isDone && !TakeOver({folder / path, part, folder / previous})) return false;
    }
    return ::unlink(list.c_str()) == 0;
}

bool WriteList(const Path& folder, const std::vector<const Due*>& dues) {
    const auto name = [&folder](const Path& path) { return path.lexically_relative(folder).string(); };
    const Path list = JointList(folder), next = list.string() + ".next";
    std::string text;
    bool isWhole = true;
    for (const Due* due : dues) {
        isWhole = isWhole && WriteWhole(JointPart(due->file.path), due->bytes);
        text += fmt::format("{}\n{}\n", name(due->file.path), name(due->file.previous));
    }
    // A version that could not take its place before is older than these, and must not be taken over after them.
    if (isWhole) {
        for (const Due* due : dues) ::unlink(due->file.next.c_str());
    }
    if (isWhole && WriteWhole(next, text) && ::rename(next.c_str(), list.c_str()) == 0) return true;
    const int reason = errno;
    for (const Due* due : dues) ::unlink(JointPart(due->file.path).c_str());
    errno = reason;
    return false;
}

// Whatever was saved jointly and is still due. A later joint write that shares a file with it joins it.
bool WriteTied() {
    if (s_openJointWrites > 0) return false;
    std::vector<const Due*> dues;
    for (const auto& [path, due] : s_due) {
        if (due.isTied) dues.push_back(&due);
    }
    if (dues.empty()) return true;
    const Path& folder = Folders::Persistent();
    if (dues.size() == 1 && FinishJointWrite(folder) && Write(dues.front()->file, dues.front()->bytes)) {
        s_due.erase(Path(dues.front()->file.path));
        return true;
    }
    // The parts of one that isn't finished count, and must not be written over.
    if (FinishJointWrite(folder) && WriteList(folder, dues) && FinishJointWrite(folder)) {
        std::erase_if(s_due, [](const auto& entry) { return entry.second.isTied; });
        return true;
    }
    Log::Error("{} could not be written, nor what belongs to it: {}", dues.front()->file.path.string(),
               std::strerror(errno));
    return false;
}

// The file is damaged or gone, and the version before is whole.
void Restore(const PlayerFile& file, FileState state) {
    if (state == FileState::Damaged) Files::SetAside(file.path, "the version before it is used");
    std::error_code error;
    std::filesystem::create_hard_link(file.previous, file.path, error);
    if (error) std::filesystem::rename(file.previous, file.path, error);
    Log::Warning("{}: the last good version was restored", file.path.string());
}

FileState Find(const PlayerFile& file, const PlayerFiles::Judge& judge) {
    if (const auto due = s_due.find(file.path); due != s_due.end() && judge(due->second.bytes, file.path))
        return FileState::Whole;
    std::error_code error;
    if (std::filesystem::exists(JointPart(file.path), error) && !FinishJointWrite(Folders::Persistent())) {
        Log::Error("{} can't take its newest version: {}", file.path.string(), std::strerror(errno));
        return FileState::Unreadable;
    }
    const FileState next = Look(file.next, judge);
    if (next == FileState::Whole) {
        if (!TakeOver(file)) Log::Error("{} could not be taken over: {}", file.next.string(), std::strerror(errno));
        return next;
    }
    const FileState present = Look(file.path, judge);
    // Half-written, and the file of before still counts.
    if (next == FileState::Damaged) ::unlink(file.next.c_str());
    if (present != FileState::Missing && present != FileState::Damaged) return present;
    const FileState previous = Look(file.previous, judge);
    if (previous == FileState::Whole) Restore(file, present);
    return previous == FileState::Missing ? present : previous;
}

void RemoveLeftovers(const Path& folder) {
    std::error_code error;
    for (const Path& file : Files::ListBelow(folder)) {
        // As Files::Write names them: NAME.new-PROCESS-NUMBER.
        const std::string ending = file.extension().string();
        const bool isNew = ending.starts_with(".new-") && ending.find_first_not_of("0123456789-", 5) == ending.npos;
        if (isNew || ending == k_joint) std::filesystem::remove(file, error);
    }
}

}  // namespace

bool PlayerFiles::Open(const Path& folder, const Path& cache) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    const int lock = ::open((folder / k_lockName).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    // A folder that can't even hold the lock is told of when something is to be stored.
    if (lock >= 0 && ::flock(lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        ::close(lock);
        return false;
    }
    if (s_lock >= 0) ::close(s_lock);
    s_lock = lock;
    // What can't be finished now is tried again when its files are loaded.
    if (FinishJointWrite(folder)) RemoveLeftovers(folder);
    RemoveLeftovers(cache);
    return true;
}

void PlayerFiles::Close() {
    for (int i = 0; i < k_lastTries && !WriteDue(); ++i) std::this_thread::sleep_for(k_timeBetweenLastTries);
    const std::lock_guard guard(s_mutex);
    for (const auto& [path, due] : s_due)
        Log::Error("{} could not be stored; its last changes are lost", path.string());
    s_due.clear();
    s_untouchable.clear();
    if (s_lock >= 0) ::close(std::exchange(s_lock, -1));
}

FileState PlayerFiles::Load(const PlayerFile& file, const Judge& judge) {
    const std::lock_guard guard(s_mutex);
    const FileState state = Find(file, judge);
    if (state == FileState::Missing || state == FileState::Whole) s_untouchable.erase(file.path);
    else s_untouchable.insert(file.path);
    return state;
}

bool PlayerFiles::IsLeftAlone(const Path& path) {
    const std::lock_guard guard(s_mutex);
    return s_untouchable.contains(path);
}

bool PlayerFiles::Save(const PlayerFile& file, std::string bytes) {
    const std::lock_guard guard(s_mutex);
    if (s_untouchable.contains(file.path)) {
        Log::Warning("{} is not written: what it holds could not be read", file.path.string());
        return false;
    }
    Due& due = s_due.try_emplace(file.path, Due{file, {}}).first->second;
    due.bytes = std::move(bytes);
    due.isTied |= s_jointWrites > 0;
    if (s_jointWrites > 0) return true;
    if (due.isTied) return WriteTied();
    if (!Write(file, due.bytes)) {
        Log::Error("{} could not be written: {}", file.path.string(), std::strerror(errno));
        return false;
    }
    s_due.erase(file.path);
    return true;
}

void PlayerFiles::GiveUp(const PlayerFile& file) {
    const std::lock_guard guard(s_mutex);
    std::error_code error;
    for (const Path& path : {file.next, file.previous, file.path}) {
        if (!std::filesystem::exists(path, error)) continue;
        // An older one of another kind would be in the way.
        std::filesystem::remove(path.string() + ".damaged", error);
        Files::SetAside(path, "no version of it can be used");
    }
    s_due.erase(file.path);
    s_untouchable.erase(file.path);
}

void PlayerFiles::Delete(const PlayerFile& file) {
    const std::lock_guard guard(s_mutex);
    for (const Path& path : {file.next, file.previous, file.path}) ::unlink(path.c_str());
    s_due.erase(file.path);
    s_untouchable.erase(file.path);
}

JointWrite::JointWrite() {
    const std::lock_guard guard(s_mutex);
    ++s_openJointWrites;
    ++s_jointWrites;
}

bool JointWrite::IsOpen() { return s_jointWrites > 0; }

void JointWrite::SaveAtEnd(const void* owner, std::function<void()> save) { s_savedAtEnd[owner] = std::move(save); }

JointWrite::~JointWrite() {
    if (s_jointWrites == 1) {
        for (const auto& [owner, save] : std::exchange(s_savedAtEnd, {})) {
            try {
                save();
            } catch (...) { Log::CurrentException("saving what belongs together"); }
        }
        s_savedAtEnd.clear();  // what a save itself has asked for is in it
    }
    const std::lock_guard guard(s_mutex);
    --s_openJointWrites;
    if (--s_jointWrites > 0) return;
    WriteTied();  // what the disk doesn't take stays due
}

bool PlayerFiles::IsWriteDue() {
    const std::lock_guard guard(s_mutex);
    return !s_due.empty();
}

bool PlayerFiles::WriteDue() {
    const std::lock_guard guard(s_mutex);
    WriteTied();
    std::erase_if(
        s_due, [](const auto& entry) { return !entry.second.isTied && Write(entry.second.file, entry.second.bytes); });
    return s_due.empty();
}

}  // namespace engine
