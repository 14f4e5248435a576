/*
 * Declares the command that asks for one name and stores it in the player's profile. The script
 * chooses which name; the signal bus and the provider of the profile come from whoever makes the
 * command.
 */
#pragma once

#include "engine/base/signal_bus.h"
#include "story/dialogue/commands/dialogue_command.h"
#include "ui/text/text_input_popup.h"

namespace Velmora {
class GameDataModelProvider;
}

namespace Velmora::DialogueSystem {

// Asks the player for a name in the middle of a dialogue, and keeps it.
struct TextInputCommand : BlockingCommand<TextInputCommand, DialogueCommandType::ShowTextInput> {
    static constexpr const char* k_analyticsPlayerName = "player_name";
    static constexpr const char* k_analyticsCatName = "cat_name";
    static constexpr const char* k_analyticsDogName = "dog_name";

    // Decides both which name the popup starts with and which field of the profile is written.
    NameProperty nameToAssign = NameProperty::Player;

    TextInputCommand(engine::SignalBus& signalBus, GameDataModelProvider* gameDataModelProvider)
        : m_signalBus(signalBus), m_gameDataModelProvider(gameDataModelProvider) {}
    engine::Routine Invoke(ICutSceneSet& set) override;

private:
    void SetValue(const std::string& name);

    engine::SignalBus& m_signalBus;
    // May be null: the popup still appears, with the story's usual name, but the answer isn't
    // kept.
    GameDataModelProvider* m_gameDataModelProvider;
    DESCRIBE(TextInputCommand, (), nameToAssign)
};

}  // namespace Velmora::DialogueSystem
