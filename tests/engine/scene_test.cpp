/*
 * Checks how objects and components live: when their hooks run, when destruction takes effect,
 * what the references in a copy point at, how anchored places are worked out and how mistakes in
 * templates are reported. Tests build their objects from JSON and step the world by hand, one
 * frame at a time. The lamps write a letter and their oil to one shared string at each hook, so
 * that a whole life can be compared as text.
 */
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/scene/layout.h"
#include "engine/scene/references.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

namespace engine {

std::string s_hooks;

class Lamp : public Component {
public:
    int m_oil = 1;
    Ref<Object> m_wick;
    Ref<Lamp> m_other;
    int m_updates = 0;
    void Refill(int oil) { m_oil = oil; }

protected:
    // The number is the oil at the moment of the hook, so a Refill between two hooks shows in the
    // string: a lamp made with 1 and refilled with 4 leaves "C1E1" and later "S4".
    void OnCreated() override { s_hooks += "C" + std::to_string(m_oil); }
    void OnEnabled() override { s_hooks += "E" + std::to_string(m_oil); }
    void OnStart() override { s_hooks += "S" + std::to_string(m_oil); }
    void Update() override { ++m_updates; }
    void OnDisabled() override { s_hooks += "D" + std::to_string(m_oil); }
    void OnDestroyed() override { s_hooks += "X" + std::to_string(m_oil); }
    // What is listed here can be set from JSON, where m_oil is called "oil". m_updates is not
    // listed; it is a plain counter for the tests.
    DESCRIBE(Lamp, (Component), m_oil, m_wick, m_other, Refill)
};
REGISTER_COMPONENT(Lamp);

class EarlyLamp : public Lamp {
public:
    // Lower numbers come first, so this lamp's hooks run before those of a plain Lamp, even one on
    // its parent.
    static constexpr int k_executionOrder = -1;
    DESCRIBE(EarlyLamp, (Lamp))
};
REGISTER_COMPONENT(EarlyLamp);

namespace {

class SceneTest : public testing::Test {
protected:
    void SetUp() override {
        Time::Reset();
        Scenes::SetProject(&m_project);
        s_hooks.clear();
    }
    void TearDown() override {
        Scenes::SetProject(nullptr);
        // Counted after the project is let go, so it has to be zero even where a test destroys
        // nothing itself.
        EXPECT_EQ(World::CountObjects(), 0);
    }
    static void Frame() {
        Time::Advance(0.1);
        World::Update();
        World::LateUpdate();
        Layouts::Update();
        // Comes last, so that what was destroyed during the frame can still be read by the updates
        // and layouts before it.
        World::CarryOutDestructions();
    }
    static Object& Make(const char* json) { return Template::FromJson(ParseJson(json, "test"), "test")->Instantiate(); }
    Container m_project{"the project"};
};

TEST_F(SceneTest, HooksComeInOrderAndTheFirstFrameHookWaits) {
    Object& house = Make(R"({"Lamp": {"oil": 1}, "children": [
        {"name": "Attic", "active": false, "Lamp": {"oil": 2}}, {"EarlyLamp": {"oil": 3}}]})");
    EXPECT_EQ(s_hooks, "C3C1E3E1") << "by execution order, all created before any enabled, none for the inactive";
    house.Get<Lamp>()->Refill(4);
    Frame();
    EXPECT_EQ(s_hooks, "C3C1E3E1S3S4");
    s_hooks.clear();
    house.FindChild("Attic")->SetActive(true);
    house.SetActive(false);
    // The attic was inactive until now and is created and enabled only here. Switching off the
    // house then goes down the tree, 4, 2, 3, and not by execution order. There is no S2, as no
    // frame passed in between.
    EXPECT_EQ(s_hooks, "C2E2D4D2D3");
    Frame();
    // The first frame updated it once; in the second the house is inactive.
    EXPECT_EQ(house.Get<Lamp>()->m_updates, 1);
}

TEST_F(SceneTest, DestructionWaitsForTheEndOfTheFrameButSearchesPassItBy) {
    Object& house = Make(R"({"children": [{"name": "Room", "Lamp": {"oil": 5}, "children": [{"name": "Bed"}]}]})");
    const Ref<Object> room = house.FindChild("Room");
    const Ref<Lamp> lamp = room->Get<Lamp>();
    room->Destroy();
    EXPECT_EQ(house.FindChild("Room"), nullptr);
    EXPECT_EQ(room->Path(), "test/Room") << "still readable";
    EXPECT_EQ(lamp->m_oil, 5);
    Frame();
    EXPECT_FALSE(room);
    EXPECT_FALSE(lamp);
    // S5 is there although Destroy came before the frame: until the end of that frame the lamp
    // still gets its hooks.
    EXPECT_EQ(s_hooks, "C5E5S5D5X5");
}

// Leaves something where it was, as a coin does that lands.
class Spark : public Component {
protected:
    void OnDestroyed() override {
        // A Spark needs a parent. In the test below that is the Room, which is being destroyed as
        // well.
        Object& place = *GetObject().Parent();
        Template::FromJson(ParseJson(R"({"Lamp": {"oil": 7}, "children": [{"Lamp": {"oil": 8}}]})", "test"), "test")
            ->Instantiate(&place);
        place.Add<Lamp>();
        // Made outside the dying room, this one comes to life at once with the default oil, C1E1.
        // Moving it into the room then ends it with D9X9.
        Object& moved = Object::Create("Moved");
        moved.Add<Lamp>().Refill(9);
        moved.SetParent(&place);
    }
    DESCRIBE(Spark, (Component))
};
REGISTER_COMPONENT(Spark);

TEST_F(SceneTest, NothingComesToLifeInWhatIsBeingDestroyed) {
    const Ref<Object> house = &Make(R"({"children": [{"name": "Room", "children": [{"Spark": {}}]}]})");
    house->Destroy();
    Frame();
    EXPECT_EQ(s_hooks, "C1E1D9X9") << "only what lived before it was put there has an end";
    EXPECT_EQ(World::CountObjects(), 0);
    Frame();
}

TEST_F(SceneTest, CopiesReferToTheirOwnParts) {
    Object& outside = Make(R"({"name": "Outside", "Lamp": {}})");
    Object& house =
        Make(R"({"Lamp": {"wick": "Wick", "other": "Wick", "oil": 9}, "children": [{"name": "Wick", "Lamp": {}}]})");
    // This reference leads out of the house, so the copy has to keep it as it is, while the two
    // that lead to the Wick must turn to the copy's own Wick.
    house.FindChild("Wick")->Get<Lamp>()->m_other = outside.Get<Lamp>();
    Object& copy = house.Clone();
    EXPECT_EQ(copy.Get<Lamp>()->m_wick.Get(), copy.FindChild("Wick"));
    EXPECT_EQ(copy.Get<Lamp>()->m_other.Get(), copy.FindChild("Wick")->Get<Lamp>());
    EXPECT_EQ(copy.FindChild("Wick")->Get<Lamp>()->m_other.Get(), outside.Get<Lamp>());
    EXPECT_EQ(copy.Get<Lamp>()->m_oil, 9);
}

TEST_F(SceneTest, PlacesFollowAnchorsAndSurviveANewParent) {
    Object& panel = Make(R"({"size": [400, 200], "at": [100, 50], "scale": 2, "children": [
        {"name": "Corner", "anchor": "top right", "at": [-10, -20], "size": [10, 10]},
        {"name": "Bar", "anchor": "bottom stretch x", "size": [-40, 30], "pivot": [0.5, 0]}]})");
    Object& corner = *panel.FindChild("Corner");
    // The top right corner is (200, 100) from the middle of the panel; "at" makes it (190, 80),
    // which the scale doubles.
    EXPECT_EQ(corner.WorldPosition().XY(), (Vec2{100 + 2 * 190, 50 + 2 * 80}));
    Object& bar = *panel.FindChild("Bar");
    EXPECT_EQ(bar.Size(), (Vec2{360, 30}));
    // Stretched, the width is the panel's plus -40, so 360. Its lower left corner is (-180, -100)
    // from the panel's middle, doubled by the scale.
    EXPECT_EQ(bar.WorldCorners()[0], (Vec2{100 - 360, 50 - 200}));
    panel.SetSize({600, 200});
    EXPECT_EQ(bar.Size(), (Vec2{560, 30}));

    const Vec3 before = corner.WorldPosition();
    Object& other = Make(R"({"rotation": 90, "at": [7, 7], "size": [10, 10]})");
    // The new parent is turned by 90 degrees and lies elsewhere; with true the corner keeps its
    // place and rotation in the world.
    corner.SetParent(&other, true);
    EXPECT_NEAR(corner.WorldPosition().x, before.x, 1e-3);
    EXPECT_NEAR(corner.WorldPosition().y, before.y, 1e-3);
    EXPECT_NEAR(corner.WorldRotation(), 0, 1e-3);
}

TEST_F(SceneTest, BrokenTemplatesNameThePlaceAndStillStand) {
    LogCapture log;
    Object& house = Make(
        R"({"name": "House", "colour": 1, "Lantern": {}, "children": [{"name": "Room", "Lamp": {"oil": "much", "wick": "Rope"}}]})");
    EXPECT_TRUE(house.FindChild("Room"));
    EXPECT_TRUE(log.Has("test: House.colour: objects have no such property"));
    EXPECT_TRUE(log.Has("test: House.Lantern: there is no component of this name"));
    EXPECT_TRUE(log.Has("test: House.Room.Lamp.oil: expected a whole number, found \"much\""));
    EXPECT_TRUE(log.Has("House.Room.Lamp.wick: expected the name of a part"));
}

TEST_F(SceneTest, ABrokenTemplateIsReportedOnce) {
    const auto lamp = Template::FromJson(ParseJson(R"({"name": "Street", "Lamp": {"oil": "much"}})", "test"), "test");
    {
        LogCapture log;
        // The mistake is noticed here and not in FromJson, which ran before the log was captured.
        lamp->Instantiate();
        EXPECT_TRUE(log.Has("test: Street.Lamp.oil: expected a whole number"));
    }
    LogCapture log;
    lamp->Instantiate();
    EXPECT_FALSE(log.Has("Lamp"));
}

}  // namespace
}  // namespace engine
