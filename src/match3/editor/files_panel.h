#pragma once

#include "engine/ui/text_input.h"
#include "match3/editor/level_editor_scene_controller.h"

namespace Velmora::LevelEditor {

// Begins, opens and saves levels in the folder of the game's level files.
class FilesPanel : public engine::Component {
public:
    void OnNewPressed();
    // Shows the files that there are, or hides them again.
    void OnOpenPressed();
    void OnSavePressed();

protected:
    void OnStart() override;

private:
    void Refresh();
    void ProposeName();
    void AddFile(const engine::Path& path);
    // The second press does it: nobody should lose a level by one.
    bool MayDropChanges();
    bool MayReplace(const engine::Path& path);

    engine::Ref<LevelEditorSceneController> m_editor;
    engine::Ref<engine::TextInput> m_name;
    engine::Ref<engine::Object> m_list;
    engine::Ref<engine::Object> m_content;
    engine::TemplateLink m_row;  // a button with the part "Label"
    engine::Inject<LevelEditorSettings> m_settings;
    bool m_wasWarned = false;
    engine::Path m_replaced;  // by the next press
    std::string m_namedFile;  // whose name was proposed last
    std::vector<engine::Ref<engine::Object>> m_rows;
    DESCRIBE(FilesPanel, (engine::Component), m_editor, m_name, m_list, m_content, m_row, OnNewPressed, OnOpenPressed,
             OnSavePressed)
};

}  // namespace Velmora::LevelEditor
