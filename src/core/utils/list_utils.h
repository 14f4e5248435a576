/*
 * Shuffles, searches, thins out and joins lists of different container types. Shuffle alone
 * changes the caller's list and draws from the generator it is handed; the two picks draw from
 * engine::Random instead and return copies.
 */
#pragma once

#include <algorithm>
#include <iterator>
#include <stdexcept>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/utils/random_number_provider.h"
#include "engine/base/random.h"

namespace Velmora {

// What lists need beyond the standard algorithms.
class ListUtils {
public:
    // The same generator state gives the same order.
    template <class List>
    static void Shuffle(List& list, RandomNumberProvider& randomNumberProvider) {
        // Each round draws one of the first `count` elements and moves it to the end of that
        // stretch, where it stays. Three elements take two draws, Next(3) and Next(2). Next must
        // give 0 to count - 1.
        for (auto count = static_cast<int>(std::size(list)); count > 1; --count) {
            const int chosen = randomNumberProvider.Next(count);
            using std::swap;
            swap(list[static_cast<std::size_t>(chosen)], list[static_cast<std::size_t>(count - 1)]);
        }
    }

    // -1 when there is none.
    template <class List, class Entry>
    static int FindFirstIndex(const List& list, const Entry& entry) {
        const auto found = std::find(std::begin(list), std::end(list), entry);
        return found == std::end(list) ? -1 : static_cast<int>(std::distance(std::begin(list), found));
    }

    // For each key the first element that has it.
    template <class List, class KeyOf>
    static auto DistinctBy(const List& list, KeyOf keyOf) {
        std::vector<std::remove_cvref_t<decltype(*std::begin(list))>> distinct;
        std::vector<std::remove_cvref_t<decltype(keyOf(*std::begin(list)))>> keys;
        for (const auto& element : list) {
            auto key = keyOf(element);
            // A linear search asks no more of keys than ==, at a cost that grows with the square
            // of the list.
            if (std::find(keys.begin(), keys.end(), key) != keys.end()) continue;
            keys.push_back(std::move(key));
            distinct.push_back(element);
        }
        return distinct;
    }

    template <class List>
    static auto PickRandom(const List& options) {
        const auto count = static_cast<int>(std::size(options));
        // Has to come before the draw, as an empty list has no element to step to.
        if (count == 0) throw std::out_of_range("PickRandom: there is nothing to pick from");
        return *std::next(std::begin(options), engine::Random::Range(0, count));
    }

    // A default value when no element fits.
    template <class List, class Predicate>
    static auto PickRandomWithPredicate(const List& options, Predicate predicate) {
        using Element = std::remove_cvref_t<decltype(*std::begin(options))>;
        std::vector<Element> fitting;
        std::copy_if(std::begin(options), std::end(options), std::back_inserter(fitting), predicate);
        // PickRandom throws on an empty list, so that case is settled first; the element type
        // needs a default constructor.
        return fitting.empty() ? Element{} : PickRandom(fitting);
    }

    template <class List, class Element>
    static Element TryGetLastElement(const List& list, Element fallback) {
        // Stepping back from the end is valid only when the list holds something.
        return std::empty(list) ? fallback : static_cast<Element>(*std::prev(std::end(list)));
    }

    // The list is taken by value, so the caller's own stays as it was unless it is moved in.
    template <class T>
    static std::vector<T> AddRange(std::vector<T> list, const std::vector<T>& addition) {
        list.insert(list.end(), addition.begin(), addition.end());
        return list;
    }
};

}  // namespace Velmora
