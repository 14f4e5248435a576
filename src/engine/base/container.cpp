/*
 * Finds services by type and identifier, makes them on demand and runs them through start, frame
 * updates and disposal. A request enters Supply, which climbs from this container through its
 * parents to the first matching entry. MakeBound then hands out the kept object or makes one, and
 * Enlist puts it on the lists that the life-cycle methods walk. Making recurses, since constructor
 * arguments are requests too, so thread-local state keeps the current container and the chain of
 * makers.
 */
#include "engine/base/container.h"

#include <algorithm>

#include "engine/base/log.h"

namespace engine {

namespace {

thread_local Container* s_current = nullptr;

// Who is being made for whom, for messages.
thread_local std::vector<const Container::Binding*> s_makers;

// Goes from the innermost maker outwards: if A is making B and B lacks C, the text is ", wanted by
// B, wanted by A".
std::string ForWhom() {
    std::string text;
    for (auto maker = s_makers.rbegin(); maker != s_makers.rend(); ++maker)
        text += fmt::format(", wanted by {}", (*maker)->name);
    return text;
}

}  // namespace

Container::Scope::Scope(Container& container) : m_previous(std::exchange(s_current, &container)) {}
Container::Scope::~Scope() { s_current = m_previous; }
Container* Container::Current() { return s_current; }

Container::Container(std::string name, Container* parent) : m_name(std::move(name)), m_parent(parent) {
    Instance(*this);
}

Container::~Container() {
    Dispose();
    // Later services may use earlier ones to the end. The bindings let go first, so that this order alone counts.
    for (const auto& binding : m_bindings) binding->object.reset();
    while (!m_made.empty()) m_made.pop_back();
}

// The multimap would keep both entries of one type and identifier, so the old one goes first. Its
// binding stays in m_bindings and is still made at the start if marked so.
void Container::Register(std::type_index type, const std::string& id, std::shared_ptr<Binding> binding, Cast cast) {
    Unregister(type, id);
    m_entries.emplace(type, Entry{type, id, std::move(binding), cast});
}

void Container::Unregister(std::type_index type, const std::string& id) {
    const auto [first, last] = m_entries.equal_range(type);
    const auto found = std::find_if(first, last, [&](const auto& entry) { return entry.second.id == id; });
    if (found != last) m_entries.erase(found);
}

const Container::Entry* Container::FindEntry(std::type_index type, const std::string& id) const {
    const auto [first, last] = m_entries.equal_range(type);
    const auto found = std::find_if(first, last, [&](const auto& entry) { return entry.second.id == id; });
    return found == last ? nullptr : &found->second;
}

bool Container::IsBound(std::type_index type, const std::string& id) const {
    return FindEntry(type, id) || (m_parent && m_parent->IsBound(type, id));
}

// A child's binding hides its parent's. The container that holds the entry does the making, so a
// service bound in the parent gets its arguments from there upwards, not from the child that
// asked.
void* Container::Supply(std::type_index type, const std::string& id, bool isRequired) {
    for (Container* container = this; container; container = container->m_parent) {
        const Entry* entry = container->FindEntry(type, id);
        if (!entry) continue;
        const Cast cast = entry->cast;  // making may add entries and move this one
        return cast(container->MakeBound(*entry->binding));
    }
    if (!isRequired) return nullptr;
    // Relies on std::type_index holding nothing but a pointer to its type_info, which it does not
    // give out.
    std::string wanted = TypeNameOf(*reinterpret_cast<const std::type_info* const&>(type));
    if (!id.empty()) wanted += fmt::format(" named \"{}\"", id);
    throw BindingError(fmt::format("Nothing is bound for {} in {}{}", wanted, m_name, ForWhom()));
}

void* Container::MakeBound(Binding& binding) {
    // An Instance comes with its object and returns here, so it is never enlisted for start,
    // updates or disposal.
    if (binding.object) return binding.object.get();
    if (binding.isBeingMade) throw BindingError(fmt::format("{} needs itself{}", binding.name, ForWhom()));

    binding.isBeingMade = true;
    s_makers.push_back(&binding);
    // As the deleter of a unique_ptr this also runs when making throws, so the binding can be
    // tried again.
    const auto finish = [&binding](void*) {
        binding.isBeingMade = false;
        s_makers.pop_back();
    };
    const std::unique_ptr<void, decltype(finish)> finished(&binding, finish);
    const Scope scope(*this);
    std::shared_ptr<void> object = binding.make(*this);
    void* made = object.get();
    // Services made for the constructor's arguments were added during the call above, so they
    // stand earlier and are destroyed later. For a transient this reference keeps it alive.
    m_made.push_back(object);
    if (!binding.isTransient) binding.object = std::move(object);
    Enlist(binding, made);
    return made;
}

template <class Interface>
void Container::Put(std::vector<Enlisted<Interface>>& list, int order, Interface* service) {
    if (service) list.push_back({order, service});
}

// Goes by index, since a call may make a service that grows the list and moves its elements. Equal
// orders keep the order of making.
template <class Interface, class Call>
void Container::CallEach(std::vector<Enlisted<Interface>>& list, Call call) {
    const auto isEarlier = [](const auto& a, const auto& b) { return a.order < b.order; };
    if (!std::is_sorted(list.begin(), list.end(), isEarlier)) std::stable_sort(list.begin(), list.end(), isEarlier);
    // A service made meanwhile joins at the end and takes part from the next time on.
    for (std::size_t i = 0, count = list.size(); i < count; ++i) {
        try {
            call(*list[i].service);
        } catch (...) { Log::CurrentException("A service failed"); }
    }
}

void Container::Enlist(Binding& binding, void* object) {
    if (!binding.asStartable) return;
    if (IStartable* startable = binding.asStartable(object)) {
        if (m_isStarted) startable->Start();
        else Put(m_startables, binding.order, startable);
    }
    Put(m_updatables, binding.order, binding.asUpdatable(object));
    Put(m_lateUpdatables, binding.order, binding.asLateUpdatable(object));
    if (IDisposable* disposable = binding.asDisposable(object)) m_disposables.push_back(disposable);
}

void Container::Start() {
    // A copy, since making may bind more services and grow m_bindings.
    std::vector<std::shared_ptr<Binding>> first;
    std::copy_if(m_bindings.begin(), m_bindings.end(), std::back_inserter(first),
                 [](const auto& b) { return b->isMadeAtStart; });
    std::stable_sort(first.begin(), first.end(), [](const auto& a, const auto& b) { return a->order < b->order; });
    for (const auto& binding : first) {
        try {
            MakeBound(*binding);
        } catch (...) {
            Log::CurrentException(fmt::format("{} could not be made at the start of {}", binding->name, m_name));
        }
    }
    // Set before the calls, so that a service made inside a Start is started at once by Enlist
    // instead of waiting on a list already taken away.
    m_isStarted = true;
    auto startables = std::exchange(m_startables, {});
    CallEach(startables, [](IStartable& service) { service.Start(); });
}

void Container::Update() {
    CallEach(m_updatables, [](IUpdatable& service) { service.Update(); });
}

void Container::LateUpdate() {
    CallEach(m_lateUpdatables, [](ILateUpdatable& service) { service.LateUpdate(); });
}

void Container::Dispose() {
    if (std::exchange(m_isDisposed, true)) return;
    while (!m_disposables.empty()) {
        IDisposable* disposable = m_disposables.back();
        // Taken off first, so that one that throws is not disposed twice; one made meanwhile lands
        // at the end and comes next.
        m_disposables.pop_back();
        try {
            disposable->Dispose();
        } catch (...) { Log::CurrentException("A service failed while it was disposed"); }
    }
}

}  // namespace engine
