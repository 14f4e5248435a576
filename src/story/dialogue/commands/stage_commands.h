/*
 * Declares the commands that move characters and props, play sounds and haptics, fade the picture
 * and put scenes on top. Each is plain data plus an Invoke that hands this data to the set. The
 * base decides the pace: a BlockingCommand returns a routine that must end before the script goes
 * on, while a DialogueCommand returns nothing and the script goes straight on. DESCRIBE repeats
 * the data fields of each command, and the fixed animation layers stay out of it.
 */
#pragma once

#include <string>

#include "engine/ui/alignment.h"
#include "story/dialogue/commands/dialogue_command.h"

// What happens on the stage of a dialogue besides talking: who and what comes and goes, sounds, fades, scenes on top.
namespace Velmora::DialogueSystem {

// Holds the script until the set reports that the character's exit is done.
struct ExitCharacterCommand : BlockingCommand<ExitCharacterCommand, DialogueCommandType::ExitCharacter> {
    std::string CharacterId;
    engine::Routine Invoke(ICutSceneSet& set) override;
    DESCRIBE(ExitCharacterCommand, (), CharacterId)
};

// Waits like ExitCharacterCommand, but for a prop, which the set looks after by a separate call.
struct ExitPropCommand : BlockingCommand<ExitPropCommand, DialogueCommandType::ExitProp> {
    std::string PropId;
    engine::Routine Invoke(ICutSceneSet& set) override;
    DESCRIBE(ExitPropCommand, (), PropId)
};

// The script goes on when the set calls done, so a line of speech placed after this command
// doesn't start during the entrance.
struct IntroduceCharacterCommand : BlockingCommand<IntroduceCharacterCommand, DialogueCommandType::IntroduceCharacter> {
    std::string CharacterId;
    std::string Position;  // a mark of the set
    // The type is written with its namespace because the member has the same name and hides it
    // inside the struct.
    DialogueSystem::Orientation Orientation = DialogueSystem::Orientation::Left;
    engine::Routine Invoke(ICutSceneSet& set) override;
    DESCRIBE(IntroduceCharacterCommand, (), CharacterId, Position, Orientation)
};

struct IntroducePropCommand : BlockingCommand<IntroducePropCommand, DialogueCommandType::IntroduceProp> {
    std::string PropId;
    std::string Position;
    DialogueSystem::Orientation Orientation = DialogueSystem::Orientation::Left;
    // Goes to the set with the entrance. It has no say over HapticEvent, which is passed on either
    // way.
    bool OmitSound = false;
    std::string HapticEvent;
    engine::Routine Invoke(ICutSceneSet& set) override;
    DESCRIBE(IntroducePropCommand, (), PropId, Position, Orientation, OmitSound, HapticEvent)
};

// Sets off a trigger and doesn't wait for the movement. A script that needs the end of it has to
// add a wait of its own.
struct PlayCharacterAnimationCommand
    : DialogueCommand<PlayCharacterAnimationCommand, DialogueCommandType::PlayCharacterAnimation> {
    static constexpr int k_animationLayer = 1;
    std::string CharacterId;
    std::string AnimationTrigger;
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(PlayCharacterAnimationCommand, (), CharacterId, AnimationTrigger)
};

// The same for the face, which goes on over what the body does.
struct PlayCharacterExpressionCommand
    : DialogueCommand<PlayCharacterExpressionCommand, DialogueCommandType::PlayCharacterExpression> {
    // Differs from layer 1 of PlayCharacterAnimationCommand. With one number for both, a face and
    // a body trigger would go to the same layer.
    static constexpr int k_animationLayer = 2;
    std::string CharacterId;
    std::string AnimationTrigger;
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(PlayCharacterExpressionCommand, (), CharacterId, AnimationTrigger)
};

struct PlayPropAnimationCommand : DialogueCommand<PlayPropAnimationCommand, DialogueCommandType::PlayPropAnimation> {
    static constexpr int k_animationLayer = 1;
    std::string PropId;
    std::string AnimationTrigger;
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(PlayPropAnimationCommand, (), PropId, AnimationTrigger)
};

// Takes a pose by its id instead of an animation trigger, and names no layer.
struct SetCharacterPose : DialogueCommand<SetCharacterPose, DialogueCommandType::SetCharacterPose> {
    std::string CharacterId;
    std::string PoseId;
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(SetCharacterPose, (), CharacterId, PoseId)
};

// Has no fields, since it concerns the whole cast. The set gets an empty callback, so the script
// doesn't wait for the stage to clear.
struct RemoveAllCharactersCommand
    : DialogueCommand<RemoveAllCharactersCommand, DialogueCommandType::RemoveAllCharacters> {
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(RemoveAllCharactersCommand, ())
};

// Goes to the set by a call of its own, apart from the one for PlaySoundCommand, and doesn't hold
// up the script.
struct PlayBackgroundMusicCommand
    : DialogueCommand<PlayBackgroundMusicCommand, DialogueCommandType::PlayBackgroundMusic> {
    std::string BackgroundMusicID;
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(PlayBackgroundMusicCommand, (), BackgroundMusicID)
};

// Sends the sound first and the haptic event right after it, in the same call. Neither is waited
// for.
struct PlaySoundCommand : DialogueCommand<PlaySoundCommand, DialogueCommandType::PlaySound> {
    std::string AudioEventId;
    std::string HapticEvent;
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(PlaySoundCommand, (), AudioEventId, HapticEvent)
};

struct TriggerHapticCommand : DialogueCommand<TriggerHapticCommand, DialogueCommandType::TriggerHaptic> {
    std::string HapticEvent;
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(TriggerHapticCommand, (), HapticEvent)
};

// Holds up this script alone. The enum value is WaitForSecond, without the last letter of the
// struct's name.
struct WaitForSecondsCommand : BlockingCommand<WaitForSecondsCommand, DialogueCommandType::WaitForSecond> {
    float SecondsToWait = 0;
    engine::Routine Invoke(ICutSceneSet& set) override;
    DESCRIBE(WaitForSecondsCommand, (), SecondsToWait)
};

// Plays another script on top; this one goes on behind it.
struct PushSceneCommand : BlockingCommand<PushSceneCommand, DialogueCommandType::PushScene> {
    std::string SceneName;  // the path of its script
    // Set on the pushed scene's own fade effect, not on that of the scene below.
    float StartFade = 0;    // how dark it begins
    engine::Routine Invoke(ICutSceneSet& set) override;
    DESCRIBE(PushSceneCommand, (), SceneName, StartFade)
};

// Doesn't block: a fade with Duration 2 followed by a sound starts both together. Put a
// WaitForSecondsCommand between them if the sound has to come later.
struct FadeSceneCommand : DialogueCommand<FadeSceneCommand, DialogueCommandType::FadeScene> {
    float FromAlpha = 0;
    float ToAlpha = 0;
    float Duration = 0;
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(FadeSceneCommand, (), FromAlpha, ToAlpha, Duration)
};

// Changes the text, its size and its alignment, but passes no alpha; that is the part of
// FadeTextEffectCommand.
struct SetTextEffectTextCommand : DialogueCommand<SetTextEffectTextCommand, DialogueCommandType::SetTextEffectText> {
    std::string Text;
    float TextSize = 0;  // 0 keeps the size it has
    engine::Alignment Alignment = engine::Alignment::Center;
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(SetTextEffectTextCommand, (), Text, TextSize, Alignment)
};

// Works on the set's text effect, so it runs apart from a FadeSceneCommand with the same numbers.
// It doesn't block either.
struct FadeTextEffectCommand : DialogueCommand<FadeTextEffectCommand, DialogueCommandType::FadeTextEffect> {
    float FromAlpha = 0;
    float ToAlpha = 0;
    float Duration = 0;
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(FadeTextEffectCommand, (), FromAlpha, ToAlpha, Duration)
};

}  // namespace Velmora::DialogueSystem
