#include "events/token_shop/token_and_shop_event.h"

#include "events/live/event_factory.h"

namespace Velmora {

REGISTER_EVENT(TokenAndShopEvent);

// Until the controller has read the event, no rule holds.
void TokenAndShopEvent::RegisterStates() {
    using enum EventStateCategory;
    using State = TokenAndShopEventState;
    const auto isLoaded = [this] { return IsDelegateReady(); };
    const auto hasEnded = Ask(&ITokenAndShopEventDelegate::HasEnded);
    AddInitialState(k_loadingStateId, Loading, {{isLoaded, "NotVisible"}});
    AddState(State::NotVisible, Announcement,
             {{Ask(&ITokenAndShopEventDelegate::CanShowHype), "Hype"}, {hasEnded, "Ended"}});
    AddState(State::Hype, Announcement,
             {{Ask(&ITokenAndShopEventDelegate::CanBecomeActive), "Active"}, {hasEnded, "Ended"}});
    AddState(State::Active, Active, {{hasEnded, "Ended"}, {Ask(&ITokenAndShopEventDelegate::CanComplete), "Ended"}});
    AddState(State::Ended, Ending, {{Ask(&ITokenAndShopEventDelegate::CanTerminate), "Terminated"}});
    AddState(State::Terminated, Terminated, {});
}

}  // namespace Velmora
