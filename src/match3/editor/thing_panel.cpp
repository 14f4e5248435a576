/*
 * Shows the properties of the first selected thing as rows, and steps the chosen property on
 * everything selected. A new selection rebuilds the rows and, unless it is empty, brings the tab
 * forward.
 */
#include "match3/editor/thing_panel.h"

#include "ui/controls/panels.h"

namespace Velmora::LevelEditor {

REGISTER_COMPONENT(ThingPanel);

void ThingPanel::OnStart() {
    AmountsPanel::OnStart();
    m_selection->OnSelectionChangedEvent.Add(this, [this] {
        Refresh();
        if (!m_selection->Entities().empty()) Get<UI::UITabsController>()->Select(m_tab);
    });
}

void ThingPanel::Refresh() {
    AmountsPanel::Refresh();
    m_hint->SetActive(Properties().empty());
}

std::vector<PropertyEditor::Property> ThingPanel::Properties() {
    const std::vector<NumericID>& things = m_selection->Entities();
    if (things.empty()) return {};
    return m_painter->Properties().PropertiesOf(things.front());
}

std::vector<AmountsPanel::Row> ThingPanel::Rows() {
    std::vector<Row> rows;
    for (const PropertyEditor::Property& property : Properties())
        rows.push_back({nullptr, property.name, property.value});
    return rows;
}

void ThingPanel::Change(std::size_t index, int difference) {
    // The index is that of a row. It fits because Rows() keeps the order of Properties(), which is
    // read afresh here and must still give the same list.
    m_painter->Properties().Change(m_selection->Entities(), Properties()[index].type, difference);
    if (m_grid->TakeChange()) m_editor->HandleLevelDataChanged();
}

}  // namespace Velmora::LevelEditor
