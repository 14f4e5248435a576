#pragma once

#include "hidden_object/replay/hog_manager.h"
#include "world/ui/call_to_action/home_button_call_to_action.h"

namespace Velmora {

// The button that leads to the replay list. It wears a badge when a scene has opened up or was mastered, and the player
// has not seen it there.
class HOGButtonCallToActionController : public HomeButtonCallToAction {
protected:
    bool NewIconEnabled() const override { return m_hogManager->HasUnseenProgress(); }

private:
    engine::Inject<HiddenObject::HOGManager> m_hogManager;
    DESCRIBE(HOGButtonCallToActionController, (HomeButtonCallToAction))
};

}  // namespace Velmora
