#pragma once

#include <cstdint>
#include <stdexcept>
#include <vector>

#include "core/utils/random_number_provider.h"

namespace Velmora {

// Draws items at random, each as often as its weight says. The sum of all weights must stay below 2^31.
template <class T>
class WeightedRandomItemProvider {
public:
    // Items without a positive weight are never drawn, so they aren't kept.
    void AddItem(T key, std::int32_t probability) {
        if (probability <= 0) return;
        m_cumulativeProbabilities.push_back({std::move(key), Total() + probability});
    }

    // A default value when there is nothing to draw.
    T GetRandomItem(RandomNumberProvider& randomNumberProvider) const {
        if (m_cumulativeProbabilities.empty()) return T{};
        const std::int32_t drawn = randomNumberProvider.Next(Total());
        for (const Entry& entry : m_cumulativeProbabilities) {
            if (entry.cumulative > drawn) return entry.item;
        }
        return T{};
    }

    void RemoveItem(const T& key) {
        std::int32_t before = 0;
        for (auto entry = m_cumulativeProbabilities.begin(); entry != m_cumulativeProbabilities.end(); ++entry) {
            if (!(entry->item == key)) {
                before = entry->cumulative;
                continue;
            }
            const std::int32_t weight = entry->cumulative - before;
            for (auto later = m_cumulativeProbabilities.erase(entry); later != m_cumulativeProbabilities.end();
                 ++later) {
                later->cumulative -= weight;
            }
            return;
        }
        throw std::out_of_range("WeightedRandomItemProvider: the item to remove is not there");
    }

    // Draws an item that can't be drawn again.
    T PullRandomItem(RandomNumberProvider& randomNumberProvider) {
        T item = GetRandomItem(randomNumberProvider);
        RemoveItem(item);
        return item;
    }

    bool IsEmpty() const { return m_cumulativeProbabilities.empty(); }

private:
    struct Entry {
        T item;
        std::int32_t cumulative;  // its own weight and all before it
    };
    std::int32_t Total() const {
        return m_cumulativeProbabilities.empty() ? 0 : m_cumulativeProbabilities.back().cumulative;
    }

    std::vector<Entry> m_cumulativeProbabilities;
};

}  // namespace Velmora
