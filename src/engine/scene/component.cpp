/*
 * Maps names to component types and carries out what data or code asks of a single component.
 * Fields and method calls go through the type's description, while switching on or off is handed
 * to World.
 */
#include "engine/scene/component.h"

#include <unordered_map>

#include "engine/scene/object.h"
#include "engine/scene/world.h"

namespace engine {

namespace {

std::unordered_map<std::string, const ComponentType*>& Types() {
    // Local to the function, because registrations run during static initialisation, when a table
    // at file level might not exist yet.
    static std::unordered_map<std::string, const ComponentType*> types;
    return types;
}

}  // namespace

const ComponentType* ComponentTypes::Find(std::string_view name) {
    const auto found = Types().find(std::string(name));
    return found == Types().end() ? nullptr : found->second;
}

bool ComponentTypes::Register(const std::string& name, const ComponentType& type) {
    Types()[name] = &type;
    // "a.Button" is also found as "Button"; the first class to claim a short name keeps it.
    // Without a dot, rfind gives npos, and adding 1 wraps to 0, the whole name.
    Types().try_emplace(name.substr(name.rfind('.') + 1), &type);
    return true;
}

Component::~Component() = default;

void Component::SetEnabled(bool isEnabled) {
    if (m_isEnabled == isEnabled) return;
    m_isEnabled = isEnabled;
    // Before creation only the flag changes. Under an inactive object, switching on doesn't make
    // the component work.
    if (m_object && m_isCreated) World::SetWorking(*this, isEnabled && m_object->IsActiveInTree());
}

void Component::ReadFields(const JsonValue& fields, JsonReader& reader) {
    if (m_type->info) reader.ReadFields(m_type->self(*this), m_type->info(), fields);
    else if (!fields.empty()) reader.Problem("this component takes no fields");
}

bool Component::Call(std::string_view method, const JsonValue& argument) {
    if (!m_type->info) return false;
    JsonReader reader(m_object->Path());
    const bool isKnown = m_type->info().Call(m_type->self(*this), method, argument, reader);
    reader.LogProblems();
    return isKnown;
}

RoutineHandle Component::StartRoutine(Routine routine, bool goesOnWhileInactive) {
    if (goesOnWhileInactive) return RoutineRunner::Start(std::move(routine), this);
    return RoutineRunner::Start(std::move(routine), this, [this] { return !m_object->IsActiveInTree(); });
}

}  // namespace engine
