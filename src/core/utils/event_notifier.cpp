#include "core/utils/event_notifier.h"

#include "core/utils/log_utils.h"

namespace Velmora {

void EventNotifier::NotifyListeners(const EventNotifierArgs& args) {
    try {
        OnEventFiredEvent.Raise(args);
    } catch (const std::exception& exception) { LogUtils::ExceptionLog(exception, "telling of " + args.EventID); }
}

}  // namespace Velmora
