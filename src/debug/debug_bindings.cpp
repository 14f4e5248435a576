/*
 * Registers the debug services in the project's container and plans the opening of the debug menu
 * for a named point of startup.
 */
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
    // Runs later and holds the container by reference, so the container must still exist then.
    container.Get<StartupWork>().CallAt("InitSystemsPostContentRoot", [&container] {
        auto& menu = container.Get<DebugMenuService>();
        menu.OpenWhenEnabled();
        // Trackers are looked up only when the menu is there, and may be missing even then.
        auto* trackers = menu.IsThere() ? container.Find<Content::KZRContentDebugSystem>() : nullptr;
        if (trackers) trackers->InitContentTracking();
    });
}
REGISTER_INSTALLER(Project, BindDebugMenu);

}  // namespace

}  // namespace Velmora
