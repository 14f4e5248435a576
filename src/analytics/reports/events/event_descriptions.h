#pragma once

#include "analytics/frame_rate_performance_tracker.h"
#include "analytics/reports/events/event_properties.h"
#include "analytics/signals/advert_signals.h"
#include "analytics/signals/event_signals.h"
#include "analytics/signals/play_signals.h"
#include "analytics/signals/player_signals.h"
#include "analytics/signals/purchase_signals.h"
#include "analytics/signals/session_signals.h"
#include "economy/player/currency_spent_signal.h"
#include "hidden_object/game/hog_account_signal.h"
#include "match3/game/match_three_session_model.h"
#include "services/consent/gdpr_popup_shown_signal.h"
#include "world/choices/choice_signals.h"
#include "world/story/story_signals.h"

// What each event tells of the signal that it stands for. The names belong to whoever reads the reports: once an event
// has been sent, they stay. The place in the game ("context") and the time are added to all of them later.

namespace Velmora {

EventProperties Describe(const SessionCompletedSignal& signal);
EventProperties Describe(const HiddenObject::HogAccountSignal& signal, int timesWon, int timesQuit);
EventProperties Describe(const DialogueLogInfoSignal& signal);
EventProperties Describe(const TaskCompletedSignal& signal);
EventProperties Describe(const StoreInteractionSignal& signal);
EventProperties Describe(const DlcBlockedSignal& signal);
EventProperties Describe(const EventStartedSignal& signal);
EventProperties Describe(const EventRewardClaimedSignal& signal);
EventProperties Describe(const CurrencySpentSignal& signal);
EventProperties Describe(const Core::Analytics::Signals::GdprPopupShownSignal& signal);
EventProperties Describe(const PopupShownSignal& signal);
EventProperties Describe(const AdSeenSignal& signal);
EventProperties Describe(const ItemReceivedSignal& signal);
EventProperties Describe(const SignedUpSignal& signal);
EventProperties Describe(const CrashAccountSignal& signal);
EventProperties Describe(const RateUsSignal& signal);
EventProperties Describe(const CrossPromoSignal& signal);
EventProperties Describe(const PredictedSpenderSignal& signal);

// How often this level was left in each way, this time included.
struct LevelStatistics {
    int won = 0, lost = 0, quit = 0, retried = 0;
    int Attempts() const { return won + lost + quit + retried; }
    // It was won before, or has cost him some attempts.
    bool IsReplay() const { return won > 1 || (won == 1 && lost + quit + retried >= 2); }
};
EventProperties Describe(const MatchThree::MatchThreeSessionModel& session, const LevelStatistics& statistics);

// A choice at home that was looked at or bought.
struct WorldInteraction {
    std::string PlotID, ElementID, ElementChosen;
    bool IsBought = false;
    std::int64_t TimesSelected = 0;
    int Cost = 0;
};
EventProperties Describe(const WorldInteraction& interaction);

// The price in dollars; none when there is no rate for it.
struct DollarPrice {
    double value = 0, rate = 0;
};
EventProperties Describe(const RevenueSignal& signal, const std::optional<DollarPrice>& dollars);

// How long the scene took to load, and how smoothly it ran.
void AddPerformance(EventProperties& properties, float loadTime, const FPSSessionData& frameRate);

}  // namespace Velmora
