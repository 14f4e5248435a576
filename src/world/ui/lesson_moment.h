#pragma once

#include "core/popups/popup_manager.h"
#include "core/services/update_controller.h"
#include "core/utils/event_notifier.h"
#include "story/tutorials/tutorial_controller.h"
#include "story/tutorials/tutorial_state_providers.h"
#include "world/ui/scene_entry_sequencer.h"

namespace Velmora {

class TransitionService;
class WorldBuilderUIController;

// Finds the moment for a lesson at home: the player has had the screen to himself for a while. So he can look at the
// inn first, and no lesson comes between two gifts or into something that he has opened meanwhile. One is enough for
// each homecoming, and it comes instead of other news.
class LessonMoment : public engine::Tracked, public engine::IDisposable {
public:
    LessonMoment(UpdateController& updateController, EventNotifier& eventNotifier, const TransitionService& transitions,
                 WorldBuilderUIController& ui, SceneEntrySequencer& sequencer,
                 const Tutorial::TutorialController& tutorials, GlobalFlags& flags);
    ~LessonMoment() override { Dispose(); }
    void Dispose() override;

    // Nobody has the screen at home just now.
    bool IsPlayerFree() const;

private:
    void PlanStep(SceneEntryPlan& plan);
    bool IsLessonDue();
    void Update();
    void SetSafe(bool isSafe);

    engine::Ref<UpdateController> m_updateController;
    EventNotifier& m_eventNotifier;
    const TransitionService& m_transitions;
    WorldBuilderUIController& m_ui;
    const Tutorial::TutorialController& m_tutorials;
    GlobalFlags& m_flags;
    bool m_isLessonsTurn = false;
    bool m_isSafe = false;
    float m_undisturbedFor = 0;
};

}  // namespace Velmora
