#pragma once

#include "core/log/debug_manager.h"

namespace Velmora {

// The one log of everything that downloads files.
inline IDebug& DlcLog() {
    static const std::shared_ptr<IDebug> log = DebugManager::GetDebug("Velmora.Content.DLCService");
    return *log;
}

}  // namespace Velmora
