/*
 * Keeps the one registry that test data is resolved against. Lookups walk the lists from the
 * front, so of two entries with the same name or type the first wins, and one that is not there
 * gives null.
 */
#include "autotest/hooks/test_module.h"

#include <algorithm>

namespace Velmora::Rivet {

TestModule& TestModule::Default() {
    static TestModule module("Tern Bay");
    return module;
}

const TestModule::Owner* TestModule::FindOwner(const std::string& name) const {
    const auto found = std::ranges::find_if(m_owners, [&](const auto& owner) { return owner->name == name; });
    return found == m_owners.end() ? nullptr : found->get();
}

const TestModule::Owner* TestModule::FindOwner(std::type_index type) const {
    const auto found = std::ranges::find_if(m_owners, [&](const auto& owner) { return owner->type == type; });
    return found == m_owners.end() ? nullptr : found->get();
}

// Actions lie in the vector by value, so the pointer holds only until the next Add of an action.
// Owners have a shared_ptr each and stay where they are.
const TestModule::Action* TestModule::FindAction(const std::string& name) const {
    const auto found =
        std::ranges::find_if(m_actions, [&](const Action& action) { return action.description.Name == name; });
    return found == m_actions.end() ? nullptr : &*found;
}

RivetCacheModel TestModule::Scan() const {
    RivetCacheModel cache;
    for (const auto& owner : m_owners) {
        for (const auto& [method, call] : owner->methods)
            cache.TestMethods.push_back({owner->name + "." + method, method, owner->name});
    }
    for (const Action& action : m_actions) cache.TestActions.push_back(action.description);
    return cache;
}

}  // namespace Velmora::Rivet
