#pragma once

#include <atomic>
#include <cstdint>
#include <type_traits>
#include <utility>

namespace engine {

// Base of everything that may be destroyed while others still refer to it. Refer to it with Ref.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {}
    Tracked& operator=(const Tracked&) { return *this; }

protected:
    virtual ~Tracked() { EndLife(); }
    // Lets every Ref read as none from now on; for classes whose end comes before their memory goes.
    void EndLife() {
        if (!m_life) return;
        m_life->alive = false;
        m_life->Release();
        m_life = nullptr;
    }

private:
    template <class T>
    friend class Ref;
    friend class LifeWatch;

    struct Life {
        std::atomic<std::uint32_t> users = 1;
        std::atomic<bool> alive = true;
        void Release() {
            if (users.fetch_sub(1) == 1) delete this;
        }
    };
    Life* GetLife() const {
        if (!m_life) m_life = new Life;
        return m_life;
    }
    mutable Life* m_life = nullptr;
};

// Tells whether something still lives, without knowing its type.
class LifeWatch {
public:
    LifeWatch() = default;
    explicit LifeWatch(const Tracked* object) : m_life(object ? object->GetLife() : nullptr) { Hold(); }
    LifeWatch(const LifeWatch& other) : m_life(other.m_life) { Hold(); }
    LifeWatch(LifeWatch&& other) noexcept : m_life(std::exchange(other.m_life, nullptr)) {}
    LifeWatch& operator=(LifeWatch other) noexcept {
        std::swap(m_life, other.m_life);
        return *this;
    }
    ~LifeWatch() {
        if (m_life) m_life->Release();
    }
    // False also when there never was an object.
    bool IsAlive() const { return m_life && m_life->alive; }
    bool WasGiven() const { return m_life != nullptr; }
    friend bool operator==(const LifeWatch& a, const LifeWatch& b) { return a.m_life == b.m_life; }

private:
    void Hold() {
        if (m_life) m_life->users.fetch_add(1);
    }
    Tracked::Life* m_life = nullptr;
};

template <class From, class To>
concept PointsTo = std::is_convertible_v<From*, To*>;

// A checked handle: reads as none once its object is destroyed. The only way to keep hold of an object across frames.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : m_watch(AsTracked(object)), m_object(object) {}
    template <PointsTo<T> U>
    Ref(const Ref<U>& other) : m_watch(other.Watch()), m_object(other.Get()) {}

    T* Get() const { return m_watch.IsAlive() ? m_object : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    // Compares like a pointer, too.
    operator T*() const { return Get(); }
    const LifeWatch& Watch() const { return m_watch; }

private:
    static const Tracked* AsTracked(T* object) {
        // Interfaces need not know of tracking; their objects do.
        if constexpr (std::is_convertible_v<T*, const Tracked*>) return object;
        else return dynamic_cast<const Tracked*>(object);
    }

    LifeWatch m_watch;
    T* m_object = nullptr;
};

}  // namespace engine
