#pragma once

#include <memory>
#include <optional>
#include <string>

#include "core/scenes/generic_scene_parameters.h"
#include "engine/base/describe.h"

namespace Velmora {

// What a level is played for: the way through the story, or the league, which has levels of its own. The save keeps the
// statistics of the levels under these names.
enum class LevelKind { Standard, ZuvodoReZozovuRazevirure };
DESCRIBE_ENUM(LevelKind, Standard, ZuvodoReZozovuRazevirure)

// A level that somebody wants to be played.
struct LevelRequest {
    int level = 1;  // its place in the list
    LevelKind kind = LevelKind::Standard;
    std::optional<int> moves = {};             // instead of the level's own; 0 for as many as the player likes
    std::optional<int> number = {};            // by which the player knows it, instead of its place
    std::string titleKey = "T[LEVEL_NUMBER]";  // what it is called; {LEVEL} is its number
    std::shared_ptr<GenericSceneParameters> parameters = nullptr;  // what else the level's scene is to know

    int Number() const { return number.value_or(level); }
    // How the accounts call what it is played for.
    const char* Mode() const { return kind == LevelKind::Standard ? "main_progression" : "eoc_league"; }
};

}  // namespace Velmora
