#pragma once

#include <string>
#include <vector>

#include "content/packs/pack_records.h"
#include "engine/base/event.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Content {

// How soon content is needed, for those who have it fetched.
struct PriorityLevels {
    static constexpr float k_local = 1, k_neighbouring = 0.8f;  // somebody waits for it; he may come there next
    static constexpr float k_later = 0.6f, k_eventual = 0.4f;   // the rest of the story
    static constexpr float k_leastToDownload = 0.00001f;
};

// Decides which packs come first. Features say how urgently they need all of theirs, and some of those may be less
// urgent than others. A pack keeps the highest priority that anybody has given it.
class DependencyPriorityManager {
public:
    engine::Event<> OnPackPriorityListReordered;

    void SetDependencyPriority(const ContentDependency& dependency, float priority);
    // Whoever needed it has left.
    void RemoveDependency(const std::string& name) { m_dependencies.erase(name); }

    // 0 for packs that nobody has asked for.
    float GetPackPriority(const std::string& pack) const;
    // The most urgent first.
    const std::vector<PackDependency>& PrioritizedPacks() const { return m_packs; }
    // Who needs something at the moment, and how urgently.
    const engine::OrderedMap<std::string, float>& Dependencies() const { return m_dependencies; }

private:
    static constexpr float k_packPrioritySpan = 0.25f;  // what the least urgent pack of a feature gets

    engine::OrderedMap<std::string, float> m_dependencies;
    std::vector<PackDependency> m_packs;
};

}  // namespace Velmora::Content
