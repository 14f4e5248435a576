#include "engine/scene/scene.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "events/timed/triggerable_event_controller.h"
#include "events/timed/triggerable_state_prerequisite.h"

namespace Velmora {

namespace {

// Looks at the rules whenever the player comes home, when everybody who shows such items is there.
class ScheduleAtHome : public engine::IStartable {
public:
    explicit ScheduleAtHome(TriggerableEventController& items) : m_items(items) {}
    void Start() override { m_items.Initialise(); }

private:
    TriggerableEventController& m_items;
};

// A game that begins in a level has not been home, and still has what was on.
class ScheduleInLevels : public engine::IStartable {
public:
    explicit ScheduleInLevels(TriggerableEventController& items) : m_items(items) {}
    void Start() override {
        if (m_items.PendingItems().empty() && m_items.ActiveItems().empty() && m_items.ExpiringItems().empty())
            m_items.Initialise();
    }

private:
    TriggerableEventController& m_items;
};

void BindTimedEvents(engine::Container& container) {
    container.Single<TriggerableEventsDataManager>();
    container.Single<TriggerableEventController>();
    container.Get<PrerequisiteProvider>().Add<TriggerableStatePrerequisite>();
}
REGISTER_INSTALLER(Project, BindTimedEvents);

void BindTimedEventsAtHome(engine::Container& container) {
    container.Single<TransientIconManager>().AtStart();
    container.Single<ScheduleAtHome>().AtStart();
}
REGISTER_INSTALLER(WorldBuilder, BindTimedEventsAtHome);

void BindTimedEventsInLevels(engine::Container& container) { container.Single<ScheduleInLevels>().AtStart(); }
REGISTER_INSTALLER(MatchGame, BindTimedEventsInLevels);

}  // namespace

}  // namespace Velmora
