#pragma once

#include "match3/editor/level_editor_scene_controller.h"

namespace Velmora::LevelEditor {

// A list of things with an amount of each. Its buttons change that by one, or by ten when they are held.
class AmountsPanel : public engine::Component {
protected:
    struct Row {
        engine::SpriteRef picture;
        std::string name;
        std::string amount;
    };

    void OnStart() override;
    // After each change of the level.
    virtual void Refresh();

    virtual std::vector<Row> Rows() = 0;
    virtual void Change(std::size_t index, int difference) = 0;
    virtual void Remove(std::size_t) {}
    // Puts what is chosen in the palette beside what the row stands for.
    virtual void Include(std::size_t) {}

    engine::Ref<LevelEditorSceneController> m_editor;

private:
    void AddRow(const Row& content, std::size_t index);

    engine::Ref<engine::Object> m_content;
    engine::TemplateLink m_row;  // with "Picture", "Name", "Amount", "Less", "More", "Include" and "Remove", as needed
    std::vector<engine::Ref<engine::Object>> m_rows;
    DESCRIBE(AmountsPanel, (engine::Component), m_editor, m_content, m_row)
};

}  // namespace Velmora::LevelEditor
