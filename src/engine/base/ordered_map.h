/*
 * Keeps the entries in a vector in the order of adding and, once there are more than twelve, a
 * hash table of their positions beside it. Lookups go through Position, which answers with the
 * number of entries when the key is missing, so that find then gives end(). Adding appends an
 * entry and indexes it; erasing closes the gap and builds the table anew, because positions have
 * shifted. Adding may move all entries and erasing moves those behind the gap, so iterators and
 * references don't outlast such changes.
 */
#pragma once

#include <algorithm>
#include <compare>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <stdexcept>
#include <utility>
#include <vector>

namespace engine {

// A map that is walked in the order in which its keys were added.
// The game relies on that order in saves, in data files and wherever a seeded run must repeat itself.
// Small maps are searched directly; larger ones keep a hash index beside the entries.
template <class Key, class Value, class = void, class = void>
class OrderedMap {
public:
    using key_type = Key;
    using mapped_type = Value;
    using value_type = std::pair<const Key, Value>;
    using key_compare = std::equal_to<>;
    using Storage = std::vector<value_type>;
    using iterator = typename Storage::iterator;
    using const_iterator = typename Storage::const_iterator;
    using size_type = std::size_t;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> entries) : OrderedMap(entries.begin(), entries.end()) {}
    // Of entries with the same key the first one stays, as insert doesn't overwrite.
    template <class It>
    OrderedMap(It first, It last) {
        insert(first, last);
    }
    // The table holds positions, not pointers, so a plain copy of it fits the copied entries.
    OrderedMap(const OrderedMap&) = default;
    OrderedMap(OrderedMap&&) noexcept = default;
    OrderedMap& operator=(const OrderedMap& other) {
        // Copies first and then moves the copy in, because a vector's own copy assignment would
        // have to assign constant keys.
        if (this != &other) *this = OrderedMap(other);
        return *this;
    }
    OrderedMap& operator=(OrderedMap&&) noexcept = default;

    iterator begin() { return m_entries.begin(); }
    iterator end() { return m_entries.end(); }
    const_iterator begin() const { return m_entries.begin(); }
    const_iterator end() const { return m_entries.end(); }
    const_iterator cbegin() const { return m_entries.begin(); }
    const_iterator cend() const { return m_entries.end(); }
    size_type size() const { return m_entries.size(); }
    size_type max_size() const { return m_entries.max_size(); }
    bool empty() const { return m_entries.empty(); }
    void reserve(size_type count) {
        if (count <= m_entries.capacity()) return;
        // A vector would copy the entries, since their constant keys can't be moved.
        Storage larger;
        larger.reserve(count);
        // Copies the key and moves the value. Positions stay the same, so the table needs no
        // change.
        for (value_type& entry : m_entries) larger.emplace_back(entry.first, std::move(entry.second));
        m_entries = std::move(larger);
    }
    void clear() {
        m_entries.clear();
        // An empty table sends Position back to the direct search; old slots would point at
        // entries that are gone.
        m_slots.clear();
    }

    template <class K>
    iterator find(const K& key) {
        return m_entries.begin() + static_cast<std::ptrdiff_t>(Position(key));
    }
    template <class K>
    const_iterator find(const K& key) const {
        return m_entries.begin() + static_cast<std::ptrdiff_t>(Position(key));
    }
    template <class K>
    bool contains(const K& key) const {
        return Position(key) != m_entries.size();
    }
    template <class K>
    size_type count(const K& key) const {
        return contains(key) ? 1 : 0;
    }

    template <class K>
    Value& at(const K& key) {
        return const_cast<Value&>(std::as_const(*this).at(key));
    }
    template <class K>
    const Value& at(const K& key) const {
        const size_type position = Position(key);
        if (position == m_entries.size()) throw std::out_of_range("OrderedMap: no such key");
        return m_entries[position].second;
    }
    // The value under the key, or null; saves a second search.
    template <class K>
    Value* Find(const K& key) {
        const size_type position = Position(key);
        return position == m_entries.size() ? nullptr : &m_entries[position].second;
    }
    template <class K>
    const Value* Find(const K& key) const {
        return const_cast<OrderedMap*>(this)->Find(key);
    }

    // Adds a default value when the key is missing. That value is built in either case and
    // discarded if the key is there.
    template <class K>
    Value& operator[](K&& key) {
        return emplace(std::forward<K>(key), Value()).first->second;
    }

    // A key that is already there keeps its value, the result is false, and the arguments are left
    // untouched.
    template <class K, class... Args>
    std::pair<iterator, bool> emplace(K&& key, Args&&... args) {
        const size_type position = Position(key);
        if (position != m_entries.size()) return {m_entries.begin() + static_cast<std::ptrdiff_t>(position), false};
        // Taken before the entries move, since the arguments may be parts of this map.
        Key added(std::forward<K>(key));
        Value value(std::forward<Args>(args)...);
        // The position equals the number of entries here, so this means the vector is full.
        // Capacity grows 4, 8, 16 through reserve, and the append below then never has to
        // reallocate.
        if (position == m_entries.capacity()) reserve(std::max<size_type>(4, position * 2));
        m_entries.emplace_back(std::move(added), std::move(value));
        IndexLast();
        return {std::prev(m_entries.end()), true};
    }
    std::pair<iterator, bool> insert(const value_type& entry) { return emplace(entry.first, entry.second); }
    std::pair<iterator, bool> insert(value_type&& entry) { return emplace(entry.first, std::move(entry.second)); }
    template <class It>
    void insert(It first, It last) {
        for (; first != last; ++first) insert(*first);
    }

    iterator erase(const_iterator where) { return erase(where, std::next(where)); }
    iterator erase(const_iterator first, const_iterator last) {
        // Keys are constant, so the entries behind the gap are rebuilt in place instead of assigned.
        const auto from = static_cast<size_type>(first - m_entries.cbegin());
        const auto count = static_cast<size_type>(last - first);
        if (count == 0) return m_entries.begin() + static_cast<std::ptrdiff_t>(from);
        // Erasing B and C from A B C D E rebuilds D in place 1 and E in place 2; the two emptied
        // entries at the end are then popped, and the result points at D.
        for (size_type i = from; i + count < m_entries.size(); ++i) {
            std::destroy_at(&m_entries[i]);
            std::construct_at(&m_entries[i], std::move(m_entries[i + count]));
        }
        for (size_type i = 0; i < count; ++i) m_entries.pop_back();
        Reindex();
        return m_entries.begin() + static_cast<std::ptrdiff_t>(from);
    }
    // The constraint sends iterators to the overloads above; a mutable iterator would otherwise
    // match this template better and be taken for a key.
    template <class K>
        requires(!std::is_convertible_v<K, const_iterator>)
    size_type erase(const K& key) {
        const size_type position = Position(key);
        if (position == m_entries.size()) return 0;
        erase(m_entries.cbegin() + static_cast<std::ptrdiff_t>(position));
        return 1;
    }

    // Order counts: the same entries added in another order make a different map.
    friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.m_entries == b.m_entries; }
    friend std::partial_ordering operator<=>(const OrderedMap& a, const OrderedMap& b) {
        return a.m_entries <=> b.m_entries;
    }

private:
    static constexpr size_type k_searchedDirectly = 12;
    static constexpr std::uint32_t k_free = ~0u;

    // Text is hashed as a string_view, so a std::string, a view and a literal with the same
    // characters find the same slot.
    template <class K>
    static size_type Hash(const K& key) {
        if constexpr (std::is_convertible_v<const K&, std::string_view>) {
            return std::hash<std::string_view>{}(std::string_view(key));
        } else {
            return std::hash<Key>{}(key)*0x9E3779B97F4A7C15ull;
        }
    }

    template <class K>
    size_type Position(const K& key) const {
        if (m_slots.empty()) {
            for (size_type i = 0; i < m_entries.size(); ++i) {
                if (m_entries[i].first == key) return i;
            }
            return m_entries.size();
        }
        // The number of slots is a power of two, so the mask replaces a division and wraps the
        // walk from the last slot to the first. The walk ends at the first free slot, and there
        // always is one, because the table is kept at most half full.
        const size_type mask = m_slots.size() - 1;
        for (size_type slot = Hash(key) & mask; m_slots[slot] != k_free; slot = (slot + 1) & mask) {
            if (m_entries[m_slots[slot]].first == key) return m_slots[slot];
        }
        return m_entries.size();
    }

    void IndexLast() {
        if (m_entries.size() <= k_searchedDirectly) return;
        // The 13th entry finds no table and builds one of 64 slots. That lasts up to 32 entries;
        // the 33rd needs 66, so the table is rebuilt with 256.
        if (m_slots.size() < m_entries.size() * 2) return Reindex();
        Occupy(m_entries.size() - 1);
    }

    void Reindex() {
        m_slots.clear();
        // After erasing down to twelve entries the table stays empty and searches are direct
        // again.
        if (m_entries.size() <= k_searchedDirectly) return;
        size_type slots = 64;
        while (slots < m_entries.size() * 4) slots *= 2;
        m_slots.assign(slots, k_free);
        for (size_type i = 0; i < m_entries.size(); ++i) Occupy(i);
    }

    // Takes the first free slot from the key's hash onward without comparing keys, so the key must
    // not be in the table yet.
    void Occupy(size_type position) {
        const size_type mask = m_slots.size() - 1;
        size_type slot = Hash(m_entries[position].first) & mask;
        while (m_slots[slot] != k_free) slot = (slot + 1) & mask;
        m_slots[slot] = static_cast<std::uint32_t>(position);
    }

    Storage m_entries;
    // Either empty or a power of two in size; each slot holds a position in m_entries or k_free.
    std::vector<std::uint32_t> m_slots;
};

}  // namespace engine
