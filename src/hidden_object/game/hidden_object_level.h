#pragma once

#include <memory>
#include <string>

#include "content/asset_resolution.h"
#include "hidden_object/levels/hidden_object_gameplay_data.h"
#include "hidden_object/levels/hog_level_library.h"
#include "hidden_object/view/scene_items_container.h"

namespace Velmora::HiddenObject {

// What is played in the scene: the level's data for this play, its description, and its picture.
struct HiddenObjectLevel {
    std::string sceneID;
    std::unique_ptr<HiddenObjectGameplayData> gameplayData;
    HOGLevelDescription description;
    engine::Ref<SceneItemsContainer> items;
};

// Reads the level that the scene was entered for, and puts its picture into the scene.
class HiddenObjectLevelLoader {
public:
    HiddenObjectLevelLoader(HOGLevelLibrary& library, HiddenObjectGameplayDataLoader& dataLoader,
                            Content::ContentAbstractionSystem& content, Content::ResolvedAssetProvider& assets,
                            TransitionService& transitions)
        : m_library(library),
          m_dataLoader(dataLoader),
          m_content(content),
          m_assets(assets),
          m_transitions(transitions) {}

    // Throws, telling what is missing, when there is nothing to play.
    HiddenObjectLevel Load(engine::Object& parent);
    std::string GetLevelJson(const std::string& levelId);

private:
    SceneItemsContainer& CreatePicture(const std::string& levelDataPath, engine::Object& parent);

    HOGLevelLibrary& m_library;
    HiddenObjectGameplayDataLoader& m_dataLoader;
    Content::ContentAbstractionSystem& m_content;
    Content::ResolvedAssetProvider& m_assets;
    TransitionService& m_transitions;
};

}  // namespace Velmora::HiddenObject
