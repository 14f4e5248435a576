#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "board/play/board_game.h"

namespace Velmora::Grid {

inline const TextResourceLoader& GameResources() {
    static const TextResourceLoader resources = ResourcesIn("assets/resources");
    return resources;
}

inline const BoardText& Pictures() {
    static const BoardText text(*engine::Files::Read("tools/board/legend.json"));
    return text;
}

// A picture as BoardText writes it, however it was indented.
inline std::string Tidy(std::string_view picture) {
    std::string tidy;
    for (const char character : picture) {
        if (character == ' ') continue;
        if (!tidy.empty() && tidy.back() != '\n' && character != '\n') tidy += ' ';
        if (character != '\n' || (!tidy.empty() && tidy.back() != '\n')) tidy += character;
    }
    if (!tidy.empty() && tidy.back() != '\n') tidy += '\n';
    return tidy;
}

// A board that nothing new falls into. It is lost after one move, so that no shuffle follows.
inline BoardLevel LevelOf(std::string_view picture) {
    return {BoardLevel::WithColours(Pictures().Read(picture), {"Red", "Blue", "Green", "Yellow"}, false), {}, 1};
}

inline std::string Picture(const BoardGame& game) {
    return Pictures().Write(game.Resolver().CurrentModel(), game.Resolver().Layout());
}

inline GridLoader::RawGridEntityData Thing(std::string_view templateID, std::vector<GridIndex> cells,
                                           std::vector<GridLoader::RawEntityPropertyData> properties = {}) {
    return {std::move(cells), templateID, std::move(properties)};
}

// Only gravity, until nothing moves any more.
inline void LetFall(BoardGame& game) {
    using namespace MatchThree::MatchGameResolutionActions;
    do {
        ResolutionAction_AdvanceStage(game.Resolver(), false);
        ResolutionAction_ApplyGravity(game.Resolver());
    } while (game.Resolver().CurrentResolutionStage().AnyEntitiesChanged());
}

}  // namespace Velmora::Grid
