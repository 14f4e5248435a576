#pragma once

#include <algorithm>
#include <vector>

#include "world/scene/world_builder_ui.h"

namespace Velmora {

// Who has the home scene's screen now, and who gets it back. Several owners in a row may have the same mode; it goes
// with the last of them.
class UIModeStack {
public:
    using Ticket = IWorldBuilderUI::Ticket;

    WorldBuilderUIMode Current() const {
        return m_entries.empty() ? WorldBuilderUIMode::Default : m_entries.back().mode;
    }
    bool IsOnTop(WorldBuilderUIMode mode) const { return !m_entries.empty() && m_entries.back().mode == mode; }
    bool IsOnTop(Ticket ticket) const { return !m_entries.empty() && m_entries.back().ticket == ticket; }
    bool Contains(WorldBuilderUIMode mode) const {
        return std::ranges::any_of(m_entries, [mode](const Entry& entry) { return entry.mode == mode; });
    }
    // The next pop shows another mode.
    bool IsLastOfItsMode() const {
        return !m_entries.empty() && (m_entries.size() == 1 || m_entries.end()[-2].mode != m_entries.back().mode);
    }
    // What the one below the top has asked for.
    bool IsCameraLockedBelow() const { return m_entries.size() > 1 && m_entries.end()[-2].locksCamera; }

    Ticket Push(WorldBuilderUIMode mode, bool locksCamera) {
        m_entries.push_back({mode, locksCamera, ++m_lastTicket});
        return m_lastTicket;
    }
    void Pop() { m_entries.pop_back(); }
    // From anywhere; nothing happens when it has gone already.
    void Remove(Ticket ticket) {
        std::erase_if(m_entries, [ticket](const Entry& entry) { return entry.ticket == ticket; });
    }
    void Clear() { m_entries.clear(); }

private:
    struct Entry {
        WorldBuilderUIMode mode;
        bool locksCamera;
        Ticket ticket;
    };
    std::vector<Entry> m_entries;
    Ticket m_lastTicket = 0;
};

}  // namespace Velmora
