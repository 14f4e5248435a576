#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "core/log/debug.h"
#include "engine/base/type_info.h"

namespace Velmora {

// Hands every class of the shared libraries a log of its own, and sets how much each of them writes.
class DebugManager {
public:
    using BreadcrumbListener = std::function<void(const std::string&)>;

    // Classes fetch theirs once and keep it. Works before the levels are set, too.
    template <class T>
    static std::shared_ptr<IDebug> GetDebug() {
        return GetDebug(engine::TypeName<T>());
    }
    static std::shared_ptr<IDebug> GetDebug(const std::string& className);

    // Applies a document made by ConfigurationBuilder.
    static void Initialise(const std::string& configuration);

    // Remembers what the player did last, for a crash report. The first ten wait for a listener.
    static void BreadcrumbLeft(const std::string& breadcrumb);
    static void SetBreadcrumbListener(BreadcrumbListener listener);

private:
    static inline BreadcrumbListener s_onBreadcrumbLeft;
    static inline std::deque<std::string> s_unsentBreadcrumbs;
};

}  // namespace Velmora
