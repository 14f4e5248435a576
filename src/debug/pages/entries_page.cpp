/*
 * Builds a button for each name that Read() delivers and, once one is pressed, keeps its text in
 * m_text for the long text and the copy button.
 */
#include "debug/pages/entries_page.h"

#include "engine/platform/desktop.h"

namespace Velmora {

void EntriesPage::Populate(DebugMenuItems& items) {
    items.BeginRow();
    items.AddButton("Copy what is shown", [this] { engine::Desktop::CopyText(m_text); });
    items.AddLongText([this] { return m_text; });
    items.AddFilter("Name");
    for (const auto& [heading, entries] : Read()) {
        items.BeginRow();
        items.AddText(fmt::format("{}: {}", heading, entries.size()));
        if (entries.empty()) continue;
        items.BeginGrid();
        for (const auto& [name, text] : entries) items.AddButton(name, [this, name = name] { m_text = TextOf(name); });
    }
}

// Reads the groups anew at each press. The first match wins, so a name in two groups shows the
// text from the earlier one.
std::string EntriesPage::TextOf(const std::string& chosen) const {
    for (const auto& [heading, entries] : Read()) {
        for (const auto& [name, text] : entries) {
            if (name == chosen) return name + " " + text;
        }
    }
    return chosen + " is gone";
}

}  // namespace Velmora
