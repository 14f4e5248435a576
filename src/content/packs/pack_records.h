#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include <fmt/format.h>

#include "engine/base/describe.h"
#include "engine/base/files.h"

namespace Velmora::Content {

// A pack that something needs, and how urgently: from 0 to 1.
class PackDependency {
public:
    static constexpr float k_defaultPriority = 0;

    explicit PackDependency(std::string name, float priority = k_defaultPriority) : m_name(std::move(name)) {
        SetPriority(priority);
    }
    const std::string& Name() const { return m_name; }
    float Priority() const { return m_priority; }
    void SetPriority(float priority) { m_priority = std::clamp(priority, 0.0f, 1.0f); }
    std::string CreateReportString() const { return fmt::format("{}: Priority {}", m_name, m_priority); }

private:
    std::string m_name;
    float m_priority = k_defaultPriority;
};

// All packs that a feature needs.
struct ContentDependency {
    std::string Name;
    std::vector<PackDependency> Packs;
};

// Requests for packs that must come into the game together.
struct VirtualPackBatch {
    std::string Name;
    std::vector<std::string> Filters;
    DESCRIBE(VirtualPackBatch, (), Name, Filters)
};

// A plain folder that is to be mounted as a pack.
struct PatchInfo {
    engine::Path FileSystemPath;
    std::string VirtualMount;
    std::string PackName;
};

}  // namespace Velmora::Content
