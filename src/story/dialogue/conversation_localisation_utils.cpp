/*
 * Finds the names that stand in for the placeholders of dialogue texts. Name is the one place that
 * chooses between the profile and the story's usual name; the other two methods build on it.
 */
#include "story/dialogue/conversation_localisation_utils.h"

#include "core/persistence/serialization/game_data_model_provider.h"
#include "economy/player/player_models.h"
#include "ui/text/text_input_utils.h"

namespace Velmora::DialogueSystem {

LocalisationUtils::NamedValues ConversationLocalisationUtils::GetConversationLocalisationVariables() const {
    return {{k_playerNameKey, Name(m_gameDataModelProvider, NameProperty::Player)},
            {k_catNameKey, Name(m_gameDataModelProvider, NameProperty::Cat)},
            {k_dogNameKey, Name(m_gameDataModelProvider, NameProperty::Dog)}};
}

// A given name is stored with a wrapper against rich text, which suits shown texts but not an
// input field.
std::string ConversationLocalisationUtils::PlainName(GameDataModelProvider* models, NameProperty name) {
    return UI::TextInputUtils::UnWrapNoRichText(Name(models, name));
}

std::string ConversationLocalisationUtils::Name(GameDataModelProvider* models, NameProperty name) {
    const auto* profile = models ? models->TryGetForCurrentPlayer<PlayerProfileDataModel>() : nullptr;
    const auto choose = [&](const std::string PlayerProfileDataModel::*given, const char* usual) {
        // With no models, no profile or an empty field the usual name is used. If CatName is
        // empty, the placeholder gets the localised text of V[CAT_NAME].
        const bool isGiven = profile && !(profile->*given).empty();
        return isGiven ? profile->*given : LocalisationUtils::GetLocalisedTextFromKey(usual);
    };
    if (name == NameProperty::Cat) return choose(&PlayerProfileDataModel::CatName, "V[CAT_NAME]");
    if (name == NameProperty::Dog) return choose(&PlayerProfileDataModel::DogName, "V[DOG_NAME]");
    // Player, and whatever is neither Cat nor Dog, ends here.
    return choose(&PlayerProfileDataModel::PlayerName, "V[PLAYER_NAME]");
}

}  // namespace Velmora::DialogueSystem
