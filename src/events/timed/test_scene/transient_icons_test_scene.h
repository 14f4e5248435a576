#pragma once

#include "core/persistence/clock/server_synced_time_service.h"
#include "events/timed/icons/transient_icon_manager.h"

namespace Velmora {

// Shows every kind of icon that home has, with made-up states: ./play --scene TransientIconsTestScene
// No player ever comes here.
class TransientIconsTestScene : public engine::Component {
public:
    void AddAll();
    // The first on each side, so that the others move up.
    void RemoveFirst();
    // How the same things look a while later.
    void ShowNextState();
    void ShowIncreases();

protected:
    void OnStart() override;

private:
    void ShowState();

    int m_state = 0;
    engine::Inject<TransientIconManager> m_icons;
    engine::Inject<ServerSyncedTimeService> m_timeService;
    DESCRIBE(TransientIconsTestScene, (engine::Component), AddAll, RemoveFirst, ShowNextState, ShowIncreases)
};

}  // namespace Velmora
