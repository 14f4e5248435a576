/*
 * Looks up the current player's stored name anew at each call, and compares it, once unwrapped,
 * with the localised name from the story.
 */
#include "ui/text/player_profile.h"

#include "economy/player/player_models.h"
#include "ui/text/localisation_utils.h"
#include "ui/text/text_input_utils.h"

namespace Velmora {

std::string PlayerProfile::Name() const {
    // A player without a profile model yet gets an empty name.
    const auto* profile = m_models.TryGetForCurrentPlayer<PlayerProfileDataModel>();
    return profile ? profile->PlayerName : std::string();
}

bool PlayerProfile::IsDefaultName() const {
    const std::string name = UI::TextInputUtils::UnWrapNoRichText(Name());
    return name.empty() || name == LocalisationUtils::GetLocalisedTextFromKey("V[PLAYER_NAME]");
}

}  // namespace Velmora
