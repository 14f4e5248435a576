#pragma once

#include <algorithm>
#include <vector>

#include "world/scene/world_builder_ui.h"

namespace Velmora {

// Who has the home scene's screen now, and who gets it back. An owner may push its mode several times in a row, and
// keeps the screen until it has popped it as often.
class UIModeStack {
public:
    WorldBuilderUIMode Current() const {
        return m_entries.empty() ? WorldBuilderUIMode::Default : m_entries.back().mode;
    }
    bool IsOnTop(WorldBuilderUIMode mode) const { return !m_entries.empty() && m_entries.back().mode == mode; }
    bool Contains(WorldBuilderUIMode mode) const {
        return std::ranges::any_of(m_entries, [mode](const Entry& entry) { return entry.mode == mode; });
    }

    // The next pop gives the screen back.
    bool IsLastOfItsMode() const { return !m_entries.empty() && m_entries.back().count == 1; }

    // True when another mode is on top than before.
    bool Push(WorldBuilderUIMode mode) {
        if (IsOnTop(mode)) {
            ++m_entries.back().count;
            return false;
        }
        m_entries.push_back({mode});
        return true;
    }
    // The same, for the mode on top.
    bool Pop() {
        if (m_entries.empty() || --m_entries.back().count > 0) return false;
        m_entries.pop_back();
        return true;
    }
    void Clear() { m_entries.clear(); }

private:
    struct Entry {
        WorldBuilderUIMode mode;
        int count = 1;
    };
    std::vector<Entry> m_entries;
};

}  // namespace Velmora
