/*
 * Checks how pattern lists are read from JSON and which patterns a matcher picks on a board. The
 * loader tests hand a loader its text through a small resource function and then set a layout,
 * which is what starts the reading. The matcher tests draw a board, connect its matchable pieces,
 * let the solver rank the matches and compare pattern names with origins.
 */
#include <gtest/gtest.h>

#include "board/played_board.h"
#include "board/solvers/pattern_matcher.h"

namespace Velmora::Grid {
namespace {

TextResourceLoader Always(std::string text) {
    // The requested name is ignored, and each call hands out its own copy of the text.
    return [text = std::move(text)](std::string_view) { return std::optional(text); };
}

GridPatternData Patterns(const std::string& json) {
    GridLayoutProvider layouts;
    GridPatternData patterns;
    // The loader has to exist before SetLayout, since it reads its resource and fills patterns
    // when a layout is set.
    const GridPatternLoader loader(layouts, patterns, Always(json), "Patterns");
    layouts.SetLayout(std::make_shared<GridLayoutSquare>(9, 9));
    return patterns;
}

TEST(PatternLoader, NumbersPatternsAcrossGroupsAndConnectsTheirPoints) {
    const GridPatternData patterns = Patterns(R"([
        {"categories": ["Red"], "patterns": [
            {"name": "Line", "points": [{"x": 0, "y": 0}, {"x": 1, "y": 0}, {"x": 2, "y": 0}]},
            {"name": "Other", "points": [{"x": 0, "y": 0}]}]},
        {"categories": ["Blue"], "patterns": [{"name": "Last", "points": [{"x": 0, "y": 0}]}]}])");
    // Numbers start at 1 and run on into the next group: Line is 1, Other 2 and Last 3, so 4 finds
    // nothing.
    const Pattern& line = *patterns.GetPatternByID(1);
    EXPECT_EQ(line.Name(), "Line");
    EXPECT_EQ(line.Width(), 3);
    EXPECT_EQ(line.Height(), 1);
    // Connections follow from neighbouring points: (0, 0) has one at its right, (1, 0) has one on
    // both sides.
    EXPECT_EQ(line.Points()[0].connections, (ConnectionData{Direction::Right}));
    EXPECT_EQ(line.Points()[1].connections, (ConnectionData{Direction::Right, Direction::Left}));
    EXPECT_EQ(patterns.TryGetPatternGroupForCategory("Blue")->Patterns.front().ID(), 3);
    EXPECT_EQ(patterns.TryGetPatternGroupForCategory("Green"), nullptr);
    EXPECT_EQ(patterns.GetPatternByID(4), nullptr);
}

TEST(PatternLoader, RefusesAColourInTwoGroupsAndAMissingResource) {
    EXPECT_THROW(Patterns(R"([{"categories": ["Red"], "patterns": []}, {"categories": ["Red"], "patterns": []}])"),
                 engine::DataError);
    GridLayoutProvider layouts;
    GridPatternData patterns;
    const GridPatternLoader loader(
        layouts, patterns, [](std::string_view) { return std::nullopt; }, "Patterns");
    // A missing resource doesn't stop the constructor; the error comes when the layout asks for
    // the text.
    EXPECT_THROW(layouts.SetLayout(std::make_shared<GridLayoutSquare>(9, 9)), engine::DataError);
}

TEST(PatternLoader, TurnsLookAheadShapesWithTheirMoves) {
    GridLayoutProvider layouts;
    GridPatternMovesData shapes;
    const GridPatternMovesLoader loader(layouts, shapes, Always(R"([{"categories": ["Red"], "patterns": [
        {"points": [{"x": 0, "y": 0}, {"x": 1, "y": 0}, {"x": 2, "y": 0}], "moveOptions": [{"point": {"x": 2, "y": 0}, "direction": "Up"}]}]}])"),
                                        "Shapes");
    layouts.SetLayout(std::make_shared<GridLayoutSquare>(9, 9));
    // One listed shape becomes four, a quarter turn apart, with the numbers 1 to 4.
    ASSERT_EQ(shapes.GridPatternData().PatternGroups().front().Patterns.size(), 4u);
    const Pattern& turned = *shapes.GridPatternData().GetPatternByID(2);
    EXPECT_EQ(turned.Width(), 1);
    EXPECT_EQ(turned.Height(), 3);
    EXPECT_EQ(turned.Points()[1].connections, (ConnectionData{Direction::Up, Direction::Down}));
    // Number 2 is turned clockwise: the right end (2, 0) of the row becomes the foot (0, 0) of a
    // column, and the move Up becomes one to the Right.
    EXPECT_EQ(shapes.GetMoveOptionsForPattern(2)->MoveOptions(),
              (std::vector<PatternMoveOption>{{{0, 0}, Direction::Right}}));
    EXPECT_EQ(shapes.GetMoveOptionsForPattern(5), nullptr);
}

struct Found {
    // Counts overlapping matches too, before the solver chooses among them.
    int all = 0;
    std::vector<std::string> chosen;  // name and origin
};

Found FindMatches(const GridPatternData& patterns, const char* picture) {
    // Resolve isn't called, so the solver sees the picture as it was drawn.
    BoardGame game(GameResources(), LevelOf(picture), 1'000'000);
    const GridEntityModel& model = game.Resolver().CurrentModel();
    GridConnectionsGrouped connections(game.Resolver().Layout());
    connections.GenerateGridConnections(
        game.Resolver().RuleContainer().GetEntitiesWithRule(GridEntityRuleID::Matchable, model), model.PropertyModel());
    PatternMatchSolver solver(connections, patterns);
    solver.GenerateMatches();
    solver.Solve();
    Found found{static_cast<int>(solver.Matches().size()), {}};
    for (const MatchData& match : solver.PriorityMatches()) {
        found.chosen.push_back(patterns.GetPatternByID(match.patternID)->Name() + " " + match.origin.ToString());
    }
    return found;
}

TEST(PatternMatcher, PrefersWhatIsListedFirst) {
    const std::string three = R"({"name": "3", "points": [{"x": 0, "y": 0}, {"x": 1, "y": 0}, {"x": 2, "y": 0}]})";
    const std::string four =
        R"({"name": "4", "points": [{"x": 0, "y": 0}, {"x": 1, "y": 0}, {"x": 2, "y": 0}, {"x": 3, "y": 0}]})";
    const auto listed = [](const std::string& first, const std::string& second) {
        return Patterns(R"([{"categories": ["Red"], "patterns": [)" + first + "," + second + "]}]");
    };
    // Six r in a row hold four threes and three fours, hence 7. With the three listed first, those
    // at 0 and 3 are chosen, as they share no piece. Blue has no group here, so b b b b gives
    // nothing.
    const struct {
        GridPatternData patterns;
        const char* picture;
        int all;
        std::vector<std::string> chosen;
    } cases[] = {
        {listed(three, four), "r r r r", 3, {"3 (0, 0)"}},
        {listed(four, three), "r r r r", 3, {"4 (0, 0)"}},
        {listed(three, four), "r r r r r r", 7, {"3 (0, 0)", "3 (3, 0)"}},
        {listed(four, three), "r r r b r r r", 2, {"3 (0, 0)", "3 (4, 0)"}},
        {listed(four, three), "b b b b", 0, {}},
        {listed(four, three), "r r b r", 0, {}},
    };
    for (const auto& [patterns, picture, all, chosen] : cases) {
        const Found found = FindMatches(patterns, picture);
        EXPECT_EQ(found.all, all) << picture;
        EXPECT_EQ(found.chosen, chosen) << picture;
    }
}

TEST(GamePatterns, FindTheShapeThatEarnsMost) {
    GridLayoutProvider layouts;
    GridPatternData patterns;
    const GridPatternLoader loader(layouts, patterns, GameResources(), "GridPatterns");
    layouts.SetLayout(std::make_shared<GridLayoutSquare>(9, 9));
    // An origin is the lower left corner of the shape's box, even if the shape leaves that cell
    // out: the cross in the third picture has g at (0, 0). In the last picture the line of five
    // wins although a column of three crosses it.
    const std::pair<const char*, const char*> cases[] = {
        {"r b b\nr b g\nr r r\n", "Corner (0, 0)"},
        {"b r b\ng r g\nr r r\n", "Corner (0, 0)"},
        {"b r b\nr r r\ng r g\n", "Corner (0, 0)"},
        {"r r b\nr r r\n", "Square (0, 0)"},
        {"r r r r r\nb r b g b\nb r b g g\n", "LineOfFive (0, 2)"},
    };
    for (const auto& [picture, best] : cases) EXPECT_EQ(FindMatches(patterns, picture).chosen.front(), best) << picture;
}

}  // namespace
}  // namespace Velmora::Grid
