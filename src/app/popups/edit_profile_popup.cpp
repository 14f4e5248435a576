/*
 * Collects new names in m_newNames while the popup is open and writes them to the player's profile
 * only on saving. Until then the profile stays as it was, and NameOf puts a typed name before the
 * saved one wherever a name is shown or edited.
 */
#include "app/popups/edit_profile_popup.h"

#include "core/popups/popup_manager.h"
#include "economy/player/player_models.h"
#include "engine/base/resources.h"
#include "story/dialogue/conversation_localisation_utils.h"
#include "ui/text/text_input_utils.h"
#include "world/story/task_manager.h"

namespace Velmora {

REGISTER_COMPONENT(EditProfilePopup);

void EditProfilePopup::OnAwake() {
    // Looked up once, on waking: the dog's row appears only if the task that introduces him is
    // already complete.
    m_dogRow->SetActive(m_tasks->IsTaskStateComplete(m_dogIntroducedTaskName));
    ShowNames();
}

std::string EditProfilePopup::NameOf(NameProperty name) const {
    const auto typed = m_newNames.find(name);
    return typed != m_newNames.end() ? typed->second
                                     : DialogueSystem::ConversationLocalisationUtils::PlainName(&*m_models, name);
}

void EditProfilePopup::ShowNames() {
    m_playerName->SetText(UI::TextInputUtils::WrapInNoRichText(NameOf(NameProperty::Player)));
    m_catName->SetText(UI::TextInputUtils::WrapInNoRichText(NameOf(NameProperty::Cat)));
    m_dogName->SetText(UI::TextInputUtils::WrapInNoRichText(NameOf(NameProperty::Dog)));
}

void EditProfilePopup::EditName(NameProperty name) {
    using Validation = UI::InputValidationData;
    const auto characters = engine::Resources::Record<Validation>(Validation::k_assetName)->SupportedCharactersRange;
    auto* popup = manager->Push<TextInputPopup>({}, name, characters);
    // Push may give no popup; then nothing is edited.
    if (!popup) return;
    // Starts from the name typed last, even if it isn't saved yet.
    popup->SetText(NameOf(name));
    popup->OnConfirmed.Add(this, [this, name](const std::string& text) {
        // Kept unwrapped, so that a later edit begins with the bare text. ShowNames and the saving
        // wrap it for themselves.
        m_newNames[name] = text;
        ShowNames();
    });
}

void EditProfilePopup::OnSaveAndClosePressed() {
    // A second press while the popup closes would write and request the save again.
    if (IsDismissing()) return;
    auto& profile = m_models->GetOrRegisterForCurrentPlayer<PlayerProfileDataModel>();
    // Holds only what was edited: if just the cat was renamed, there is one entry and the other
    // two names stay untouched.
    for (const auto& [name, text] : m_newNames) {
        const std::string wrapped = UI::TextInputUtils::WrapInNoRichText(text);
        if (name == NameProperty::Player) profile.PlayerName = wrapped;
        if (name == NameProperty::Cat) profile.CatName = wrapped;
        if (name == NameProperty::Dog) profile.DogName = wrapped;
    }
    // Asked for after the loop, so that the new names are already in the profile.
    m_models->RequestWriteProgressSaveDataToExternal("Settings Menu Popup");
    SetConsumeContext("save_and_close");
    Dismiss();
}

}  // namespace Velmora
