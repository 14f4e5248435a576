#pragma once

#include "match3/editor/goals.h"
#include "match3/editor/level_editor_scene_controller.h"

namespace Velmora::LevelEditor {

// The goals of the level, or those that lead from the shown board to the next one.
class GoalsPanel : public engine::Component {
public:
    // For what is chosen in the palette.
    void AddGoal();

protected:
    void OnStart() override;

private:
    std::vector<Grid::RawObjective>& List();
    void Refresh();
    void AddRow(std::size_t index);
    void ChangeCount(std::size_t index, int difference);
    void Remove(std::size_t index);

    engine::Ref<LevelEditorSceneController> m_editor;
    engine::Ref<engine::Object> m_content;
    engine::TemplateLink m_row;  // with the parts "Picture", "Name", "Count", "Less", "More" and "Remove"
    bool m_isOfBoard = false;
    std::vector<engine::Ref<engine::Object>> m_rows;
    DESCRIBE(GoalsPanel, (engine::Component), m_editor, m_content, m_row, m_isOfBoard, AddGoal)
};

}  // namespace Velmora::LevelEditor
