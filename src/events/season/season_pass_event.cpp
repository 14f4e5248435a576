/*
 * Lays down the course of a season as states with conditions, and reads the season's own settings
 * from the event. The conditions are questions to the delegate, which SeasonPassEventController
 * answers from the player's save, the clock and the content. The proxy takes theme and length from
 * the event's criteria and the terms from a JSON asset, and reports what it can't find or read as
 * an empty optional.
 */
#include "events/season/season_pass_event.h"

#include <charconv>

#include "core/utils/log_utils.h"
#include "events/live/event_factory.h"

namespace Velmora {

REGISTER_EVENT(SeasonPassEvent);
REGISTER_EVENT_COMPONENT(SeasonPassEventComponentView);

// Where it is isn't saved: after each start a season walks from the beginning again. So its end is asked for first, or
// one that is over would open once more. It also does so when the clock is set back behind its end.
void SeasonPassEvent::RegisterStates() {
    using State = SeasonPassEventState;
    using enum EventStateCategory;
    using Delegate = ISeasonPassEventDelegate;
    const auto hasEnded = Ask(&Delegate::HasEnded);
    const auto canEnterLocked = [started = Ask(&Delegate::HasStarted), visible = Ask(&Delegate::CanEnterLocked)] {
        return started() && visible();
    };
    // A season is over by time or because the player has nothing left to collect, whichever comes
    // first.
    const auto canComplete = [hasEnded, complete = Ask(&Delegate::CanComplete)] { return hasEnded() || complete(); };
    // The negation would turn a mere lack of answers into a yes, so it first makes sure that there
    // is a delegate.
    const auto isBack = [this, canComplete] { return IsDelegateReady() && !canComplete(); };

    AddInitialState(k_loadingStateId, Loading, {{Ask(&Delegate::HasLoaded), "NotVisible"}});
    AddState(State::NotVisible, Announcement, {{hasEnded, "Ended"}, {canEnterLocked, "Locked"}});
    AddState(State::Locked, Announcement,
             {{hasEnded, "Ended"}, {Ask(&Delegate::CanBecomeLockedPending), "LockedPending"}});
    AddState(State::LockedPending, Announcement, {{hasEnded, "Ended"}, {Ask(&Delegate::CanBecomeActive), "Active"}});
    AddState(State::Active, Active, {{canComplete, "Ended"}});
    AddState(State::Ended, Ending, {{isBack, "NotVisible"}, {Ask(&Delegate::CanArchive), "Archived"}});
    AddState(State::Archived, Terminated, {{isBack, "NotVisible"}});
}

std::optional<std::string> SeasonPassEventComponentProxy::GetCriterionValue(const std::string& key) const {
    for (const auto* criterion : m_event.GetComponentsByType<ComponentCriterionModel>()) {
        // The first criterion of that type wins; later ones with the same type are ignored.
        if (criterion->data.type == key) return criterion->data.value;
    }
    return {};
}

std::optional<int> SeasonPassEventComponentProxy::DurationInMinutes() const {
    const std::string text = GetCriterionValue(m_view.durationRel).value_or("");
    int minutes = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), minutes);
    // The whole text has to be a positive number that fits an int: "1440" gives 1440, while
    // "1440m", " 1440", "0", "-5" and an empty text give none.
    if (error == std::errc() && end == text.data() + text.size() && minutes > 0) return minutes;
    LogUtils::ErrorLog("Couldn't parse Duration value into int from " + text);
    return {};
}

std::optional<SeasonPassRawGMCData> SeasonPassEventComponentProxy::GetData() const {
    const auto text = m_event.GetJSONAsset(m_view.seasonPassDataRel);
    if (text) return SeasonPassRawGMCData::FromText(*text, "the season's " + m_view.seasonPassDataRel);
    LogUtils::ErrorLog(fmt::format("The season {} has no file {}", m_event.Id(), m_view.seasonPassDataRel));
    return {};
}

}  // namespace Velmora
