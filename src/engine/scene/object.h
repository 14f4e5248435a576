#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {

class Scene;

// Where an object lies in its parent. Interface parts hold on to the parent's rectangle by their anchors;
// things in the world have a point for a rectangle, so that `position` is simply their place.
struct Placement {
    Vec2 position;               // of the pivot, from the point between the anchors
    Vec2 size;                   // added to the distance between the anchors
    Vec2 anchorMin{0.5f, 0.5f};  // in the parent's rectangle: 0 left and bottom, 1 right and top
    Vec2 anchorMax{0.5f, 0.5f};
    Vec2 pivot{0.5f, 0.5f};  // the point of the own rectangle that is placed, turned and scaled around
    float depth = 0;         // smaller lies nearer
    float rotation = 0;      // degrees, counter-clockwise
    Vec2 scale{1, 1};
    DESCRIBE(Placement, (), position, size, anchorMin, anchorMax, pivot, depth, rotation, scale)
};

// A thing in a scene: a name, a place, children, and components that make it do something.
// Objects belong to their parent or scene; refer to them with Ref<Object>, never with a kept pointer.
class Object final : public Tracked {
public:
    // Makes an empty object under a parent, or at the top of the active scene.
    static Object& Create(std::string name, Object* parent = nullptr);
    // Copies an object with all below it. The copy refers to its own parts where the original refers to its own,
    // and takes neither listeners nor running routines along.
    Object& Clone(Object* parent = nullptr);

    // The object is gone at the end of the frame. Until then it can be read, but it has left its parent,
    // and searches, layout and touches pass it by.
    void Destroy();
    void DestroyAfter(float seconds);
    bool IsDestroyed() const { return m_isDestroyed; }

    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }
    // "Canvas/Panel/Title"
    std::string Path() const;
    int Id() const { return m_id; }
    Scene& GetScene() const { return *m_scene; }

    // --- the tree
    Object* Parent() const { return m_parent; }
    const std::vector<Object*>& Children() const { return m_children; }
    // Moves the object with all below it; it keeps its place on the screen or its place in the parent.
    void SetParent(Object* parent, bool keepsWorldPlace = false);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling() { SetSiblingIndex(-1); }
    bool IsBelow(const Object& ancestor) const;
    // A child, or a part further below by "Panel/Title".
    Object* FindChild(std::string_view path) const;
    // The nearest part of that name or path: own parts first, then those of the parent, and so on up to the whole
    // scene.
    Object* FindNearest(std::string_view path);
    // Survives the unloading of its scene.
    void KeepAcrossScenes();

    // --- being active
    bool IsActive() const { return m_isActive; }              // the own switch
    bool IsActiveInTree() const { return m_isActiveInTree; }  // and all above are active
    void SetActive(bool isActive);

    // --- components
    template <class T>
    T& Add();
    Component& Add(const ComponentType& type);
    template <class T>
    T* Get() const;  // also for interfaces
    template <class T>
    T* GetInParents() const;  // this object first
    template <class T>
    T* GetInChildren(bool inactiveToo = false) const;  // this object first, in tree order
    template <class T>
    std::vector<T*> GetAll(bool inactiveToo = true) const;  // on this object and below, in tree order
    std::span<Component* const> Components() const { return m_components; }
    void Remove(Component& component);
    // Calls a method by name on every component that has it, here or on all below too. Returns how many had it.
    int Call(std::string_view method, const JsonValue& argument = nullptr, bool belowToo = false);

    // --- the place in the parent
    const Placement& Place() const { return m_place; }
    void SetPlace(const Placement& place);
    Vec2 AnchoredPosition() const { return m_place.position; }
    void SetAnchoredPosition(Vec2 position);
    void SetSize(Vec2 size);  // the rectangle's size, whatever the anchors are
    void SetAnchors(Vec2 min, Vec2 max);
    void SetPivot(Vec2 pivot);
    void Stretch();  // fills the parent
    float Rotation() const { return m_place.rotation; }
    void SetRotation(float degrees);
    Vec2 Scale() const { return m_place.scale; }
    void SetScale(Vec2 scale);
    void SetScale(float scale) { SetScale(Vec2{scale, scale}); }
    // From the parent's pivot.
    Vec3 LocalPosition() const;
    void SetLocalPosition(const Vec3& position);

    // --- the place in the world
    const Affine& ToWorld() const;
    Vec3 WorldPosition() const;
    void SetWorldPosition(const Vec3& position);
    float WorldRotation() const;
    Vec2 WorldScale() const;
    void SetWorldScale(Vec2 scale);
    Vec2 WorldToLocal(Vec2 point) const { return ToWorld().Inverse().Point(point); }
    Vec2 LocalToWorld(Vec2 point) const { return ToWorld().Point(point); }
    // The own rectangle, with the pivot at 0, 0.
    Rect LocalRect() const;
    Vec2 Size() const;
    // Lower left, upper left, upper right, lower right.
    std::array<Vec2, 4> WorldCorners() const;
    Rect WorldBounds() const { return ToWorld().BoundsOf(LocalRect()); }

    // Asks the layouts above to arrange their parts again before the frame is drawn.
    void MarkLayoutDirty();

private:
    friend class Component;
    friend class Layouts;
    friend class Scene;
    friend class Scenes;
    friend class Template;
    friend class World;

    Object(std::string name, Scene& scene);
    ~Object() override;

    void Attach(Object* parent, std::size_t index);
    void Detach();
    void MoveToScene(Scene& scene);
    void MarkMoved();
    void UpdateActive();
    void UpdateWorld() const;
    Vec2 AnchorPoint() const;
    bool HasLayout() const { return m_hasLayout; }
    void TellResized();

    static inline int s_living = 0;

    std::string m_name;
    int m_id;
    Scene* m_scene;
    Object* m_parent = nullptr;
    std::vector<Object*> m_children;       // owned
    std::vector<Component*> m_components;  // owned
    Placement m_place;
    bool m_isActive = true;
    bool m_isActiveInTree = false;
    bool m_isBeingBuilt = false;
    bool m_isDestroyed = false;
    bool m_hasLayout = false;
    bool m_isLayoutDirty = false;
    Vec2 m_toldSize{-1, -1};

    mutable bool m_isWorldKnown = false;
    mutable bool m_isSizeKnown = false;
    mutable Vec2 m_size;
    mutable Affine m_world;
    mutable float m_worldDepth = 0;
};

template <class T>
T& Object::Add() {
    return static_cast<T&>(Add(ComponentTypeOf<T>()));
}

template <class T>
T* Object::Get() const {
    for (Component* component : m_components) {
        if (T* found = dynamic_cast<T*>(component)) return found;
    }
    return nullptr;
}

template <class T>
T* Object::GetInParents() const {
    for (const Object* object = this; object; object = object->m_parent) {
        if (T* found = object->Get<T>()) return found;
    }
    return nullptr;
}

template <class T>
T* Object::GetInChildren(bool inactiveToo) const {
    if (!inactiveToo && !m_isActiveInTree) return nullptr;
    if (T* found = Get<T>()) return found;
    for (const Object* child : m_children) {
        if (T* found = child->GetInChildren<T>(inactiveToo)) return found;
    }
    return nullptr;
}

template <class T>
std::vector<T*> Object::GetAll(bool inactiveToo) const {
    std::vector<T*> all;
    const auto collect = [&](const Object& object, const auto& self) -> void {
        if (!inactiveToo && !object.m_isActiveInTree) return;
        for (Component* component : object.m_components) {
            if (T* found = dynamic_cast<T*>(component)) all.push_back(found);
        }
        for (const Object* child : object.m_children) self(*child, self);
    };
    collect(*this, collect);
    return all;
}

template <class T>
T* Component::Get() const {
    return m_object->Get<T>();
}

}  // namespace engine

#include "engine/scene/references.h"
