/*
 * Keeps entries in one vector of slots and finds them through a table of bucket heads, whose
 * chains run through the slots by index. Walks read the slots in order, so neither hash values nor
 * the number of buckets affects them. Removal leaves a gap that joins a chain of free slots, and
 * adding draws from that chain before it lengthens the vector.
 */
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <iterator>
#include <utility>
#include <vector>

namespace Velmora::Grid {

// A map whose order decides how boards resolve: entries stand in slots and are walked slot by slot, and a new entry
// takes the slot that became free last, or else the next one at the end. Copies close the gaps.
// Adding may move the entries; removing never does.
template <class Key, class Value>
class SlotMap {
    struct Slot {
        Key key;
        Value value;
        // One field serves both chains: values from k_none up belong to a used slot, lower ones to
        // a free slot. This is how walks and Reindex tell them apart.
        std::int32_t next;  // of the same bucket, or k_none; free slots chain below k_none
    };
    static constexpr std::int32_t k_none = -1;
    // The same subtraction encodes and decodes. Free slot 4 is stored as -3 - 4 = -7, and -3 -
    // (-7) gives 4 again; k_none becomes -2, so even the last free slot stays below k_none.
    static constexpr std::int32_t k_firstFree = -3;  // "free, next free is k_none" reads k_firstFree - k_none

    template <class SlotType, class ValueType>
    class Iterator {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = std::pair<const Key&, ValueType&>;
        using difference_type = std::ptrdiff_t;
        using pointer = void;
        using reference = value_type;

        Iterator() = default;
        // Skipping at once makes begin() land on a used slot, or on the end when all slots are
        // free.
        Iterator(SlotType* slot, SlotType* end) : m_slot(slot), m_end(end) { SkipFree(); }
        reference operator*() const { return {m_slot->key, m_slot->value}; }
        Iterator& operator++() {
            ++m_slot;
            SkipFree();
            return *this;
        }
        Iterator operator++(int) {
            const Iterator before = *this;
            ++*this;
            return before;
        }
        bool operator==(const Iterator& other) const { return m_slot == other.m_slot; }

    private:
        void SkipFree() {
            while (m_slot != m_end && m_slot->next < k_none) ++m_slot;
        }
        SlotType* m_slot = nullptr;
        SlotType* m_end = nullptr;
    };

public:
    using iterator = Iterator<Slot, Value>;
    using const_iterator = Iterator<const Slot, const Value>;

    SlotMap() = default;
    SlotMap(SlotMap&&) noexcept = default;
    SlotMap& operator=(SlotMap&&) noexcept = default;
    SlotMap(const SlotMap& other) {
        // Without gaps the slot numbers stay valid in the copy, so both vectors can be taken as
        // they are. Otherwise entries are added anew in walk order, which keeps their order but
        // gives them new slot numbers.
        if (other.m_free == k_none) {
            m_slots = other.m_slots;
            m_buckets = other.m_buckets;
            m_count = other.m_count;
            return;
        }
        Reserve(other.size());
        for (const auto& [key, value] : other) Set(key, value);
    }
    SlotMap& operator=(const SlotMap& other) {
        // The copy is complete before anything here is replaced, so a copy that throws leaves this
        // map as it was.
        if (this != &other) *this = SlotMap(other);
        return *this;
    }

    iterator begin() { return {m_slots.data(), m_slots.data() + m_slots.size()}; }
    iterator end() { return {m_slots.data() + m_slots.size(), m_slots.data() + m_slots.size()}; }
    const_iterator begin() const { return {m_slots.data(), m_slots.data() + m_slots.size()}; }
    const_iterator end() const { return {m_slots.data() + m_slots.size(), m_slots.data() + m_slots.size()}; }
    std::size_t size() const { return m_count; }
    bool empty() const { return m_count == 0; }

    // The value under the key, or null.
    Value* Find(const Key& key) {
        const std::int32_t slot = Position(key);
        return slot == k_none ? nullptr : &m_slots[static_cast<std::size_t>(slot)].value;
    }
    const Value* Find(const Key& key) const { return const_cast<SlotMap*>(this)->Find(key); }
    bool Contains(const Key& key) const { return Position(key) != k_none; }

    // Replaces the value of a key that is there, in its slot.
    void Set(const Key& key, Value value) {
        if (Value* present = Find(key)) {
            *present = std::move(value);
            return;
        }
        // Free slots are reused last in, first out. With A, B, C in slots 0 to 2, removing A and
        // then C makes D take slot 2 and E slot 0, so the walk reads E, B, D.
        if (m_free != k_none) {
            const std::int32_t slot = m_free;
            // Has to be read before the slot is overwritten, because the next free position is
            // stored in it.
            m_free = k_firstFree - m_slots[static_cast<std::size_t>(slot)].next;
            m_slots[static_cast<std::size_t>(slot)] = {key, std::move(value), k_none};
            Link(slot);
        } else {
            m_slots.push_back({key, std::move(value), k_none});
            // Reindex links every used slot, the new one included, so linking it here as well
            // would make its chain point to itself. The ninth slot, for example, takes the table
            // from 8 to 16 buckets.
            if (m_slots.size() > m_buckets.size()) Reindex(m_slots.size());
            else Link(static_cast<std::int32_t>(m_slots.size()) - 1);
        }
        ++m_count;
    }

    bool Remove(const Key& key) {
        // An empty map may have no buckets yet, and Bucket would then index outside the table.
        if (m_count == 0) return false;
        // Walks the links rather than the slots, so that unhooking is the same write whether the
        // entry is at the bucket's head or further down its chain.
        for (std::int32_t* link = &Bucket(key); *link != k_none;
             link = &m_slots[static_cast<std::size_t>(*link)].next) {
            const std::int32_t position = *link;
            Slot& slot = m_slots[static_cast<std::size_t>(position)];
            if (!(slot.key == key)) continue;
            *link = slot.next;
            slot.next = k_firstFree - m_free;
            // Lets go of what the value holds now rather than when the slot is reused; the old key
            // stays until then.
            slot.value = Value{};
            m_free = position;
            --m_count;
            return true;
        }
        return false;
    }

    // Forgets the free slots too, so the next entry starts at slot 0.
    void Clear() { *this = SlotMap(); }
    void Reserve(std::size_t count) {
        m_slots.reserve(count);
        if (count > m_buckets.size()) Reindex(count);
    }

private:
    // The mask works as a modulo only because Reindex keeps the number of buckets a power of two.
    std::int32_t& Bucket(const Key& key) { return m_buckets[std::hash<Key>{}(key) & (m_buckets.size() - 1)]; }

    std::int32_t Position(const Key& key) const {
        if (m_count == 0) return k_none;
        std::int32_t slot = const_cast<SlotMap*>(this)->Bucket(key);
        while (slot != k_none && !(m_slots[static_cast<std::size_t>(slot)].key == key)) {
            slot = m_slots[static_cast<std::size_t>(slot)].next;
        }
        return slot;
    }

    // Puts the slot at the head of its bucket's chain. Its key must already be in place, since it
    // picks the bucket.
    void Link(std::int32_t position) {
        Slot& slot = m_slots[static_cast<std::size_t>(position)];
        slot.next = std::exchange(Bucket(slot.key), position);
    }

    void Reindex(std::size_t count) {
        std::size_t buckets = 8;
        while (buckets < count) buckets *= 2;
        m_buckets.assign(buckets, k_none);
        for (std::size_t i = 0; i < m_slots.size(); ++i) {
            // Free slots are passed over, because linking them would destroy the free chain and
            // bring removed keys back.
            if (m_slots[i].next >= k_none) Link(static_cast<std::int32_t>(i));
        }
    }

    std::vector<Slot> m_slots;
    std::vector<std::int32_t> m_buckets;
    std::int32_t m_free = k_none;
    std::size_t m_count = 0;
};

}  // namespace Velmora::Grid
