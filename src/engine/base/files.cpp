/*
 * Reads, replaces and lists whole files, and keeps the paths of the game's folders. A write fills
 * a new file beside the target, brings it to the disk and only then renames it over the target, so
 * the order of these steps is what protects the old text.
 */
#include "engine/base/files.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstring>
#include <fstream>

#include <fcntl.h>
#include <unistd.h>

#include "engine/base/log.h"

namespace engine {

namespace {

bool WriteWhole(int file, std::string_view content) {
    // The system may take only part of the bytes, so what it took is cut off the front until
    // nothing is left. A call interrupted by a signal is tried again.
    while (!content.empty()) {
        const ssize_t written = ::write(file, content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        content.remove_prefix(static_cast<std::size_t>(written));
    }
    return ::fdatasync(file) == 0;
}

}  // namespace

std::optional<std::string> Files::Read(const Path& path) {
    // Opened at its end, the file tells its size as the position; that is -1 when it didn't open.
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    const auto size = file.tellg();
    if (!file || size < 0 || std::filesystem::is_directory(path)) return std::nullopt;
    std::string content(static_cast<std::size_t>(size), '\0');
    file.seekg(0);
    if (!file.read(content.data(), size)) return std::nullopt;
    return content;
}

bool Files::Write(const Path& path, std::string_view content) {
    static std::atomic<unsigned> s_number = 0;
    std::error_code error;
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path(), error);
    // The process number and a counter give each write a name of its own, so two that run at once
    // don't mix their bytes.
    const std::string aside = fmt::format("{}.new-{}-{}", path.string(), ::getpid(), ++s_number);
    const int file = ::open(aside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    bool written = file >= 0 && WriteWhole(file, content);
    // With &= the file is closed after a failed write too; && would skip that.
    if (file >= 0) written &= ::close(file) == 0;
    if (written && ::rename(aside.c_str(), path.c_str()) == 0) return true;
    Log::Error("{} could not be written: {}", path.string(), std::strerror(errno));
    ::unlink(aside.c_str());
    return false;
}

void Files::SetAside(const Path& path, std::string_view reason) {
    std::error_code error;
    const Path aside = path.string() + ".damaged";
    // An earlier .damaged file of the same name is replaced.
    std::filesystem::rename(path, aside, error);
    if (error) Log::Error("{} is damaged ({}) and could not be set aside: {}", path.string(), reason, error.message());
    else Log::Error("{} is damaged ({}) and was set aside as {}", path.string(), reason, aside.filename().string());
}

std::vector<Path> Files::ListBelow(const Path& folder) {
    std::vector<Path> files;
    std::error_code error;
    for (std::filesystem::recursive_directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        if (entry->is_regular_file(error)) files.push_back(entry->path());
    }
    // The system lists entries in no fixed order.
    std::sort(files.begin(), files.end());
    return files;
}

void Folders::Set(Path content, Path persistent, Path cache) {
    s_content = std::move(content);
    s_persistent = std::move(persistent);
    s_cache = std::move(cache);
}

}  // namespace engine
