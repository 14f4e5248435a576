#pragma once

#include <string>

#include "engine/base/files.h"

namespace Velmora::Rivet::Util {

// The log of one run, for people: which suites, tests and steps were played, each with its time.
class Logger {
public:
    void Clear();
    void Indent(int levels = 1) { m_indentLevel += levels; }
    void Unindent(int levels = 1);
    void ClearIndent() { m_indentLevel = 0; }

    void Log(const std::string& line);
    // A longer text of its own.
    void Chunk(const std::string& text);
    void Empty();

    const std::string& Text() const { return m_text; }
    void Save(const engine::Path& path) const;

private:
    static constexpr const char* k_tab = "    ";
    std::string Indentation() const;
    static std::string Timestamp();

    int m_indentLevel = 0;
    std::string m_text;
};

}  // namespace Velmora::Rivet::Util
