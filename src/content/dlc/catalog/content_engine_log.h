#pragma once

#include "core/log/debug_manager.h"

namespace Velmora {

// The one log of everything that fetches the operators' offers.
inline IDebug& ContentEngineLog() {
    static const std::shared_ptr<IDebug> log = DebugManager::GetDebug("Velmora.ContentEngine.ContentEngineService");
    return *log;
}

}  // namespace Velmora
