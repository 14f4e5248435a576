#pragma once

#include <optional>

#include "events/live/game/kzr_typed_event.h"
#include "events/season/data/season_pass_files.h"

namespace Velmora {

// The course of a season for one player: announced, shown but closed, open as soon as he has seen its beginning,
// played, over, and put away.
enum class SeasonPassEventState { NotVisible, Locked, LockedPending, Active, Ended, Archived };
DESCRIBE_ENUM(SeasonPassEventState, NotVisible, Locked, LockedPending, Active, Ended, Archived)

// What a season asks about this player.
class ISeasonPassEventDelegate : public IKZREventControllerDelegate<SeasonPassEventState> {
public:
    virtual bool HasLoaded(const std::string& eventId) = 0;
    virtual bool CanEnterLocked(const std::string& eventId) = 0;
    virtual bool CanBecomeActive(const std::string& eventId) = 0;
    virtual bool CanBecomeLockedPending(const std::string& eventId) = 0;
    virtual bool CanComplete(const std::string& eventId) = 0;
    virtual bool CanArchive(const std::string& eventId) = 0;
    virtual bool HasStarted(const std::string& eventId) = 0;
    virtual bool HasEnded(const std::string& eventId) = 0;
};

// Some weeks in which each won level brings tokens, and tokens lead from gift to gift.
class SeasonPassEvent : public KZRTypedEvent<ISeasonPassEventDelegate, SeasonPassEventState> {
public:
    static constexpr const char* k_typeAndVersion = "season-pass.event.kz.v1.1";

    explicit SeasonPassEvent(EventService& service) : KZRTypedEvent("SeasonPassEvent", service) {}
    bool HasCompleted() override { return IsDelegateReady() && EventDelegate()->CanComplete(Id()); }

protected:
    void RegisterStates() override;
};

// Where the event's own data stands: under which names the criteria have the theme and the length, and which file holds
// what the operators set.
struct SeasonPassEventComponentView : EventComponent {
    static constexpr const char* k_typeAndVersion = "season-pass-event-view.v1";
    struct DataModel {
        std::string themeRel, durationRel, seasonPassDataRel;
        DESCRIBE(DataModel, (), themeRel, durationRel, seasonPassDataRel)
    } data;
    DESCRIBE(SeasonPassEventComponentView, (EventComponent), data)
};

// The same, looked up.
class SeasonPassEventComponentProxy {
public:
    using Component = SeasonPassEventComponentView;

    explicit SeasonPassEventComponentProxy(const KZREvent& event)
        : m_event(event), m_view(event.TryGetFirstComponentByType<Component>()->data) {}

    // Empty when the event doesn't say.
    std::string Theme() const { return GetCriterionValue(m_view.themeRel).value_or(""); }
    // Of the player's own season, counted from its first day. None, with an error in the log, when it is no number.
    std::optional<int> DurationInMinutes() const;
    // None when the file isn't there or is no JSON.
    std::optional<SeasonPassRawGMCData> GetData() const;

private:
    std::optional<std::string> GetCriterionValue(const std::string& key) const;

    const KZREvent& m_event;
    const Component::DataModel m_view;
};

}  // namespace Velmora
