#include "engine/base/storage/player_files.h"

#include <algorithm>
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
    LateText text;
    bool isTied = false;  // was saved jointly with others, and may only reach the disk with them
};
using Dues = std::map<Path, Due>;
using Group = std::vector<const Due*>;

// Held while the disk works. Who needs both mutexes takes this one first.
std::mutex s_diskMutex;
int s_lock = -1;

// Guards the rest, for a moment only: nobody who saves waits for the disk.
std::mutex s_mutex;
Dues s_due;
Dues s_underWay;  // is being written; nobody changes it meanwhile
std::vector<TaskSource<bool>> s_waiting;
std::set<Path> s_untouchable;  // could not be loaded
std::set<Path> s_fallenBack;
bool s_isWriteWanted = false;
bool s_hasWriter = false;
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

void CopyToPrevious(const PlayerFile& file) {
    std::error_code error;
    std::filesystem::copy_file(file.path, file.previous, std::filesystem::copy_options::overwrite_existing, error);
}

// Both names stand for the same file until the new one takes its place, so that there always is a whole one.
void KeepPrevious(const PlayerFile& file) {
    std::error_code error;
    std::filesystem::remove(file.previous, error);
    std::filesystem::create_hard_link(file.path, file.previous, error);
    if (error) CopyToPrevious(file);
}

bool TakeOver(const PlayerFile& file) {
    std::error_code error;
    const bool isFirst = !std::filesystem::exists(file.path, error);
    if (!isFirst) KeepPrevious(file);
    if (::rename(file.next.c_str(), file.path.c_str()) != 0) return false;
    // Some are written once and never again, such as what the player has agreed to.
    if (isFirst && !std::filesystem::exists(file.previous, error)) CopyToPrevious(file);
    return true;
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

bool WriteList(const Path& folder, const Group& dues) {
    const auto name = [&folder](const Path& path) { return path.lexically_relative(folder).string(); };
    const Path list = JointList(folder), next = list.string() + ".next";
    std::string text;
    bool isWhole = true;
    for (const Due* due : dues) {
        isWhole = isWhole && WriteWhole(JointPart(due->file.path), due->text.Get());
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

// One that can't take a new version would hold up all that are listed with it.
bool CanBeReplaced(const Due* due) {
    std::error_code error;
    if (!std::filesystem::is_directory(due->file.path, error)) return true;
    errno = EISDIR;
    return false;
}

// All of them or none.
bool Write(const Group& dues) {
    const Path& folder = Folders::Persistent();
    const Due& first = *dues.front();
    // The parts of a joint write that isn't finished count, and must not be written over.
    if (FinishJointWrite(folder) && std::ranges::all_of(dues, CanBeReplaced)) {
        const bool isWritten = dues.size() == 1 ? WriteWhole(first.file.next, first.text.Get()) && TakeOver(first.file)
                                                : WriteList(folder, dues) && FinishJointWrite(folder);
        if (isWritten) return true;
    }
    Log::Error("{} could not be written{}: {}", first.file.path.string(),
               dues.size() == 1 ? "" : ", nor what was saved with it", std::strerror(errno));
    return false;
}

// Tells what the disk didn't take.
Group WriteTexts(const Group& dues) {
    if (dues.empty() || Write(dues)) return {};
    std::vector<Group> groups(1);
    for (const Due* due : dues) {
        if (due->isTied) groups.front().push_back(due);
        else groups.push_back({due});
    }
    std::erase_if(groups, &Group::empty);
    std::error_code error;
    const bool isListed = std::filesystem::exists(JointList(Folders::Persistent()), error);
    if (groups.size() == 1 || isListed) return dues;
    // One file that can't be written keeps only those from the disk that belong to it.
    Group left;
    for (const Group& group : groups) {
        if (!Write(group)) left.insert(left.end(), group.begin(), group.end());
    }
    return left;
}

// Tells what isn't on the disk afterwards.
Group WriteAll(const Dues& dues) {
    Group made, left;
    for (const auto& [path, due] : dues) {
        try {
            due.text.Get();
            made.push_back(&due);
        } catch (...) {
            Log::CurrentException("Storing " + path.string());
            left.push_back(&due);
        }
    }
    const Group refused = WriteTexts(made);
    left.insert(left.end(), refused.begin(), refused.end());
    return left;
}

void KeepDue(const Group& left) {
    std::error_code error;
    const bool isListed = std::filesystem::exists(JointList(Folders::Persistent()), error);
    const std::lock_guard guard(s_mutex);
    for (const Due* due : left) {
        // Meanwhile there may be a later version, which belongs to the others all the same.
        Due& kept = s_due.try_emplace(due->file.path, *due).first->second;
        kept.isTied |= due->isTied || isListed;
    }
    s_underWay.clear();
}

// Writes what is due. True when nothing of it is left.
bool WriteOnce() {
    std::vector<TaskSource<bool>> waiting;
    bool isStored = true;
    {
        const std::lock_guard disk(s_diskMutex);
        {
            const std::lock_guard guard(s_mutex);
            if (s_openJointWrites > 0) return false;  // its end sees to it
            s_underWay = std::exchange(s_due, {});
            waiting = std::exchange(s_waiting, {});
        }
        // A late worker finds nothing left, and may find the game's folders gone as well.
        if (!s_underWay.empty()) {
            const Group left = WriteAll(s_underWay);
            isStored = left.empty();
            KeepDue(left);
        }
    }
    // In a later frame: nobody expects others to go on while he waits for the disk.
    if (!waiting.empty()) {
        MainThread::Post([waiting = std::move(waiting), isStored] {
            for (const TaskSource<bool>& source : waiting) source.Complete(isStored);
        });
    }
    return isStored;
}

void WriteWhileWanted() {
    for (;;) {
        {
            const std::lock_guard guard(s_mutex);
            s_hasWriter = std::exchange(s_isWriteWanted, false);
            if (!s_hasWriter) return;
        }
        WriteOnce();
    }
}

// For who holds the mutex. One worker writes at a time; what is saved meanwhile becomes its next write, however many
// have asked for it.
void WantWrite() {
    s_isWriteWanted = true;
    if (!std::exchange(s_hasWriter, true)) WorkerPool::Run(WriteWhileWanted);
}

// The file is damaged or gone, and the version before is whole.
void Restore(const PlayerFile& file, FileState state) {
    if (state == FileState::Damaged) Files::SetAside(file.path, "the version before it is used");
    std::error_code error;
    std::filesystem::create_hard_link(file.previous, file.path, error);
    if (error) std::filesystem::rename(file.previous, file.path, error);
    Log::Warning("{}: the last good version was restored", file.path.string());
    const std::lock_guard guard(s_mutex);
    s_fallenBack.insert(file.path);
}

FileState FindOnDisk(const PlayerFile& file, const PlayerFiles::Judge& judge) {
    const std::lock_guard disk(s_diskMutex);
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

// What was saved last and isn't on the disk.
std::optional<LateText> FindDue(const Path& path) {
    const std::lock_guard guard(s_mutex);
    for (const Dues* dues : {&s_due, &s_underWay}) {
        if (const auto due = dues->find(path); due != dues->end()) return due->second.text;
    }
    return std::nullopt;
}

// For who holds the mutex.
void Forget(const PlayerFile& file) {
    s_due.erase(file.path);
    s_untouchable.erase(file.path);
    s_fallenBack.erase(file.path);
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
    const std::lock_guard disk(s_diskMutex);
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
    const std::lock_guard disk(s_diskMutex);
    const std::lock_guard guard(s_mutex);
    for (const auto& [path, due] : s_due)
        Log::Error("{} could not be stored; its last changes are lost", path.string());
    s_due.clear();
    s_untouchable.clear();
    s_fallenBack.clear();
    if (s_lock >= 0) ::close(std::exchange(s_lock, -1));
}

FileState PlayerFiles::Load(const PlayerFile& file, const Judge& judge) {
    const auto due = FindDue(file.path);
    const FileState state = due && judge(due->Get(), file.path) ? FileState::Whole : FindOnDisk(file, judge);
    const std::lock_guard guard(s_mutex);
    if (state == FileState::Missing || state == FileState::Whole) s_untouchable.erase(file.path);
    else s_untouchable.insert(file.path);
    return state;
}

bool PlayerFiles::IsLeftAlone(const Path& path) {
    const std::lock_guard guard(s_mutex);
    return s_untouchable.contains(path);
}

bool PlayerFiles::HasFallenBack(const PlayerFile& file) {
    const std::lock_guard guard(s_mutex);
    return s_fallenBack.contains(file.path);
}

bool PlayerFiles::Exists(const PlayerFile& file) {
    std::error_code error;
    return FindDue(file.path) || std::filesystem::exists(file.path, error) ||
           std::filesystem::exists(file.next, error) || std::filesystem::exists(file.previous, error);
}

bool PlayerFiles::Save(const PlayerFile& file, LateText text) {
    const std::lock_guard guard(s_mutex);
    if (s_untouchable.contains(file.path)) {
        Log::Warning("{} is not written: what it holds could not be read", file.path.string());
        return false;
    }
    Due& due = s_due.try_emplace(file.path, Due{file, {}}).first->second;
    due.text = std::move(text);
    due.isTied |= s_jointWrites > 0;
    if (s_jointWrites == 0) WantWrite();
    return true;
}

void PlayerFiles::GiveUp(const PlayerFile& file) {
    const std::lock_guard disk(s_diskMutex);
    std::error_code error;
    for (const Path& path : {file.next, file.previous, file.path}) {
        if (!std::filesystem::exists(path, error)) continue;
        // An older one of another kind would be in the way.
        std::filesystem::remove(path.string() + ".damaged", error);
        Files::SetAside(path, "no version of it can be used");
    }
    const std::lock_guard guard(s_mutex);
    Forget(file);
}

void PlayerFiles::Delete(const PlayerFile& file) {
    // What takes its place may have been saved a moment ago.
    WriteDue();
    const std::lock_guard disk(s_diskMutex);
    for (const Path& path : {file.next, file.previous, file.path}) ::unlink(path.c_str());
    const std::lock_guard guard(s_mutex);
    Forget(file);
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
    if (--s_jointWrites == 0 && !(s_due.empty() && s_waiting.empty())) WantWrite();
}

Task<bool> PlayerFiles::WhenStored() {
    const TaskSource<bool> source;
    const std::lock_guard guard(s_mutex);
    if (s_due.empty() && s_underWay.empty() && s_openJointWrites == 0) {
        source.Complete(true);
    } else {
        s_waiting.push_back(source);
        if (s_openJointWrites == 0) WantWrite();
    }
    return source.GetTask();
}

bool PlayerFiles::IsWriteDue() {
    const std::lock_guard guard(s_mutex);
    return !s_due.empty() || !s_underWay.empty();
}

bool PlayerFiles::WriteDue() { return WriteOnce(); }

}  // namespace engine
