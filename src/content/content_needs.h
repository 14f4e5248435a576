#pragma once

#include <functional>
#include <string>
#include <vector>

#include "content/packs/pack_records.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Content {

// What a feature needs, as requests for packs: "MATCH_LEVELS_#12". Which packs those are, the catalogue knows.
class VirtualContentDependency {
public:
    explicit VirtualContentDependency(std::string name) : m_name(std::move(name)) {}

    const std::string& Name() const { return m_name; }
    const std::vector<PackDependency>& Requests() const { return m_requests; }
    // Of equal requests the first counts: false for the others. The priority orders the packs among each other.
    bool AddRequest(const std::string& request, float priority = 1);

private:
    std::string m_name;
    std::vector<PackDependency> m_requests;
};

// Features ask for their content by a name that says for what: "HiddenObject_ATTIC". Whoever knows which packs such a
// thing takes, says so where he binds his services:
//
//     container.Get<ContentNeeds>().Add("Regatta", [](const std::string& event, VirtualContentDependency& needs) {
//         needs.AddRequest("EVENTS_REGATTA_" + ContentUtils::ToUpper(event));
//     });
class ContentNeeds {
public:
    using BindsItself = void;
    using Generator = std::function<void(const std::string& what, VirtualContentDependency& needs)>;

    void Add(const std::string& kind, Generator generator) { m_generators[kind] = std::move(generator); }
    // Asks for what stands behind "HiddenObject" or "HiddenObject_ATTIC". What nobody can tell goes into the log and
    // holds nobody up.
    void AddRequests(const std::string& name, VirtualContentDependency& needs) const;
    VirtualContentDependency Find(const std::string& name) const {
        VirtualContentDependency needs(name);
        AddRequests(name, needs);
        return needs;
    }

private:
    engine::OrderedMap<std::string, Generator> m_generators;
};

}  // namespace Velmora::Content
