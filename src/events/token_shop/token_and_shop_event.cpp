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
    // The end comes first: who was away for all of it has nothing to conclude.
    AddState(State::NotVisible, Announcement,
             {{hasEnded, "Ended"}, {Ask(&ITokenAndShopEventDelegate::CanShowHype), "Hype"}});
    AddState(State::Hype, Announcement,
             {{hasEnded, "Ended"}, {Ask(&ITokenAndShopEventDelegate::CanBecomeActive), "Active"}});
    AddState(State::Active, Active, {{hasEnded, "Ended"}, {Ask(&ITokenAndShopEventDelegate::CanComplete), "Ended"}});
    AddState(State::Ended, Ending, {{Ask(&ITokenAndShopEventDelegate::CanTerminate), "Terminated"}});
    AddState(State::Terminated, Terminated, {});
}

}  // namespace Velmora
