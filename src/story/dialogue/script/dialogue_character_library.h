#pragma once

#include <optional>
#include <vector>

#include "story/dialogue/script/scene_data.h"

namespace Velmora::DialogueSystem {

// Everybody who can appear in dialogues, read once from DialogueFiles/CharacterList.
class DialogueCharacterLibrary {
public:
    static constexpr const char* k_path = "DialogueFiles/CharacterList";

    // Throws engine::DataError when the list is missing or broken.
    const std::vector<CharacterInfo>& GetCharacters();
    std::vector<std::string> GetCharacterIds();
    // Null when there is nobody of that id.
    const CharacterInfo* Find(const std::string& characterId);

private:
    std::optional<std::vector<CharacterInfo>> m_charactersInfo;
};

}  // namespace Velmora::DialogueSystem
