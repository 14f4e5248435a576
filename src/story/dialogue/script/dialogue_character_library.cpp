/*
 * Reads the list of characters when it is first asked for and answers later calls from memory.
 * GetCharacterIds and Find both go through GetCharacters, so whichever call comes first does the
 * reading and may throw.
 */
#include "story/dialogue/script/dialogue_character_library.h"

#include <algorithm>

#include "engine/base/resources.h"

namespace Velmora::DialogueSystem {

const std::vector<CharacterInfo>& DialogueCharacterLibrary::GetCharacters() {
    if (!m_charactersInfo) {
        const auto text = engine::Resources::Text(k_path);
        if (!text) throw engine::DataError(fmt::format("{}: there is no such file", k_path));
        // Assigned only after parsing has succeeded, so a call that throws leaves nothing behind
        // and the next one reads again.
        m_charactersInfo = engine::FromJson<std::vector<CharacterInfo>>(engine::ParseJson(*text, k_path), k_path);
    }
    return *m_charactersInfo;
}

std::vector<std::string> DialogueCharacterLibrary::GetCharacterIds() {
    std::vector<std::string> ids;
    for (const CharacterInfo& character : GetCharacters()) ids.push_back(character.CharacterId);
    return ids;
}

const CharacterInfo* DialogueCharacterLibrary::Find(const std::string& characterId) {
    const auto& characters = GetCharacters();
    // Searches in list order, so the first of two equal ids is found. The pointer leads into the
    // library's own list.
    const auto found = std::ranges::find(characters, characterId, &CharacterInfo::CharacterId);
    return found == characters.end() ? nullptr : &*found;
}

}  // namespace Velmora::DialogueSystem
