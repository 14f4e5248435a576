#pragma once

#include <cstddef>
#include <optional>
#include <vector>

namespace Velmora {

// Keeps the last samples of something that is measured all the time.
template <class T>
class RingBuffer {
public:
    explicit RingBuffer(int size) : m_buffer(static_cast<std::size_t>(size)) {}

    void Add(T item) {
        m_currentIndex = (m_currentIndex + 1) % m_buffer.size();
        m_buffer[m_currentIndex] = std::move(item);
    }
    void Reset() {
        m_buffer.assign(m_buffer.size(), std::nullopt);
        m_currentIndex = 0;
    }
    // The samples in the order of their slots, not of their age.
    void GetDataItems(std::vector<T>& results) const {
        results.clear();
        for (const auto& entry : m_buffer) {
            if (entry) results.push_back(*entry);
        }
    }
    std::optional<T> TryGetLastValid() const { return m_buffer[m_currentIndex]; }

private:
    std::vector<std::optional<T>> m_buffer;
    std::size_t m_currentIndex = 0;
};

}  // namespace Velmora
