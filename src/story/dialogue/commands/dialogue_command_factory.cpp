/*
 * Builds the commands of a script from raw entries. BuildDialogueCommand first has
 * CreateBlankDialogueCommand pick the class for the entry's type, then lets that object fill its
 * own fields from the entry's data. What can't be built is reported to the reader and comes back
 * as null, so the caller has to check each result.
 */
#include "story/dialogue/commands/dialogue_command_factory.h"

#include "story/dialogue/commands/speech_commands.h"
#include "story/dialogue/commands/stage_commands.h"
#include "story/dialogue/commands/text_input_command.h"

namespace Velmora::DialogueSystem {

std::unique_ptr<IDialogueCommand> DialogueCommandFactory::BuildDialogueCommand(const RawDialogueCommand& entry,
                                                                               engine::JsonReader& reader) {
    auto command = CreateBlankDialogueCommand(entry.type);
    // The type can be a bare number from the script, so a value outside the enum can reach this
    // point.
    if (!command) {
        reader.Problem(fmt::format("there is no command {}", static_cast<int>(entry.type)));
        return nullptr;
    }
    // Named so that it lives until the return: the check and ReadData both run within this step.
    const engine::JsonReader::Step data(reader, "data");
    // Even a command without fields needs an object here: {} passes, null or a list does not.
    if (!entry.data.is_object()) {
        reader.Expected("an object, which may be empty", entry.data);
        return nullptr;
    }
    // Virtual, so the concrete command reads its own described fields. Problems found there don't
    // turn the result into null.
    command->ReadData(entry.data, reader);
    return command;
}

std::unique_ptr<IDialogueCommand> DialogueCommandFactory::CreateBlankDialogueCommand(DialogueCommandType type) {
    // Without a default, compilers that warn about unhandled enum values can point out a new
    // command that has no case yet.
    switch (type) {
        case DialogueCommandType::ExitCharacter: return std::make_unique<ExitCharacterCommand>();
        case DialogueCommandType::ExitProp: return std::make_unique<ExitPropCommand>();
        case DialogueCommandType::IntroduceCharacter: return std::make_unique<IntroduceCharacterCommand>();
        case DialogueCommandType::IntroduceProp: return std::make_unique<IntroducePropCommand>();
        case DialogueCommandType::PlayCharacterAnimation: return std::make_unique<PlayCharacterAnimationCommand>();
        case DialogueCommandType::PlayCharacterExpression: return std::make_unique<PlayCharacterExpressionCommand>();
        case DialogueCommandType::PlayBackgroundMusic: return std::make_unique<PlayBackgroundMusicCommand>();
        case DialogueCommandType::PlayPropAnimation: return std::make_unique<PlayPropAnimationCommand>();
        case DialogueCommandType::PlaySound: return std::make_unique<PlaySoundCommand>();
        case DialogueCommandType::SetCharacterPose: return std::make_unique<SetCharacterPose>();
        // Needs the signal bus at construction, as ReadData only fills fields from the script.
        case DialogueCommandType::ShowSpeech: return std::make_unique<ShowSpeechCommand>(m_signalBus);
        case DialogueCommandType::ShowText: return std::make_unique<ShowTextCommand>();
        case DialogueCommandType::ShowTextInput:
            return std::make_unique<TextInputCommand>(m_signalBus, m_gameDataModelProvider);
        case DialogueCommandType::UnlockTask: return std::make_unique<UnlockTaskCommand>();
        case DialogueCommandType::UpdateClue: return std::make_unique<UpdateClueCommand>();
        case DialogueCommandType::WaitForSecond: return std::make_unique<WaitForSecondsCommand>();
        case DialogueCommandType::WaitForTap: return std::make_unique<WaitForTapCommand>();
        case DialogueCommandType::RemoveAllCharacters: return std::make_unique<RemoveAllCharactersCommand>();
        case DialogueCommandType::TriggerHaptic: return std::make_unique<TriggerHapticCommand>();
        case DialogueCommandType::PushScene: return std::make_unique<PushSceneCommand>();
        case DialogueCommandType::FadeScene: return std::make_unique<FadeSceneCommand>();
        case DialogueCommandType::SetTextEffectText: return std::make_unique<SetTextEffectTextCommand>();
        case DialogueCommandType::FadeTextEffect: return std::make_unique<FadeTextEffectCommand>();
        case DialogueCommandType::HideSpeech: return std::make_unique<HideSpeechCommand>();
        case DialogueCommandType::ShowSpeechBubble: return std::make_unique<ShowSpeechBubbleCommand>();
    }
    // Numbers start at 0 for ExitCharacter, so 24 still finds ShowSpeechBubble and 25 ends here.
    return nullptr;
}

}  // namespace Velmora::DialogueSystem
