#pragma once

#include "match3/editor/amounts_panel.h"

namespace Velmora::LevelEditor {

// What can be changed about the things that are picked out on the board. Stands beside the tabs, to bring its page up
// with them.
class ThingPanel : public AmountsPanel {
protected:
    void OnStart() override;
    void Refresh() override;
    std::vector<Row> Rows() override;
    void Change(std::size_t index, int difference) override;

private:
    // Of the first one; all that have the same are changed with it.
    std::vector<PropertyEditor::Property> Properties();

    int m_tab = 0;
    engine::Ref<engine::Object> m_hint;  // there while nothing can be changed
    engine::Inject<EntitySelection> m_selection;
    engine::Inject<EntityPainter> m_painter;
    engine::Inject<GridEditor> m_grid;
    DESCRIBE(ThingPanel, (AmountsPanel), m_tab, m_hint)
};

}  // namespace Velmora::LevelEditor
