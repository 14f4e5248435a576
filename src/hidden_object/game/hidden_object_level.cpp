/*
 * Turns the scene's parameters into a playable level. The scene ID picks the level's JSON, the
 * JSON yields the gameplay data, and the path in that data finds both the library description and
 * the picture's prefab. The order matters, as later steps use earlier results; a lookup that finds
 * nothing ends in a DataError.
 */
#include "hidden_object/game/hidden_object_level.h"

namespace Velmora::HiddenObject {

std::string HiddenObjectLevelLoader::GetLevelJson(const std::string& levelId) {
    const HOGLevelDescription* level = m_library.GetLevelDescription(levelId);
    if (!level) throw engine::DataError(fmt::format("the library has no hidden-object level \"{}\"", levelId));
    // A level's own location replaces the common base path: level "x" with location "A/B" is read
    // from "A/B/x.json".
    const std::string folder =
        level->specialLocation.empty() ? HOGLevelLibrary::k_virtualBasePath : level->specialLocation;
    const std::string path = fmt::format("{}/{}.json", folder, levelId);
    auto text = m_content.LoadAllText(path);
    if (!text) throw engine::DataError(path + " is missing from the content");
    return std::move(*text);
}

HiddenObjectLevel HiddenObjectLevelLoader::Load(engine::Object& parent) {
    HiddenObjectLevel level;
    const auto& parameters = m_transitions.SceneParameters;
    if (parameters)
        level.sceneID = parameters->GetParameterOfType<std::string>(HiddenObjectGameplayDataLoader::k_sceneID);
    const auto raw = LevelDataDefs::ParseLevelData(GetLevelJson(level.sceneID), level.sceneID);
    level.gameplayData = m_dataLoader.LoadGameplayData(raw.gameplay.type, raw.gameplay.data);
    if (!level.gameplayData) throw engine::DataError(level.sceneID + ": nobody says how it is to be played");
    const std::string& path = level.gameplayData->LevelDataPath;
    const HOGLevelDescription* description = m_library.FindLevelDescriptionByFilename(path);
    if (!description) throw engine::DataError(fmt::format("no level of the library has the file name \"{}\"", path));
    level.description = *description;
    // Comes last so that missing data or a missing description throws before anything is put under
    // the parent.
    level.items = &CreatePicture(path, parent);
    return level;
}

SceneItemsContainer& HiddenObjectLevelLoader::CreatePicture(const std::string& levelDataPath, engine::Object& parent) {
    // The manifest gives only a bare name: "Garden" becomes "HiddenObject/Levels/Garden.prefab".
    const auto name = m_assets.TryGetResolvedAsset<std::string>(levelDataPath, "sceneItemsContainer");
    if (!name) throw engine::DataError(levelDataPath + ".sceneItemsContainer is not in the asset manifest");
    const std::string path = fmt::format("HiddenObject/Levels/{}.prefab", *name);
    const auto picture = m_content.LoadAsset<const engine::Template>(path);
    if (!picture) throw engine::DataError(path + " can't be loaded");
    auto* items = picture->Instantiate(&parent).Get<SceneItemsContainer>();
    if (!items) throw engine::DataError(path + " has no SceneItemsContainer");
    return *items;
}

}  // namespace Velmora::HiddenObject
