#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "autotest/hooks/test_module.h"
#include "engine/base/ref.h"

namespace Velmora::Rivet {

// A class with methods that tests may call, and the object of it that registered last.
struct RivetTestableInstance {
    engine::Ref<engine::Tracked> Reference;
    std::string Name;
    std::vector<std::string> TestMethods;  // their full names

    bool IsAlive() const { return static_cast<bool>(Reference); }
    // Throws when there is none.
    engine::Tracked& Instance() const;
};

// A method that tests may call.
struct TestMethodMeta {
    TestModule::Method MethodInfo;
    std::string Name, MethodName, OwnerName;
    RivetTestableInstance* TestableInstance = nullptr;

    bool IsStatic() const { return MethodInfo.isStatic; }
};

// A property of a kind of step, with what turns a value from data into its type.
struct TestActionPropertyMeta {
    TestModule::Convert Type;
    std::string Name, FriendlyName, Description;
};

// A kind of step.
struct TestActionMeta {
    TestModule::Action Type;
    std::string Name, FriendlyName, Description;
    std::vector<TestActionPropertyMeta> Properties;

    std::shared_ptr<BaseTestAction> Create() const;
};

// Finds for test suites what they name: the methods of living objects of the game, and the kinds of steps.
class RivetRegistrar {
public:
    RivetRegistrar() = default;
    ~RivetRegistrar() { Dispose(); }
    RivetRegistrar(const RivetRegistrar&) = delete;
    RivetRegistrar& operator=(const RivetRegistrar&) = delete;

    // Becomes the current one. Throws when the model names what the program hasn't got.
    void Initialize(const RivetCacheModel* cacheModel, const TestModule& module = TestModule::Default());
    void Dispose();

    // Tests call this object from now on, and not an older one of its class. Never disturbs the game.
    static void RegisterInstance(engine::Tracked* instance);
    void RegisterInstanceSelf(engine::Tracked* instance);
    // None, with a line in the log, while no tests run.
    static RivetRegistrar* TryGetRegistrar(const char* method);

    const std::map<std::string, TestMethodMeta>& TestMethods() const { return m_testMethods; }
    const std::map<std::string, TestActionMeta>& TestActions() const { return m_testActions; }
    const TestMethodMeta* TryGetTestMethod(const std::string& name) const;
    const RivetTestableInstance* TryGetTestableInstance(const std::string& typeName) const;
    // Throws when there is no such step. People who write suites may leave out what stands before the last point.
    const TestActionMeta& GetTestAction(const std::string& name) const;

private:
    void BuildTestMethods(const std::vector<RawTestMethodMeta>& methods);
    void BuildTestActions(const std::vector<RawTestActionMeta>& actions);
    std::string NameOf(const engine::Tracked& instance) const;

    static inline RivetRegistrar* m_instance = nullptr;
    const TestModule* m_module = nullptr;
    std::map<std::string, TestMethodMeta> m_testMethods;
    std::map<std::string, RivetTestableInstance> m_testableInstances;
    std::map<std::string, TestActionMeta> m_testActions;
};

}  // namespace Velmora::Rivet
