/*
 * Builds, moves, copies and destroys the tree of objects, and works out where each one lies.
 * Changes of parent go through Detach and Attach, which keep the sibling lists, the layout marks
 * and the cached places in step; UpdateActive then spreads the active state downwards and wakes or
 * rests components. World place and size are computed only when read and kept until MarkMoved
 * drops them for the object and what lies below. World takes over whatever is destroyed or
 * removed, so callers don't delete objects themselves.
 */
#include "engine/scene/object.h"

#include <algorithm>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/scene/layout.h"
#include "engine/scene/scene.h"
#include "engine/scene/world.h"

namespace engine {

namespace {

int s_lastId = 0;

// The first name of a path and what follows it.
std::pair<std::string_view, std::string_view> SplitPath(std::string_view path) {
    // "Panel/Title/Icon" gives "Panel" and "Title/Icon"; a path without a slash leaves the second
    // part empty, which tells the searches that they have arrived.
    const auto slash = path.find('/');
    if (slash == std::string_view::npos) return {path, {}};
    return {path.substr(0, slash), path.substr(slash + 1)};
}

}  // namespace

Object::Object(std::string name, Scene& scene) : m_name(std::move(name)), m_id(++s_lastId), m_scene(&scene) {
    ++s_living;
}

// Deletes everything below but doesn't touch the parent's list, so the object must have been
// detached before, unless the parent is going as well.
Object::~Object() {
    --s_living;
    EndLife();
    for (Component* component : m_components) delete component;
    for (Object* child : m_children) delete child;
}

Object& Object::Create(std::string name, Object* parent) {
    Object& object = *new Object(std::move(name), parent ? *parent->m_scene : Scenes::Active());
    // The largest possible index, which Attach cuts down to the end of the list.
    object.Attach(parent, ~std::size_t{0});
    object.UpdateActive();
    return object;
}

void Object::Destroy() {
    if (m_isDestroyed) return;
    // The parent's list forgets it at once; the object itself still knows its parent.
    Object* parent = m_parent;
    Detach();
    m_parent = parent;
    World::Condemn(*this);
    World::Bury(*this);
}

void Object::DestroyAfter(float seconds) {
    // The reference is a parameter and not a capture: parameters are copied into the coroutine's
    // frame, while the lambda and its captures end when DestroyAfter returns. The Ref also notices
    // if the object goes before the time is up.
    const auto wait = [](Ref<Object> object, float time) -> Routine {
        co_await Seconds(time);
        if (object) object->Destroy();
    };
    RoutineRunner::Start(wait(this, seconds), this);
}

std::string Object::Path() const { return m_parent ? m_parent->Path() + "/" + m_name : m_name; }

// --- the tree

void Object::Attach(Object* parent, std::size_t index) {
    m_parent = parent;
    auto& siblings = parent ? parent->m_children : m_scene->m_roots;
    siblings.insert(siblings.begin() + static_cast<std::ptrdiff_t>(std::min(index, siblings.size())), this);
    MarkMoved();
    if (!parent) return;
    parent->MarkLayoutDirty();
    // What a last hook makes below something that is being destroyed never comes to life, and goes with it.
    if (parent->m_isDestroyed) World::Condemn(*this);
}

void Object::Detach() {
    auto& siblings = m_parent ? m_parent->m_children : m_scene->m_roots;
    std::erase(siblings, this);
    if (m_parent) m_parent->MarkLayoutDirty();
    m_parent = nullptr;
}

void Object::MoveToScene(Scene& scene) {
    m_scene = &scene;
    for (Object* child : m_children) child->MoveToScene(scene);
}

void Object::SetParent(Object* parent, bool keepsWorldPlace) {
    // An object below itself would close the tree to a ring, and walks up through the parents
    // would never end.
    if (m_isDestroyed || parent == this || (parent && parent->IsBelow(*this))) {
        Log::Error("{} can't be put below {}", Path(), parent ? parent->Path() : "the scene");
        return;
    }
    // A parent that is being destroyed takes no new children, so the object shares its fate.
    if (parent && parent->m_isDestroyed) return Destroy();
    // Read before Detach, since all three are worked out through the old parent.
    const Vec3 position = WorldPosition();
    const float rotation = WorldRotation();
    const Vec2 scale = WorldScale();
    Detach();
    // Without a parent the object goes to the top of the scene it is already in.
    Scene& scene = parent ? *parent->m_scene : *m_scene;
    if (&scene != m_scene) MoveToScene(scene);
    Attach(parent, ~std::size_t{0});
    if (keepsWorldPlace) {
        // World values are turned back into ones relative to the new parent: a world rotation of
        // 90 below a parent turned by 30 becomes 60.
        SetRotation(rotation - (parent ? parent->WorldRotation() : 0));
        SetWorldScale(scale);
        SetWorldPosition(position);
    }
    UpdateActive();
}

int Object::SiblingIndex() const {
    const auto& siblings = m_parent ? m_parent->m_children : m_scene->m_roots;
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
    if (m_isDestroyed) return;
    auto& siblings = m_parent ? m_parent->m_children : m_scene->m_roots;
    std::erase(siblings, this);
    // The index counts without the object itself, which has just been taken out. With A, B, C,
    // moving A to 1 gives B, A, C. Negative or too large means last.
    const auto place = index < 0 ? siblings.size() : std::min(static_cast<std::size_t>(index), siblings.size());
    siblings.insert(siblings.begin() + static_cast<std::ptrdiff_t>(place), this);
    if (m_parent) m_parent->MarkLayoutDirty();
}

bool Object::IsBelow(const Object& ancestor) const {
    for (const Object* above = m_parent; above; above = above->m_parent) {
        if (above == &ancestor) return true;
    }
    return false;
}

// Siblings may share a name: if the first "Panel" has no "Title", the search for "Panel/Title"
// goes on with the next one.
Object* Object::FindChild(std::string_view path) const {
    const auto [name, rest] = SplitPath(path);
    for (Object* child : m_children) {
        if (child->m_name != name) continue;
        if (rest.empty()) return child;
        if (Object* found = child->FindChild(rest)) return found;
    }
    return nullptr;
}

Object* Object::FindNearest(std::string_view path) {
    if (path == ".") return this;
    if (path == "..") return m_parent;
    // Level by level, so that the part closest to the surface is meant.
    const auto findIn = [path](std::vector<Object*> level) -> Object* {
        const auto [name, rest] = SplitPath(path);
        // Each round looks at one whole level and then replaces it by all the children of that
        // level, until a level is empty.
        for (std::vector<Object*> next; !level.empty(); level.swap(next), next.clear()) {
            for (Object* object : level) {
                if (object->m_name != name) continue;
                if (Object* found = rest.empty() ? object : object->FindChild(rest)) return found;
            }
            for (Object* object : level) next.insert(next.end(), object->m_children.begin(), object->m_children.end());
        }
        return nullptr;
    };
    for (Object* scope = this; scope; scope = scope->m_parent) {
        // The scope's own name is compared with the whole path, so only a path without a slash
        // normally finds an ancestor this way.
        if (scope->m_name == path) return scope;
        if (Object* found = findIn(scope->m_children)) return found;
    }
    return findIn(m_scene->m_roots);
}

// The object leaves its parent and becomes a root. Its placement values stay as they are, so
// without the parent's share its place in the world may change.
void Object::KeepAcrossScenes() {
    if (m_isDestroyed || m_scene == &Scenes::Kept()) return;
    Detach();
    MoveToScene(Scenes::Kept());
    Attach(nullptr, ~std::size_t{0});
    UpdateActive();
}

// --- being active

void Object::SetActive(bool isActive) {
    if (m_isActive == isActive) return;
    m_isActive = isActive;
    // Needed for switching off above all, since UpdateActive marks the layout only when an object
    // becomes active.
    if (m_parent) m_parent->MarkLayoutDirty();
    UpdateActive();
}

// Works in two passes: first all flags below are settled, then components are woken or put to
// rest, so that their hooks see a finished state. Objects still being built are left for a later
// call.
void Object::UpdateActive() {
    if (m_isBeingBuilt || m_isDestroyed) return;
    const auto spread = [](Object& object, bool isAboveActive, const auto& self) -> void {
        const bool isActive = object.m_isActive && isAboveActive && !object.m_isBeingBuilt;
        // Where nothing changes, nothing below can change either. A child that is switched off
        // stays inactive when its parent becomes active, and its whole branch is skipped.
        if (object.m_isActiveInTree == isActive) return;
        object.m_isActiveInTree = isActive;
        for (std::size_t i = 0; i < object.m_children.size(); ++i) self(*object.m_children[i], isActive, self);
    };
    const bool wasActive = m_isActiveInTree;
    spread(*this, !m_parent || m_parent->m_isActiveInTree, spread);
    if (wasActive == m_isActiveInTree) return;
    if (m_isActiveInTree) {
        MarkLayoutDirty();
        World::Awaken(*this);
        return;
    }
    const auto rest = [](Object& object, const auto& self) -> void {
        // Goes by index, since a component put to rest may add others, and that could invalidate
        // iterators.
        for (std::size_t i = 0; i < object.m_components.size(); ++i) {
            if (object.m_components[i]->m_isWorking) World::SetWorking(*object.m_components[i], false);
        }
        for (std::size_t i = 0; i < object.m_children.size(); ++i) self(*object.m_children[i], self);
    };
    rest(*this, rest);
}

// --- components

Component& Object::Add(const ComponentType& type) {
    const Container::Scope scope(m_scene->GetContainer());
    Component* component = type.make();
    component->m_object = this;
    component->m_type = &type;
    m_components.push_back(component);
    // Kept on the component so that the painter can choose by role and cast statically, without a
    // dynamic_cast for each component in each frame.
    component->m_drawingRole = component->FindDrawingRole();
    m_hasLayout |= dynamic_cast<Layout*>(component) != nullptr;
    if (m_isActiveInTree && !m_isBeingBuilt && !m_isDestroyed) World::Awaken(*this);
    return *component;
}

void Object::Remove(Component& component) {
    // A component that isn't in the list is not handed to World, so a repeated call does nothing.
    if (std::erase(m_components, &component) == 0) return;
    World::Bury(component);
}

int Object::Call(std::string_view method, const JsonValue& argument, bool belowToo) {
    int called = 0;
    // Copies, since a called method may change the object.
    const std::vector<Component*> components = m_components;
    for (Component* component : components) called += component->Call(method, argument) ? 1 : 0;
    if (!belowToo) return called;
    const std::vector<Object*> children = m_children;
    for (Object* child : children) called += child->Call(method, argument, true);
    return called;
}

// --- copies

namespace {

class Copies final : public CopiedParts {
public:
    Tracked* CopyOf(Tracked* part) const override {
        // A part outside the copied tree stands for itself: a reference to a sibling of the
        // original still means that sibling, while one to an own child means the child's copy.
        const auto found = m_copies.find(part);
        return found == m_copies.end() ? part : found->second;
    }
    void Add(Tracked* part, Tracked* copy) { m_copies[part] = copy; }

private:
    std::unordered_map<Tracked*, Tracked*> m_copies;
};

}  // namespace

// Builds the whole tree of copies first, then fills in the fields, and joins the parent last.
// Without a parent the copy lands at the top of the original's scene, which need not be the active
// one.
Object& Object::Clone(Object* parent) {
    Copies copies;
    const auto copyTree = [&copies](const Object& from, Object& to, const auto& self) -> void {
        copies.Add(const_cast<Object*>(&from), &to);
        to.m_place = from.m_place;
        to.m_isActive = from.m_isActive;
        for (Component* component : from.m_components) {
            Component& copy = to.Add(*component->m_type);
            copy.m_isEnabled = component->m_isEnabled;
            copies.Add(component, &copy);
        }
        for (const Object* child : from.m_children) {
            Object& copy = *new Object(child->m_name, *to.m_scene);
            // Keeps Add from waking components whose fields haven't been copied yet.
            copy.m_isBeingBuilt = true;
            copy.Attach(&to, ~std::size_t{0});
            self(*child, copy, self);
        }
    };
    Object& copy = *new Object(m_name, parent ? *parent->m_scene : *m_scene);
    copy.m_isBeingBuilt = true;
    copyTree(*this, copy, copyTree);

    // Fields come last, when every part has its copy to refer to.
    const auto copyFields = [&copies](const Object& from, Object& to, const auto& self) -> void {
        for (std::size_t i = 0; i < from.m_components.size(); ++i) {
            const ComponentType& type = *from.m_components[i]->m_type;
            if (!type.info) continue;
            // Parts are matched by index, which holds because copyTree added components and
            // children in the original's order.
            type.info().CopyFields(type.self(*to.m_components[i]), type.self(*from.m_components[i]), copies);
        }
        for (std::size_t i = 0; i < from.m_children.size(); ++i) self(*from.m_children[i], *to.m_children[i], self);
        to.m_isBeingBuilt = false;
    };
    copyFields(*this, copy, copyFields);
    // Joining earlier would be endless when the parent is the original itself or lies in it:
    // copyTree would meet the growing copy among the children and copy that too.
    copy.Attach(parent, ~std::size_t{0});
    copy.UpdateActive();
    return copy;
}

// --- the place in the parent

void Object::SetPlace(const Placement& place) {
    m_place = place;
    MarkMoved();
}
void Object::SetAnchoredPosition(Vec2 position) {
    if (m_place.position == position) return;
    m_place.position = position;
    MarkMoved();
}
void Object::SetSize(Vec2 size) {
    const Vec2 parentSize = m_parent ? m_parent->Size() : Vec2{};
    // Takes off what the anchors already give. In a parent 100 wide with anchors at 0 and 1, a
    // wanted width of 80 is stored as -20. Without a parent the size is stored as it is.
    m_place.size = size - (m_place.anchorMax - m_place.anchorMin) * parentSize;
    MarkMoved();
}
void Object::SetAnchors(Vec2 min, Vec2 max) {
    m_place.anchorMin = min;
    m_place.anchorMax = max;
    MarkMoved();
}
void Object::SetPivot(Vec2 pivot) {
    m_place.pivot = pivot;
    MarkMoved();
}
void Object::Stretch() {
    m_place.anchorMin = {0, 0};
    m_place.anchorMax = {1, 1};
    m_place.position = m_place.size = {};
    MarkMoved();
}
void Object::SetRotation(float degrees) {
    if (m_place.rotation == degrees) return;
    m_place.rotation = degrees;
    MarkMoved();
}
void Object::SetScale(Vec2 scale) {
    if (m_place.scale == scale) return;
    m_place.scale = scale;
    MarkMoved();
}

Vec2 Object::AnchorPoint() const {
    if (!m_parent) return {};
    const Rect parent = m_parent->LocalRect();
    // The pivot picks the point between the anchors. In a parent 200 wide with its pivot in the
    // middle, x runs from -100 to 100; anchors 0 and 1 with a pivot of 0.25 give -50.
    const Vec2 anchor = m_place.anchorMin + (m_place.anchorMax - m_place.anchorMin) * m_place.pivot;
    return parent.Min() + parent.Size() * anchor;
}

Vec3 Object::LocalPosition() const { return {AnchorPoint() + m_place.position, m_place.depth}; }

void Object::SetLocalPosition(const Vec3& position) {
    m_place.depth = position.z;
    m_place.position = position.XY() - AnchorPoint();
    MarkMoved();
}

// --- the place in the world

void Object::MarkMoved() {
    // A child whose anchors coincide may know its size while its parent knows nothing, but that
    // size doesn't depend on the parent and stays right.
    if (!m_isWorldKnown && !m_isSizeKnown) return;  // then nothing below is known either
    m_isWorldKnown = false;
    m_isSizeKnown = false;
    for (Object* child : m_children) child->MarkMoved();
}

void Object::UpdateWorld() const {
    const Affine local = Affine::From(LocalPosition().XY(), m_place.rotation, m_place.scale);
    // The order matters: ToWorld brings the parent's m_worldDepth up to date, and the next line
    // reads it directly.
    m_world = m_parent ? m_parent->ToWorld() * local : local;
    m_worldDepth = m_place.depth + (m_parent ? m_parent->m_worldDepth : 0);
    m_isWorldKnown = true;
}

const Affine& Object::ToWorld() const {
    if (!m_isWorldKnown) UpdateWorld();
    return m_world;
}

Vec3 Object::WorldPosition() const {
    // Has to come first, since it also refreshes m_worldDepth.
    const Affine& world = ToWorld();
    return {world.x, world.y, m_worldDepth};
}

void Object::SetWorldPosition(const Vec3& position) {
    if (!m_parent) return SetLocalPosition(position);
    SetLocalPosition({m_parent->WorldToLocal(position.XY()), position.z - m_parent->WorldPosition().z});
}

float Object::WorldRotation() const { return m_place.rotation + (m_parent ? m_parent->WorldRotation() : 0); }

Vec2 Object::WorldScale() const { return m_parent ? m_parent->WorldScale() * m_place.scale : m_place.scale; }

void Object::SetWorldScale(Vec2 scale) {
    const Vec2 above = m_parent ? m_parent->WorldScale() : Vec2{1, 1};
    // A world scale of 2 below a scale of 4 becomes 0.5. Below a scale of 0 no value could reach
    // the wanted one, so 1 is taken instead of dividing.
    SetScale({above.x != 0 ? scale.x / above.x : 1, above.y != 0 ? scale.y / above.y : 1});
}

Vec2 Object::Size() const {
    if (!m_isSizeKnown) {
        m_size = m_place.size;
        // With both anchors at one point the parent's size has no influence, so it isn't asked
        // for.
        if (m_parent && m_place.anchorMin != m_place.anchorMax) {
            m_size += (m_place.anchorMax - m_place.anchorMin) * m_parent->Size();
        }
        m_isSizeKnown = true;
    }
    return m_size;
}

Rect Object::LocalRect() const {
    // A size of 100 by 40 with the pivot at 0.5, 0 gives a rectangle from -50, 0 to 50, 40.
    const Vec2 size = Size(), low = -(size * m_place.pivot);
    return {low.x, low.y, size.x, size.y};
}

std::array<Vec2, 4> Object::WorldCorners() const {
    const Affine& world = ToWorld();
    const Rect rect = LocalRect();
    const Vec2 low = rect.Min(), high = rect.Max();
    return {world.Point(low), world.Point({low.x, high.y}), world.Point(high), world.Point({high.x, low.y})};
}

void Object::TellResized() {
    // An inactive object keeps its old m_toldSize, so it hears of a change once it is active
    // again.
    if (!m_isActiveInTree) return;
    if (const Vec2 size = Size(); size != m_toldSize) {
        // Noted before the hooks run, so that a size changed by one of them counts as new the next
        // time.
        m_toldSize = size;
        for (std::size_t i = 0; i < m_components.size(); ++i) {
            if (m_components[i]->m_isWorking) m_components[i]->OnResized();
        }
    }
    for (std::size_t i = 0; i < m_children.size(); ++i) m_children[i]->TellResized();
}

void Object::MarkLayoutDirty() { Layouts::MarkDirty(*this); }

}  // namespace engine
