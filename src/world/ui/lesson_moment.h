#pragma once

#include "core/popups/popup_manager.h"
#include "core/services/update_controller.h"
#include "core/utils/event_notifier.h"
#include "engine/base/container.h"

namespace Velmora {

class TransitionService;
class WorldBuilderUIController;

// Finds the moment for a lesson at home: the player has had the screen to himself for a while. So he can look at the
// inn first, and no lesson comes between two gifts or into something that he has opened meanwhile.
class LessonMoment : public engine::Tracked, public engine::IDisposable {
public:
    LessonMoment(UpdateController& updateController, EventNotifier& eventNotifier, const TransitionService& transitions,
                 WorldBuilderUIController& ui);
    ~LessonMoment() override { Dispose(); }
    void Dispose() override;

    // The player has come home, and there is nothing more to show him.
    void Begin() {
        m_isHome = true;
        m_popups = &m_popupManager.Get();
    }
    // He is, and nobody has the screen just now.
    bool IsPlayerFree() const;

private:
    void Update();
    void SetSafe(bool isSafe);

    engine::Ref<UpdateController> m_updateController;
    EventNotifier& m_eventNotifier;
    const TransitionService& m_transitions;
    WorldBuilderUIController& m_ui;
    engine::Inject<PopupManager> m_popupManager;
    engine::Ref<PopupManager> m_popups;  // which may end before this one
    bool m_isHome = false;
    bool m_isSafe = false;
    float m_undisturbedFor = 0;
};

}  // namespace Velmora
