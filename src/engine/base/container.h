#pragma once

#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/base/type_info.h"

namespace engine {

// Services with one of these interfaces take part in the life of their container.
class IStartable {
public:
    virtual ~IStartable() = default;
    virtual void Start() = 0;  // once, after everything that is made at the start stands
};
class IUpdatable {
public:
    virtual ~IUpdatable() = default;
    virtual void Update() = 0;  // every frame
};
class ILateUpdatable {
public:
    virtual ~ILateUpdatable() = default;
    virtual void LateUpdate() = 0;  // every frame, after animations
};
class IDisposable {
public:
    virtual ~IDisposable() = default;
    virtual void Dispose() = 0;  // when the container ends, while all services still stand
};

// A service could not be supplied; the text tells who asked for what.
class BindingError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class Container;

namespace detail {

// Stands for a constructor argument of any type and supplies it from the container: `Service&` is required,
// `Service*` may be none.
template <class Made>
struct Argument {
    Container& container;
    template <class T>
        requires(!std::is_same_v<std::remove_const_t<T>, Made> && !std::is_base_of_v<std::remove_const_t<T>, Made>)
    operator T&() const;
    template <class T>
    operator T*() const;
};
template <class Made, std::size_t>
using ArgumentAt = Argument<Made>;

template <class T, class... Extra, std::size_t... I>
constexpr bool TakesSupplied(std::index_sequence<I...>) {
    return std::is_constructible_v<T, ArgumentAt<T, I>..., Extra...>;
}

template <class T, std::size_t Count, class... Extra>
constexpr std::size_t SuppliedArguments() {
    if constexpr (std::is_aggregate_v<T>) return 0;  // its members are no constructor arguments
    else if constexpr (TakesSupplied<T, Extra...>(std::make_index_sequence<Count>{})) return Count;
    else if constexpr (Count == 0) return ~std::size_t{0};
    else return SuppliedArguments<T, Count - 1, Extra...>();
}

}  // namespace detail

// Makes the game's services and hands them to each other, so that no class needs to know how another comes about.
//
//     container.Single<Inventory>().As<IInventory>();      // one, made when first asked for
//     container.Single<SessionTracker>().AtStart();        // made when the container starts
//     container.Instance(preferences);                     // made elsewhere, not owned
//     Inventory& inventory = container.Get<Inventory>();
//
// A service names what it needs in its constructor: `Inventory(Preferences& preferences, ServerClock* clock)`.
// Each scene has a child container, which also finds everything of the project's.
class Container {
public:
    explicit Container(std::string name, Container* parent = nullptr);
    ~Container();
    Container(const Container&) = delete;
    Container& operator=(const Container&) = delete;

    struct Binding {
        std::string name;  // the class, for messages
        std::function<std::shared_ptr<void>(Container&)> make;
        std::shared_ptr<void> object;
        bool isTransient = false, isMadeAtStart = false, isBeingMade = false;
        int order = 0;
        IStartable* (*asStartable)(void*) = nullptr;
        IUpdatable* (*asUpdatable)(void*) = nullptr;
        ILateUpdatable* (*asLateUpdatable)(void*) = nullptr;
        IDisposable* (*asDisposable)(void*) = nullptr;
    };

    // Refines a binding that was just made.
    template <class T>
    class Refine {
    public:
        Refine(Container& container, std::shared_ptr<Binding> binding) : m_container(container), m_binding(binding) {}
        // Also found under these interfaces.
        template <class... Interfaces>
        Refine& As() {
            (m_container.Register(
                 typeid(Interfaces), m_id, m_binding,
                 [](void* object) -> void* { return static_cast<Interfaces*>(static_cast<T*>(object)); }),
             ...);
            return *this;
        }
        // Found only together with this identifier.
        Refine& Named(const std::string& id) {
            m_container.Unregister(typeid(T), m_id);
            m_id = id;
            m_container.Register(typeid(T), m_id, m_binding, [](void* object) { return object; });
            return *this;
        }
        Refine& AtStart() {
            m_binding->isMadeAtStart = true;
            return *this;
        }
        // Lower numbers are made, started and updated earlier; 0 is usual.
        Refine& Order(int order) {
            m_binding->order = order;
            return *this;
        }

    private:
        Container& m_container;
        std::shared_ptr<Binding> m_binding;
        std::string m_id;
    };

    template <class T>
    Refine<T> Single() {
        return Bind<T>([](Container& container) -> std::shared_ptr<void> { return container.template Make<T>(); });
    }
    // A single made by a function of its own.
    template <class T>
    Refine<T> Single(std::function<std::unique_ptr<T>(Container&)> make) {
        return Bind<T>(
            [make = std::move(make)](Container& container) -> std::shared_ptr<void> { return make(container); });
    }
    // A new one for everybody who asks; each lives as long as the container.
    template <class T>
    Refine<T> Transient() {
        auto refine = Single<T>();
        Last().isTransient = true;
        return refine;
    }
    template <class T>
    Refine<T> Instance(T& object) {
        auto refine = Bind<T>(nullptr);
        Last().object = std::shared_ptr<void>(std::shared_ptr<void>(), &object);
        return refine;
    }
    template <class T>
    void Unbind(const std::string& id = {}) {
        Unregister(typeid(T), id);
    }

    template <class T>
    T& Get(const std::string& id = {}) {
        if constexpr (requires { typename T::BindsItself; }) {
            if (!Has<T>()) Single<T>();
        }
        return *static_cast<T*>(Supply(typeid(T), id, true));
    }
    // None when nothing of this type is bound.
    template <class T>
    T* Find(const std::string& id = {}) {
        return static_cast<T*>(Supply(typeid(T), id, false));
    }
    template <class T>
    bool Has(const std::string& id = {}) const {
        return IsBound(typeid(T), id);
    }

    // Makes an object that the caller owns: services are supplied first, the given arguments come last.
    template <class T, class... Extra>
    std::unique_ptr<T> Make(Extra&&... extra) {
        constexpr std::size_t supplied = detail::SuppliedArguments<T, 14, Extra...>();
        static_assert(supplied != ~std::size_t{0},
                      "a constructor takes services by reference or pointer, then its own arguments");
        const Scope scope(*this);
        return [&]<std::size_t... I>(std::index_sequence<I...>) {
            return std::unique_ptr<T>(new T(detail::ArgumentAt<T, I>{*this}..., std::forward<Extra>(extra)...));
        }
        (std::make_index_sequence<supplied>{});
    }

    // Makes what is bound AtStart, then starts all services that want it.
    void Start();
    void Update();
    void LateUpdate();
    // Disposes the services in the reverse order of their making; the destructor does it otherwise.
    void Dispose();

    const std::string& Name() const { return m_name; }
    Container* Parent() const { return m_parent; }

    // The container on whose behalf objects are made at the moment; what Inject reads.
    static Container* Current();
    class Scope {
    public:
        explicit Scope(Container& container);
        ~Scope();

    private:
        Container* m_previous;
    };

private:
    using Cast = void* (*)(void*);
    struct Entry {
        std::type_index type;
        std::string id;
        std::shared_ptr<Binding> binding;
        Cast cast;
    };

    template <class T>
    Refine<T> Bind(std::function<std::shared_ptr<void>(Container&)> make) {
        auto binding = std::make_shared<Binding>();
        binding->name = TypeNameOf(typeid(T));
        binding->make = std::move(make);
        // Asked of the made object, whose class may have more interfaces than the one it is bound under.
        if constexpr (std::is_polymorphic_v<T>) {
            binding->asStartable = [](void* object) { return dynamic_cast<IStartable*>(static_cast<T*>(object)); };
            binding->asUpdatable = [](void* object) { return dynamic_cast<IUpdatable*>(static_cast<T*>(object)); };
            binding->asLateUpdatable = [](void* object) {
                return dynamic_cast<ILateUpdatable*>(static_cast<T*>(object));
            };
            binding->asDisposable = [](void* object) { return dynamic_cast<IDisposable*>(static_cast<T*>(object)); };
        }
        m_bindings.push_back(binding);
        Register(typeid(T), {}, binding, [](void* object) { return object; });
        return Refine<T>(*this, binding);
    }
    Binding& Last() { return *m_bindings.back(); }
    void Register(std::type_index type, const std::string& id, std::shared_ptr<Binding> binding, Cast cast);
    void Unregister(std::type_index type, const std::string& id);
    const Entry* FindEntry(std::type_index type, const std::string& id) const;
    bool IsBound(std::type_index type, const std::string& id) const;
    void* Supply(std::type_index type, const std::string& id, bool isRequired);
    void* MakeBound(Binding& binding);
    void Enlist(Binding& binding, void* object);

    std::string m_name;
    Container* m_parent;
    std::vector<std::shared_ptr<Binding>> m_bindings;
    std::unordered_multimap<std::type_index, Entry> m_entries;
    std::vector<std::shared_ptr<void>> m_made;  // in order of making
    template <class Interface>
    struct Enlisted {
        int order;
        Interface* service;
    };
    template <class Interface>
    static void Put(std::vector<Enlisted<Interface>>& list, int order, Interface* service);
    template <class Interface, class Call>
    static void CallEach(std::vector<Enlisted<Interface>>& list, Call call);

    std::vector<Enlisted<IStartable>> m_startables;
    std::vector<Enlisted<IUpdatable>> m_updatables;
    std::vector<Enlisted<ILateUpdatable>> m_lateUpdatables;
    std::vector<IDisposable*> m_disposables;
    bool m_isStarted = false;
    bool m_isDisposed = false;
};

template <class Made>
template <class T>
    requires(!std::is_same_v<std::remove_const_t<T>, Made> && !std::is_base_of_v<std::remove_const_t<T>, Made>)
detail::Argument<Made>::operator T&() const { return container.Get<std::remove_const_t<T>>(); }

template <class Made>
template <class T>
detail::Argument<Made>::operator T*() const {
    return container.Find<std::remove_const_t<T>>();
}

// A service as a member: for components, which have no constructor arguments, and for services that need each other.
// Looked up at its first use, in the container on whose behalf the owner was made.
//
//     Inject<PopupManager> m_popups;   ...   m_popups->Show(...)
template <class T>
class Inject {
public:
    T* operator->() const { return &Get(); }
    T& operator*() const { return Get(); }
    T& Get() const {
        if (!m_service) {
            if (!m_container)
                throw BindingError(TypeNameOf(typeid(T)) + " is wanted by an object made outside any container");
            m_service = &m_container->Get<T>();
        }
        return *m_service;
    }
    // For services that may be absent.
    explicit operator bool() const { return Find() != nullptr; }
    T* Find() const {
        if (!m_service && m_container) m_service = m_container->Find<T>();
        return m_service;
    }

private:
    Container* m_container = Container::Current();
    mutable T* m_service = nullptr;
};

// Makes objects of one class on demand; bound by itself for everybody who names `Factory<T>&` in the constructor.
template <class T>
class Factory {
public:
    using BindsItself = void;
    explicit Factory(Container& container) : m_container(container) {}
    template <class... Extra>
    std::unique_ptr<T> Create(Extra&&... extra) const {
        return m_container.Make<T>(std::forward<Extra>(extra)...);
    }

private:
    Container& m_container;
};

}  // namespace engine
