/*
 * Keeps a chosen index into m_options and shows its text in the caption. A click opens or closes
 * the list; opening copies the pattern row for each option, and a click on a copy closes the list
 * and selects its index. Changes of the selection pass through SelectSilently, which clamps the
 * index, and Select adds the notice to listeners.
 */
#include "engine/ui/drop_down.h"

#include "engine/scene/object.h"
#include "engine/ui/button.h"

namespace engine {

REGISTER_COMPONENT(DropDown);

void DropDown::OnCreated() {
    Control::OnCreated();
    if (m_list) m_list->SetActive(false);
    if (m_row) m_row->SetActive(false);
    Show();
}

void DropDown::OnDisabled() {
    Close();
    Control::OnDisabled();
}

void DropDown::SetOptions(std::vector<std::string> options) {
    m_options = std::move(options);
    // Choosing the old index again fits it to the new list: 4 becomes 2 when three options remain,
    // and no listener hears of it.
    SelectSilently(m_selected);
    if (IsOpen()) MakeRows();
}

void DropDown::AddOption(std::string option) {
    m_options.push_back(std::move(option));
    Show();
    if (IsOpen()) MakeRows();
}

void DropDown::Select(int index) {
    const int before = m_selected;
    SelectSilently(index);
    if (m_selected == before) return;
    const Ref<DropDown> self = this;
    // Both kinds of listeners get this value, even if the first selects something else.
    const int now = m_selected;
    m_changeEvent.Raise(now);
    if (self) m_onChange.Run(GetObject(), now);
}

void DropDown::SelectSilently(int index) {
    m_selected = std::clamp(index, 0, std::max(0, static_cast<int>(m_options.size()) - 1));
    Show();
}

void DropDown::Show() {
    if (m_caption) m_caption->SetText(m_options.empty() ? "" : m_options[static_cast<std::size_t>(m_selected)]);
}

bool DropDown::IsOpen() const { return m_list && m_list->IsActive(); }

void DropDown::OnClick(Vec2) {
    if (!IsAnswering()) return;
    PlaySound();
    if (IsOpen()) Close();
    else Open();
}

void DropDown::Open() {
    if (!m_list || m_options.empty()) return;
    MakeRows();
    m_list->SetActive(true);
}

void DropDown::Close() {
    if (m_list) m_list->SetActive(false);
}

void DropDown::MakeRows() {
    if (!m_row) return;
    for (const Ref<Object>& row : std::exchange(m_rows, {})) {
        if (row) row->Destroy();
    }
    for (int i = 0; i < static_cast<int>(m_options.size()); ++i) {
        Object& row = m_row->Clone(m_row->Parent());
        m_rows.emplace_back(&row);
        if (Label* label = row.GetInChildren<Label>(true)) label->SetText(m_options[static_cast<std::size_t>(i)]);
        if (Object* tick = row.FindChild("Tick")) tick->SetActive(i == m_selected);
        if (Button* button = row.GetInChildren<Button>(true)) {
            button->ClickEvent().Add(this, [this, i] {
                // The list closes first, as a listener called by Select may destroy the drop-down.
                Close();
                Select(i);
            });
        }
        // Comes last, so that the row appears with text, tick and listener in place.
        row.SetActive(true);
    }
}

}  // namespace engine
