#pragma once

#include "core/utils/event_notifier.h"
#include "engine/ui/label.h"
#include "world/ui/progress/progressbar_ui_controller.h"

namespace Velmora {

class StoryProgressionManager;

// How far the player is in his chapter: a bar with a mark for each reward that is still to come, and the number.
class ChapterProgressView : public engine::Component {
public:
    void Show(float progress);
    // Counts from what is shown; rewards that are reached on the way are gone.
    engine::Routine CountTo(float progress);
    std::optional<engine::Vec3> PlaceOfReachedReward() const;

protected:
    void OnCreated() override;

private:
    engine::Ref<ProgressbarUIController> m_bar;
    engine::Ref<engine::Label> m_percent;
    engine::Inject<StoryProgressionManager> m_story;
    engine::Inject<EventNotifier> m_eventNotifier;
    DESCRIBE(ChapterProgressView, (engine::Component), m_bar, m_percent)
};

}  // namespace Velmora
