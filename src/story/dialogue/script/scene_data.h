#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/utils/raw_data_with_type.h"
#include "story/dialogue/cut_scene_set.h"

namespace Velmora::DialogueSystem {

class IDialogueCommand;
enum class DialogueCommandType;

// Somebody who can appear in dialogues, as the list of characters has them.
struct CharacterInfo {
    std::string CharacterId;
    std::string CharacterName;        // key of the name over the bubble
    std::string CharacterPrefabName;  // the template in DIALOGUES/CHARACTERS
    DESCRIBE(CharacterInfo, (), CharacterId, CharacterName, CharacterPrefabName)
};

// The same with the place where a scene wants them at its beginning.
struct CharacterSceneInfo {
    std::string StartingPosition;
    Orientation StartingOrientation = Orientation::Left;
    CharacterInfo Info;
};

// Something that is held up into the picture: a key, a letter.
struct PropInfo {
    std::string PropId;
    std::string PropPrefabName;  // in DIALOGUES/PROPS/PREFABS
    std::string FrameId;
    std::string FramePrefabName;  // in DIALOGUES/PROPS/FRAMES
    DESCRIBE(PropInfo, (), PropId, PropPrefabName, FrameId, FramePrefabName)
};

// A scene that is ready to be played.
struct SceneData {
    std::string SceneName;
    std::string BackgroundPath;
    std::string SceneSetting;
    bool RemoveSkipButton = false;
    std::string TintPreset;
    std::vector<CharacterSceneInfo> PresentCharacters;
    std::vector<PropInfo> PropsUsed;
    std::vector<std::string> StartingCharacters;
    std::vector<std::unique_ptr<IDialogueCommand>> DialogueCommands;
    std::string ScenePath;

    SceneData();
    SceneData(SceneData&&) noexcept;
    SceneData& operator=(SceneData&&) noexcept;
    ~SceneData();
};

}  // namespace Velmora::DialogueSystem
