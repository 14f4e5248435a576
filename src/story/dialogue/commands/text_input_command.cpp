/*
 * Asks for a name in a popup and holds the dialogue until the popup is closed or gone. Invoke
 * fills the popup with the current name and waits on a flag that the close handler sets; the
 * handler first passes the answer to SetValue, which stores it, asks for a save and reports the
 * names. An error thrown here is logged by the director and ends the script.
 */
#include "story/dialogue/commands/text_input_command.h"

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/popups/popup_manager.h"
#include "core/services/user_properties_signal.h"
#include "economy/player/player_models.h"
#include "engine/base/resources.h"
#include "story/dialogue/conversation_localisation_utils.h"
#include "ui/text/text_input_utils.h"

namespace Velmora::DialogueSystem {

engine::Routine TextInputCommand::Invoke(ICutSceneSet& set) {
    PopupManager* popups = set.GetPopupManager();
    if (!popups) throw engine::DataError("the set has no layer for popups");
    using Validation = UI::InputValidationData;
    const std::string characters =
        engine::Resources::Record<Validation>(Validation::k_assetName)->SupportedCharactersRange;
    auto* popup = popups->Enqueue<TextInputPopup>({}, nameToAssign, characters);
    if (!popup) throw engine::DataError("the popup that asks for a name can't be shown");
    // The story waits for an answer; who likes the name needs only one tap.
    popup->HideCloseButton();
    // Hiding the button alone would leave the popup marked as closable by the user.
    popup->SetIsClosableByUser(false);
    // PlainName takes off the wrapper that SetValue puts around a stored name, so the player
    // doesn't get to edit it.
    popup->SetText(ConversationLocalisationUtils::PlainName(m_gameDataModelProvider, nameToAssign));

    // Shared, because the close handler may run after the routine has been dropped.
    const auto isClosed = std::make_shared<bool>(false);
    popup->OnPopupClosed.Add(popup, [this, isClosed, asked = engine::Ref(popup)] {
        // When the scene ends, everything closes, and nobody has answered.
        if (asked && asked->manager && !asked->manager->GetObject().IsDestroyed()) SetValue(asked->Text());
        *isClosed = true;
    });
    // The second condition covers a popup that is destroyed without raising OnPopupClosed; the
    // flag alone would then keep the story waiting forever.
    const auto closed = engine::Until([isClosed, asked = engine::Ref(popup)] { return *isClosed || !asked; });
    co_await closed;
    co_await engine::NextFrame();
}

void TextInputCommand::SetValue(const std::string& name) {
    // Unwrapped first, so that the test for an empty name sees the bare text and the wrapper isn't
    // put on twice.
    const std::string plain = UI::TextInputUtils::UnWrapNoRichText(name);
    auto* profile = m_gameDataModelProvider
                        ? &m_gameDataModelProvider->GetOrRegisterForCurrentPlayer<PlayerProfileDataModel>()
                        : nullptr;
    // An empty answer keeps the earlier name, and there is neither a save nor a signal.
    if (!profile || plain.empty()) return;
    const std::string wrapped = UI::TextInputUtils::WrapInNoRichText(plain);
    if (nameToAssign == NameProperty::Player) profile->PlayerName = wrapped;
    if (nameToAssign == NameProperty::Cat) profile->CatName = wrapped;
    if (nameToAssign == NameProperty::Dog) profile->DogName = wrapped;
    m_gameDataModelProvider->RequestWriteProgressSaveDataToExternal("Story");
    // The three names are sent whichever of them has changed, in the stored form with its wrapper.
    m_signalBus.Fire(UserPropertiesSignal{{{k_analyticsPlayerName, profile->PlayerName}}});
    m_signalBus.Fire(UserPropertiesSignal{{{k_analyticsCatName, profile->CatName}}});
    m_signalBus.Fire(UserPropertiesSignal{{{k_analyticsDogName, profile->DogName}}});
}

}  // namespace Velmora::DialogueSystem
