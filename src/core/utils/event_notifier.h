#pragma once

#include <string>
#include <utility>

#include "core/utils/request_utils.h"
#include "engine/base/event.h"

namespace Velmora {

// Something that happened in the game, with what belongs to it.
struct EventNotifierArgs {
    std::string EventID;
    ObjectDictionary Parameters;
};

// The game's notice board: whoever brings a notice calls all listeners at once, and each picks the ids it cares about.
// Tutorials, events and analytics hang on it.
class EventNotifier {
public:
    engine::Event<const EventNotifierArgs&> OnEventFiredEvent;

    // notifier.AddListener(this, &TutorialController::OnEvent)
    template <class Owner, class Handler>
    void AddListener(Owner* owner, Handler handler) {
        OnEventFiredEvent.Add(owner, handler);
    }
    template <class Owner, class Handler>
    void RemoveListener(const Owner* owner, Handler handler) {
        OnEventFiredEvent.Remove(owner, handler);
    }

    // A listener that fails is logged: what it was told of has happened all the same, and whoever tells goes on.
    void NotifyListeners(const EventNotifierArgs& args);
    void NotifyListeners(std::string eventID) { NotifyListeners(EventNotifierArgs{std::move(eventID), {}}); }
};

}  // namespace Velmora
