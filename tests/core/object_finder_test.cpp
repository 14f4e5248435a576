/*
 * Checks how requests for scene objects are answered, and where on the screen those objects are
 * said to lie. An ObjectIdentifier offers its object under a key as soon as it is placed, while
 * keys that begin with "@" are paths the finder looks up as frames pass. The fixture is itself the
 * listener and writes "+" or "-" with the name of the object for each change.
 */
#include "core/game_fixture.h"

#include "core/finder/object_finder_system.h"
#include "core/finder/object_identifier.h"
#include "engine/base/log.h"
#include "engine/scene/camera.h"
#include "engine/scene/drawable.h"
#include "engine/scene/screen.h"

namespace Velmora {
namespace {

struct ObjectFinder : GameFixture, IObjectRequestListener {
    ObjectFinder() { project.Instance(finder); }
    // TearDown has run by now, so the finder outlives the objects that report to it.
    ~ObjectFinder() override { finder.Dispose(); }

    ObjectIdentifier& Place(const std::string& name, const std::string& key) {
        auto& identifier = engine::Object::Create(name).Add<ObjectIdentifier>();
        identifier.ChangeKey(key);
        return identifier;
    }
    void OnObjectBecomesAvailable(ObjectRequest& request) override { heard += "+" + request.SceneObject()->Name(); }
    // The name is read from the request, so the request must still hold its object while it
    // announces the loss.
    void OnObjectBecomesUnavailable(ObjectRequest& request) override { heard += "-" + request.SceneObject()->Name(); }
    std::string Heard() { return std::exchange(heard, {}); }

    UpdateController& controller = UpdateController::Create();
    ObjectFinderSystem finder{controller};
    std::string heard;
};

TEST_F(ObjectFinder, RequestsFollowTheirObjects) {
    ObjectRequest request("Play", this);
    finder.AddRequest(request);
    EXPECT_FALSE(request.Available());
    ObjectIdentifier& first = Place("A", "Play");
    EXPECT_TRUE(request.Available());
    EXPECT_EQ(Heard(), "+A");
    ObjectIdentifier& second = Place("B", "Play");
    EXPECT_EQ(Heard(), "-A+B") << "the latest one counts";
    second.SetEnabled(false);
    // The older object was not forgotten when the newer one took its place, so the request falls
    // back to it.
    EXPECT_EQ(Heard(), "-B+A");
    first.ChangeKey("Other");
    EXPECT_EQ(Heard(), "-A");
    // A request that had an object and lost it is told apart by this state.
    EXPECT_EQ(request.State(), ObjectRequest::ResolutionState::Regressed);
    second.SetEnabled(true);
    second.GetObject().Destroy();
    // Destroying takes effect with the frame, so the loss is heard only after it.
    Play(k_frame);
    EXPECT_EQ(Heard(), "+B-B");
    EXPECT_TRUE(finder.RemoveRequest(request));
    EXPECT_FALSE(finder.RemoveRequest(request));
}

TEST_F(ObjectFinder, NamesInTheSceneAreLookedForEveryFrame) {
    ObjectRequest request("@Panel/Button?Anchor=TopLeft", this);
    finder.AddRequest(request);
    engine::Object& panel = engine::Object::Create("Panel");
    engine::Object::Create("Button", &panel);
    // The objects came after the request and carry no identifier, so it takes frames to find them.
    Play(3 * k_frame);
    EXPECT_EQ(Heard(), "+Button");
    // The query after "?" plays no part in finding the object. This path has been found before, so
    // the answer comes without another frame.
    ObjectRequest same("@Panel/Button");
    finder.AddRequest(same);
    EXPECT_TRUE(same.Available());
    // Switching off the parent is enough to make the button unavailable.
    panel.SetActive(false);
    Play(k_frame);
    EXPECT_EQ(Heard(), "-Button");
    EXPECT_FALSE(same.Available());
    EXPECT_THROW(ObjectRequest(" "), std::invalid_argument);
}

TEST_F(ObjectFinder, WhoeverLeavesWithoutAWordHoldsUpNobody) {
    {
        ObjectRequest gone("@Panel");
        // The request dies at the end of this block without having been removed, and the next one
        // for the same path must still be answered.
        finder.AddRequest(gone);
    }
    ObjectRequest request("@Panel", this);
    finder.AddRequest(request);
    engine::Object::Create("Panel");
    Play(3 * k_frame);
    EXPECT_EQ(Heard(), "+Panel");
}

TEST_F(ObjectFinder, ProvidersTellWhereObjectsLie) {
    engine::Screen::Set({1000, 500}, 0);
    auto& camera = engine::Object::Create("Camera").Add<engine::Camera>();
    camera.SetHalfHeight(50);
    engine::Object& canvas = engine::Object::Create("Canvas");
    canvas.Add<engine::Canvas>();
    engine::Object& panel = engine::Object::Create("Panel", &canvas);
    Play(k_frame);
    // Centred on the canvas, the panel covers 0.4 to 0.6 of the screen in x and 0.3 to 0.7 in y.
    panel.SetSize(canvas.Size() * engine::Vec2{0.2f, 0.4f});
    engine::Object& badge = engine::Object::Create("Badge", &panel);
    badge.SetSize(panel.Size() / 2);
    // The middle of the badge lies on the right edge of the panel. It is 0.1 wide, so it reaches
    // from 0.55 to 0.65.
    badge.SetAnchoredPosition({panel.Size().x / 2, 0});

    const auto find = [&](const std::string& query) {
        const auto provider = ObjectPositionProviderFactory::CreateObjectPositionProviderForSceneObject(panel);
        provider->ParseQuery(query);
        return provider->GetViewportPosition(camera);
    };
    const auto expectNear = [](engine::Vec2 point, float x, float y) {
        EXPECT_NEAR(point.x, x, 0.001f);
        EXPECT_NEAR(point.y, y, 0.001f);
    };
    expectNear(find(""), 0.5f, 0.5f);
    expectNear(find("Anchor=TopRight"), 0.6f, 0.7f);
    // Anchors may lie outside the panel: 0.3 + 1.5 * 0.4 = 0.9.
    expectNear(find("Anchor=0.5,1.5"), 0.5f, 0.9f);
    expectNear(find("Anchor=12"), 0.4f, 0.3f);
    // With the badge included the right edge moves from 0.6 to 0.65. The top stays at 0.7, as the
    // badge is only half as high.
    expectNear(find("Anchor=TopRight&ChildPolicy=Encapsulate"), 0.65f, 0.7f);
    engine::LogCapture log;
    // An anchor that can't be read falls back to the middle and leaves a message in the log.
    expectNear(find("Anchor=upstairs"), 0.5f, 0.5f);
    EXPECT_TRUE(log.Has("malformed Vector2 upstairs"));
}

}  // namespace
}  // namespace Velmora
