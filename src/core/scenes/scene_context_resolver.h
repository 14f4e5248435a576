#pragma once

#include <typeindex>
#include <unordered_map>

#include "engine/scene/object.h"
#include "engine/scene/scene.h"

namespace Velmora::Core::Utils {

// Lets services that outlive every scene ask for things of the current one, at the moment they need them.
class SceneContextResolver {
public:
    // A service of the active scene, or of the project; none when nobody bound it.
    template <class T>
    T* TryResolve() const {
        return engine::Scenes::Active().GetContainer().Find<T>();
    }

    // The first component of this class in the loaded scenes. Found ones are remembered until they are gone.
    template <class T>
    T* TryResolveComponent() {
        engine::Ref<engine::Object>& known = m_components[typeid(T)];
        if (known) {
            if (T* component = known->Get<T>()) return component;
        }
        for (const auto& scene : engine::Scenes::Loaded()) {
            for (const engine::Object* root : scene->Roots()) {
                for (T* component : root->GetAll<T>()) {
                    known = &component->GetObject();
                    return component;
                }
            }
        }
        return nullptr;
    }

private:
    std::unordered_map<std::type_index, engine::Ref<engine::Object>> m_components;
};

}  // namespace Velmora::Core::Utils
