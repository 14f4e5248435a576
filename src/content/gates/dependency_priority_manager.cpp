/*
 * Keeps two records of what is wanted: the features by name with their latest priority, and the
 * packs in order of urgency. Removing a feature touches only the first, so a pack stays as urgent
 * as it was.
 */
#include "content/gates/dependency_priority_manager.h"

#include <algorithm>
#include <cmath>

namespace Velmora::Content {

void DependencyPriorityManager::SetDependencyPriority(const ContentDependency& dependency, float priority) {
    m_dependencies[dependency.Name] = priority;
    for (const PackDependency& wanted : dependency.Packs) {
        // A pack of priority 0.5 in a feature at 0.8 gets 0.25 + 0.5 * 0.55 = 0.525.
        const float urgency = std::lerp(k_packPrioritySpan, priority, wanted.Priority());
        const auto known = std::ranges::find(m_packs, wanted.Name(), &PackDependency::Name);
        if (known == m_packs.end()) m_packs.emplace_back(wanted.Name(), urgency);
        else known->SetPriority(std::max(known->Priority(), urgency));
    }
    std::ranges::stable_sort(m_packs, std::greater(), &PackDependency::Priority);
    OnPackPriorityListReordered();
}

float DependencyPriorityManager::GetPackPriority(const std::string& pack) const {
    const auto known = std::ranges::find(m_packs, pack, &PackDependency::Name);
    return known == m_packs.end() ? 0 : known->Priority();
}

}  // namespace Velmora::Content
