/*
 * Turns the name of a feature into pack requests by handing the part after its kind to the
 * generator registered for that kind.
 */
#include "content/content_needs.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "engine/base/log.h"

namespace Velmora::Content {

bool VirtualContentDependency::AddRequest(const std::string& request, float priority) {
    if (std::ranges::find(m_requests, request, &PackDependency::Name) != m_requests.end()) return false;
    m_requests.emplace_back(request, priority);
    return true;
}

void ContentNeeds::AddRequests(const std::string& name, VirtualContentDependency& needs) const {
    // "HiddenObject_ATTIC" splits at 12 into "HiddenObject" and "ATTIC"; further underscores stay
    // in the second part. Without an underscore, the whole name is the kind.
    const std::size_t end = std::min(name.find('_'), name.size());
    const Generator* generator = m_generators.Find(name.substr(0, end));
    if (!generator) return LogUtils::ErrorLog(fmt::format("Nobody knows which content \"{}\" needs", name));
    // Requests added before a generator throws are kept.
    try {
        (*generator)(end < name.size() ? name.substr(end + 1) : std::string(), needs);
    } catch (...) { engine::Log::CurrentException(fmt::format("finding out which content \"{}\" needs", name)); }
}

}  // namespace Velmora::Content
