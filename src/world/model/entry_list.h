#pragma once

#include <string>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Velmora {

// A list of data whose entries are found by their ids, however long it is. Where an id stands twice, the first entry
// counts.
//
//     EntryList<&ChoiceCollection::ID> collections;
//     const ChoiceCollection* fair = collections.TryGet("Collection_Fair");
template <auto Id>
class EntryList {
    template <class Entry, class Member>
    static Entry EntryOf(Member Entry::*);

public:
    using value_type = decltype(EntryOf(Id));

    // None when there is no such entry.
    const value_type* TryGet(const std::string& id) const {
        const auto found = m_index.find(id);
        return found == m_index.end() ? nullptr : &m_entries[found->second];
    }

    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }
    std::size_t size() const { return m_entries.size(); }
    bool empty() const { return m_entries.empty(); }
    void push_back(value_type entry) {
        m_index.try_emplace(entry.*Id, m_entries.size());
        m_entries.push_back(std::move(entry));
    }
    void clear() {
        m_entries.clear();
        m_index.clear();
    }

private:
    std::vector<value_type> m_entries;
    std::unordered_map<std::string, std::size_t> m_index;
};

}  // namespace Velmora
