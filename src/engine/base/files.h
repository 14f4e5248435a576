#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

using Path = std::filesystem::path;

// Reading and safe writing of whole files.
class Files {
public:
    // None when the file is missing or can't be read.
    static std::optional<std::string> Read(const Path& path);

    // Writes beside the file, then renames: whenever the program or the machine stops, the old or the new text is
    // there. Makes missing folders. False, with a log entry, when it could not be written.
    static bool Write(const Path& path, std::string_view content);

    // Moves a damaged file out of the way, to NAME.damaged, so that it can be looked at and is not written over.
    static void SetAside(const Path& path, std::string_view reason);

    // All files below the folder, in order of their names; none when it is missing.
    static std::vector<Path> ListBelow(const Path& folder);
};

// Where the game's files lie. Set once when the program starts.
class Folders {
public:
    static const Path& Content() { return s_content; }        // what ships with the game
    static const Path& Persistent() { return s_persistent; }  // what the player must not lose
    static const Path& Cache() { return s_cache; }            // what can be made again
    static void Set(Path content, Path persistent, Path cache);

private:
    static inline Path s_content, s_persistent, s_cache;
};

}  // namespace engine
