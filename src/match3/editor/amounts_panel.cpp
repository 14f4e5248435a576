/*
 * Builds the list from what the derived panel returns from Rows(), and passes clicks back to it as
 * row indexes. The list is thrown away and built anew on a level change, so an index fits the rows
 * of the latest Refresh.
 */
#include "match3/editor/amounts_panel.h"

#include "engine/ui/button.h"

namespace Velmora::LevelEditor {

void AmountsPanel::OnStart() {
    m_editor->OnLevelChangedEvent.Add(this, [this] { Refresh(); });
    Refresh();
}

void AmountsPanel::Refresh() {
    // Empties m_rows first, so that AddRow starts with a fresh list.
    for (const auto& row : std::exchange(m_rows, {})) {
        if (row) row->Destroy();
    }
    std::size_t index = 0;
    for (const Row& row : Rows()) AddRow(row, index++);
}

void AmountsPanel::AddRow(const Row& content, std::size_t index) {
    constexpr int k_held = 10;
    engine::Object& row = m_row.Instantiate(m_content);
    m_rows.emplace_back(&row);
    if (engine::Object* picture = row.FindChild("Picture")) {
        picture->SetActive(content.picture != nullptr);
        if (content.picture) picture->Get<engine::Image>()->SetSprite(content.picture);
    }
    if (engine::Object* name = row.FindChild("Name")) name->Get<engine::Label>()->SetText(content.name);
    row.FindChild("Amount")->Get<engine::Label>()->SetText(content.amount);
    // Null for a part that the template lacks. "Include" and "Remove" may be missing; "Amount",
    // "Less" and "More" must be there.
    const auto button = [&row](const char* part) {
        const engine::Object* object = row.FindChild(part);
        return object ? object->Get<engine::Button>() : nullptr;
    };
    for (const auto& [part, step] : {std::pair{"Less", -1}, {"More", 1}}) {
        button(part)->ClickEvent().Add(this, [this, index, step = step] { Change(index, step); });
        // Holding "Less" gives a difference of -10, holding "More" one of 10.
        button(part)->HoldEvent().Add(this, [this, index, step = step] { Change(index, step * k_held); });
    }
    if (auto* include = button("Include")) include->ClickEvent().Add(this, [this, index] { Include(index); });
    if (auto* remove = button("Remove")) remove->ClickEvent().Add(this, [this, index] { Remove(index); });
}

}  // namespace Velmora::LevelEditor
