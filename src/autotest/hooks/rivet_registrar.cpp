/*
 * Ties the names in test data to the program's methods, steps and living objects. Initialize looks
 * up what the model names in a TestModule and stops with an exception at the first name it can't
 * find. Game objects then register, and each takes the place of the former one in the record of
 * its class. Initialize has to come first, because those records are made while the methods are
 * built, and an object without a record is only logged.
 */
#include "autotest/hooks/rivet_registrar.h"

#include <chrono>

#include "autotest/hooks/rivet_exceptions.h"
#include "autotest/hooks/rivet_utils.h"

namespace Velmora::Rivet {

namespace {

constexpr const char* k_rescan = ". Do we need a rescan?";

std::string TimeSince(std::chrono::steady_clock::time_point start) {
    return RivetUtils::ElapsedFromTimeSpan(
        std::chrono::duration_cast<TimeSpan>(std::chrono::steady_clock::now() - start));
}

template <class Map>
auto* Find(Map& map, const std::string& key) {
    // The pointer leads into the map itself, so callers can change the entry through it.
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

}  // namespace

engine::Tracked& RivetTestableInstance::Instance() const {
    // Asked at each call, since the record stays when its object is gone.
    if (!IsAlive()) throw std::runtime_error(fmt::format("Reference to {} is dead", Name));
    return *Reference;
}

// --- what data names

void RivetRegistrar::Initialize(const RivetCacheModel* cacheModel, const TestModule& module) {
    // Refused before anything is changed, so a null model leaves the former registrar current.
    if (!cacheModel) throw RivetException("RivetCacheModel is null! Did you assign it to the RivetProjectSettings?");
    m_instance = this;
    m_module = &module;
    BuildTestMethods(cacheModel->TestMethods);
    BuildTestActions(cacheModel->TestActions);
}

void RivetRegistrar::Dispose() {
    // A registrar that has been replaced must not clear its successor: when B has taken over from
    // A, the end of A leaves B current.
    if (m_instance == this) m_instance = nullptr;
}

void RivetRegistrar::BuildTestMethods(const std::vector<RawTestMethodMeta>& methods) {
    const auto start = std::chrono::steady_clock::now();
    // Filled apart and moved into place at the end, so an exception halfway leaves m_testMethods
    // as it was.
    std::map<std::string, TestMethodMeta> built;
    for (const RawTestMethodMeta& raw : methods) {
        const TestModule::Owner* owner = m_module->FindOwner(raw.OwnerName);
        if (!owner) throw RivetException("Could not find type " + raw.OwnerName + " in " + m_module->Name() + k_rescan);
        const TestModule::Method* method = owner->methods.Find(raw.MethodName);
        if (!method)
            throw RivetException("Couldn't find method " + raw.MethodName + " in type " + owner->name + k_rescan);
        // Uses the module's name for the class, not the one in the data, because NameOf finds the
        // record by that name when an object registers.
        const std::string name = owner->name + "." + raw.MethodName;
        // The first method of a class makes the record and later ones share it. Entries of a
        // std::map stay where they are as others are added, so the address kept in the meta
        // remains valid.
        RivetTestableInstance& instance = m_testableInstances[owner->name];
        instance.Name = owner->name;
        TestMethodMeta meta{*method, name, raw.MethodName, owner->name, &instance};
        // For a name that is already there, emplace adds nothing and returns false.
        if (!built.emplace(name, std::move(meta)).second) throw RivetException("There are two test methods " + name);
        instance.TestMethods.push_back(name);
    }
    m_testMethods = std::move(built);
    RivetUtils::Log(fmt::format("Built {} Test Methods from data in {}, ready for {} Testable Instances...",
                                methods.size(), TimeSince(start), m_testableInstances.size()));
}

void RivetRegistrar::BuildTestActions(const std::vector<RawTestActionMeta>& actions) {
    const auto start = std::chrono::steady_clock::now();
    std::map<std::string, TestActionMeta> built;
    for (const RawTestActionMeta& raw : actions) {
        const TestModule::Action* action = m_module->FindAction(raw.Name);
        if (!action)
            throw RivetException("Could not find TestAction " + raw.Name + " in " + m_module->Name() + k_rescan);
        TestActionMeta meta{*action, raw.Name, raw.FriendlyName, raw.Description, {}};
        for (const RawTestActionProperty& property : raw.Properties) {
            // Types are looked up now, so that an unknown one fails at the start and not in the
            // middle of a run.
            const TestModule::Convert* type = m_module->FindValueType(property.Type);
            if (!type)
                throw RivetException("Could not find the type " + property.Type + " in " + m_module->Name() +
                                     " for the Test Action Property " + property.Name + k_rescan);
            meta.Properties.push_back({*type, property.Name, property.FriendlyName, property.Description});
        }
        // The first action of a name stays and a second one is dropped, which is why the log
        // counts the finished map and not the input.
        built.emplace(raw.Name, std::move(meta));
    }
    m_testActions = std::move(built);
    RivetUtils::Log(fmt::format("Built {} Test Actions from data in {}", m_testActions.size(), TimeSince(start)));
}

const TestMethodMeta* RivetRegistrar::TryGetTestMethod(const std::string& name) const {
    return Find(m_testMethods, name);
}

const RivetTestableInstance* RivetRegistrar::TryGetTestableInstance(const std::string& typeName) const {
    return Find(m_testableInstances, typeName);
}

const TestActionMeta& RivetRegistrar::GetTestAction(const std::string& name) const {
    // A full name goes before a shortened one.
    if (const TestActionMeta* action = Find(m_testActions, name)) return *action;
    for (const auto& [fullName, action] : m_testActions) {
        // The point belongs to the comparison: "Tap" finds "Steps.Tap" but not "Steps.DoubleTap".
        // When several fit, the first in the map's sorted order is taken.
        if (fullName.ends_with("." + name)) return action;
    }
    throw RivetException("There is no test action " + name);
}

// --- who registers

RivetRegistrar* RivetRegistrar::TryGetRegistrar(const char* method) {
    if (!m_instance)
        RivetUtils::LogVerbose(fmt::format("Tried to call {} on RivetRegistrar, but it is not initialized", method));
    return m_instance;
}

void RivetRegistrar::RegisterInstance(engine::Tracked* instance) {
    if (RivetRegistrar* registrar = TryGetRegistrar("RegisterInstance")) registrar->RegisterInstanceSelf(instance);
}

std::string RivetRegistrar::NameOf(const engine::Tracked& instance) const {
    // Counts on typeid giving the object's real class, not Tracked. A class that the module
    // doesn't know still gets a name for the error message.
    const TestModule::Owner* owner = m_module->FindOwner(typeid(instance));
    return owner ? owner->name : engine::TypeNameOf(typeid(instance));
}

void RivetRegistrar::RegisterInstanceSelf(engine::Tracked* instance) {
    if (!instance) throw std::invalid_argument("Instance is null");
    const std::string name = NameOf(*instance);
    RivetTestableInstance* record = Find(m_testableInstances, name);
    if (!record)
        return RivetUtils::LogError("Tried to RegisterInstance " + name + ", but it has no Test Methods. Ignoring.");
    // The metas of this class's methods point to this same record, so they reach the new object
    // without being built again.
    record->Reference = instance;
    RivetUtils::Log("Registered Testable Instance " + name);
}

}  // namespace Velmora::Rivet
