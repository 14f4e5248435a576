#pragma once

#include <string_view>

#include "engine/scene/object.h"
#include "engine/scene/template.h"

namespace Velmora::Content {

// Makes an object from a built-in template and gives one of its components; none when either is missing.
// The object stays when it only lacks the component.
struct ResourceUtils {
    template <class T>
    static T* LoadAssetAndTryGetComponent(std::string_view resource, engine::Object* parent) {
        const auto* found = engine::Template::Load(resource);
        return found ? found->Instantiate(parent).Get<T>() : nullptr;
    }
};

}  // namespace Velmora::Content
