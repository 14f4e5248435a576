/*
 * Turns the stage commands of a script into calls on the set. Entrances and exits last until the
 * set calls done, and the director starts no later command of the script before that. Animations,
 * sounds and fades are only set off, so the next command can follow in the same frame.
 */
#include "story/dialogue/commands/stage_commands.h"

#include "story/dialogue/dialogue_scene_info.h"
#include "story/dialogue/effects/dialogue_effects.h"

namespace Velmora::DialogueSystem {

engine::Routine ExitCharacterCommand::Invoke(ICutSceneSet& set) {
    return engine::UntilDone([this, &set](auto done) { set.ExitCharacter(CharacterId, done); });
}

engine::Routine ExitPropCommand::Invoke(ICutSceneSet& set) {
    return engine::UntilDone([this, &set](auto done) { set.ExitProp(PropId, done); });
}

engine::Routine IntroduceCharacterCommand::Invoke(ICutSceneSet& set) {
    return engine::UntilDone(
        [this, &set](auto done) { set.IntroduceCharacter(CharacterId, Position, Orientation, done); });
}

engine::Routine IntroducePropCommand::Invoke(ICutSceneSet& set) {
    return engine::UntilDone([this, &set](auto done) {
        // The haptic event goes off as the entrance begins, not when done is called.
        set.IntroduceProp(PropId, Position, Orientation, OmitSound, done);
        set.PlayHapticEvent(HapticEvent);
    });
}

void PlayCharacterAnimationCommand::Invoke(ICutSceneSet& set) {
    set.PlayCharacterAnimation(CharacterId, AnimationTrigger, k_animationLayer);
}

void PlayCharacterExpressionCommand::Invoke(ICutSceneSet& set) {
    set.PlayCharacterAnimation(CharacterId, AnimationTrigger, k_animationLayer);
}

void PlayPropAnimationCommand::Invoke(ICutSceneSet& set) {
    // Here the layer comes before the trigger, the other way round from PlayCharacterAnimation.
    set.PlayPropAnimation(PropId, k_animationLayer, AnimationTrigger);
}

void SetCharacterPose::Invoke(ICutSceneSet& set) { set.SetCharacterPose(CharacterId, PoseId); }

void RemoveAllCharactersCommand::Invoke(ICutSceneSet& set) { set.RemoveAllCharacters({}); }

void PlayBackgroundMusicCommand::Invoke(ICutSceneSet& set) { set.PlayBackgroundMusic(BackgroundMusicID); }

void PlaySoundCommand::Invoke(ICutSceneSet& set) {
    set.PlaySound(AudioEventId);
    set.PlayHapticEvent(HapticEvent);
}

void TriggerHapticCommand::Invoke(ICutSceneSet& set) { set.PlayHapticEvent(HapticEvent); }

engine::Routine WaitForSecondsCommand::Invoke(ICutSceneSet&) { co_await engine::Seconds(SecondsToWait); }

// Ends right after the push. The pause comes from the director, which resumes this script at the
// following command once the pushed scene is popped. After a skip TryPushScene gives null and
// nothing is faded.
engine::Routine PushSceneCommand::Invoke(ICutSceneSet& set) {
    // The director has paused this scene by the time the call returns.
    if (ICutSceneSet* pushed = set.TryPushScene({SceneName})) pushed->FadeEffect().SetFadeLevel(StartFade);
    // There is no co_await here, so this is what makes the function a coroutine.
    co_return;
}

// The empty callback means that nobody hears when the fade is over.
void FadeSceneCommand::Invoke(ICutSceneSet& set) { set.FadeEffect().Fade(FromAlpha, ToAlpha, Duration, {}); }

void SetTextEffectTextCommand::Invoke(ICutSceneSet& set) { set.TextEffect().SetText(Text, {TextSize, Alignment}); }

void FadeTextEffectCommand::Invoke(ICutSceneSet& set) { set.TextEffect().Fade(FromAlpha, ToAlpha, Duration, {}); }

}  // namespace Velmora::DialogueSystem
