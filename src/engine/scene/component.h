#pragma once

#include <string>
#include <string_view>

#include "engine/base/container.h"
#include "engine/base/json_mapping.h"
#include "engine/base/ref.h"
#include "engine/base/routine.h"

namespace engine {

class Object;
class Component;

// What the engine knows of a component class: how to make one, and its description.
struct ComponentType {
    const TypeInfo& (*info)();  // null for classes without a DESCRIBE line
    Component* (*make)();
    void* (*self)(Component&);  // the object as its own class, which the description counts from
    int executionOrder;
};

template <class T>
const ComponentType& ComponentTypeOf();

// The component classes that templates can name.
class ComponentTypes {
public:
    // By short name ("Button") or full name; null when there is none.
    static const ComponentType* Find(std::string_view name);
    static bool Register(const std::string& name, const ComponentType& type);
};

// Stands in the .cpp of every component class, so that data can name it.
#define REGISTER_COMPONENT(Class)                             \
    [[maybe_unused]] static const bool k_registered_##Class = \
        ::engine::ComponentTypes::Register(::engine::TypeName<Class>(), ::engine::ComponentTypeOf<Class>())

// Base of everything that gives an object its looks or behaviour.
// In order of a life: fields are set from data, OnCreated, OnEnabled, OnStart before the first Update, Update and
// LateUpdate every frame, OnDisabled, OnDestroyed. OnCreated waits for the object's first activation, and OnStart never
// runs inside the call that makes the object, so that its maker can still set it up.
// `static constexpr int k_executionOrder` in a class moves its hooks before (negative) or behind those of others.
class Component : public Tracked {
public:
    ~Component() override;

    Object& GetObject() const { return *m_object; }
    const ComponentType& Type() const { return *m_type; }
    // The component's own switch; it works only while its object is active too.
    bool IsEnabled() const { return m_isEnabled; }
    void SetEnabled(bool isEnabled);
    bool IsWorking() const { return m_isWorking; }

    // Sets fields or calls a method by name, as data does; false when there is none of that name.
    void ReadFields(const JsonValue& fields, JsonReader& reader);
    bool Call(std::string_view method, const JsonValue& argument = nullptr);

    // Another component of the same object; interfaces can be asked for too.
    template <class T>
    T* Get() const;

    // Runs a routine that ends with this component. It also ends when the object is switched off, unless it is told to
    // go on: ceremonies hide their own object.
    RoutineHandle StartRoutine(Routine routine, bool goesOnWhileInactive = false);
    void StopRoutines() { RoutineRunner::StopAll(this); }

protected:
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnStart() {}
    // The base versions only tell that a class has none; they are called once.
    virtual void Update() { m_hasUpdate = false; }
    virtual void LateUpdate() { m_hasLateUpdate = false; }
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}
    // The object's rectangle changed its size.
    virtual void OnResized() {}

private:
    friend class DrawingOrder;
    friend class Object;
    friend class Template;
    friend class World;

    // What the component is to the painter, asked once instead of at every frame.
    enum class DrawingRole : std::uint8_t { None, Drawable, CanvasGroup, SortingGroup, Canvas, Mask };
    DrawingRole FindDrawingRole();

    Object* m_object = nullptr;
    const ComponentType* m_type = nullptr;
    DrawingRole m_drawingRole = DrawingRole::None;
    bool m_isEnabled = true;
    bool m_isWorking = false;  // enabled, and the object is active
    bool m_isCreated = false;
    bool m_isStarted = false;
    bool m_isDestroyed = false;
    bool m_hasUpdate = true;
    bool m_hasLateUpdate = true;
    bool m_isListed = false;

    DESCRIBE(Component, (), SetEnabled)
};

template <class T>
const ComponentType& ComponentTypeOf() {
    static const ComponentType type = [] {
        ComponentType made{nullptr, []() -> Component* { return new T; },
                           [](Component& component) -> void* { return static_cast<T*>(&component); }, 0};
        if constexpr (Described<T>) made.info = &TypeOf<T>;
        if constexpr (requires { T::k_executionOrder; }) made.executionOrder = T::k_executionOrder;
        return made;
    }();
    return type;
}

}  // namespace engine

// Objects and components know each other; whoever includes one gets both.
#include "engine/scene/object.h"
