/*
 * Checks how goals are shown and when they count as nearly met. The fixture holds one view that
 * starts at 3; its tests change the number and read the label after short stretches of time, since
 * a new number appears only part of the way through a jump. The other tests build a
 * GameObjectiveModel from JSON, to see which goals get a view and how far they may be from their
 * end.
 */
#include "match3/view/objectives_display.h"

#include "board/objectives/level_objectives.h"
#include "core/finder/object_identifier.h"
#include "core/game_fixture.h"

namespace Velmora {
namespace {

struct Goals : GameFixture {
    Goals() : view(*engine::Instantiate<ObjectiveView>("Prefabs/UI/ObjectiveView")) {
        view.Initialise(engine::PictureLibrary::Placeholder(), 3);
    }
    // An empty text stands for a hidden counter.
    std::string Shown() const {
        const engine::Object* counter = view.GetObject().FindChild("Counter");
        return counter->IsActive() ? counter->Get<engine::Label>()->Text() : "";
    }
    ObjectiveView& view;
};

TEST_F(Goals, ShowTheNewNumberAtTheHeightOfTheJump) {
    Play(0.1);
    view.SetObjectiveCounter(2);
    // The old number has to last for these 0.03 seconds, and the new one has to be there 0.1
    // seconds later.
    Play(0.03);
    EXPECT_EQ(Shown(), "3");
    Play(0.1);
    EXPECT_EQ(Shown(), "2");
}

TEST_F(Goals, KeepUpWithPiecesThatArriveTogether) {
    Play(0.1);
    view.SetObjectiveCounter(2);
    Play(0.03);
    // Comes in the middle of the first jump, while 3 is still shown. The label has to leave 3
    // behind at once, and the last number follows within half a second.
    view.SetObjectiveCounter(1);
    EXPECT_NE(Shown(), "3") << "the first number is not left out";
    Play(0.5);
    EXPECT_EQ(Shown(), "1");
    // A goal that is met changes its counter for the tick, and a new need changes them back.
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

// The goal of 0 is met from the start and gets no view, and the names are numbered without it. The
// goal for two kinds of things has one picture of its own, not that of the crate.
TEST_F(Goals, HaveNamesThatLessonsPointAt) {
    engine::Object& row = engine::Template::Load("Prefabs/UI/ObjectivesRow")->Instantiate();
    GameObjectiveModel goals = LevelDataUtils::BuildObjectiveModel(engine::FromJson<std::vector<Grid::RawObjective>>(
        engine::ParseJson(R"([{"type": "RemoveEntities", "data": {"goal": 0, "entries": [{"id": "Ice"}]}},
                              {"type": "RemoveEntities", "data": {"goal": 3, "entries": [{"id": "Crate"}]}},
                              {"type": "RemoveEntities", "data": {"goal": 5, "entries": [{"id": "Parcel"}, {"id": "Crate"}]}}])",
                          "goals")));
    row.Get<ObjectivesDisplay>()->SetUpObjectives(goals);
    std::vector<std::string> names, pictures;
    for (const auto& [id, shown] : row.Get<ObjectivesDisplay>()->Views()) {
        names.push_back(shown->Get<ObjectIdentifier>()->Key());
        pictures.push_back(shown->Icon().GetSprite()->name);
    }
    EXPECT_EQ(names, (std::vector<std::string>{"Objective1", "Objective2"})) << "those that are met are not there";
    EXPECT_EQ(pictures, (std::vector<std::string>{"objectives/crate", "objectives/cargo"}));
}

TEST(NearlyMetGoals, LackOneThingOrAFifth) {
    // A goal is near when one thing or a fifth of it is lacking: 40 of 50 lacks 10, just a fifth,
    // while 39 lacks 11. One bottle of 3 may be missing but two may not, although 51 of all 53
    // things are there, so a full goal does not make up for another.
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
            // The cast to a reference throws if the goal is of another kind.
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
