#pragma once

#include <stdexcept>
#include <string>
#include <typeindex>
#include <unordered_map>

#include "engine/base/container.h"
#include "engine/base/event.h"

namespace Velmora {

// The context in which prerequisites are judged: they find the game's services in it, and nothing else.
// A caller with something to add, such as the item that is being judged, makes one of his own; what it lacks is looked
// for in the standard context, which knows every service of the game's container.
class PrerequisiteEvaluationService {
public:
    PrerequisiteEvaluationService() = default;

    // Diagnostic texts of prerequisites, for whoever wants to know why something is locked.
    engine::Event<const std::string&> Logger;

    // Found under exactly the named class. A second one under the same class is a mistake.
    template <class T>
    void AddDependency(T& service) {
        if (!m_dependencies.emplace(typeid(T), &service).second) {
            throw std::logic_error(engine::TypeName<T>() + " was added to the context already");
        }
    }
    // None when nobody has such a service.
    template <class T>
    T* Resolve() const {
        const auto found = m_dependencies.find(typeid(T));
        if (found != m_dependencies.end()) return static_cast<T*>(found->second);
        if (m_container) {
            if (T* service = m_container->Find<T>()) return service;
        }
        return m_fallback ? m_fallback->Resolve<T>() : nullptr;
    }

    void SetFallback(const PrerequisiteEvaluationService* fallback) { m_fallback = fallback; }
    bool HasLogger() const { return !Logger.IsEmpty(); }
    void Log(const std::string& text) const { Logger(text); }

protected:
    explicit PrerequisiteEvaluationService(engine::Container& container) : m_container(&container) {}

private:
    std::unordered_map<std::type_index, void*> m_dependencies;
    engine::Container* m_container = nullptr;
    const PrerequisiteEvaluationService* m_fallback = nullptr;
};

// The standard context.
class KZRPrerequisiteEvaluationService : public PrerequisiteEvaluationService {
public:
    explicit KZRPrerequisiteEvaluationService(engine::Container& container)
        : PrerequisiteEvaluationService(container) {}
};

}  // namespace Velmora
