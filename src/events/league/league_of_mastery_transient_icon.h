#pragma once

#include "events/league/zeve_event_controller.h"
#include "events/timed/icons/transient_icon.h"

namespace Velmora {

class ZeVEWorldBuilderUIController;

// The league beside the world: the player's trophies while it is on, a call when a prize waits, and otherwise when the
// next one begins.
class LeagueOfMasteryTransientIcon : public engine::Component {
protected:
    void OnStart() override;
    void Update() override;

private:
    void Refresh();
    engine::Routine RefreshAfterTurn();

    engine::Ref<TransientIcon> m_icon;
    engine::Ref<EoCLeagueInstance> m_league;  // the one that is on
    bool m_isLeagueOn = false;                // and was so when it was last looked at
    engine::Inject<ZeVEWorldBuilderUIController> m_ui;
    engine::Inject<EoCLeagueController> m_leagues;
    DESCRIBE(LeagueOfMasteryTransientIcon, (engine::Component), m_icon)
};

}  // namespace Velmora
