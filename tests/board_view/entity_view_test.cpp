/*
 * Checks the view of a single board piece: how actions share its clip slots, how it enters and
 * idles in property states, and how its alpha reaches a mark it carries. The test clips turn the
 * picture, so its angle tells which clip plays and how far it has come. Changes to clips and alpha
 * are read after a frame has been played.
 */
#include <gmock/gmock.h>

#include "board/view/views/grid_entity_view.h"
#include "core/game_fixture.h"
#include "engine/base/log.h"

namespace Velmora::Grid {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct EntityView : GameFixture {
    // The clip turns the picture from 0 to 90 degrees in one second, so half a second means 45.
    // Extra fields in how are put in front of the tracks and need their own trailing comma.
    static ClipRef ClipOf(const char* name, const char* how = "") {
        return engine::Clip::FromJson(
            engine::ParseJson(fmt::format(R"({{{}"tracks": [{{"part": "Picture", "property": "rotation",
                                              "relative": true, "keys": [[0, 0], [1, 90]]}}]}})",
                                          how),
                              "test"),
            name);
    }
    float Angle() const { return picture->Rotation(); }
    void Show() { Play(k_frame); }

    GridEntityView& view = *engine::Instantiate<GridEntityView>("Board/Blocker", nullptr);
    engine::Object* picture = &view.Sprite()->GetObject();
};

TEST_F(EntityView, LetsActionsShareClips) {
    const engine::LogCapture log;
    const ClipRef shake = ClipOf("Shake"), swell = ClipOf("Swell"), blink = ClipOf("Blink"), jump = ClipOf("Jump");
    view.PlayPausedAnimationClip(shake).SetTime(0.5f);
    // The second call finds the clip already in a slot and shares it. Playing it twice would add
    // up to 90 degrees instead of 45.
    view.PlayPausedAnimationClip(shake);
    Show();
    EXPECT_NEAR(Angle(), 45, 0.1) << "once, although two play it";
    view.RemoveAnimationClip(shake);
    EXPECT_TRUE(view.IsAnimationClipPlaying(shake)) << "for the other one";

    // Together with shake these two fill the slots, so jump is refused with one log entry.
    view.PlayPausedAnimationClip(swell);
    view.PlayPausedAnimationClip(blink);
    EXPECT_THAT(log.Entries(), IsEmpty());
    EXPECT_FALSE(view.PlayPausedAnimationClip(jump));
    EXPECT_THAT(log.Entries(), ElementsAre(HasSubstr("run out of slots")));
    // A caller may also remove the clip that was refused. Shake was played twice and removed once,
    // so the next removal is its last and gives the slot back.
    view.RemoveAnimationClip(jump);
    view.RemoveAnimationClip(shake);
    EXPECT_TRUE(view.PlayPausedAnimationClip(jump)) << "a slot is free again";
}

TEST_F(EntityView, EntersEachStateOnceAndWaitsInIt) {
    GridEntityLook look;
    look.states = {{.property = "Charge", .value = "2", .spawnClip = ClipOf("Light"), .spawnAudioEvent = "glow"},
                   {.property = "Charge", .value = "3", .idleClip = ClipOf("Flicker", R"("loop": true, )")}};
    view.SetLook(look);
    const auto charged = [](int charge) {
        return std::vector<GridEntityPropertyData>{{GridEntityPropertyType::Charge, charge}};
    };
    EXPECT_EQ(view.RefreshState(charged(1)), nullptr) << "looks as before";
    // Asking for a state's clip does not enter the state: the refresh to 2 further down still
    // returns the sound. State 3 has no spawn clip of its own and falls back to the general change
    // animation.
    EXPECT_EQ(view.SpawnClipForState(charged(2)), look.states[0].spawnClip);
    EXPECT_EQ(view.SpawnClipForState(charged(3)), view.Playback().changeAnimation) << "as all of its kind";
    const std::string* sound = view.RefreshState(charged(2));
    ASSERT_TRUE(sound);
    EXPECT_EQ(*sound, "glow");
    EXPECT_EQ(view.RefreshState(charged(2)), nullptr);

    // State 3 names no sound, yet the result is not null; null means that no state was entered.
    EXPECT_TRUE(view.RefreshState(charged(3)));
    view.PlayIdleAnimationForState();
    Play(0.5);
    EXPECT_GT(Angle(), 1);
    // A change that ends while the piece already goes must not wake it up again.
    view.DestroyClipGraph();
    // Once the clip graph is destroyed, a changed charge enters no state and the idle call starts
    // nothing, so the picture stays at rest.
    EXPECT_EQ(view.RefreshState(charged(2)), nullptr);
    view.PlayIdleAnimationForState();
    Play(0.5);
    EXPECT_NEAR(Angle(), 0, 0.1);
}

TEST_F(EntityView, FadesWithWhatItCarries) {
    auto& shell = *engine::Instantiate<GridEntityView>("Board/Token", nullptr);
    shell.AddMark(engine::TemplateLink("Board/MarkPearl"));
    engine::Object& pearl = shell.Mark()->GetObject();
    const auto alpha = [&pearl] { return pearl.Get<engine::SpriteRenderer>()->GetColor().a; };
    shell.SetAlpha(0.4f);
    Show();
    EXPECT_NEAR(alpha(), 0.4f, 0.01);
    // Without its parent the pearl no longer takes over the 0.4 and is opaque again after the next
    // frame.
    pearl.SetParent(nullptr, true);
    Show();
    EXPECT_EQ(alpha(), 1) << "it flies to its counter alone";
}

}  // namespace
}  // namespace Velmora::Grid
