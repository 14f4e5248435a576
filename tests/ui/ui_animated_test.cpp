/*
 * Drives an animated interface part through presenting, dismissing, showing and hiding, and checks
 * its flags, its place and its callbacks. Orders are given directly on the component, and Play
 * then lets time pass so that the animations can run. The tests also cover orders that interrupt
 * each other, the finding of identified objects inside a dismissed part, and the cloning of a
 * hidden one.
 */
#include "core/finder/object_identifier.h"
#include "ui/animated/ui_animated_game_component.h"
#include "ui/ui_fixture.h"

namespace Velmora::UI {
namespace {

struct AnimatedParts : UIFixture {
    AnimatedParts()
        : part(*Make(R"({"UIAnimatedGameComponent": {}, "Animator": {"controller": "Animations/FromTop"}})")
                    .Get<UIAnimatedGameComponent>()) {}
    // The callback appends to the notes, so they show both which callbacks ran and in what order.
    // It keeps the bare pointer, which is fine for the string literals passed here.
    AnimatedGameComponent::AnimationCallback Note(const char* what) {
        return [this, what] { notes += what; };
    }
    UIAnimatedGameComponent& part;
    std::string notes;
};

TEST_F(AnimatedParts, ComeAndGoWithAnimations) {
    // The part starts out present, so the callback runs within the call, before any time is
    // played.
    part.Present(Note("there already "));
    EXPECT_EQ(notes, "there already ");
    part.Dismiss(Note("gone "));
    Play(0.1);
    // On its way out the part is inactive at once but still visible until the animation ends.
    EXPECT_FALSE(part.IsActive());
    EXPECT_TRUE(part.IsVisible());
    // A second dismissal takes over from the first one under way: the note "gone " never appears,
    // and this one appears once.
    part.Dismiss(Note("gone for the second "));
    Play(1);
    EXPECT_EQ(notes, "there already gone for the second ");
    EXPECT_FALSE(part.IsVisible());
    part.Present(Note("back"));
    Play(1);
    EXPECT_EQ(notes, "there already gone for the second back");
    EXPECT_TRUE(part.IsVisibleAndActive());
}

TEST_F(AnimatedParts, NeverGetStuckBetween) {
    const engine::Vec2 home = part.GetObject().AnchoredPosition();
    const std::function<void()> orders[] = {[this] { part.Present(); }, [this] { part.Dismiss(); },
                                            [this] { part.Show(); }, [this] { part.Hide(); },
                                            [this] { part.Present({}, true); }};
    // Three pauses with 5 x 5 pairs of orders make 75 rounds on the same part, so each round after
    // the first starts from what the one before left behind.
    for (const double pause : {0.0, 0.02, 0.15}) {
        for (const auto& first : orders) {
            for (const auto& second : orders) {
                first();
                Play(pause);
                second();
                Play(pause);
                part.Present();
                Play(1);
                EXPECT_TRUE(part.IsVisibleAndActive());
                // An interrupted slide must not shift the resting place, or the error would grow
                // from round to round.
                EXPECT_NEAR(part.GetObject().AnchoredPosition().y, home.y, 0.01) << pause;
                second();
                Play(pause);
                part.Dismiss();
                Play(1);
                EXPECT_FALSE(part.IsVisible() || part.IsActive());
            }
        }
    }
}

TEST_F(AnimatedParts, CanBeFoundOnlyWhileTheyAreThere) {
    project.Instance(UpdateController::Create());
    project.Single<ObjectFinderSystem>();
    engine::Object& outer = Make(R"({"UIAnimatedGameComponent": {}, "Animator": {"controller": "Animations/FromTop"},
        "children": [{"UIAnimatedGameComponent": {}, "ObjectIdentifier": {"key": "Shop"}}]})");
    ObjectRequest request("Shop");
    project.Get<ObjectFinderSystem>().AddRequest(request);
    EXPECT_TRUE(request.Available());
    // The identifier sits on the child, yet dismissing the outer part withdraws it at once, with
    // no frame played.
    outer.Get<UIAnimatedGameComponent>()->Dismiss();
    EXPECT_FALSE(request.Available());
    outer.Get<UIAnimatedGameComponent>()->Show();
    EXPECT_TRUE(request.Available());
    // The request is a local variable, so it is taken back before it goes out of scope.
    project.Get<ObjectFinderSystem>().RemoveRequest(request);
}

TEST_F(AnimatedParts, AreCopiedAsTheyAre) {
    part.Hide();
    auto* copy = part.GetObject().Clone(canvas).Get<UIAnimatedGameComponent>();
    EXPECT_FALSE(copy->IsVisible());
    copy->Show();
    // The copy was made while hidden, so Show has to bring its canvas groups back to full opacity
    // without touching the original.
    for (const auto* group : copy->GetObject().GetAll<engine::CanvasGroup>()) EXPECT_EQ(group->Alpha(), 1);
    EXPECT_FALSE(part.IsVisible());
}

}  // namespace
}  // namespace Velmora::UI
