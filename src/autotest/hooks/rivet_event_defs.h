#pragma once

#include "autotest/hooks/rivet_events.h"
#include "core/utils/request_utils.h"

// What a notification of the game carries, as far as it can be written down.
template <>
struct engine::JsonConverter<std::any> {
    static void Read(std::any& value, const JsonValue& json, JsonReader&) { value = json; }
    static void Write(const std::any& value, JsonValue& json, JsonWriter&);
};

// The events that the game posts.
namespace Velmora::Rivet::RivetEventDefs {

namespace Cinematics {
struct CinematicsStartedEvent : RivetEvent {
    std::string SceneName;
    DESCRIBE(CinematicsStartedEvent, (RivetEvent), SceneName)
};
}  // namespace Cinematics

namespace WorldBuilder {
struct TabulatedPopupTabShownEvent : RivetEvent {
    std::string tabID;
    DESCRIBE(TabulatedPopupTabShownEvent, (RivetEvent), tabID)
};
namespace GiftAwardPopup {
// The box waits to be opened.
struct ReadyForTapEvent : RivetEvent {
    DESCRIBE(ReadyForTapEvent, (RivetEvent))
};
}  // namespace GiftAwardPopup
}  // namespace WorldBuilder

namespace MatchThree::LevelComplete {
struct WaitForTapEvent : RivetEvent {
    DESCRIBE(WaitForTapEvent, (RivetEvent))
};
}  // namespace MatchThree::LevelComplete

namespace Tutorial {
struct TutorialStarted : RivetEvent {
    std::string TutorialID;
    DESCRIBE(TutorialStarted, (RivetEvent), TutorialID)
};
}  // namespace Tutorial

namespace Transitions {
struct TransitionCompleteEvent : RivetEvent {
    std::string SceneName;
    DESCRIBE(TransitionCompleteEvent, (RivetEvent), SceneName)
};
}  // namespace Transitions

namespace HiddenObject::OutroPopup {
struct ReadyForTapEvent : RivetEvent {
    DESCRIBE(ReadyForTapEvent, (RivetEvent))
};
}  // namespace HiddenObject::OutroPopup

namespace EventNotifier {
// Whatever stands on the game's notice board.
struct EventNotifierReceivedEvent : RivetEvent {
    std::string EventID;
    ObjectDictionary Parameters;
    DESCRIBE(EventNotifierReceivedEvent, (RivetEvent), EventID, Parameters)
};
}  // namespace EventNotifier

}  // namespace Velmora::Rivet::RivetEventDefs
