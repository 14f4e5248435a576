#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/json_mapping.h"
#include "engine/scene/object.h"

namespace Velmora {

// A small change to one property of an object, so that content data can restyle a view without new code.
class PropertyTweak {
public:
    virtual ~PropertyTweak() = default;
    virtual void Apply(engine::Object& object) const = 0;
};

// One that changes a component; objects without it stay as they are.
template <class T>
class TypedComponentPropertyTweak : public PropertyTweak {
public:
    void Apply(engine::Object& object) const final {
        if (T* component = object.Get<T>()) Apply(*component);
    }
    virtual void Apply(T& component) const = 0;
};

// A tweak as it stands in data: the name of its kind, and its fields.
struct RawPropertyTweak {
    std::string type;
    engine::JsonValue data;
    DESCRIBE(RawPropertyTweak, (), type, data)
};

// Makes tweaks from data.
class PropertyTweakProvider {
public:
    // None for a kind that doesn't exist.
    std::unique_ptr<PropertyTweak> CreateFromRaw(const RawPropertyTweak& raw) const;
    std::vector<std::unique_ptr<PropertyTweak>> CreateFromRaw(const std::vector<RawPropertyTweak>& raws) const;
};

}  // namespace Velmora
