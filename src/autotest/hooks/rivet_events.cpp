/*
 * Writes an event down as text, stamps it, keeps it in the queue and then tells the listeners.
 */
#include "autotest/hooks/rivet_events.h"

#include "autotest/hooks/rivet_utils.h"

namespace Velmora::Rivet {

void RivetEvents::Post(PostedEvent event, const std::function<engine::JsonValue()>& write) {
    try {
        event.Text = engine::FormatJson(write(), true);
        RivetUtils::LogVerbose(fmt::format("Posted event {}:\n{}", event.Type, event.Text));
        event.Event->Time = DateTime::Now();
        // Queued before it is raised, so that a listener which looks at LastEvents already finds
        // this event there.
        m_eventQueue.Append(event);
        EventPosted.Raise(event);
    } catch (...) {
        RivetUtils::LogError("Caught error trying to post event " + event.Type);
        RivetUtils::LogException(std::current_exception());
    }
}

}  // namespace Velmora::Rivet
