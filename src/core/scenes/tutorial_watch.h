#pragma once

#include "engine/base/event.h"

namespace Velmora {

// What the rest of the game wants to know of the tutorials, which belong to the story: while one runs, other parts hold
// their own popups and hints back. Nobody binds it where there are no tutorials.
class ITutorialWatch {
public:
    virtual ~ITutorialWatch() = default;
    virtual bool HasActiveTutorial() const = 0;
    engine::Event<> TutorialCompleteEvent;
};

}  // namespace Velmora
