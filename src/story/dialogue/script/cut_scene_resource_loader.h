#pragma once

#include <memory>
#include <string>

#include "engine/base/ordered_map.h"
#include "engine/scene/template.h"
#include "story/dialogue/script/scene_data.h"

namespace Velmora::Content {
class CASK;
class ContentAbstractionSystem;
}  // namespace Velmora::Content

namespace Velmora::DialogueSystem {

// Loads the templates of everybody and everything in one scene, and has them ready by their ids. Each set has a loader
// of its own, so that a scene on top takes nothing from the one below when it ends.
class CutSceneResourceLoader {
public:
    using Template = std::shared_ptr<const engine::Template>;
    static constexpr const char* k_characterPath = "DIALOGUES/CHARACTERS/";
    static constexpr const char* k_propPath = "DIALOGUES/PROPS/PREFABS/";
    static constexpr const char* k_framePath = "DIALOGUES/PROPS/FRAMES/";

    explicit CutSceneResourceLoader(Content::ContentAbstractionSystem& cas) : m_cas(cas) {}

    // The content key may be absent; what it loads goes with it.
    void LoadCharacters(const SceneData& data, Content::CASK* cask);
    void LoadProps(const SceneData& data, Content::CASK* cask);
    Template LoadAsset(const std::string& path, Content::CASK* cask);

    // These throw engine::DataError for an id that the scene doesn't list or whose template is missing.
    const engine::Template& GetCharacterTemplate(const std::string& characterId) const;
    const engine::Template& GetPropTemplate(const std::string& propId) const;
    const engine::Template& GetFrameTemplate(const std::string& frameId) const;
    const CharacterSceneInfo& GetCharacterSceneInfo(const std::string& characterId) const;
    const PropInfo& GetPropInfo(const std::string& propId) const;
    void ReleaseResources();

private:
    Content::ContentAbstractionSystem& m_cas;
    engine::OrderedMap<std::string, Template> m_characterTemplates;
    engine::OrderedMap<std::string, Template> m_propTemplates;
    engine::OrderedMap<std::string, Template> m_propFrameTemplates;
    engine::OrderedMap<std::string, CharacterSceneInfo> m_characterSceneInfos;
    engine::OrderedMap<std::string, PropInfo> m_propInfos;
};

}  // namespace Velmora::DialogueSystem
