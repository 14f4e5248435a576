/*
 * Gives rule tests a small playable board from a size, a list of things and optional templates in
 * JSON. The constructor feeds the combined template library and a generated level to a BoardGame,
 * then keeps references to its resolver and rule container. Tests act through Hit or the resolver
 * and read back through Stage, Get and Select.
 */
#pragma once

#include <string>
#include <vector>

#include "board/played_board.h"
#include "board/rules/damage.h"
#include "board/rules/grid_utils.h"
#include "board/rules/rule_runner.h"
#include "board/rules/selectors.h"

namespace Velmora::Grid {

// A list of templates without the enclosing brackets, which WithTemplates adds. A test must not
// define these IDs again, as the loader rejects a repeated one.
inline constexpr const char* k_everydayTemplates = R"(
    {"id": "Gap", "rules": [{"id": "IsBoardGap"}, {"id": "BlocksMove"}]},
    {"id": "Tile", "rules": [{"id": "IsBoardTile"}]},
    {"id": "Token", "rules": [{"id": "Matchable"}, {"id": "FallsWithGravity"}, {"id": "BlocksMove"}, {"id": "Swappable"},
                              {"id": "Targetable"}, {"id": "Damageable", "action": "ReceiveDamage"}]})";

// A small board with templates of its own, before anything happens on it.
class RuleBoard {
public:
    using Things = std::vector<GridLoader::RawGridEntityData>;

    // The members are initialised in the order of their declaration: the resolver comes out of the
    // game and the container out of the resolver.
    RuleBoard(std::int32_t width, std::int32_t height, Things things, const std::string& templates = "")
        : game(WithTemplates(templates), Level(width, height, std::move(things)), 1'000'000),
          resolver(game.Resolver()),
          container(resolver.RuleContainer()) {}

    // Asks the resolver at each call, so it follows AdvanceStage. Const does not reach through the
    // reference member, so tests can file records in the stage.
    GridResolutionStage& Stage() const { return resolver.CurrentResolutionStage(); }
    // The nth of its template, from 0.
    const GridEntity& Get(SharedText templateID, std::size_t n = 0) const {
        // Searches the current model, so an entity that has been removed is no longer found. Take
        // its ID beforehand if it is needed later.
        return *GridUtils::FindAllEntitiesWithTemplateID(templateID, resolver.CurrentModel()).at(n);
    }
    // One call is one hit, however many cells it names. By default it comes from a cell outside
    // the board and from no entity.
    void Hit(std::vector<GridIndex> cells, GridIndex source = {-1, -1}, NumericID sourceID = NumericID::Invalid) const {
        GridRuleUtils::ApplyDamageAtGridIndices(
            resolver, GridDamageData(std::move(cells), source, sourceID, GridDamageType::Direct));
    }
    std::vector<GridIndex> Select(const char* selector, const GridEntity& self, const SelectorParams* params = nullptr,
                                  const FilterData* filter = nullptr) const {
        // The success flag is dropped, so an unknown selector shows up as an empty list.
        std::vector<GridIndex> cells;
        GridRuleUtils::TryGetGridIndexListFromSelector(resolver, {selector, params, filter}, self, cells);
        return cells;
    }

    // Must stay declared before the two references, which are initialised from it.
    BoardGame game;
    GridResolver& resolver;
    GridRuleContainer& container;

private:
    static TextResourceLoader WithTemplates(const std::string& templates) {
        // Captures the templates by value, because the loader may be called when the constructor's
        // argument is gone.
        return [templates](std::string_view name) {
            // Only the template library is replaced, and other resources are still those of the
            // game.
            if (name != "GridEntityLibrary") return GameResources()(name);
            // The comma is added just when something follows, since JSON allows none before the
            // closing bracket.
            return std::optional("[" + std::string(k_everydayTemplates) + (templates.empty() ? "" : ",") + templates +
                                 "]");
        };
    }
    static BoardLevel Level(std::int32_t width, std::int32_t height, Things things) {
        GridLoader::RawGridData grid;
        grid.width = width;
        grid.height = height;
        // Puts a tile under every cell, so selectors that look at whole cells find it too.
        for (const GridIndex index : GridLayoutSquare(width, height).GridIndices())
            grid.tiles.push_back(Thing("Tile", {index}));
        grid.tokens = std::move(things);
        return {BoardLevel::WithColours(std::move(grid), {"Red", "Blue"}, false), {}, 1};
    }
};

inline GridLoader::RawGridEntityData Token(const char* colour, GridIndex index) {
    return Thing("Token", {index}, {{"MatchCategory", colour}});
}

}  // namespace Velmora::Grid
