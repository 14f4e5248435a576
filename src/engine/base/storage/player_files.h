#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/base/files.h"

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

// Keeps every file that the player must not lose: progress, inventory, preferences. What was saved once is due until it
// is on the disk. What could not be read is never written over. Callable from any thread.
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
    // True when the file is on the disk. Otherwise it stays due; refused is only what could not be loaded.
    static bool Save(const PlayerFile& file, std::string bytes);
    // Sets a file aside that can't be used, so that the player can begin anew.
    static void GiveUp(const PlayerFile& file);
    static void Delete(const PlayerFile& file);

    static bool IsWriteDue();
    // Tries again; true when nothing is due any more.
    static bool WriteDue();
};

}  // namespace engine
