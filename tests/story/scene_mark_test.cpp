/*
 * Checks where a mark places several items that share it, how they move apart with time, and what
 * happens when it is full or somebody leaves. Each item claims to be 200 wide, which makes the
 * distances predictable.
 */
#include "story/dialogue/stage/scene_mark.h"

#include "engine/scene/screen.h"
#include "story/story_game.h"

namespace Velmora::DialogueSystem {

// Somebody 200 wide.
struct WideItem : engine::Component, IDialogueItem {
    engine::Vec2 GetBoundsSize() const override { return {200, 100}; }
};

struct SceneMarkTest : StoryGame {
    // The member below already has its value here, since members are initialised before the
    // constructor's body runs.
    SceneMarkTest() { mark->TargetAspectRatio = engine::Screen::Aspect(); }
    engine::Object& Add(const std::string& id) {
        engine::Object& item = engine::Object::Create(id);
        item.Add<WideItem>();
        mark->AddItem(item, id, nullptr, false);
        return item;
    }
    SceneMark* mark = &engine::Object::Create("Mark").Add<SceneMark>();
};

TEST_F(SceneMarkTest, LaterOnesStandBesideAndBehindTheFirst) {
    EXPECT_EQ(Add("first").LocalPosition().x, 0);
    engine::Object& second = Add("second");
    EXPECT_FLOAT_EQ(second.LocalPosition().x, -100);
    EXPECT_NE(second.LocalPosition().z, 0);
    engine::Object& third = Add("third");
    EXPECT_FLOAT_EQ(third.LocalPosition().x, -170);
    Play(0.7);
    // The second one began at -100, half its width, and has slid further out since the third
    // arrived.
    EXPECT_FLOAT_EQ(second.LocalPosition().x, -185);

    const engine::LogCapture log;
    Add("fourth");
    EXPECT_TRUE(log.Has("Cannot Add fourth to SceneMark"));
    // Whoever leaves makes room in that very place.
    mark->RemoveItem(second);
    Add("fifth");
    EXPECT_EQ(mark->GetScenePosition("fifth"), 1);
    // Places count from zero. The newcomer takes the free place 1, and the third doesn't move up.
    EXPECT_EQ(mark->GetScenePosition("third"), 2);
}

}  // namespace Velmora::DialogueSystem
