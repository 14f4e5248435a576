#pragma once

#include "story/dialogue/conversation_localisation_utils.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Shows a text of the story, with the names that the player gave its people, in the LocalisedText beside it.
class StoryText : public engine::Component {
public:
    void SetKey(const std::string& key);

protected:
    void OnStart() override { SetKey(m_key); }

private:
    std::string m_key;
    engine::Inject<DialogueSystem::ConversationLocalisationUtils> m_names;
    DESCRIBE(StoryText, (engine::Component), m_key)
};

}  // namespace Velmora
