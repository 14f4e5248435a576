#pragma once

#include "engine/scene/component.h"
#include "story/cinematics/cinematic_player.h"

namespace Velmora::CinematicEngine {

// Beside the animator of the last clip: reports the end of the cinematic a little before the clip is over, so that what
// comes next can begin under its last moments.
class CinematicLastClipEndingAutoEventController : public engine::Component {
public:
    void SendSkipEvent();

protected:
    void OnStart() override;

private:
    bool AddEventAutomatically = true;
    float EventTimeEndOffset = 1;  // seconds before the end

    bool m_eventAdded = false;
    engine::Ref<CinematicPlayer> m_cinematicPlayer;
    DESCRIBE(CinematicLastClipEndingAutoEventController, (engine::Component), AddEventAutomatically, EventTimeEndOffset,
             SendSkipEvent)
};

}  // namespace Velmora::CinematicEngine
