#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "engine/base/files.h"

namespace Velmora {

// Writes the indented lines of generated source files.
class CodeBuilder {
public:
    void Indent(int levels = 1) { m_indentationLevel += levels; }
    void Unindent(int levels = 1) { m_indentationLevel = std::max(0, m_indentationLevel - levels); }
    void Line(std::string_view text = {}) {
        constexpr int k_tab = 4;  // blanks
        m_text.append(static_cast<std::size_t>(m_indentationLevel) * k_tab, ' ').append(text).append("\n");
    }
    const std::string& Text() const { return m_text; }
    // False when the file can't be written.
    [[nodiscard]] bool Save(const engine::Path& path) const { return engine::Files::Write(path, m_text); }

private:
    int m_indentationLevel = 0;
    std::string m_text;
};

}  // namespace Velmora
