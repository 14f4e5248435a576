#pragma once

#include <string>

#include "ui/text/localisation_utils.h"
#include "ui/text/text_input_popup.h"

namespace Velmora {
class GameDataModelProvider;
}

namespace Velmora::DialogueSystem {

// The names that the player gave, for texts that say {{PlayerName}}, {{CatName}} or {{DogName}}. Who gave none has
// those of the story.
class ConversationLocalisationUtils {
public:
    static constexpr const char* k_playerNameKey = "PlayerName";
    static constexpr const char* k_catNameKey = "CatName";
    static constexpr const char* k_dogNameKey = "DogName";

    explicit ConversationLocalisationUtils(GameDataModelProvider* gameDataModelProvider)
        : m_gameDataModelProvider(gameDataModelProvider) {}

    LocalisationUtils::NamedValues GetConversationLocalisationVariables() const;
    // As the player would type it.
    static std::string PlainName(GameDataModelProvider* models, NameProperty name);

private:
    static std::string Name(GameDataModelProvider* models, NameProperty name);

    GameDataModelProvider* m_gameDataModelProvider;
};

}  // namespace Velmora::DialogueSystem
