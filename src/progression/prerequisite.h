#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/json_mapping.h"
#include "progression/mentioned_names.h"
#include "progression/prerequisite_evaluation_service.h"
#include "progression/prerequisite_type.h"

namespace Velmora {

// A condition on the state of the player or the game, such as a level that was reached. Its described fields are what
// data may say about it.
class IPrerequisite {
public:
    virtual ~IPrerequisite() = default;
    // The name of its type.
    virtual std::string PrerequisiteType() const = 0;
    // Reaches the game only through the services of the context.
    virtual bool IsMet(const PrerequisiteEvaluationService& context) = 0;
    // Called once, after the fields were filled from data.
    virtual void OnPopulated() {}
    virtual void Populate(const engine::JsonValue& data, engine::JsonReader& reader) = 0;
    // What its data refers to by name.
    virtual MentionedNames Mentions() const { return {}; }
};
using PrerequisitePointer = std::shared_ptr<IPrerequisite>;
using PrerequisiteList = std::vector<PrerequisitePointer>;

// Reads the described fields of a prerequisite's class:
//
//     struct FoggyPrerequisite : Prerequisite<FoggyPrerequisite> { ... DESCRIBE(...) };
template <class Class>
class Prerequisite : public IPrerequisite {
public:
    void Populate(const engine::JsonValue& data, engine::JsonReader& reader) override {
        reader.Read(static_cast<Class&>(*this), data);
    }
};

// The same for a class that is the only one of its type, and so needn't name it again.
template <class Class, Velmora::PrerequisiteType Type>
class PrerequisiteOf : public Prerequisite<Class> {
public:
    static constexpr Velmora::PrerequisiteType k_type = Type;
    std::string PrerequisiteType() const override { return std::string(NameOf(Type)); }
};

// The same for a kind that only one part knows, which its class names:
//
//     struct TidePrerequisite : NamedPrerequisite<TidePrerequisite> {
//         static constexpr const char* k_name = "Tide";
template <class Class>
class NamedPrerequisite : public Prerequisite<Class> {
public:
    static inline const Velmora::PrerequisiteType k_type = AddPrerequisiteType(Class::k_name);
    std::string PrerequisiteType() const override { return Class::k_name; }
};

// Most conditions ask whether a number lies between two bounds, each of which data may leave out.
template <class T>
bool IsInRange(const T& value, const std::optional<T>& least, const std::optional<T>& most) {
    return !(least && value < *least) && !(most && value > *most);
}

}  // namespace Velmora
