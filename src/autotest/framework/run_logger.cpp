/*
 * Builds a log as one string in memory, where Log puts the time and the current indentation before
 * a line. Nothing reaches the disk until Save writes the whole text.
 */
#include "autotest/framework/run_logger.h"

#include <algorithm>

#include "core/utils/date_time.h"

namespace Velmora::Rivet::Util {

void Logger::Clear() {
    m_text.clear();
    m_indentLevel = 0;
}

// Stops at zero: Unindent(3) at level 1 gives 0, not -2, which would swallow the next two Indent
// calls.
void Logger::Unindent(int levels) { m_indentLevel = std::max(0, m_indentLevel - levels); }

std::string Logger::Indentation() const {
    std::string blanks;
    for (int i = 0; i < m_indentLevel; ++i) blanks += k_tab;
    return blanks;
}

std::string Logger::Timestamp() {
    const DateTime now = DateTime::Now();
    return fmt::format("[{:02}:{:02}:{:02}] ", now.Hour(), now.Minute(), now.Second());
}

void Logger::Log(const std::string& line) { m_text += Timestamp() + Indentation() + line + "\n"; }

void Logger::Chunk(const std::string& text) {
    m_indentLevel = 0;
    m_text += "\n\n\n" + Timestamp() + "\n" + text + "\n";
}

void Logger::Empty() { m_text += Indentation() + "\n"; }

void Logger::Save(const engine::Path& path) const { engine::Files::Write(path, m_text); }

}  // namespace Velmora::Rivet::Util
