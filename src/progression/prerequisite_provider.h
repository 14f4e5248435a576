#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "progression/prerequisite.h"
#include "progression/prerequisite_type.h"

namespace Velmora {

// Makes empty prerequisites by the names of their types.
class IPrerequisiteProvider {
public:
    virtual ~IPrerequisiteProvider() = default;
    // None when it does not know the type.
    virtual PrerequisitePointer TryGetPrerequisite(const std::string& type) const = 0;
    // Another of the same type with the same data.
    virtual PrerequisitePointer TryGetPrerequisiteCopy(const IPrerequisite& prerequisite) const = 0;
};

// Knows one group of types, such as those about cases or unlockables. Each subsystem fills its own:
//
//     PrerequisiteGroup cases;
//     cases.Add<CaseStatePrerequisite>();
class PrerequisiteGroup : public IPrerequisiteProvider {
public:
    template <class Class>
    PrerequisiteGroup& Add(PrerequisiteType type = Class::k_type) {
        m_constructors[type] = [] { return std::make_shared<Class>(); };
        return *this;
    }
    // For types that may also be copied.
    template <class Class>
    PrerequisiteGroup& AddCopyable(PrerequisiteType type = Class::k_type) {
        m_copyConstructors[type] = [](const IPrerequisite& original) {
            return std::make_shared<Class>(dynamic_cast<const Class&>(original));
        };
        return Add<Class>(type);
    }
    PrerequisitePointer TryGetPrerequisite(const std::string& type) const override;
    PrerequisitePointer TryGetPrerequisiteCopy(const IPrerequisite& prerequisite) const override;

private:
    std::unordered_map<PrerequisiteType, std::function<PrerequisitePointer()>> m_constructors;
    std::unordered_map<PrerequisiteType, std::function<PrerequisitePointer(const IPrerequisite&)>> m_copyConstructors;
};

// Asks one provider after the other.
class PrerequisiteProvider : public IPrerequisiteProvider {
public:
    // "Always" and "Never" are always known, since broken data falls back to them.
    PrerequisiteProvider();

    void AddProvider(std::unique_ptr<IPrerequisiteProvider> provider) { m_factories.push_back(std::move(provider)); }
    // For features that bring a few types of their own:
    //
    //     container.Get<PrerequisiteProvider>().Add<TidePrerequisite, MoonPrerequisite>();
    template <class... Classes>
    void Add() {
        auto group = std::make_unique<PrerequisiteGroup>();
        (group->template Add<Classes>(), ...);
        AddProvider(std::move(group));
    }

    PrerequisitePointer TryGetPrerequisite(const std::string& type) const override;
    PrerequisitePointer TryGetPrerequisiteCopy(const IPrerequisite& prerequisite) const override;

private:
    std::vector<std::unique_ptr<IPrerequisiteProvider>> m_factories;
};

}  // namespace Velmora
