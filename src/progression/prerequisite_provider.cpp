/*
 * Creates and copies prerequisites by looking up a constructor under the parsed type. A group
 * answers null for what it lacks, which lets PrerequisiteProvider go on to the next one in the
 * order they were added. Only when the last has declined does it log an error and return null
 * itself.
 */
#include "progression/prerequisite_provider.h"

#include "core/utils/log_utils.h"
#include "progression/constant_prerequisites.h"
#include "progression/date_prerequisites.h"

namespace Velmora {

PrerequisitePointer PrerequisiteGroup::TryGetPrerequisite(const std::string& type) const {
    const auto parsed = ParsePrerequisiteType(type);
    // A text that names no type and a type this group doesn't hold both end up at end(), so one
    // check covers them.
    const auto found = parsed ? m_constructors.find(*parsed) : m_constructors.end();
    return found == m_constructors.end() ? nullptr : found->second();
}

PrerequisitePointer PrerequisiteGroup::TryGetPrerequisiteCopy(const IPrerequisite& prerequisite) const {
    const auto parsed = ParsePrerequisiteType(prerequisite.PrerequisiteType());
    const auto found = parsed ? m_copyConstructors.find(*parsed) : m_copyConstructors.end();
    return found == m_copyConstructors.end() ? nullptr : found->second(prerequisite);
}

PrerequisiteProvider::PrerequisiteProvider() {
    // This group is added first, so its types win over the same types in later groups. They are
    // registered with Add, not AddCopyable, so it makes no copies of them.
    auto general = std::make_unique<PrerequisiteGroup>();
    general->Add<TutorialPrerequisiteAlways>()
        .Add<NeverPrerequisite>()
        .Add<DateIsBeforePrerequisite>()
        .Add<CurrentlyBetweenTwoDatesPrerequisite>();
    AddProvider(std::move(general));
}

PrerequisitePointer PrerequisiteProvider::TryGetPrerequisite(const std::string& type) const {
    for (const auto& provider : m_factories) {
        if (auto prerequisite = provider->TryGetPrerequisite(type)) return prerequisite;
    }
    LogUtils::ErrorLog("Could not provide IPrerequisite for " + type);
    return nullptr;
}

PrerequisitePointer PrerequisiteProvider::TryGetPrerequisiteCopy(const IPrerequisite& prerequisite) const {
    for (const auto& provider : m_factories) {
        if (auto copy = provider->TryGetPrerequisiteCopy(prerequisite)) return copy;
    }
    LogUtils::ErrorLog("Could not provide IPrerequisite copy for " + prerequisite.PrerequisiteType());
    return nullptr;
}

}  // namespace Velmora
