#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/files.h"

namespace engine {

// What the command line asks of a run. People, tests and tools use the same options.
struct RunOptions {
    struct Picture {
        Path file;
        double second;
    };

    bool isOffscreen = false;       // no window and no sound; a fixed step, as fast as the machine goes
    std::optional<double> seconds;  // of game time, then the game quits
    std::vector<Picture> pictures;
    std::optional<Path> touches;
    std::optional<Path> data;     // the player's files
    std::optional<Path> content;  // what ships with the game, when that is another package than the built one
    std::optional<std::uint64_t> seed;
    std::string scene;
    std::optional<int> level;
    bool autoPlay = false;   // the game makes the moves
    bool tutorials = false;  // begin with them also in a level or a scene
    bool debug = false;      // with the menu for testers
    bool title = false;      // shown also where nobody is there to press Play
    int width = 1920, height = 1080;
    bool hasSize = false;  // asked for, and not the usual one
    std::optional<Path> stats;
    std::optional<std::string> suite;  // of tests that play the game; empty: chosen on the screen
    bool help = false;                 // was all that was asked for, and has been printed

    // Prints what is wrong, and gives none then.
    static std::optional<RunOptions> Parse(int count, const char* const* words);
};

}  // namespace engine
