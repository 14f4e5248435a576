/*
 * Interns texts in one table for the process, with a shared lock for lookups and an exclusive one
 * only to add.
 */
#include "board/model/shared_text.h"

#include <deque>
#include <mutex>
#include <shared_mutex>
#include <unordered_map>

namespace Velmora::Grid {

const SharedText::Entry* SharedText::Find(std::string_view text) {
    struct Table {
        std::shared_mutex lock;
        std::deque<Entry> entries;  // stay where they are
        std::unordered_map<std::string_view, const Entry*> byText;
    };
    static Table& table = *new Table;  // outlives whoever still holds texts at the program's end
    {
        const std::shared_lock reading(table.lock);
        if (const auto found = table.byText.find(text); found != table.byText.end()) return found->second;
    }
    const std::unique_lock writing(table.lock);
    // Another thread may have added the text between the two locks, and a second entry would break
    // comparison by pointer.
    if (const auto found = table.byText.find(text); found != table.byText.end()) return found->second;
    const Entry& added =
        table.entries.emplace_back(Entry{std::string(text), static_cast<std::uint32_t>(table.entries.size())});
    // The key views the entry's own string, since the caller's text may not last.
    table.byText.emplace(added.text, &added);
    return &added;
}

SharedText::SharedText() {
    static const Entry* const empty = Find({});
    m_entry = empty;
}

}  // namespace Velmora::Grid
