#include "match3/view/objectives_display.h"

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

}  // namespace
}  // namespace Velmora
