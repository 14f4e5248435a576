#pragma once

#include "analytics/loading_monitor.h"
#include "app/startup/task_sequencer.h"
#include "core/audio/background_music_dispatcher.h"
#include "core/input/input_service.h"
#include "core/popups/popup_manager.h"
#include "engine/base/signal_bus.h"
#include "services/consent/gdpr_service.h"

namespace Velmora {

// Where the player agrees to the terms before the start-up goes on.
class GdprSceneController : public engine::Component {
public:
    // What the player's press on the button does.
    void OnAccept();

protected:
    void OnStart() override;
    void OnDestroyed() override { m_inputService->OnBackButtonPressedEvent.RemoveAll(this); }

private:
    void OnAccepted();
    void OnBackButtonPressed();

    engine::Ref<PopupManager> m_popupManager;
    engine::Inject<GdprService> m_gdprService;
    engine::Inject<LoadingMonitor> m_loadingMonitor;
    engine::Inject<Core::Initialisation::TaskSequencer> m_taskSequencer;
    engine::Inject<InputService> m_inputService;
    engine::Inject<BackgroundMusicDispatcher> m_music;
    engine::Inject<engine::SignalBus> m_signalBus;
    GdprPopupListenerModel m_feedback;
    DESCRIBE(GdprSceneController, (engine::Component), m_popupManager)
};

}  // namespace Velmora
