#pragma once

#include "core/log/debug_manager.h"

namespace Velmora {

// The one log of live events. Messages begin with "[EventService] ".
inline IDebug& EventLog() {
    static const std::shared_ptr<IDebug> log = DebugManager::GetDebug("Velmora.Core.EventService.EventService");
    return *log;
}

}  // namespace Velmora
