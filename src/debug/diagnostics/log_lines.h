#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

namespace Velmora {

// The entries of the log as lines that fit the screen. The first line of an entry begins with "> ", those behind it
// with two spaces; the oldest go when there are too many.
class LogLines {
public:
    static constexpr std::size_t k_maxLineLength = 78;  // in bytes
    static constexpr std::size_t k_maxStoredLines = 50000;
    static constexpr std::size_t k_discardOldestStep = 1000;

    void Add(std::string_view entry);
    void Clear();
    // Only entries with this text in one of their lines are shown; all, when it is empty.
    void SetFilter(const std::string& filter);

    std::size_t Count() const { return m_filter.empty() ? m_lines.size() : m_filteredLines.size(); }
    const std::string& Line(std::size_t index) const {
        return m_filter.empty() ? m_lines[index] : m_filteredLines[index];
    }
    // How many entries the filter has found; -1 without one.
    int Matches() const { return m_filter.empty() ? -1 : m_filteredMatches; }
    // All there are, whatever is shown.
    std::string ToText() const;

private:
    using Lines = std::deque<std::string>;

    void Filter();
    void FilterEntry(Lines::const_iterator first, Lines::const_iterator end);

    Lines m_lines;
    Lines m_filteredLines;
    int m_filteredMatches = 0;
    std::string m_filter;
};

}  // namespace Velmora
