#include "match3/view/objectives_display.h"

#include "board/objectives/level_objectives.h"
#include "core/game_fixture.h"

namespace Velmora {
namespace {

struct Goals : GameFixture {
    Goals() : view(*engine::Instantiate<ObjectiveView>("Prefabs/UI/ObjectiveView")) {
        view.Initialise(engine::PictureLibrary::Placeholder(), 3);
    }
    std::string Shown() const {
        const engine::Object* counter = view.GetObject().FindChild("Counter");
        return counter->IsActive() ? counter->Get<engine::Label>()->Text() : "";
    }
    ObjectiveView& view;
};

TEST_F(Goals, ShowTheNewNumberAtTheHeightOfTheJump) {
    Play(0.1);
    view.SetObjectiveCounter(2);
    Play(0.03);
    EXPECT_EQ(Shown(), "3");
    Play(0.1);
    EXPECT_EQ(Shown(), "2");
}

TEST_F(Goals, KeepUpWithPiecesThatArriveTogether) {
    Play(0.1);
    view.SetObjectiveCounter(2);
    Play(0.03);
    view.SetObjectiveCounter(1);
    EXPECT_NE(Shown(), "3") << "the first number is not left out";
    Play(0.5);
    EXPECT_EQ(Shown(), "1");
    view.SetObjectiveCounter(0);
    Play(1);
    EXPECT_EQ(Shown(), "");
    EXPECT_TRUE(view.GetObject().FindChild("Tick")->IsActive());
    // What grows back has to go once more.
    view.SetObjectiveCounter(1);
    Play(1);
    EXPECT_EQ(Shown(), "1");
    EXPECT_FALSE(view.GetObject().FindChild("Tick")->IsActive());
}

TEST(NearlyMetGoals, LackOneThingOrAFifth) {
    const struct {
        int bottles, pieces;  // collected of 3 and of 50
        bool isNear;
    } cases[] = {{3, 40, true}, {2, 50, true}, {2, 39, false}, {1, 50, false}, {0, 0, false}};
    for (const auto& [bottles, pieces, isNear] : cases) {
        GameObjectiveModel goals =
            LevelDataUtils::BuildObjectiveModel(engine::FromJson<std::vector<Grid::RawObjective>>(
                engine::ParseJson(R"([{"type": "RemoveEntities", "data": {"goal": 3, "entries": [{"id": "Bottle"}]}},
                                  {"type": "RemoveEntities", "data": {"goal": 50, "entries": [{"id": "Token"}]}}])",
                                  "goals")));
        const auto collect = [&goals](std::size_t goal, int amount) {
            dynamic_cast<GameObjectiveDefs::RemoveGridEntitiesObjective&>(*goals.Objectives()[goal])
                .IncrementProgress(amount);
        };
        collect(0, bottles);
        collect(1, pieces);
        EXPECT_EQ(ObjectivesDisplay::AreNearlyMet(goals), isNear) << bottles << ", " << pieces;
    }
}

}  // namespace
}  // namespace Velmora
