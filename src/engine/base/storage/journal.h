#pragma once

#include <cstdint>
#include <deque>
#include <mutex>
#include <optional>
#include <vector>

#include "engine/base/files.h"
#include "engine/base/json_value.h"

namespace engine {

// Keeps entries that wait to be sent, such as reports, in files that are only ever appended to. That is quick enough
// for every frame, and a kill at any byte costs at most the entry that was being written. When there is no more room,
// the oldest go first. Callable from any thread.
//
//     Journal reports(Folders::Persistent() / "Reports", 4'000'000);
//     reports.Add(ToJson(report));
//     while (const auto batch = reports.Oldest()) {
//         if (!co_await Send(batch->entries)) break;
//         reports.Forget(*batch);
//     }
class Journal {
public:
    // The folder is its own.
    Journal(Path folder, std::size_t mostBytes);
    ~Journal();
    Journal(const Journal&) = delete;
    Journal& operator=(const Journal&) = delete;

    // False, with an entry in the log, when the disk doesn't take it.
    bool Add(const JsonValue& entry);

    struct Batch {
        std::uint64_t number = 0;
        std::vector<JsonValue> entries;
    };
    // Stays until it is forgotten; what is added meanwhile belongs to a later one. None when there is no entry.
    std::optional<Batch> Oldest();
    void Forget(const Batch& batch);

private:
    struct Part {
        std::uint64_t number = 0;
        std::size_t bytes = 0;
    };

    Path PathOf(const Part& part) const;
    bool Begin();
    void End();
    void DropOldest();
    void MakeRoom();

    const Path m_folder;
    const std::size_t m_mostBytes;
    std::mutex m_mutex;
    std::deque<Part> m_parts;  // one file each, the oldest first
    std::uint64_t m_lastNumber = 0;
    int m_file = -1;  // of the last part, while it grows
};

}  // namespace engine
