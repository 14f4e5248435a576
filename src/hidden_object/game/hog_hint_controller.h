#pragma once

#include "core/audio/audio_dispatcher.h"
#include "core/services/update_controller.h"
#include "core/utils/event_notifier.h"
#include "core/utils/random_number_provider.h"
#include "core/views/arcing_self_destructor.h"
#include "hidden_object/game/hidden_object_settings.h"
#include "hidden_object/view/hidden_object_item_view.h"

namespace Velmora::HiddenObject {

class HiddenObjectGameController;
class HOGUIController;

// Helps players who are stuck: the hint button charges with time, and then sends a beam of light to something that is
// still to be found. It charges anew when that was found.
class HOGHintController : public engine::Tracked, public engine::IDisposable {
public:
    HOGHintController(AudioDispatcher& audioDispatcher, HOGUIController& hud, UpdateController& updateController,
                      const HiddenObjectGameSettings& settings, EventNotifier& eventNotifier);
    void Dispose() override;

    // Off: a tap on the lit button does nothing.
    bool HintButtonEnabled = true;

    // Begins to charge.
    void InitialiseAndAssignController(HiddenObjectGameController& game);
    // Once, at the end of the level.
    void Shutdown();
    // Leaves the light on a thing.
    void SpawnIntroHintToScene(HiddenObjectItemView* view);

private:
    void Update();
    void SetHintAvailable();
    void ProcessHintRequest();
    void SpawnNewHint();
    void SendBeam();
    void FlyBeam(engine::Vec3 from, engine::Vec3 to, bool isFast, std::function<void()> onLanded = {});
    void CheckItemFoundIsHint();
    void ForceBeamToComplete();
    void RemoveLights();

    AudioDispatcher& m_audioDispatcher;
    HOGUIController& m_hud;  // ends before this does
    engine::Ref<UpdateController> m_updateController;
    const HiddenObjectGameSettings& m_settings;
    EventNotifier& m_eventNotifier;
    RandomNumberProvider m_random;
    HiddenObjectGameController* m_game = nullptr;

    float m_hintTimer = 0;
    bool m_isHintRequested = false;  // the camera is on its way back
    bool m_isHintDisplayed = false;
    bool m_isPaused = false;
    bool m_isShutDown = false;
    engine::Ref<HiddenObjectItemView> m_selectedObjectView;
    engine::Ref<ArcingSelfDestructor> m_hintBeamFXView;
    engine::Ref<engine::Object> m_hintSpawnFXView, m_hintFXView;
};

}  // namespace Velmora::HiddenObject
