/*
 * Appends entries as lines of JSON to numbered files and hands them back a file at a time, the
 * oldest first. Add writes to the last part, which is closed once it is big enough; the next entry
 * then begins another. Oldest reads the front part and leaves it on the disk until Forget deletes
 * it. These three take the mutex, and the private methods they call rely on it being held.
 */
#include "engine/base/storage/journal.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <sstream>
#include <utility>

#include <fcntl.h>
#include <unistd.h>

#include "engine/base/log.h"

namespace engine {

namespace {

// With room for 4'000'000 bytes, a part is closed once it holds 500'000, so making room costs a
// fraction of the entries instead of all.
constexpr std::size_t k_parts = 8;  // so much of the whole goes at once when room is made

// A line that a kill cut off, or that a power cut left empty, is no JSON.
void ReadLines(const std::string& text, const Path& source, std::vector<JsonValue>& entries) {
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        try {
            entries.push_back(ParseJson(line, source.string()));
        } catch (const DataError& error) { Log::Warning("An entry is lost: {}", error.what()); }
    }
}

}  // namespace

// Parts of an earlier run never grow: their last line may be cut off.
Journal::Journal(Path folder, std::size_t mostBytes) : m_folder(std::move(folder)), m_mostBytes(mostBytes) {
    for (const Path& file : Files::ListBelow(m_folder)) {
        std::error_code error;
        const std::uint64_t number = std::strtoull(file.stem().c_str(), nullptr, 10);
        if (number != 0) m_parts.push_back({number, std::filesystem::file_size(file, error)});
    }
    // By number, since as names 10 would come before 9.
    std::ranges::sort(m_parts, {}, &Part::number);
    if (!m_parts.empty()) m_lastNumber = m_parts.back().number;
}

Journal::~Journal() { End(); }

Path Journal::PathOf(const Part& part) const { return m_folder / fmt::format("{}.lines", part.number); }

bool Journal::Begin() {
    std::error_code error;
    std::filesystem::create_directories(m_folder, error);
    // The number counts as used only once the file is open, so a failed attempt takes the same one
    // again.
    const Part part{m_lastNumber + 1, 0};
    m_file = ::open(PathOf(part).c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_APPEND | O_CLOEXEC, 0644);
    if (m_file < 0) return false;
    m_lastNumber = part.number;
    m_parts.push_back(part);
    return true;
}

void Journal::End() {
    if (m_file >= 0) ::close(std::exchange(m_file, -1));
}

void Journal::DropOldest() {
    // The only part may still be growing; left open, it would take further entries into a deleted
    // file.
    if (m_parts.size() == 1) End();
    ::unlink(PathOf(m_parts.front()).c_str());
    m_parts.pop_front();
}

void Journal::MakeRoom() {
    std::size_t bytes = 0;
    for (const Part& part : m_parts) bytes += part.bytes;
    while (bytes > m_mostBytes) {
        bytes -= m_parts.front().bytes;
        DropOldest();
    }
}

bool Journal::Add(const JsonValue& entry) {
    const std::string line = FormatJson(entry) + "\n";
    const std::lock_guard guard(m_mutex);
    const bool isWritten =
        (m_file >= 0 || Begin()) && ::write(m_file, line.data(), line.size()) == static_cast<ssize_t>(line.size());
    if (!isWritten) {
        Log::Error("{} takes no entry: {}", m_folder.string(), std::strerror(errno));
        End();  // half a line may stand there
        return false;
    }
    m_parts.back().bytes += line.size();
    if (m_parts.back().bytes >= m_mostBytes / k_parts) End();
    MakeRoom();
    return true;
}

std::optional<Journal::Batch> Journal::Oldest() {
    const std::lock_guard guard(m_mutex);
    while (!m_parts.empty()) {
        // Later entries must go to a new part, or Forget would delete some that this batch doesn't
        // hold.
        if (m_parts.size() == 1) End();
        Batch batch{m_parts.front().number, {}};
        const Path path = PathOf(m_parts.front());
        ReadLines(Files::Read(path).value_or(""), path, batch.entries);
        // A part without a readable entry would otherwise block those behind it.
        if (!batch.entries.empty()) return batch;
        DropOldest();
    }
    return std::nullopt;
}

void Journal::Forget(const Batch& batch) {
    const std::lock_guard guard(m_mutex);
    // It may have made room meanwhile.
    if (!m_parts.empty() && m_parts.front().number == batch.number) DropOldest();
}

}  // namespace engine
