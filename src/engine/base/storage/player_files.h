#pragma once

#include <functional>
#include <string>

#include "engine/base/files.h"
#include "engine/base/storage/late_text.h"
#include "engine/base/task.h"

namespace engine {

// How one of the player's files was found. Only a missing file means that there is nothing yet.
enum class FileState {
    Missing,
    Whole,
    Unreadable,  // it is there, but the system doesn't hand it out just now
    Damaged,     // no version of it makes sense
    TooNew       // a later version of the game wrote it; only who reads it can tell
};

// The names of one file. At every moment a whole version lies under one of them.
struct PlayerFile {
    explicit PlayerFile(Path file) : path(std::move(file)), next(path), previous(path) {
        next += ".next";
        previous += ".previous";
    }
    PlayerFile(Path file, Path nextFile, Path previousFile)
        : path(std::move(file)), next(std::move(nextFile)), previous(std::move(previousFile)) {}

    Path path;
    Path next;      // only while a new version is written; a whole one that a kill left is taken over by the next load
    Path previous;  // the version before, for when the file is damaged
};

// Keeps every file that the player must not lose: progress, inventory, preferences. Who saves doesn't wait: a worker
// writes whatever is due at one moment together, so that after a kill nothing is on the disk without what was saved
// before it. What was saved once is due until it is on the disk. What could not be read is never written over.
// Callable from any thread.
//
//     PlayerFiles::Save(file, [logbook = m_logbook] { return FormatJson(ToJson(logbook)); });
//     const auto storing = PlayerFiles::WhenStored();  // only for who promises something, such as a purchase
//     if (!co_await storing) ...
class PlayerFiles {
public:
    // Takes the bytes of one version; false when they are no whole one. May not use this class.
    using Judge = std::function<bool(const std::string& bytes, const Path& source)>;

    // Makes the folder this process's own, and clears away what a kill left half-written there and in the cache. False
    // when another one has it: two games would write over each other's files.
    static bool Open(const Path& folder, const Path& cache);
    // Tries for a moment to store what is still due; the log tells what was lost.
    static void Close();

    // Hands the newest whole version to the judge. Unless there was one, or nothing at all, the file is left alone from
    // now on, until it was loaded or given up.
    static FileState Load(const PlayerFile& file, const Judge& judge);
    static bool IsLeftAlone(const Path& path);
    // Whether the version before had to take its place since the game started.
    static bool HasFallenBack(const PlayerFile& file);
    // Whether there is any version, be it on its way to the disk.
    static bool Exists(const PlayerFile& file);
    // False when it is refused, since what the file holds could not be loaded.
    static bool Save(const PlayerFile& file, LateText text);
    // Sets a file aside that can't be used, so that the player can begin anew.
    static void GiveUp(const PlayerFile& file);
    static void Delete(const PlayerFile& file);

    // Done when everything that was saved so far, joint writes to their end, has reached the disk. False when the disk
    // doesn't take it now; it stays due.
    static Task<bool> WhenStored();
    static bool IsWriteDue();
    // Waits for the disk, for who can't go on before, such as a game that is closed. True when nothing is due any more.
    static bool WriteDue();
};

}  // namespace engine
