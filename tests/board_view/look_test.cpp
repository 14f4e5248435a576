/*
 * Checks how the factory names the look of an entity from its template, properties and cells, and
 * what it does when no such look exists. Names are built from the entity alone in most cases; the
 * settings are consulted for kinds with numbered variants. Log entries are counted, since a bad
 * wall or a missing look is reported there instead of thrown.
 */
#include <gtest/gtest.h>

#include "board/view/views/grid_entity_object_factory.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"

namespace Velmora::Grid {
namespace {

TEST(GridEntityObjectFactory, NamesTheLookOfAnEntity) {
    using enum GridEntityPropertyType;
    const GridLayoutSquare layout(9, 9);
    GridViewSettings settings;
    // Only SpreadableCage2 and SpreadableCage7 are variants of the cage: the Barnacle names belong
    // to another kind, and Old is not a number.
    for (const char* name : {"Barnacle", "Barnacle1", "SpreadableCage2", "SpreadableCage7", "SpreadableCageOld"})
        settings.templates[name] = {};
    const GridEntityObjectFactory looks(settings);
    GridEntityFactory entities;
    GridEntityModel model;
    GridEntityPropertyDefs::RegisterProperties(model.PropertyModel());
    const auto create = [&](const char* id, std::vector<GridIndex> cells = {{0, 0}}) {
        return entities.CreateGridEntity(id, cells);
    };
    const auto lookOf = [&](const auto& entity) { return looks.LookOf(*entity, model, layout); };

    const auto token = create("Token");
    model.SetProperty(MatchCategory, token->ID(), SharedText("Red"));
    EXPECT_EQ(lookOf(token), "TokenRed");
    EXPECT_EQ(lookOf(create("BoardTile", {{1, 2}})), "BoardTileDark");
    EXPECT_EQ(lookOf(create("CoveredObjective")), "CoveredObjective1x1");
    // The two cells lie one above the other, so the wall between them runs horizontally.
    EXPECT_EQ(lookOf(create("PermanentWall", {{1, 1}, {1, 2}})), "PermanentWallHorizontal");
    EXPECT_EQ(lookOf(create("Crate")), "Crate");

    const auto cage = create("SpreadableCage");
    const std::string any = lookOf(cage);
    // Without a Variation property the factory picks one of the numbers found in the settings.
    EXPECT_TRUE(any == "SpreadableCage2" || any == "SpreadableCage7") << any;
    EXPECT_EQ(lookOf(cage), any) << "a copy looks like its original";
    // Both cages stand in the default cell (0, 0), so the difference cannot come from their
    // position.
    EXPECT_NE(lookOf(create("SpreadableCage")), any) << "and a neighbour differs";
    // A Variation that is set decides by itself, even though the settings hold no SpreadableCage4.
    model.SetProperty(Variation, cage->ID(), 4);
    EXPECT_EQ(lookOf(cage), "SpreadableCage4");

    const engine::LogCapture log;
    // The cells (1, 1) and (2, 2) touch only at a corner, so there is no edge for a wall. This
    // gives one log entry and no exception.
    lookOf(create("PermanentWall", {{1, 1}, {2, 2}}));
    EXPECT_EQ(log.Entries().size(), 1u) << "a wall across a corner";
}

TEST(GridEntityObjectFactory, TellsOfColoursWithoutALook) {
    const GridViewSettings settings;
    const GridEntityObjectFactory looks(settings);
    GridEntityFactory entities;
    GridEntityModel model;
    GridEntityPropertyDefs::RegisterProperties(model.PropertyModel());
    engine::Object& board = engine::Object::Create("Board");
    const engine::LogCapture log;
    const auto show = [&](const char* id) {
        // The settings are empty, so neither entity can get a view. The log is shared by both
        // calls: empty after CoveredCell, one entry after Token.
        const auto entity = entities.CreateGridEntity(id, std::vector<GridIndex>{{0, 0}});
        model.SetProperty(GridEntityPropertyType::MatchCategory, entity->ID(), SharedText("Grey"));
        EXPECT_EQ(looks.CreateEntityView(*entity, model, GridLayoutSquare(1, 1), board), nullptr);
    };
    show("CoveredCell");
    EXPECT_TRUE(log.Entries().empty()) << "players never see it";
    show("Token");
    EXPECT_EQ(log.Entries().size(), 1u);
    board.Destroy();
    // Destroy is followed by carrying out the pending destructions, so that the board object does
    // not stay in the world for later tests.
    engine::World::CarryOutDestructions();
}

}  // namespace
}  // namespace Velmora::Grid
