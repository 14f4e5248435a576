#pragma once

#include "match3/editor/level_editor_scene_controller.h"

namespace Velmora::LevelEditor {

// The things that can be painted, folder by folder, with their pictures.
class PalettePanel : public engine::Component {
protected:
    void OnStart() override;

private:
    void AddEntry(const EntityLibraryData::Entity& entry, engine::Object& folder);
    void Mark(engine::Object& entry);

    engine::Ref<LevelEditorSceneController> m_editor;
    engine::Ref<engine::Object> m_content;
    engine::TemplateLink m_folder;  // with the parts "Title" and "Entries"
    engine::TemplateLink m_entry;   // a button with the parts "Picture", "Badge", "Name" and "Mark"
    engine::Ref<engine::Object> m_marked;
    DESCRIBE(PalettePanel, (engine::Component), m_editor, m_content, m_folder, m_entry)
};

}  // namespace Velmora::LevelEditor
