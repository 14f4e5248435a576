#pragma once

#include "core/scenes/transition_service.h"

namespace Velmora {

// Carries the title's picture. It stays over the scene that follows until that stands, and then gives way to it: nobody
// waits for curtains.
class SplashCanvas : public engine::Component {
public:
    // Takes along what else is to be seen until then.
    void StayUntilNextScene(engine::Object& menu);
    // What its clip calls.
    void OnGone() { GetObject().Destroy(); }

private:
    engine::Inject<TransitionService> m_transitionService;
    DESCRIBE(SplashCanvas, (engine::Component), OnGone)
};

}  // namespace Velmora
