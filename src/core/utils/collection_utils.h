#pragma once

#include <cstddef>
#include <deque>
#include <iterator>
#include <optional>
#include <utility>
#include <vector>

namespace Velmora {

// What maps, sets and histories need beyond the standard containers.
class CollectionUtils {
public:
    // Appends, and forgets the oldest value when there are more than maxHistory.
    template <class T>
    static std::vector<T>& TryAddHistory(std::vector<T>& items, T value, int maxHistory) {
        items.push_back(std::move(value));
        if (static_cast<int>(items.size()) > maxHistory) items.erase(items.begin());
        return items;
    }

    template <class Map>
    static void AddOrUpdate(Map& items, const typename Map::key_type& key, typename Map::mapped_type value) {
        items[key] = std::move(value);
    }

    // The value at this place of the map's order; a default value when the map is shorter.
    template <class Map>
    static typename Map::mapped_type GetNthElement(const Map& map, int index) {
        if (index < 0 || static_cast<std::size_t>(index) >= map.size()) return {};
        return std::next(map.begin(), index)->second;
    }

    template <class Set>
    static void SetCapacity(Set& set, int capacity) {
        set.reserve(static_cast<std::size_t>(capacity));
    }

    template <class Set>
    static void TryAdd(Set& set, typename Set::value_type value) {
        set.insert(std::move(value));
    }
};

// Queues whose front can be jumped to.
class QueueExtensions {
public:
    template <class T>
    static std::optional<T> TryDequeue(std::deque<T>& queue) {
        if (queue.empty()) return std::nullopt;
        std::optional<T> front = std::move(queue.front());
        queue.pop_front();
        return front;
    }
    // Puts the value ahead of all that wait.
    template <class T>
    static void SkipQueue(std::deque<T>& queue, T value) {
        queue.push_front(std::move(value));
    }
};

// Stacks kept as lists, the top last.
class StackExtensions {
public:
    template <class T>
    static std::optional<T> TryPeek(const std::vector<T>& stack) {
        return stack.empty() ? std::nullopt : std::optional<T>(stack.back());
    }
};

}  // namespace Velmora
