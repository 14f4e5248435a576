#pragma once

#include <string>

#include "story/dialogue/commands/dialogue_command_factory.h"
#include "story/dialogue/script/dialogue_character_library.h"

namespace Velmora::DialogueSystem {

// Reads the scripts of dialogues. A script is a resource that tells where the scene plays, who and what appears in it,
// and what happens, one command after the other:
//
//     {
//       "SceneSetting": "Prefabs/CutScenes/Sets/Conversation", "BackgroundPath": "Jetty",
//       "PresentCharacters": [
//         {"CharacterId": "Vadi", "StartingPosition": "Left", "StartingOrientation": "Right"},
//         {"CharacterId": "Tom", "StartingPosition": "Right"}
//       ],
//       "PropsUsed": [], "StartingCharacters": ["Vadi", "Tom"],
//       "RawCommands": [
//         {"type": "ShowSpeech", "data": {"CharacterId": "Tom", "BodyTextKey": "D[INTRO_1]", "WaitForTap": true}}
//       ]
//     }
class CutSceneParser {
public:
    static constexpr const char* k_folder = "DialogueFiles/";

    CutSceneParser(DialogueCharacterLibrary& characterLibrary, DialogueCommandFactory& commandFactory)
        : m_dialogueCharacterLibrary(characterLibrary), m_dialogueCommandFactory(commandFactory) {}

    // Throws engine::DataError, which names the script and the place in it, when it can't be played. Words that mean
    // nothing are logged.
    SceneData FetchSceneData(const std::string& sceneID);
    static std::string SanitizePath(std::string path);

private:
    std::vector<CharacterSceneInfo> ParseRawCharacterData(const struct RawSceneData& raw, engine::JsonReader& reader);
    std::vector<std::unique_ptr<IDialogueCommand>> ParseCommands(const struct RawSceneData& raw,
                                                                 engine::JsonReader& reader,
                                                                 engine::JsonReader& strict);

    DialogueCharacterLibrary& m_dialogueCharacterLibrary;
    DialogueCommandFactory& m_dialogueCommandFactory;
};

}  // namespace Velmora::DialogueSystem
