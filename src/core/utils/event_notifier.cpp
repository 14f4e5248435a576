/*
 * Raises the event inside LogUtils::Tell, with the notice's id in the label.
 */
#include "core/utils/event_notifier.h"

#include "core/utils/log_utils.h"

namespace Velmora {

void EventNotifier::NotifyListeners(const EventNotifierArgs& args) {
    LogUtils::Tell("telling of " + args.EventID, [&] { OnEventFiredEvent.Raise(args); });
}

}  // namespace Velmora
