#pragma once

#include <memory>
#include <type_traits>
#include <typeindex>

#include "engine/base/type_info.h"

namespace Velmora::Core::Services {

// A service of the shared libraries; hears of every frame.
class IService {
public:
    virtual ~IService() = default;
    virtual void HandleUpdate(float dt) = 0;
};

// Finds services that are made by hand at the start, before and beside the container, by their class.
// Filled on the main thread at the start; workers may look services up afterwards.
class ServiceManager {
public:
    // Under exactly the named class. The first service of a class stays, a second one only gives a warning.
    template <class T>
    static void Add(std::shared_ptr<T> value) {
        if constexpr (!std::is_abstract_v<T>) AddService(typeid(T), engine::TypeName<T>(), std::move(value));
    }
    // Puts a service in the place of the old one, as when the player changes accounts.
    template <class T>
    static void Replace(std::shared_ptr<T> value) {
        static_assert(!std::is_abstract_v<T>, "services are found under their class");
        ReplaceService(typeid(T), std::move(value));
    }
    // None when there is no service of exactly this class.
    template <class T>
    static T* Get() {
        return static_cast<T*>(Find(typeid(T)));
    }

    // Hands the frame on to every service, in the order of adding.
    static void Update(float dt);
    // Lets go of all services, when the game ends.
    static void Clear();

private:
    static void AddService(std::type_index type, const std::string& name, std::shared_ptr<IService> value);
    static void ReplaceService(std::type_index type, std::shared_ptr<IService> value);
    static IService* Find(std::type_index type);
};

}  // namespace Velmora::Core::Services
