/*
 * Keeps one table of shared services, keyed by their exact class, and hands the frame to them in
 * turn. Adding, replacing, finding and updating all work on that table. The table holds shared
 * ownership, while lookups give out bare pointers.
 */
#include "core/services/service_manager.h"

#include "core/log/debug_manager.h"
#include "engine/base/log.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Core::Services {

namespace {

// Built on first use, so a service can be added however early the program asks.
engine::OrderedMap<std::type_index, std::shared_ptr<IService>>& ServicesDict() {
    static engine::OrderedMap<std::type_index, std::shared_ptr<IService>> services;
    return services;
}

}  // namespace

void ServiceManager::AddService(std::type_index type, const std::string& name, std::shared_ptr<IService> value) {
    // The pointer is copied, not moved, since the warning below still compares it with the entry
    // that stayed.
    const auto [entry, isNew] = ServicesDict().emplace(type, value);
    if (isNew) return;
    static const auto debug = DebugManager::GetDebug<ServiceManager>();
    debug->WarnFormat("Attempted to add type {0} to Services Manager but it already exists. Values Equal: {1}.", name,
                      entry->second == value ? "True" : "False");
}

void ServiceManager::ReplaceService(std::type_index type, std::shared_ptr<IService> value) {
    ServicesDict()[type] = std::move(value);
}

IService* ServiceManager::Find(std::type_index type) {
    const auto* service = ServicesDict().Find(type);
    return service ? service->get() : nullptr;
}

void ServiceManager::Update(float dt) {
    // By index, since a service may add another one.
    for (std::size_t i = 0; i < ServicesDict().size(); ++i) {
        // Holding a copy keeps the service alive through its own update, even if it replaces
        // itself or clears the table. The size is read anew each turn, so a service added
        // meanwhile is updated in this same frame.
        const std::shared_ptr<IService> service = (ServicesDict().begin() + static_cast<std::ptrdiff_t>(i))->second;
        try {
            service->HandleUpdate(dt);
        } catch (...) {
            // The services behind it must have their frame all the same.
            const IService& broken = *service;
            engine::Log::CurrentException("the frame update of " + engine::TypeNameOf(typeid(broken)));
        }
    }
}

void ServiceManager::Clear() { ServicesDict().clear(); }

}  // namespace Velmora::Core::Services
