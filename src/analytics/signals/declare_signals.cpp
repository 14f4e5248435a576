/*
 * Makes the analytics signals known to one bus, in groups by subject. A new signal type has to be
 * added to one of the lists to be declared along with the rest.
 */
#include "analytics/signals/declare_signals.h"

#include "analytics/signals/advert_signals.h"
#include "analytics/signals/event_signals.h"
#include "analytics/signals/play_signals.h"
#include "analytics/signals/player_signals.h"
#include "analytics/signals/purchase_signals.h"
#include "analytics/signals/session_signals.h"
#include "core/lifecycle/app_signals.h"
#include "core/services/user_properties_signal.h"

namespace Velmora {

namespace {

// The fold over the comma operator calls bus.Declare once for each type, from left to right, so
// that one line can name a whole group.
template <class... Signals>
void Declare(engine::SignalBus& bus) {
    (bus.Declare<Signals>(), ...);
}

}  // namespace

void DeclareAnalyticsSignals(engine::SignalBus& bus) {
    using namespace Core::Analytics::Signals;
    Declare<AppLaunchedSignal, AppClosedSignal, AppPausedSignal, AppResumedSignal, UserPropertiesSignal>(bus);
    Declare<SessionCompletedSignal, RetentionSignal, PredictedSpenderSignal>(bus);
    // These share the base AdSignal, except for the last, but are types of their own, so each
    // needs its entry. The base itself is not declared.
    Declare<AdAvailableSignal, AdUnavailableSignal, AdShownSignal, AdSeenSignal, AdClickedSignal, AdRetentionSignal>(
        bus);
    Declare<RevenueSignal, StoreInteractionSignal, PurchasesRestoredSignal>(bus);
    Declare<EventStartedSignal, EventRewardClaimedSignal, VaultEventSignal, TokenAndShopEventAnalyticSignal,
            SeasonPassEventAnalyticSignal, DailyRewardSignal, ItemReceivedSignal>(bus);
    Declare<MatchLevelSignal, HogLevelSignal, DialogueLogInfoSignal, DlcBlockedSignal>(bus);
    Declare<PopupShownSignal, SignedUpSignal, SocialLinkingSignal, RateUsSignal, CrossPromoShownSignal,
            CrossPromoFollowedSignal, CrashAccountSignal>(bus);
}

}  // namespace Velmora
