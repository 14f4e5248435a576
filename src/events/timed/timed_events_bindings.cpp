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

}  // namespace

}  // namespace Velmora
