#include "content/gates/kzr_content_debug_system.h"
#include "core/utils/startup_work.h"
#include "debug/diagnostics/debug_locking_gate_overrides.h"
#include "debug/diagnostics/diagnostics_overlays.h"
#include "debug/framework/debug_clock.h"
#include "debug/framework/debug_menu_service.h"
#include "debug/framework/debug_travel.h"
#include "engine/scene/scene.h"
#include "progression/locking_gate_service.h"

namespace Velmora {

namespace {

void BindDebugMenu(engine::Container& container) {
    container.Single<DebugMenuService>().AtStart();
    container.Single<DebugTravel>();
    container.Single<DebugClock>();
    container.Single<FPSUtils>().AtStart();
    container.Single<TextureMemoryUtils>();
    container.Single<OnScreenConsoleUtils>().AtStart();
    container.Single<DebugLockingGateOverrides>().AtStart();
    auto& work = container.Get<StartupWork>();
    work.CallAt("InitSystemsPostContentRoot", [&container] { container.Get<DebugMenuService>().OpenWhenEnabled(); });
    work.CallAt("InitializeDLCService", [&container] {
        if (!container.Get<DebugMenuService>().IsThere()) return;
        if (auto* trackers = container.Find<Content::KZRContentDebugSystem>()) trackers->InitContentTracking();
    });
}
REGISTER_INSTALLER(Project, BindDebugMenu);

}  // namespace

}  // namespace Velmora
