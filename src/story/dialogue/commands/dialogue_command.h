#pragma once

#include "engine/base/json_mapping.h"
#include "engine/base/routine.h"
#include "story/dialogue/cut_scene_set.h"

namespace Velmora::DialogueSystem {

// What scripts can ask for. Scripts name them, or give their numbers.
enum class DialogueCommandType {
    ExitCharacter,
    ExitProp,
    IntroduceCharacter,
    IntroduceProp,
    PlayCharacterAnimation,
    PlayCharacterExpression,
    PlayBackgroundMusic,
    PlayPropAnimation,
    PlaySound,
    SetCharacterPose,
    ShowSpeech,
    ShowText,
    ShowTextInput,
    UnlockTask,
    UpdateClue,
    WaitForSecond,
    WaitForTap,
    RemoveAllCharacters,
    TriggerHaptic,
    PushScene,
    FadeScene,
    SetTextEffectText,
    FadeTextEffect,
    HideSpeech,
    ShowSpeechBubble
};
DESCRIBE_ENUM(DialogueCommandType, ExitCharacter, ExitProp, IntroduceCharacter, IntroduceProp, PlayCharacterAnimation,
              PlayCharacterExpression, PlayBackgroundMusic, PlayPropAnimation, PlaySound, SetCharacterPose, ShowSpeech,
              ShowText, ShowTextInput, UnlockTask, UpdateClue, WaitForSecond, WaitForTap, RemoveAllCharacters,
              TriggerHaptic, PushScene, FadeScene, SetTextEffectText, FadeTextEffect, HideSpeech, ShowSpeechBubble)

// One step of a script. Its described fields are what the script gives under "data".
class IDialogueCommand {
public:
    virtual ~IDialogueCommand() = default;
    virtual DialogueCommandType CommandType() const = 0;
    virtual void ReadData(const engine::JsonValue& data, engine::JsonReader& reader) = 0;
};

// Is done when the call returns; the next command follows in the same frame.
class INonBlockingDialogueCommand : public IDialogueCommand {
public:
    virtual void Invoke(ICutSceneSet& set) = 0;
};

// Takes its time; the next command waits for its end.
class IBlockingDialogueCommand : public IDialogueCommand {
public:
    virtual engine::Routine Invoke(ICutSceneSet& set) = 0;
};

// What every command has in common: it knows its type and reads its own fields.
//
//     struct PlaySoundCommand : DialogueCommand<PlaySoundCommand, DialogueCommandType::PlaySound> { ... };
template <class Command, DialogueCommandType Type, class Kind = INonBlockingDialogueCommand>
class DialogueCommand : public Kind {
public:
    DialogueCommandType CommandType() const override { return Type; }
    void ReadData(const engine::JsonValue& data, engine::JsonReader& reader) override {
        reader.ReadFields(static_cast<Command*>(this), engine::TypeOf<Command>(), data);
    }
};
template <class Command, DialogueCommandType Type>
using BlockingCommand = DialogueCommand<Command, Type, IBlockingDialogueCommand>;

}  // namespace Velmora::DialogueSystem
