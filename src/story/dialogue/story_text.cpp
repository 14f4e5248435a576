/*
 * Keeps a key and writes its localised text, with the conversation's variables filled in, into the
 * object's LocalisedText.
 */
#include "story/dialogue/story_text.h"

namespace Velmora {

REGISTER_COMPONENT(StoryText);

void StoryText::SetKey(const std::string& key) {
    m_key = key;
    auto* text = Get<UI::LocalisedText>();
    if (!text || key.empty()) return;
    text->SetText(LocalisationUtils::GetLocalisedTextWithNamedParamsFromKey(
        key, m_names->GetConversationLocalisationVariables()));
}

}  // namespace Velmora
