/*
 * Checks how a fade moves the opacity of an image, switches its object on and off, and reports
 * that it is done. Time passes through Play, and a counter adds up the completion callbacks.
 */
#include "story/dialogue/effects/base_fader_effect.h"

#include "story/story_game.h"

namespace Velmora::DialogueSystem {

struct Fades : StoryGame {
    engine::Image* image = &engine::Object::Create("Picture", canvas).Add<engine::Image>();
    // Takes the image's pointer, so it has to be declared after it: members are initialised in
    // this order.
    FadeEffectStrategy fade{image};
    int completed = 0;
};

TEST_F(Fades, WhatCannotBeSeenIsSwitchedOff) {
    std::vector<bool> changes;
    fade.ActivenessChanged = [&](bool isActive) { changes.push_back(isActive); };
    fade.SetFadeLevel(0);
    // Changes nothing and so reports nothing: the list at the end has one false for both calls.
    fade.SetFadeLevel(0);
    fade.Fade(0, 0.5f, 0.2f, [&] { ++completed; });
    Play(0.1);
    EXPECT_NEAR(image->GetColor().a, 0.25f, 0.06f);
    Play(0.3);
    EXPECT_EQ(image->GetColor().a, 0.5f);
    EXPECT_TRUE(image->GetObject().IsActive());
    fade.Fade(0.5f, 0, 0.2f, [&] { ++completed; });
    Play(0.4);
    EXPECT_FALSE(image->GetObject().IsActive());
    EXPECT_EQ(completed, 2);
    EXPECT_EQ(changes, (std::vector{false, true, false}));
}

TEST_F(Fades, ANewFadeReplacesTheOldOneAndNeedsNoDuration) {
    // Adds ten, so that a replaced fade which still completes shows up as 11 instead of 1.
    fade.Fade(0, 1, 5, [&] { completed += 10; });
    Play(0.1);
    fade.Fade(1, 0.3f, 0, [&] { ++completed; });
    EXPECT_FLOAT_EQ(image->GetColor().a, 0.3f);
    Play(6);
    EXPECT_EQ(completed, 1);
    EXPECT_FLOAT_EQ(image->GetColor().a, 0.3f);
}

}  // namespace Velmora::DialogueSystem
