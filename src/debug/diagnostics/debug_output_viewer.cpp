/*
 * Gathers the game's log and shows it in a window of twenty lines. The listener does no more than
 * append to a list under a mutex; Update moves that list into m_lines, and Show writes the visible
 * slice and its position to the labels. The buttons and the filter do not draw: they change the
 * scroll position and mark the view as modified, and the next Update redraws it if the panel is
 * open.
 */
#include "debug/diagnostics/debug_output_viewer.h"

#include <mutex>

#include "core/utils/log_utils.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/platform/desktop.h"

namespace Velmora {

REGISTER_COMPONENT(DebugOutputViewer);

struct DebugOutputViewer::Arrived {
    std::mutex mutex;
    std::vector<std::string> entries;
};

void DebugOutputViewer::OnCreated() {
    m_arrived = std::make_shared<Arrived>();
    // The listener holds its own share of the list and not the component, so a message that comes
    // in while the component goes away still has somewhere to land.
    m_listener = engine::Log::AddListener([arrived = m_arrived](engine::LogLevel, const std::string& text) {
        const std::lock_guard guard(arrived->mutex);
        arrived->entries.push_back(text);
    });
}

void DebugOutputViewer::OnDestroyed() { engine::Log::RemoveListener(m_listener); }

void DebugOutputViewer::Update() {
    std::vector<std::string> entries;
    {
        // Swapping keeps the lock short: whoever logs does not wait while the lines are split and
        // filtered.
        const std::lock_guard guard(m_arrived->mutex);
        entries.swap(m_arrived->entries);
    }
    for (const std::string& entry : entries) m_lines.Add(entry);
    // Comes after the adding, since LastScroll counts the new lines: with 50 of them it is 30.
    if (!entries.empty() && m_autoScroll) m_scroll = LastScroll();
    m_modified = m_modified || !entries.empty();
    // While the panel is folded away the mark stays set, so it is redrawn once it is open again.
    if (m_modified && m_container->IsActive()) Show();
}

std::size_t DebugOutputViewer::LastScroll() const {
    // The count is unsigned, so a short log must not reach the subtraction.
    return m_lines.Count() > k_linesOnScreen ? m_lines.Count() - k_linesOnScreen : 0;
}

void DebugOutputViewer::Show() {
    m_modified = false;
    // The lines can have become fewer since the last drawing, when the oldest were discarded.
    m_scroll = std::min(m_scroll, LastScroll());
    const std::size_t end = std::min(m_scroll + k_linesOnScreen, m_lines.Count());
    std::string text;
    for (std::size_t i = m_scroll; i < end; ++i) text += m_lines.Line(i) + "\n";
    m_logText->SetText(text);
    std::string position = fmt::format("{} - {} of {}", m_scroll + 1, end, m_lines.Count());
    if (const int matches = m_lines.Matches(); matches >= 0)
        position += fmt::format(" ({} match{})", matches, matches == 1 ? "" : "es");
    m_scrollPositionText->SetText(position);
}

// --- its buttons

void DebugOutputViewer::ScrollTo(std::size_t line, bool followsEnd) {
    m_scroll = line;
    m_autoScroll = followsEnd;
    m_modified = true;
}

void DebugOutputViewer::OnPageUpPressed() {
    constexpr std::size_t k_page = k_linesOnScreen - 1;
    ScrollTo(m_scroll > k_page ? m_scroll - k_page : 0, false);
}

void DebugOutputViewer::OnPageDownPressed() {
    const std::size_t next = std::min(m_scroll + k_linesOnScreen - 1, LastScroll());
    // Following starts again only with a press at the very end. With 50 lines, a press at 20 leads
    // to 30, and the next one finds nothing further and follows.
    ScrollTo(next, next == m_scroll);
}

void DebugOutputViewer::OnFirstPressed() { ScrollTo(0, false); }
void DebugOutputViewer::OnLastPressed() { ScrollTo(LastScroll(), true); }

void DebugOutputViewer::OnClearPressed() {
    m_lines.Clear();
    ScrollTo(0, true);
}

void DebugOutputViewer::OnFilterValueChanged(const std::string& filter) {
    m_lines.SetFilter(filter);
    // Shows the first matches; if the end is being followed, the next entry to arrive moves the
    // view there.
    ScrollTo(0, m_autoScroll);
}

void DebugOutputViewer::CopyLogs() const { engine::Desktop::CopyText(m_lines.ToText()); }

void DebugOutputViewer::SaveLogs() const {
    const engine::Path file = engine::Folders::Persistent() / "DebugLog.txt";
    if (engine::Files::Write(file, m_lines.ToText())) LogUtils::DebugLog("The log was written to " + file.string());
}

}  // namespace Velmora
