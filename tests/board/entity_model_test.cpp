/*
 * Checks the board's entity store on small boards set up by hand. The slot map runs beside a plain
 * reference of its ordering rule, because that order shows up again in copies of a model. The
 * entity tests share a fixture that registers the property types; they create entities through a
 * factory, hand them to the model and read cells, properties and descriptions back by ID.
 */
#include <gtest/gtest.h>

#include <limits>
#include <random>

#include "board/model/grid_connections.h"
#include "board/model/grid_entity_model.h"
#include "engine/base/log.h"

namespace Velmora::Grid {
namespace {

using Property = GridEntityPropertyType;

// The order of the map decides how boards resolve, so it is compared with the rule itself, written down plainly.
TEST(SlotMap, FillsTheSlotThatBecameFreeLast) {
    std::mt19937 random(7);
    SlotMap<NumericID, int> map;
    // The reference keeps one place per entry in iteration order; an empty optional is a gap left
    // by a removal. Indices of gaps go on free, the latest at the back.
    std::vector<std::optional<std::pair<std::uint32_t, int>>> slots;
    std::vector<std::size_t> free;
    for (int i = 0; i < 5000; ++i) {
        const std::uint32_t key = random() % 60;
        const auto known =
            std::find_if(slots.begin(), slots.end(), [key](const auto& slot) { return slot && slot->first == key; });
        if (random() % 2) {
            map.Set(NumericID(key), i);
            if (known != slots.end()) {
                (*known)->second = i;
            } else if (free.empty()) {
                slots.push_back({{key, i}});
            } else {
                // With A, B, C in places 0 to 2, removing A and then C leaves free as {0, 2}. D
                // then takes place 2 and E place 0, so the map runs E, B, D.
                slots[free.back()] = {{key, i}};
                free.pop_back();
            }
        } else {
            EXPECT_EQ(map.Remove(NumericID(key)), known != slots.end());
            if (known != slots.end()) {
                free.push_back(static_cast<std::size_t>(known - slots.begin()));
                known->reset();
            }
        }
        if (i % 500 == 0) {  // a copy closes the gaps
            map = SlotMap<NumericID, int>(map);
            std::erase_if(slots, [](const auto& slot) { return !slot; });
            // These indices count places from before the gaps were closed; kept, they could
            // overwrite live entries or run past the end.
            free.clear();
        }
        std::vector<std::pair<std::uint32_t, int>> expected;
        for (const auto& slot : slots) {
            if (slot) expected.push_back(*slot);
        }
        std::vector<std::pair<std::uint32_t, int>> found;
        for (const auto& [id, value] : map) found.emplace_back(id.Value(), value);
        ASSERT_EQ(found, expected) << "after " << i;
        ASSERT_EQ(map.size(), expected.size());
    }
}

class EntityModel : public testing::Test {
protected:
    EntityModel() { GridEntityPropertyDefs::RegisterProperties(model.PropertyModel()); }

    NumericID Add(SharedText templateID, std::vector<GridIndex> cells) {
        auto entity = factory.CreateGridEntity(templateID, cells);
        const NumericID id = entity->ID();
        model.AddEntity(std::move(entity));
        return id;
    }
    NumericID AddToken(SharedText colour, GridIndex cell) {
        const NumericID id = Add("Token", {cell});
        model.SetProperty(Property::MatchCategory, id, colour);
        return id;
    }
    // Takes the model as a parameter so that copies can be read too; the IDs keep the order of the
    // cell's list.
    static std::vector<NumericID> At(const GridEntityModel& model, GridIndex index) {
        std::vector<NumericID> ids;
        for (const GridEntity* entity : model.EntitiesAt(index)) ids.push_back(entity->ID());
        return ids;
    }

    GridEntityFactory factory;
    GridEntityModel model;
};

TEST_F(EntityModel, MovesEntitiesOverTheirOwnCells) {
    // The crate goes from (0, 0) and (1, 0) to (1, 0) and (2, 0). Cell (1, 0) is both left and
    // entered, and must list it once.
    const NumericID wide = Add("Crate", {{0, 0}, {1, 0}});
    model.MoveEntity(wide, {1, 0});
    EXPECT_TRUE(At(model, {0, 0}).empty());
    EXPECT_EQ(At(model, {1, 0}), std::vector{wide});
    EXPECT_EQ(At(model, {2, 0}), std::vector{wide});
    // A move leaves an empty list behind, so a non-null list doesn't mean the cell is occupied.
    // Copying drops such lists, and removing the entity leaves null.
    EXPECT_NE(model.GetEntityListForGridIndex({0, 0}), nullptr);
    EXPECT_EQ(GridEntityModel(model).GetEntityListForGridIndex({0, 0}), nullptr);
    model.RemoveEntity(wide);
    EXPECT_EQ(model.GetEntityListForGridIndex({1, 0}), nullptr);
}

TEST_F(EntityModel, CopiesLineUpCellsByTheRegistry) {
    const NumericID first = Add("Tile", {{5, 5}});
    const NumericID tile = Add("Tile", {{0, 0}});
    model.RemoveEntity(first);
    // The token takes the registry slot that first gave up, ahead of tile. The cell itself lists
    // entities as they arrive, so tile comes first there; the copy fills its cells from the
    // registry and gets the token first.
    const NumericID token = Add("Token", {{0, 0}});
    EXPECT_EQ(At(model, {0, 0}), (std::vector{tile, token}));
    const GridEntityModel copy(model);
    EXPECT_EQ(At(copy, {0, 0}), (std::vector{token, tile}));
}

TEST_F(EntityModel, CopiesShareNothingThatChanges) {
    const NumericID token = AddToken("Red", {0, 0});
    GridEntityPtr kept;
    {
        GridEntityModel copy(model);
        copy.MoveEntity(token, {0, 1});
        copy.SetProperty(Property::MatchCategory, token, SharedText("Blue"));
        copy.SpreadEntity(token, {4, 4});
        kept = copy.Get(token);
    }
    EXPECT_EQ(model.Get(token)->Origin(), (GridIndex{0, 0}));
    EXPECT_EQ(model.GetProperty<SharedText>(Property::MatchCategory, token), "Red");
    EXPECT_EQ(kept->GridIndices().size(), 2u);  // outlives its board
}

TEST_F(EntityModel, SpreadsAndTransforms) {
    const NumericID cover = Add("Moss", {{0, 0}});
    // The cover is already on (0, 0), so this adds nothing: two cells result, not three. Taking
    // away the origin cell then makes the remaining one the origin.
    model.SpreadEntity(cover, {0, 0});
    model.SpreadEntity(cover, {1, 0});
    EXPECT_EQ(model.Get(cover)->GridIndices().size(), 2u);
    model.UnspreadEntity(cover, {0, 0});
    EXPECT_EQ(model.Get(cover)->Origin(), (GridIndex{1, 0}));

    model.SetProperty(Property::Health, cover, 3);
    // The entity keeps its ID but takes on the new template and properties: Health, absent from
    // the data, is gone afterwards, and the unregistered name is passed over without an exception.
    model.TransformEntity(cover, GridEntityData("Grass", {}, {{Property::Variation, 2}, {"Unknown", 1}}));
    EXPECT_EQ(model.Get(cover)->GridEntityTemplateID(), "Grass");
    EXPECT_FALSE(model.TryGetProperty<std::int32_t>(Property::Health, cover));
    EXPECT_EQ(model.TryGetProperty<std::int32_t>(Property::Variation, cover), 2);
}

TEST_F(EntityModel, RefusesWhatNoBoardHolds) {
    EXPECT_THROW(model.AddEntity(factory.CreateGridEntity("Token")), std::invalid_argument);
    const auto token = factory.CreateGridEntity("Token", std::vector<GridIndex>{{0, 0}});
    model.AddEntity(token);
    EXPECT_THROW(model.AddEntity(token), std::invalid_argument);
    EXPECT_THROW(Add("Token", {{2'000'000'000, -2'000'000'000}}), std::out_of_range);
    // Unknown IDs are ignored, not refused. The final count of one also shows that the failed
    // additions left nothing behind.
    model.RemoveEntity(NumericID(99));
    model.MoveEntity(NumericID(99), {1, 1});
    EXPECT_EQ(model.GridEntities().size(), 1u);
}

TEST_F(EntityModel, DescriptionsMatchOnlyTexts) {
    const NumericID token = AddToken("Red", {0, 0});
    model.SetProperty(Property::Variation, token, 2);
    const GridEntity& entity = *model.Get(token);
    EXPECT_TRUE(GridEntityData("Token", {}, {{Property::MatchCategory, "Red"}}).MatchesEntity(entity, model));
    EXPECT_FALSE(GridEntityData("Token", {}, {{Property::MatchCategory, "Blue"}}).MatchesEntity(entity, model));
    // The entity does have Variation 2, but a description that asks for a number doesn't match.
    EXPECT_FALSE(GridEntityData("Token", {}, {{Property::Variation, 2}}).MatchesEntity(entity, model));
    EXPECT_TRUE(GridEntityData("Token").MatchesEntity(entity, model));

    const GridEntityData plain("Token");
    const GridEntityData red("Token", {}, {{Property::MatchCategory, "Red"}});
    // The comparison is one-sided: what the left side lists must be found on the right. Since
    // plain lists no properties it equals red, but not the other way round.
    EXPECT_TRUE(plain.Equals(red));
    EXPECT_FALSE(red.Equals(plain));
    const GridEntityData healthy("Token", {}, {{Property::Health, 2}});
    // The two name different properties: nothing contradicts, so they match, and nothing is
    // shared, so they don't overlap.
    EXPECT_TRUE(GridUtils::EntityPropertiesMatch(red, healthy));
    EXPECT_FALSE(GridUtils::EntityPropertiesOverlap(red, healthy));
}

TEST_F(EntityModel, ConvertsPropertyValues) {
    const NumericID id(1);
    // Each value is converted to the registered type of its property. Health rounds halves to the
    // even neighbour (2.5 gives 2, 3.5 gives 4) and refuses 1e12, which exceeds 32 bits. A
    // direction takes its name in exact case or its number as text, but not a plain number.
    const struct {
        Property property;
        PropertyValue given;
        const char* stored;  // none: refused
    } cases[] = {
        {Property::Direction, "Up", "Up"},
        {Property::Direction, "2", "Up"},
        {Property::Direction, "up", nullptr},
        {Property::Direction, 2, nullptr},
        {Property::Health, "3", "3"},
        {Property::Health, " -3 ", "-3"},
        {Property::Health, "abc", nullptr},
        {Property::Health, 2.5, "2"},
        {Property::Health, 3.5, "4"},
        {Property::Health, 1e12, nullptr},
        {Property::Health, true, "1"},
        {Property::Activated, "true", "True"},
        {Property::Activated, 0, "False"},
        {Property::MatchCategory, 7, "7"},
        {Property::PositionOffsetX, "0.1", "0.1"},
    };
    for (const auto& [property, given, stored] : cases) {
        const std::string name = PropertyName(property).ToString() + " = " + given.ToString();
        // The cases share one ID, so without this an earlier Health value would make HasEntry true
        // after a refusal.
        model.PropertyModel().Unset(property, id);
        if (stored) {
            model.PropertyModel().RawSet(PropertyName(property), id, given);
            EXPECT_EQ(model.PropertyModel().RawGet(property, id).ToString(), stored) << name;
        } else {
            EXPECT_ANY_THROW(model.PropertyModel().RawSet(PropertyName(property), id, given)) << name;
            EXPECT_FALSE(model.PropertyModel().HasEntry(property, id)) << name;
        }
    }
    model.SetProperty(Property::Health, id, 5);
    // Reading doesn't convert as writing does: a stored whole number asked for as bool gives
    // nothing.
    EXPECT_FALSE(model.TryGetProperty<bool>(Property::Health, id));
    EXPECT_EQ(PropertyName(model.PropertyModel().RegisteredTypes()[6]), "Charge");
}

TEST_F(EntityModel, GroupsColoursByNeighboursOrAltogether) {
    // Three reds touch in the corner, while the blue token and the red at (3, 2) touch none of
    // their colour. Grouping by neighbours therefore yields one group of three.
    AddToken("Red", {0, 0});
    AddToken("Red", {0, 1});
    AddToken("Red", {1, 0});
    AddToken("Blue", {1, 1});
    AddToken("Red", {3, 2});
    const auto all = model.GridEntities();
    const GridEntityList entities(all.begin(), all.end());
    const GridLayoutSquare layout(4, 3);
    GridConnectionsGrouped connections(layout);

    connections.GenerateGridConnections(entities, model.PropertyModel());
    ASSERT_EQ(connections.MappedConnections().size(), 1u);
    const ConnectionMap& joined = connections.MappedConnections().front();
    EXPECT_EQ(joined.category, "Red");
    EXPECT_EQ(joined.count, 3);
    EXPECT_EQ(joined.connections(0, 0).connections, (ConnectionData{Direction::Right, Direction::Up}));
    EXPECT_FALSE(joined.connections(1, 1).isPresent);

    // Replaces the earlier groups, so joined must not be read past this point. Colours now count
    // wherever they lie: the red at (3, 2) joins as the fourth, without connections.
    connections.GenerateDistributedGridConnections(entities, model.PropertyModel());
    ASSERT_EQ(connections.MappedConnections().size(), 2u);
    const ConnectionMap& red = connections.MappedConnections().front();
    EXPECT_EQ(std::tuple(red.count, red.width, red.height), std::tuple(4, 4, 3));
    EXPECT_TRUE(red.connections(3, 2).isPresent);
    EXPECT_TRUE(red.connections(3, 2).connections.IsEmpty());
}

}  // namespace
}  // namespace Velmora::Grid
