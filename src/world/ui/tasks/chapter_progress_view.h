#pragma once

#include <vector>

#include "core/utils/event_notifier.h"
#include "engine/ui/label.h"
#include "ui/controls/slider_controller.h"

namespace Velmora {

class StoryProgressionManager;

// How far the player is in his chapter: a bar with a mark for each reward on the way. A mark that was reached is gone.
class ChapterProgressView : public engine::Component {
public:
    // Marks beyond the progress stay to be won.
    void Show(float progress);
    // Counts from what is shown.
    engine::Routine CountTo(float progress);

private:
    void SetProgress(float progress);

    engine::Ref<UI::SliderController> m_slider;
    engine::Ref<engine::Label> m_percent;
    float m_duration = 0.8f;  // of the count, in seconds
    std::vector<engine::Ref<engine::Object>> m_marks;
    float m_progress = 0;
    engine::Inject<StoryProgressionManager> m_story;
    engine::Inject<EventNotifier> m_eventNotifier;
    DESCRIBE(ChapterProgressView, (engine::Component), m_slider, m_percent, m_duration)
};

}  // namespace Velmora
