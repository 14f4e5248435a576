#pragma once

#include <memory>

#include "core/utils/raw_data_with_type.h"
#include "engine/base/signal_bus.h"
#include "story/dialogue/commands/dialogue_command.h"

namespace Velmora {
class GameDataModelProvider;
}

namespace Velmora::DialogueSystem {

// A command as it stands in a script.
using RawDialogueCommand = RawDataWithType<DialogueCommandType>;

// Makes the commands of scripts.
class DialogueCommandFactory {
public:
    DialogueCommandFactory(engine::SignalBus& signalBus, GameDataModelProvider* gameDataModelProvider)
        : m_signalBus(signalBus), m_gameDataModelProvider(gameDataModelProvider) {}

    // Null, with a problem for the reader, when the entry can't be understood.
    std::unique_ptr<IDialogueCommand> BuildDialogueCommand(const RawDialogueCommand& entry, engine::JsonReader& reader);
    // Null for a number that is no command.
    std::unique_ptr<IDialogueCommand> CreateBlankDialogueCommand(DialogueCommandType type);

private:
    engine::SignalBus& m_signalBus;
    GameDataModelProvider* m_gameDataModelProvider;
};

}  // namespace Velmora::DialogueSystem
