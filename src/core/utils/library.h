#pragma once

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

namespace Velmora {

// A set of shared records, each found by its key and walked in the order of adding. An entry tells with
// `int CompareTo(const Key&) const` whether it has a key: 0 when it has. Copies of a library share their entries.
// Stands in data as a list of the entries. `Library<Chapter>` is short for `Library<std::string, Chapter>`.
template <class Key, class Value = void>
class Library {
    using Entries = std::vector<std::shared_ptr<Value>>;

    template <class Base, class Entry>
    class Iterator {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = Value;
        using difference_type = std::ptrdiff_t;
        using pointer = Entry*;
        using reference = Entry&;

        Iterator() = default;
        explicit Iterator(Base base) : m_base(base) {}
        Entry& operator*() const { return **m_base; }
        Entry* operator->() const { return m_base->get(); }
        Iterator& operator++() {
            ++m_base;
            return *this;
        }
        Iterator operator++(int) { return Iterator(m_base++); }
        bool operator==(const Iterator&) const = default;

    private:
        Base m_base{};
    };

public:
    using value_type = Value;
    using iterator = Iterator<typename Entries::const_iterator, Value>;
    using const_iterator = Iterator<typename Entries::const_iterator, const Value>;

    iterator begin() { return iterator(m_entries.cbegin()); }
    iterator end() { return iterator(m_entries.cend()); }
    const_iterator begin() const { return const_iterator(m_entries.cbegin()); }
    const_iterator end() const { return const_iterator(m_entries.cend()); }

    static bool MatchesKey(const Value& entry, const Key& key) { return entry.CompareTo(key) == 0; }

    // An entry that is there already is not added again; others may have the same key.
    void Add(std::shared_ptr<Value> entry) {
        if (!ContainsValue(entry.get())) m_entries.push_back(std::move(entry));
    }
    Value& Add(Value entry) { return *m_entries.emplace_back(std::make_shared<Value>(std::move(entry))); }
    // Another library's entries are shared, those of other ranges copied.
    template <class Range>
    void AddRange(const Range& entries) {
        if constexpr (std::is_base_of_v<Library, Range>) {
            for (const auto& entry : entries.m_entries) Add(entry);
        } else {
            for (const auto& entry : entries) Add(entry);
        }
    }

    // The first entry with this key, or none.
    Value* TryGet(const Key& key) {
        const auto found = Find(key);
        return found == m_entries.end() ? nullptr : found->get();
    }
    const Value* TryGet(const Key& key) const { return const_cast<Library*>(this)->TryGet(key); }
    // The same to keep beyond the library's life.
    std::shared_ptr<Value> Share(const Key& key) const {
        const auto found = Find(key);
        return found == m_entries.end() ? nullptr : *found;
    }
    bool ContainsKey(const Key& key) const { return Find(key) != m_entries.end(); }
    bool ContainsValue(const Value* entry) const {
        return std::any_of(m_entries.begin(), m_entries.end(),
                           [entry](const auto& kept) { return kept.get() == entry; });
    }

    // Removes every entry with this key; false when there was none.
    bool RemoveKey(const Key& key) {
        return std::erase_if(m_entries, [&key](const auto& entry) { return MatchesKey(*entry, key); }) > 0;
    }
    bool RemoveValue(const Value* entry) {
        return std::erase_if(m_entries, [entry](const auto& kept) { return kept.get() == entry; }) > 0;
    }
    void Clear() { m_entries.clear(); }

    int Count() const { return static_cast<int>(m_entries.size()); }
    template <class Predicate>
    int Count(Predicate predicate) const {
        return static_cast<int>(std::count_if(begin(), end(), predicate));
    }

    // What the JSON reader and the standard algorithms ask for.
    void push_back(Value entry) { Add(std::move(entry)); }
    void clear() { Clear(); }
    bool empty() const { return m_entries.empty(); }
    std::size_t size() const { return m_entries.size(); }

protected:
    Entries m_entries;

private:
    auto Find(const Key& key) const {
        return std::find_if(m_entries.begin(), m_entries.end(),
                            [&key](const auto& entry) { return MatchesKey(*entry, key); });
    }
};

template <class Value>
class Library<Value, void> : public Library<std::string, Value> {};

}  // namespace Velmora
