/*
 * Cuts log entries into marked lines of limited length and keeps copies of those that pass the
 * filter. An entry passes as a whole, as soon as one of its lines contains the text. Add filters
 * just the new entry; a new filter, clearing and discarding rebuild the copies from m_lines.
 */
#include "debug/diagnostics/log_lines.h"

#include <algorithm>

namespace Velmora {

namespace {

constexpr std::string_view k_logLineStart = "> ", k_logLineWrap = "  ", k_cut = "...";

// Lines further down an entry begin with spaces, so a "> " in the message itself is not taken for
// a start.
bool BeginsEntry(const std::string& line) { return line.starts_with(k_logLineStart); }

// Never within a letter.
std::size_t CutOf(std::string_view text, std::size_t length) {
    while (length > 1 && (static_cast<unsigned char>(text[length]) & 0xC0) == 0x80) --length;
    // A two-byte letter at bytes 77 and 78 moves the cut from 78 to 77 and goes to the next line
    // whole. The cut stays at 1 or more, so the loop in Add always gets on.
    return length;
}

}  // namespace

void LogLines::Add(std::string_view entry) {
    if (m_lines.size() >= k_maxStoredLines) {
        m_lines.erase(m_lines.begin(), m_lines.begin() + k_discardOldestStep);
        // The filtered lines are copies, so those of discarded entries have to go too.
        Filter();
    }
    // An index and not an iterator, because adding to a deque invalidates its iterators.
    const auto count = static_cast<std::ptrdiff_t>(m_lines.size());
    std::string_view start = k_logLineStart;
    for (bool isLast = false; !isLast;) {
        const std::size_t end = entry.find('\n');
        isLast = end == std::string_view::npos;
        std::string_view piece = entry.substr(0, end);
        if (!isLast) entry.remove_prefix(end + 1);
        // 200 bytes of plain ASCII become pieces of 78, 78 and 44. The mark in front and the dots
        // behind come on top of the limit.
        for (; piece.size() > k_maxLineLength; start = k_logLineWrap) {
            const std::size_t cut = CutOf(piece, k_maxLineLength);
            m_lines.push_back(std::string(start).append(piece.substr(0, cut)).append(k_cut));
            piece.remove_prefix(cut);
        }
        m_lines.push_back(std::string(start).append(piece));
        start = k_logLineWrap;
    }
    if (!m_filter.empty()) FilterEntry(m_lines.begin() + count, m_lines.end());
}

void LogLines::Clear() {
    m_lines.clear();
    Filter();
}

void LogLines::SetFilter(const std::string& filter) {
    m_filter = filter;
    Filter();
}

void LogLines::Filter() {
    m_filteredLines.clear();
    m_filteredMatches = 0;
    if (m_filter.empty()) return;
    for (auto first = m_lines.begin(); first != m_lines.end();) {
        // Searching from the second line on makes each round advance, also when discarding has
        // left the tail of an entry at the front.
        const auto next = std::find_if(first + 1, m_lines.end(), BeginsEntry);
        FilterEntry(first, next);
        first = next;
    }
}

void LogLines::FilterEntry(Lines::const_iterator first, Lines::const_iterator end) {
    const bool isFound =
        std::any_of(first, end, [this](const std::string& line) { return line.find(m_filter) != std::string::npos; });
    if (!isFound) return;
    ++m_filteredMatches;
    m_filteredLines.insert(m_filteredLines.end(), first, end);
}

std::string LogLines::ToText() const {
    std::string text;
    for (const std::string& line : m_lines) text += line + "\n";
    return text;
}

}  // namespace Velmora
