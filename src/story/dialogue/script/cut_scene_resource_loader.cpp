/*
 * Loads the templates for a scene's characters, props and frames and keeps them by id until they
 * are released. LoadCharacters and LoadProps fill the tables through LoadAsset, and the getters
 * read them through Find and FindTemplate. A null result is stored as it is, and raises an error
 * only when a getter asks for that id.
 */
#include "story/dialogue/script/cut_scene_resource_loader.h"

#include "content/cask.h"

namespace Velmora::DialogueSystem {

namespace {

template <class Value>
const Value& Find(const engine::OrderedMap<std::string, Value>& table, const std::string& id, const char* what) {
    const Value* found = table.Find(id);
    if (!found) throw engine::DataError(fmt::format("the scene lists no {} \"{}\"", what, id));
    return *found;
}

// Tells two failures apart: an id that was never stored throws in Find, while an id stored with a
// null template throws here.
const engine::Template& FindTemplate(const engine::OrderedMap<std::string, CutSceneResourceLoader::Template>& table,
                                     const std::string& id, const char* what) {
    const auto& found = Find(table, id, what);
    if (!found) throw engine::DataError(fmt::format("the template of the {} \"{}\" can't be loaded", what, id));
    return *found;
}

}  // namespace

CutSceneResourceLoader::Template CutSceneResourceLoader::LoadAsset(const std::string& path, Content::CASK* cask) {
    if (cask) {
        // A null from the content key isn't final: the same path then goes to the general content
        // system.
        if (Template found = cask->LoadAsset<const engine::Template>(path)) return found;
    }
    return m_cas.LoadAsset<const engine::Template>(path);
}

void CutSceneResourceLoader::LoadCharacters(const SceneData& data, Content::CASK* cask) {
    for (const CharacterSceneInfo& present : data.PresentCharacters) {
        const std::string& id = present.Info.CharacterId;
        // The first entry for an id wins. An id whose template came back null counts as known too,
        // so it isn't loaded again before ReleaseResources.
        if (m_characterTemplates.contains(id)) continue;
        // A prefab name "Vadi" becomes "DIALOGUES/CHARACTERS/Vadi.prefab".
        m_characterTemplates[id] = LoadAsset(k_characterPath + present.Info.CharacterPrefabName + ".prefab", cask);
        m_characterSceneInfos[id] = present;
    }
}

void CutSceneResourceLoader::LoadProps(const SceneData& data, Content::CASK* cask) {
    for (const PropInfo& prop : data.PropsUsed) {
        // Frames have a table of their own because props can share one: two props with the same
        // FrameId load that frame once.
        if (!m_propFrameTemplates.contains(prop.FrameId))
            m_propFrameTemplates[prop.FrameId] = LoadAsset(k_framePath + prop.FramePrefabName + ".prefab", cask);
        if (!m_propTemplates.contains(prop.PropId))
            m_propTemplates[prop.PropId] = LoadAsset(k_propPath + prop.PropPrefabName + ".prefab", cask);
        if (!m_propInfos.contains(prop.PropId)) m_propInfos[prop.PropId] = prop;
    }
}

const engine::Template& CutSceneResourceLoader::GetCharacterTemplate(const std::string& characterId) const {
    return FindTemplate(m_characterTemplates, characterId, "character");
}
const engine::Template& CutSceneResourceLoader::GetPropTemplate(const std::string& propId) const {
    return FindTemplate(m_propTemplates, propId, "prop");
}
const engine::Template& CutSceneResourceLoader::GetFrameTemplate(const std::string& frameId) const {
    return FindTemplate(m_propFrameTemplates, frameId, "frame");
}
const CharacterSceneInfo& CutSceneResourceLoader::GetCharacterSceneInfo(const std::string& characterId) const {
    return Find(m_characterSceneInfos, characterId, "character");
}
const PropInfo& CutSceneResourceLoader::GetPropInfo(const std::string& propId) const {
    return Find(m_propInfos, propId, "prop");
}

// Clears the infos together with the templates, so that the next load starts afresh for every id.
// References from the getters must not be used after this.
void CutSceneResourceLoader::ReleaseResources() {
    m_characterTemplates.clear();
    m_propTemplates.clear();
    m_propFrameTemplates.clear();
    m_characterSceneInfos.clear();
    m_propInfos.clear();
}

}  // namespace Velmora::DialogueSystem
