#pragma once

#include "hidden_object/replay/event_based_hog_replay_data.h"
#include "world/ui/replays/hog_list_view_entry.h"

namespace Velmora {

// The card of a scene that came with an event: it wears the event's picture and name. Libraries of such levels name its
// template as their `specialListPrefab`.
class EventHOGListViewEntry : public HOGListViewEntry {
protected:
    void ResolveAssets(const HiddenObject::HOGLevelDescription& level) override;
    std::string GetRevealedStateName() const override;

private:
    std::string m_caseNameKey;
    engine::Inject<HiddenObject::EventBasedHOGReplayDataProvider> m_eventBasedHogReplayDataProvider;
    DESCRIBE(EventHOGListViewEntry, (HOGListViewEntry))
};

}  // namespace Velmora
